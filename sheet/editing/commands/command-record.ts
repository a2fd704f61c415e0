import type { CommandRecord } from '../../bridge/data-bridge-base.ts'
import type { SheetRange } from '../../model/range/sheet-range.ts'
import { isRichText } from '../../model/style/rich-text.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'

/*
 * Every change of a workbook is a record: plain data that can be stored, sent and run again. The
 * creators only put their arguments under the record's names.
 */

export type { CommandRecord }

export type RangeInput = SheetRange | RangeJson

/** [row, column, value] */
export type CellEntry<Value = unknown> = readonly [row: number, col: number, value: Value]
/** [row or column, value] */
export type LineEntry<Value = unknown> = readonly [index: number, value: Value]

export function toRangeArray(range: RangeInput): RangeJson {
  return 'toArray' in range ? range.toArray() : range
}

export function toPlainValue(value: unknown): unknown {
  return isRichText(value) ? value.toJSON() : value
}

export function createCompoundCommand(actions: readonly CommandRecord[]): CommandRecord {
  return { cmd: 'compound', actions }
}
