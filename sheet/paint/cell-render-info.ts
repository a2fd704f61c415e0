import type { CellBackDesc } from '../cell/cell-back-desc.ts'
import type { CellForeDesc } from '../cell/cell-fore-desc.ts'
import type { SheetBound } from './render-types.ts'

/** A cell that is drawn, and where. */
export interface CellRenderInfo {
  /** None at the edges of a merged cell but its start: they only have lines. */
  foreInfo: CellForeDesc | null
  readonly backInfo: CellBackDesc
  /** From this cell to the end of its merged cell. */
  readonly cellBound: SheetBound
  /** In which the text is aligned: the whole merged cell, also where that begins outside the view. */
  textBound: SheetBound
  /** This cell alone. */
  readonly borderBound: SheetBound
  /** The part that shows, of cells in the first scrolled row and column. */
  readonly clipBound?: SheetBound | undefined
  /** Where the text shows that runs over its neighbours. */
  textClipBound?: SheetBound | undefined
}
