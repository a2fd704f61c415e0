import { defineComponent, type PropType } from 'vue'
import { isNumberLike } from '#kit/core/lengths.ts'
import { inject } from '#kit/core/provide.ts'
import { type Responsive, valueAtWidth } from './breakpoint-value.ts'
import './col.css'
import { type FlexValue, flexStyle } from './flex-style.ts'

/** A cell of a grid or a row. */
export const Col = defineComponent({
  name: 'Col',
  mixins: [inject('grid'), inject('row')],
  props: {
    flex: {
      type: [Number, String, Object] as PropType<Responsive<FlexValue>>,
      default: 'none',
    },
  },
  computed: {
    /** Inside a grid the cell is one of the grid, even where a row is nearer. */
    layout(): 'grid' | 'row' | undefined {
      if (this.grid) return 'grid'
      return this.row ? 'row' : undefined
    },
  },
  render() {
    const flex = valueAtWidth(this, this.flex)
    const isSpan = isNumberLike(flex)
    const hasOwnClass = isSpan || flex === 'auto' || flex === 'none'
    return (
      <div
        class={[this.layout && `in-${this.layout}-layout`, 'v-col', hasOwnClass && `v-col-${flex}`]}
        style={isSpan ? { '--v-col-span': flex } : flexStyle(flex)}
      >
        {this.$slots.default?.()}
      </div>
    )
  },
})
