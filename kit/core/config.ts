import { type ComponentPublicInstance, defineComponent, type PropType } from 'vue'
import { own } from '#common/own.ts'
import { getAppProperties } from './app-properties.ts'
import { deepMerge } from './deep-merge.ts'
import type { ComponentInstance } from './events/component-instance.ts'
import { makeManager, makeSymbol, notInstalled } from './manager.ts'
import type { MixinWith } from './mixin.ts'
import { makePlugin } from './plugin.ts'
import { inject, type Provided, provide } from './provide.ts'
import { isFunction } from './values.ts'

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

const groupProp = () => ({ type: Object as PropType<ConfigGroup>, default: () => ({}) })

/** One property for each group of components */
export const configProps = {
  icon: groupProp(),
  hasPopupContainer: groupProp(),
  window: groupProp(),
  tabs: groupProp(),
  dataTable: groupProp(),
  alertBar: groupProp(),
  popup: groupProp(),
  datePickerMenu: groupProp(),
  tableHeaderCell: groupProp(),
  messageBoxWindow: groupProp(),
  panel: groupProp(),
  wizard: groupProp(),
  button: groupProp(),
}

const providerKey = 'config-provider'

/** Configures the components in its slot. It draws nothing of its own. */
export const ConfigProvider = defineComponent({
  name: 'ConfigProvider',
  mixins: [provide(providerKey)],
  inheritAttrs: false,
  props: configProps,
  render() {
    return this.$slots.default?.()
  },
})

/** Most apps configure nothing: then no component of theirs merges anything. */
const nothingConfigured: ConfigSettings = Object.freeze({})

type ConsumerProps<Name extends string> = {
  readonly [key in `configConsumer${Name}`]?: string
} & {
  readonly [key in `disable${Name}ConfigOverride`]?: Readonly<Record<string, unknown>>
}

type ConsumerMembers<Name extends string> = {
  readonly syntax: string
} & {
  readonly [key in `innerConfigConsumer${Name}`]: string | undefined
} & {
  readonly [key in
    | `componentProviderConfigValue${Name}`
    | `managerProviderConfigValue${Name}`
    | `config${Name}Value`]: ConfigSettings
} & {
  // The settings of a group are as varied as the properties that they stand in for.
  // biome-ignore lint/suspicious/noExplicitAny: see above
  readonly [key in `get${Name}ConfigValue`]: (property: string, fallback?: unknown) => any
}

/**
 * Makes a component a consumer of a configuration group. Its `get…ConfigValue` gives the configured
 * value of a property, else the fallback, which is the component's own property by default. `Name`,
 * in upper camel case, tells these members from those of another group on the same component.
 */
export function useConfigConsumer<Group extends string, Name extends string = Capitalize<Group>>(
  group: Group,
  name: Name = (group.charAt(0).toUpperCase() + group.slice(1)) as Name,
): MixinWith<ConsumerMembers<Name>, ConsumerProps<Name>> {
  const keyProp = `configConsumer${name}`
  const ownOnlyProp = `disable${name}ConfigOverride`
  const innerKey = `innerConfigConsumer${name}`
  const fromProvider = `componentProviderConfigValue${name}`
  const fromManager = `managerProviderConfigValue${name}`
  const resolved = `config${name}Value`

  const mixin = defineComponent({
    mixins: [inject<typeof providerKey, Provided<ComponentPublicInstance>>(providerKey)],
    props: {
      [keyProp]: { type: String, default: undefined },
      /** Its members name the properties that no configuration may override. */
      [ownOnlyProp]: { type: Object, default: () => ({}) },
    },
    // For apps: which group the component asks
    data: () => ({ syntax: name }),
    computed: {
      [innerKey](this: Consumer) {
        return this[keyProp]
      },
      [fromProvider](this: Consumer) {
        const groups = this[providerKey]?.instance.$props as ConfigGroups | undefined
        return settingsOf(groups?.[group], this[innerKey])
      },
      [fromManager](this: Consumer) {
        const groups = getAppProperties(this).$configManager?.props
        return settingsOf(groups?.[group], this[innerKey])
      },
      [resolved](this: Consumer) {
        return mergeSettings(this[fromManager], this[fromProvider])
      },
    },
    methods: {
      [`get${name}ConfigValue`](this: Consumer, property: string, fallback = this[property]) {
        if (own(this[ownOnlyProp] ?? {}, property)) return this[property]
        const setting = own(this[resolved], property)
        return (isFunction(setting) ? setting(this) : setting) ?? fallback
      },
    },
  })
  // Its own type knows none of the members by name.
  return mixin as never
}

/** A component as the consumer mixin sees it: its members have names that only the mixin knows. */
type Consumer = ComponentInstance & {
  readonly [providerKey]?: Provided<ComponentPublicInstance>
  // biome-ignore lint/suspicious/noExplicitAny: see above
  readonly [member: string]: any
}

/** What a group sets for every component, with what it sets for this consumer key over it. */
function settingsOf(group: ConfigGroup | undefined, consumer: string | undefined): ConfigSettings {
  if (!group) return nothingConfigured
  return mergeSettings(entryOf(group, 'all'), consumer ? entryOf(group, consumer) : undefined)
}

function entryOf(group: ConfigGroup, key: string): ConfigSettings | undefined {
  // Read first: on a reactive group only this notices an entry that is added later.
  const entry = group[key]
  return Object.hasOwn(group, key) ? entry?.value : undefined
}

/** Never changes what it is given. */
function mergeSettings(base?: ConfigSettings, over?: ConfigSettings): ConfigSettings {
  if (!over || over === nothingConfigured) return base ?? nothingConfigured
  return deepMerge<Record<string, unknown>>({}, base, over)
}

declare module 'vue' {
  interface ComponentCustomProperties {
    $configManager?: ConfigManager
  }
}
