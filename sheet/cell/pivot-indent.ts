import type { AlignmentValues } from '../model/style/part-records.ts'
import type { PivotFoldButton } from './pivot-cell-meta.ts'

/** px: one level, and the button that folds it */
const levelWidth = 17
/** px: half the side of that button */
export const foldRadius = 6
/** px that the button keeps from the cell's edges */
const foldMargins = { left: 4, top: 2, bottom: 3 }

interface Indented {
  readonly indent?: number
  /** as cell properties have it */
  readonly foldBtn?: PivotFoldButton
  /** as descriptors have it */
  readonly fold?: object | null
  /** px that the cell's own style asks for */
  readonly textIndent?: number
}

/** How far the text of a cell is moved in, in a pivot table or by its style, px. */
export function pivotIndentWidth(cell: Indented | null | undefined): number {
  if (!cell) return 0
  const { indent = 0, foldBtn = 'None', fold, textIndent = 0 } = cell
  const hasButton = Boolean(fold) || foldBtn !== 'None'
  return hasButton || indent > 0 ? (indent + 1) * levelWidth : textIndent
}

interface Box {
  readonly x: number
  readonly y: number
  readonly height: number
}

/** The middle of a fold button, which stands beside the text, if there is one. The scale is that of the cell's box. */
export function pivotFoldButtonPosition(
  cell: Box,
  indent: number,
  valign: AlignmentValues['valign'],
  textHeight: number,
  scale = 1,
): { x: number; y: number } {
  const x = cell.x + (foldMargins.left + levelWidth * indent + foldRadius) * scale
  if (valign === 'middle') return { x, y: cell.y + cell.height / 2 }
  const half = Math.max(Math.floor(textHeight / 2), foldRadius)
  const y =
    valign === 'bottom'
      ? cell.y + cell.height - (foldMargins.bottom + half) * scale
      : cell.y + (foldMargins.top + half) * scale
  return { x, y }
}
