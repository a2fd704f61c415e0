/*
 * Brings ranges and cell values into the plain form that records hold, so that makers of commands
 * can take live objects, too.
 */
import { isRichText } from '../../model/style/rich-text.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { CommandRecord } from './command-map.ts'

export type { CellEntry, CommandRecord, LineEntry } from './command-map.ts'

export type RangeInput = SheetRange | RangeJson

/**
 * Goes by the `toArray` method alone: a range without one is given back itself, not copied.
 */
export function toRangeArray(range: RangeInput): RangeJson {
  return 'toArray' in range ? range.toArray() : range
}

export function toPlainValue(value: unknown): unknown {
  return isRichText(value) ? value.toJSON() : value
}

export function createCompoundCommand(actions: readonly CommandRecord[]): CommandRecord {
  return { cmd: 'compound', actions }
}
