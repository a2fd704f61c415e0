import type { PivotValue } from '../pivot-json.ts'

/** What a cell of a table shows. `PivotCellDescriber` says how it looks and what can be done with it. */
export interface ResultCell {
  readonly value: PivotValue['value']
  /** A number format's code, null for none. */
  readonly numFmt: string | null
}

export const emptyCell: ResultCell = { value: null, numFmt: null }
