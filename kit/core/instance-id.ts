import { defineComponent } from 'vue'
import type { MixinWith } from './mixin.ts'

let next = 0

/**
 * Gives every instance a number of its own, as text, before it is created. Only on this page no other
 * has it, unlike what `uuid()` of fresh-id.ts gives.
 */
export const uuid = defineComponent({
  beforeCreate() {
    Object.assign(this, { uuid: String(next++) })
  },
}) as unknown as MixinWith<{ readonly uuid: string }>
