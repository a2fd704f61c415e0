import type { CellFont } from './cell-fonts.ts'

/** as workbooks store it */
export interface TextRun {
  /** the text */
  readonly tx: string
  /** its font */
  readonly s?: CellFont | null
}

/** A text in parts with fonts of their own; where a part has none, the cell's holds. */
export interface RichCellText {
  /** the parts, in order */
  readonly v: readonly TextRun[]
  getText(): string
}
