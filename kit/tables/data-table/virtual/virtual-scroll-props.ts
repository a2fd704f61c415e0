import type { PropType } from 'vue'

const height = (rowHeight: number) => ({
  type: [Number, String] as PropType<number | string>,
  default: rowHeight,
})

export const virtualScrollProps = {
  /** Only draws the rows in view, and some on either side. */
  virtualScroll: Boolean,
  /** px: 28 and the line below the row */
  virtualRowHeight: height(29),
  /** px: what a card is taken for until the first ones are measured */
  virtualMobileCardRowHeight: height(272),
  /** The drawn rows change when the view comes this near to their end. */
  updateBufferItemsNum: { type: Number, default: 5 },
  /** How many rows are drawn beyond the view, on either side */
  bufferItemsNum: { type: Number, default: 10 },
  /** Accepted from callers; nothing depends on it. */
  bufferSize: { type: Number, default: 200 },
}
