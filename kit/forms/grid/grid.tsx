/*
 * Draws an element whose layout is handed to the stylesheet as custom properties. While rendering,
 * each responsive prop is reduced to the value for the viewport's width, which also makes the grid
 * render again when that width changes what holds. It provides itself as `grid`, by which a `Col`
 * further down picks its layout class.
 */
import { defineComponent, type PropType } from 'vue'
import { provide } from '#kit/core/provide.ts'
import { type Responsive, valueAtWidth } from './breakpoint-value.ts'
import { type Gap, splitGap } from './gap.ts'
import './grid.css'

/** Equal columns, 24 unless told otherwise, on which cells (`Col`) span. */
export const Grid = defineComponent({
  name: 'Grid',
  mixins: [provide('grid')],
  props: {
    /** One value, or that between columns and that between rows. */
    gap: [Number, String, Array, Object] as PropType<Responsive<Gap>>,
    columns: {
      type: [Number, String, Object] as PropType<Responsive<number | string>>,
      default: 24,
    },
    rows: { type: [Number, String, Object] as PropType<Responsive<number | string>>, default: 1 },
    /** The size of each column, or all of them one by one. */
    gridTemplateColumns: {
      type: [String, Array, Object] as PropType<Responsive<string | readonly string[]>>,
      default: '1fr',
    },
    gridTemplateRows: { type: [String, Object] as PropType<Responsive<string>>, default: '1fr' },
    align: { type: [String, Object] as PropType<Responsive<string>>, default: 'start' },
    justify: { type: [String, Object] as PropType<Responsive<string>>, default: 'start' },
  },
  render() {
    const [columnGap, rowGap] = splitGap(valueAtWidth(this, this.gap))
    // The counts are properties of their own, and the templates refer to them through `var()`.
    // Where no breakpoint's value fits, the value is undefined and Vue leaves that property unset.
    const style = {
      '--v-grid-col-gap': columnGap,
      '--v-grid-row-gap': rowGap,
      '--v-grid-columns': valueAtWidth(this, this.columns),
      '--v-grid-rows': valueAtWidth(this, this.rows),
      '--grid-template-columns': tracks(
        'var(--v-grid-columns)',
        valueAtWidth(this, this.gridTemplateColumns),
      ),
      '--grid-template-rows': tracks(
        'var(--v-grid-rows)',
        valueAtWidth(this, this.gridTemplateRows),
      ),
      '--grid-align': valueAtWidth(this, this.align),
      '--grid-justify': valueAtWidth(this, this.justify),
    }
    return (
      <div class="v-grid" style={style}>
        {this.$slots.default?.()}
      </div>
    )
  },
})

/**
 * A list is taken as the complete set of tracks and ignores the count: ['100px', '1fr'] becomes
 * "100px 1fr", even with 24 columns.
 */
function tracks(count: string, size: string | readonly string[] | undefined): string | undefined {
  if (size === undefined) return undefined
  if (typeof size !== 'string') return size.join(' ')
  // Cells wider than the grid may still shrink.
  const track = size === 'max-content' ? 'minmax(0, max-content)' : size
  // The default size gives "repeat(var(--v-grid-columns), 1fr)". A text with several sizes is
  // repeated as a whole, so "100px 1fr" with a count of 24 makes 48 tracks.
  return `repeat(${count}, ${track})`
}
