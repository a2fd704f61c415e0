import { isFunction } from 'es-toolkit'
import { type ComponentPublicInstance, defineComponent } from 'vue'
import { own } from '#common/own.ts'
import { getAppProperties } from '../app-properties.ts'
import { deepMerge } from '../deep-merge.ts'
import type { ComponentInstance } from '../events/component-instance.ts'
import type { MixinWith } from '../mixin.ts'
import { inject, type Provided } from '../provide.ts'
import type { ConfigGroup, ConfigGroups, ConfigSettings } from './config-manager.ts'
import { providerKey } from './config-provider.ts'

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
