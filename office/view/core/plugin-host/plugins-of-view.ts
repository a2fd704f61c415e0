/*
 * Brings the plugins of a view to life and keeps its plugin table, where a plugin stands under its
 * name and, if it has one, its group. Setting up goes in passes over the whole list: options,
 * events, attaching, `init`.
 */
import { own } from '#common/own.ts'
import type { EditorView } from '../view/editor-view.ts'
import type { EditorPlugin } from './editor-plugin.ts'
import type { PluginConfigs } from './plugin-configs.ts'
import type { PluginSpec } from './plugin-spec.ts'

export function initPlugins(
  view: EditorView,
  plugins: readonly PluginSpec[],
  configs: PluginConfigs = {},
): void {
  // The options under the plugin's name are applied last and so win over those of its group.
  const specs = plugins.map(spec =>
    spec.config(own(configs, spec.getGroupName())).config(own(configs, spec.getName())),
  )
  for (const spec of specs) addSubscriptions(view.on, spec)
  for (const spec of specs) view.attachPlugin(spec)
  // Runs once all are attached, so `init` can reach plugins that come later in the list.
  for (const spec of specs) spec.get(view)?.init()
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

export function attachPlugin(view: EditorView, spec: PluginSpec): EditorPlugin {
  const name = spec.getName()
  const group = spec.getGroupName()
  // Checked before `spec.attach`, so no second plugin is built for a taken name or group.
  if (view.plugin[name] || (group && view.plugin[group])) {
    throw new RangeError(
      `Plugin \`${name}\` or plugin group \`${group}\` has already been attached.`,
    )
  }
  const plugin = spec.attach(view)
  view.plugin[name] = plugin
  if (group) view.plugin[group] = plugin
  return plugin
}

export function detachPlugin(view: EditorView, spec: PluginSpec): void {
  // Has to come before the deletions, because the spec finds the plugin through the table.
  spec.detach(view)
  delete view.plugin[spec.getName()]
  delete view.plugin[spec.getGroupName()]
}
