import type { DefineComponent } from 'vue'

/**
 * The type of a mixin whose member names are only known when it is made, such as `getIconConfigValue`
 * of a consumer of "icon". Components that use it see `Members` on themselves.
 */
export type MixinWith<Members, Props = Record<never, never>> = DefineComponent<
  Props,
  Record<never, never>,
  Members
>
