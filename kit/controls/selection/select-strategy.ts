import { isCtrl, isShift } from '#kit/core/dom/keys.ts'

/** What a click on an item does to the selection of a list. */
export const SelectStrategy = {
  /** the item alone is selected */
  select: 'select',
  /** the item is added; no modifier keys stand for this, only callers ask for it */
  'select-keep': 'select-keep',
  /** the item changes its own state, the others stay */
  toggle: 'toggle',
  /** all from the anchor to the item are selected, the others aren't */
  range: 'range',
  /** all from the end of the last range to the item are added */
  'range-keep': 'range-keep',
} as const

export type SelectStrategy = (typeof SelectStrategy)[keyof typeof SelectStrategy]

type ModifiedEvent = Parameters<typeof isShift>[0]

/** By the modifier keys of a press; a caller may take either for held or not. */
export function eventToSelectStrategy(
  event?: ModifiedEvent,
  { isCtrlMode = isCtrl(event), isShiftMode = isShift(event) } = {},
): SelectStrategy {
  if (isShiftMode) return isCtrlMode ? 'range-keep' : 'range'
  return isCtrlMode ? 'toggle' : 'select'
}

export function isSelectOneStrategy(strategy: SelectStrategy): boolean {
  return strategy === 'select' || strategy === 'select-keep'
}

export function isSelectRangeStrategy(strategy: SelectStrategy): boolean {
  return strategy === 'range' || strategy === 'range-keep'
}
