/**
 * The grid counts pixels in four ways, and mixing them up puts things in the wrong place:
 * - layout offsets: CSS px at the current zoom from the corner of the unscrolled grid, headers included
 * - view coordinates: CSS px inside the canvas, scrolled, mirrored in right-to-left sheets
 * - sheet pixels: px at zoom 1 inside the canvas, in which cells are painted
 * - drawing offsets: px at zoom 1 from the first cell, in which pictures and charts are stored
 */
declare const space: unique symbol
type Pixels<Space extends string> = number & { readonly [space]?: Space }

export type LayoutPx = Pixels<'layout'>
export type ViewPx = Pixels<'view'>
export type SheetPx = Pixels<'sheet'>
export type DrawingPx = Pixels<'drawing'>

export interface Bound<Px extends number = number> {
  readonly x: Px
  readonly y: Px
  readonly width: Px
  readonly height: Px
}

export interface ScrollPlace {
  readonly top: number
  readonly left: number
}

/** The row of the column headers, and the column of the row headers. Those of cells count from 0. */
export const headerIndex = -1
/** The row or column beyond the headers, with the buttons that fold groups. */
export const outlineIndex = -2

/** Whether the place is among the buttons that fold groups of rows and columns. */
export function isInOutline({ row, col }: { readonly row: number; readonly col: number }): boolean {
  return Math.min(row, col) <= outlineIndex
}
