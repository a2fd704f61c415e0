import type { FontJson } from '../styles/cell-format.ts'

export type TablePart =
  | 'wholeTable'
  | 'headerRow'
  | 'totalRow'
  | 'firstColumn'
  | 'lastColumn'
  | 'firstRowStripe'
  | 'secondRowStripe'
  | 'firstColumnStripe'
  | 'secondColumnStripe'

/** "#rrggbb" of each line; the last two lie between the part's cells. */
export interface PartLines {
  readonly top?: string | undefined
  readonly right?: string | undefined
  readonly bottom?: string | undefined
  readonly left?: string | undefined
  readonly horizontal?: string | undefined
  readonly vertical?: string | undefined
}

export interface PartLook {
  readonly font?: FontJson
  /** six hex digits */
  readonly fill?: string | undefined
  readonly lines?: PartLines
  /** rows or columns of a stripe, 1 when absent */
  readonly size?: number
}

export type TableStyle = Partial<Record<TablePart, PartLook>>
