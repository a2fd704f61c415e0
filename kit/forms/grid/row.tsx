/*
 * Draws a flex line for columns, with alignment and wrapping as classes and the gaps as custom
 * properties. Responsive props are resolved during rendering, so the row follows the viewport's
 * width. It provides itself as `row`, which a `Col` heeds for its class only if no grid is above
 * it.
 */
import { defineComponent, type PropType } from 'vue'
import { provide } from '#kit/core/provide.ts'
import { type Responsive, valueAtWidth } from './breakpoint-value.ts'
import { type Gap, splitGap } from './gap.ts'
import '#kit/core/flex-alignment.css'
import './row.css'

const places = ['start', 'end', 'baseline', 'center', 'stretch'] as const

export type Place = (typeof places)[number]

const place = {
  type: [String, Object] as PropType<Responsive<Place>>,
  default: 'start',
  // Values per breakpoint pass unchecked, as only a plain text is compared with the list. Vue
  // merely warns about a refused value, in development, and still renders with it.
  validator: (value: unknown) =>
    typeof value !== 'string' || (places as readonly string[]).includes(value),
} as const

/** Columns (`Col`) side by side. */
export const Row = defineComponent({
  name: 'Row',
  mixins: [provide('row')],
  props: {
    align: place,
    justify: place,
    /** One value, or that between columns and that between wrapped lines. */
    gap: [Number, String, Array, Object] as PropType<Responsive<Gap>>,
    flexWrap: { type: [Boolean, Object] as PropType<Responsive<boolean>>, default: false },
  },
  render() {
    // Undefined if no breakpoint's value fits; the class is then left out, not replaced by the one
    // for `start`.
    const align = valueAtWidth(this, this.align)
    const justify = valueAtWidth(this, this.justify)
    const [horizontalGap, verticalGap] = splitGap(valueAtWidth(this, this.gap))
    return (
      <div
        class={[
          'v-row',
          { wrap: valueAtWidth(this, this.flexWrap) },
          align && `align-${align}`,
          justify && `justify-content-${justify}`,
        ]}
        style={{
          '--v-row-horizontal-gap': horizontalGap,
          '--v-row-vertical-gap': verticalGap,
        }}
      >
        {this.$slots.default?.()}
      </div>
    )
  },
})
