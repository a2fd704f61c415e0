import type { CellValue } from '../../model/cells/cell-model.ts'
import type { HtmlTableFormat } from '../../model/paste/html-table-parser.ts'

/** What the value of a pasted cell is. Apps that paste cells themselves know the numbers; 1 isn't in use. */
export const PasteValueKind = {
  /** A text, read as if somebody typed it */
  Normal: 0,
  /** A formula whose references count from its own cell */
  R1C1: 2,
  /** What a cell holds, as it is */
  SheetValue: 3,
} as const

export type PastedCell =
  | {
      readonly type: typeof PasteValueKind.Normal | typeof PasteValueKind.R1C1
      readonly value: string
    }
  | { readonly type: typeof PasteValueKind.SheetValue; readonly value: CellValue }

/** One entry for each row. Rows may end early and have holes. */
export type PastedRows<Value> = readonly (readonly (Value | null | undefined)[])[]

/** The cells that a clipboard has */
export interface PastedCells {
  readonly data: PastedRows<PastedCell>
  readonly notes?: PastedRows<string>
  /** Addresses of the web */
  readonly links?: PastedRows<string>
  /** How many cells the longest row has */
  readonly width: number
  /** Reads how they look, row by row. Absent for a plain text. */
  readonly readFormat?: () => HtmlTableFormat
}

export function toNormalCell(value: string): PastedCell {
  return { type: PasteValueKind.Normal, value }
}
