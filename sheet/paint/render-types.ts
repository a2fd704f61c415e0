import type { Bound, SheetPx } from '../grid/geometry.ts'
import type { Axis } from '../range/coord.ts'
import type { SheetRange } from '../range/sheet-range.ts'

export type SheetBound = Bound<SheetPx>

/** The viewer's workbooks are looked at as "history", where filters have no buttons. */
export type RenderMode = 'normal' | 'history' | 'print'

export interface RenderOptions {
  /** Without it, only the cells are drawn. */
  readonly includeHeader?: boolean
  /** null for no lines between cells; headers have theirs anyway */
  readonly gridColor?: string | null
  readonly isFilterView?: boolean
  /** "normal" by default */
  readonly mode?: RenderMode
  /**
   * Place of the last frozen row in the list of rows; -1 when all frozen rows are hidden, false when none are
   * frozen.
   */
  readonly fixedRowIndex?: number | false
  readonly fixedColIndex?: number | false
  /** Size of the bands that show groups. Without it all lines of the sheet are asked for their groups. */
  readonly bandWidth?: SheetPx
  readonly bandHeight?: SheetPx
  /** Where the cells begin. */
  readonly startX?: SheetPx
  readonly startY?: SheetPx
  /** How far the first scrolled column lies under what stands before it: 0 or negative. */
  readonly bottomRightOffsetX?: SheetPx
  readonly bottomRightOffsetY?: SheetPx
  /** The size of all lines from the first to the last. Without it they are added up, which is slow for many. */
  readonly measureLines?: (axis: Axis, first: number, last: number) => SheetPx
}

/** One of the areas that a person selected. */
export interface SelectedArea {
  readonly cellRange?: SheetRange | null
}

/** Where a header would be, and the part of it that shows. Mostly they are the same record. */
export interface HeaderBound {
  readonly cellBound: SheetBound
  readonly clipBound: SheetBound
}

export interface PaneBounds {
  readonly topLeft: SheetBound
  readonly topRight: SheetBound
  readonly bottomLeft: SheetBound
  readonly bottomRight: SheetBound
}

/** The height that a text asks of its row. */
export interface MeasuredHeight {
  readonly row: number
  readonly col: number
  readonly height: number
}
