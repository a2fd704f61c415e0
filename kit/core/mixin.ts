import { type DefineComponent, defineComponent } from 'vue'

/**
 * The type of a mixin whose member names are only known when it is made, such as `getIconConfigValue`
 * of a consumer of "icon". Components that use it see `Members` on themselves.
 */
export type MixinWith<Members, Props = Record<never, never>> = DefineComponent<
  Props,
  Record<never, never>,
  Members
>

/**
 * Tells a mixin of the members that it reads of the components made from it. It adds nothing to them, and
 * nobody checks that they have these members.
 */
export function expects<Members>(): MixinWith<Members> {
  return defineComponent({}) as unknown as MixinWith<Members>
}
