import { makeManager, makeSymbol, notInstalled } from '../manager.ts'
import { makePlugin } from '../plugin.ts'

/*
 * Defaults of components, set for the whole app (`ConfigManager`) or for what stands below a
 * `ConfigProvider`. Components come in groups; a component may also name a consumer key, so that
 * the icons of toolbars, say, can have settings of their own.
 */

/** Property names with their values, or with functions that take the component and give them. */
export type ConfigSettings = Readonly<Record<string, unknown>>

/**
 * Settings by consumer key; those under "all" are for every component of the group. A reactive
 * reference serves as the record with `value`.
 */
export type ConfigGroup = Readonly<Record<string, { readonly value: ConfigSettings } | undefined>>

export type ConfigGroups = Readonly<Record<string, ConfigGroup | undefined>>

export class ConfigManager {
  props: ConfigGroups

  constructor({ props = {} }: { props?: ConfigGroups } = {}) {
    this.props = props
  }

  /** For components that come later. Those on the page only follow a `value` that is reactive itself. */
  setProps(props: ConfigGroups): void {
    this.props = props
  }
}

export const configSymbol = makeSymbol<ConfigManager>('configManager')

export let useConfigManager = notInstalled<ConfigManager>('ConfigManagerPlugin')

export const ConfigManagerPlugin = makePlugin({}, (app, options?: { props?: ConfigGroups }) => {
  const manager = new ConfigManager(options)
  useConfigManager = makeManager(app, '$configManager', manager, configSymbol)
})

declare module 'vue' {
  interface ComponentCustomProperties {
    $configManager?: ConfigManager
  }
}
