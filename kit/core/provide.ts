import { defineComponent } from 'vue'
import type { MixinWith } from './mixin.ts'

/** What a component offers its descendants under a key, besides the members that it exposes. */
export interface Provided<Instance = unknown> {
  register(...args: unknown[]): unknown
  unregister(...args: unknown[]): unknown
  readonly instance: Instance
}

/** A member, by name, or under another name than its own. */
export type ExposedMember = string | { readonly expose: string; readonly internal: string }

/**
 * By this mixin a component offers itself to its descendants under `key`. It may bring its own
 * `register` and `unregister`. The exposed members are read once, when the component is created.
 */
export function provide(key: string, exposed: readonly ExposedMember[] = []) {
  return defineComponent({
    provide() {
      const members = exposed.map(member => {
        const { expose, internal } =
          typeof member === 'string' ? { expose: member, internal: member } : member
        return [expose, Reflect.get(this, internal)]
      })
      const { register, unregister } = this
      return { [key]: { register, unregister, instance: this, ...Object.fromEntries(members) } }
    },
    methods: {
      register(..._args: never[]): unknown {
        return undefined
      },
      unregister(..._args: never[]): unknown {
        return undefined
      },
    },
  })
}

/**
 * `register` and `unregister` for the methods of a component that gives itself to its descendants. A
 * descendant calls them with a callback, which gets the component at once.
 */
export const handsItselfOut = {
  register(this: unknown, _descendant: unknown, callback?: (provider: unknown) => void): void {
    callback?.(this)
  },
  unregister(this: unknown, _descendant: unknown, callback?: (provider: unknown) => void): void {
    callback?.(this)
  },
}

/**
 * By this mixin a component has, as a member named `key`, what the nearest ancestor provides under
 * it; nothing without such an ancestor.
 */
export function inject<Key extends string, Offer = Provided>(
  key: Key,
): MixinWith<{ readonly [name in Key]?: Offer }> {
  const mixin = defineComponent({ inject: { [key]: { from: key, default: undefined } } })
  return mixin as unknown as MixinWith<{ readonly [name in Key]?: Offer }>
}
