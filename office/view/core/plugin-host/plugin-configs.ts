import { own } from '#common/own.ts'
import type { PluginName, ViewPlugins } from './view-plugins.ts'

/** The options of plugins, by their names or the names of their groups. Only what has options is there. */
export type PluginConfigs = {
  readonly [Name in PluginName as keyof ViewPlugins[Name]['options'] extends never
    ? never
    : Name]?: ViewPlugins[Name]['options']
}

/** Later records win option by option: a plugin in several of them gets the options of all. */
export function mergePluginConfigs(
  ...records: readonly (PluginConfigs | null | undefined)[]
): PluginConfigs | undefined {
  let merged: PluginConfigs | undefined
  for (const record of records) {
    if (!record) continue
    merged = merged ? mergeEntries(merged, record) : record
  }
  return merged
}

function mergeEntries(first: PluginConfigs, second: PluginConfigs): PluginConfigs {
  const merged: Record<string, object | undefined> = { ...first }
  for (const [name, options] of Object.entries(second)) {
    merged[name] = { ...own(merged, name), ...options }
  }
  return merged
}

/** Later options win, except that the plugins' are merged. */
export function mergeConfigs<Config extends { readonly pluginConfigs?: PluginConfigs }>(
  ...configs: readonly (Config | null | undefined)[]
): Partial<Config> {
  let merged: Partial<Config> = {}
  for (const config of configs) {
    if (!config) continue
    const pluginConfigs = mergePluginConfigs(merged.pluginConfigs, config.pluginConfigs)
    merged = { ...merged, ...config, pluginConfigs }
  }
  return merged
}
