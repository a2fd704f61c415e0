import type { ComponentInternalInstance } from 'vue'

/** A component's `this`, its proxy or a template reference to it: they share the same `$`. */
export interface ComponentInstance {
  readonly $: ComponentInternalInstance
}
