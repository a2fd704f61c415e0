import type { PropType, StyleValue } from 'vue'
import type { ComponentInstance } from '#kit/core/events/component-instance.ts'
import { isNumberLike, isNumberUnit } from '#kit/core/lengths.ts'
import { type Responsive, valueAtWidth } from './breakpoint-value.ts'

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

/** The method of form items, and of rows of them, by which they lay out their parts */
export const laysOutParts = {
  getFlexStyle(
    this: ComponentInstance,
    flex: Responsive<FlexValue> | false | undefined,
  ): StyleValue {
    return flexStyle(flex !== false && valueAtWidth(this, flex))
  },
}
