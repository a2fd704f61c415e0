import { own } from '#common/own.ts'
import type { EditorView } from '../view/editor-view.ts'
import type { EditorPlugin } from './editor-plugin.ts'
import type { PluginConfigs } from './plugin-configs.ts'
import type { PluginSpec } from './plugin-spec.ts'

export function initPlugins(
  pm: EditorView,
  plugins: readonly PluginSpec[],
  configs: PluginConfigs = {},
): void {
  const specs = plugins.map(spec =>
    spec.config(own(configs, spec.getGroupName())).config(own(configs, spec.getName())),
  )
  for (const spec of specs) addSubscriptions(pm.on, spec)
  for (const spec of specs) pm.attachPlugin(spec)
  for (const spec of specs) spec.get(pm)?.init()
}

function addSubscriptions(table: Record<string, unknown>, spec: PluginSpec): void {
  for (const [event, subscription] of Object.entries(spec.getSubscriptions() ?? {})) {
    if (table[event]) {
      throw new RangeError(
        `Plugin subscription \`${event}\` of plugin \`${spec.getName()}\` conflicts.`,
      )
    }
    table[event] = subscription
  }
}

export function attachPlugin(pm: EditorView, spec: PluginSpec): EditorPlugin {
  const name = spec.getName()
  const group = spec.getGroupName()
  if (pm.plugin[name] || (group && pm.plugin[group])) {
    throw new RangeError(
      `Plugin \`${name}\` or plugin group \`${group}\` has already been attached.`,
    )
  }
  const plugin = spec.attach(pm)
  pm.plugin[name] = plugin
  if (group) pm.plugin[group] = plugin
  return plugin
}

export function detachPlugin(pm: EditorView, spec: PluginSpec): void {
  spec.detach(pm)
  delete pm.plugin[spec.getName()]
  delete pm.plugin[spec.getGroupName()]
}
