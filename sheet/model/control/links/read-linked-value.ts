/*
 * Evaluates a range as a formula inside the linked workbook and turns the outcome into a record
 * that can be kept without that workbook.
 */
import { asComputing } from '../../../formula/computing.ts'
import { getNumberFormatByHint } from '../../../formula/evaluate/number-format-hint.ts'
import * as errors from '../../../syntax/error-values.ts'
import { getSingleFormulaRange } from '../../../syntax/range-text.ts'
import { type LinkedValue, writeLinkedValue } from '../../workbook/linked-value.ts'
import type { LinkedValueRecord } from '../../workbook/links-json.ts'
import type { Workbook } from '../../workbook/workbook.ts'

/** What formulas get that name a range which doesn't exist */
export const lostValue: LinkedValueRecord = { value: { error: errors.ref.message } }

/** What a linked workbook has in the range, which is named with its sheet. */
export function readLinkedValue(workbook: Workbook, range: string): LinkedValueRecord {
  // Both "A1", which has no sheet name, and "Gone!A1", whose sheet is unknown, end as a reference
  // error.
  const sheetName = getSingleFormulaRange(range)?.shName
  const sheetId = sheetName === undefined ? undefined : workbook.getIdByName(sheetName)
  if (sheetId === undefined) return lostValue
  const computing = asComputing(workbook)
  const item = computing.createBaseFormulaItem()
  // The item is new for this range and gets its number format during the evaluation, so nfId is
  // read afterwards.
  const { error, result } = computing.getFormulaParser().exec(range, { sheetId, item })
  const fc = item.nfId === undefined ? '' : getNumberFormatByHint(workbook, item.nfId)
  // An error takes the place of the result, and an empty format is left out of the record.
  return { value: writeLinkedValue((error ?? result) as LinkedValue), ...(fc && { fc }) }
}
