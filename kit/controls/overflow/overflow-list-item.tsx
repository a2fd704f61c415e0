import { defineComponent } from 'vue'
import { inject } from '#kit/core/provide.ts'

/** One item of an overflow list. Its owner may also hide it, whether it fits or not. */
export const OverflowListItem = defineComponent({
  name: 'OverflowListItem',
  // Apps may reach the list from an item by this; the item itself needs nothing of it.
  mixins: [inject('overflow-list')],
  data: () => ({ visible: true }),
  methods: {
    hide(): void {
      this.visible = false
    },
    show(): void {
      this.visible = true
    },
  },
  render() {
    return this.visible ? <div class="v-overflow-item">{this.$slots.default?.()}</div> : undefined
  },
})
