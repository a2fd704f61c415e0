import type { PropType, StyleValue } from 'vue'
import { isNumberLike, isNumberUnit } from '#kit/core/lengths.ts'
import type { Responsive } from './breakpoint-value.ts'

/** A number of the 24 columns, a length that stays exact, or any other CSS flex. */
export type FlexValue = number | string

/** False: none, also where the part of the form would have one by default */
export const flexProp = {
  type: [Number, String, Object, Boolean] as PropType<Responsive<FlexValue> | false>,
  default: undefined,
}

/** Style of a column, or of another part of a form. A plain number only means something to columns. */
export function flexStyle(value: FlexValue | false | undefined): StyleValue {
  if (value === undefined || value === false || isNumberLike(value)) return undefined
  if (!isNumberUnit(value)) return { flex: value }
  return { flex: value, width: value, flexGrow: 0, flexShrink: 0 }
}
