import { isEmptyValue } from '../../shared/empty-value.ts'
import { isRichText } from '../style/rich-text.ts'

/** A cell's value before and after. Hooks find more members behind these four while a typed value is checked. */
export type ChangeRow = [row: number, col: number, old: unknown, now: unknown, ...rest: unknown[]]

export type ValueChange = Readonly<ChangeRow>

/** The number 1 and the text "1" differ; nothing and the empty text don't. */
export function isValueChanged(a: unknown, b: unknown): boolean {
  if (a === b || (isEmptyValue(a) && isEmptyValue(b))) return false
  return !(isRichText(a) && isRichText(b) && a.equals(b))
}

export function isChangeEffective(change: ValueChange): boolean {
  return isValueChanged(change[2], change[3])
}
