import type { Sheet } from '../model/cells/sheet.ts'
import { SheetRange } from '../range/sheet-range.ts'
import type { RenderedLines } from './rendered-lines.ts'

/**
 * A merged cell of which something is drawn. `startRow` and the like are its lines in the sheet; those named "Index"
 * are their places among the drawn lines, which everything else here calls places.
 */
export interface MergedCellInfo {
  readonly startRow: number
  readonly startCol: number
  readonly endRow: number
  readonly endCol: number
  readonly startRowIndex: number
  readonly startColIndex: number
  readonly endRowIndex: number
  readonly endColIndex: number
}

/** Finds the merged cell that a drawn cell belongs to. */
export class MergedAreas {
  readonly #colCount: number
  /** By place, row after row; absent where no cell is merged. */
  readonly #areas: (MergedCellInfo | undefined)[] | undefined

  constructor(sheet: Sheet, rows: RenderedLines, cols: RenderedLines) {
    this.#colCount = cols.count
    const found = findMergedRanges(sheet, listParts(rows), listParts(cols))
    if (found.size > 0) this.#areas = new Array(rows.count * cols.count).fill(undefined)
    for (const range of found) this.#add(range, rows, cols)
  }

  get isEmpty(): boolean {
    return !this.#areas
  }

  at(rowPlace: number, colPlace: number): MergedCellInfo | null {
    return this.atIndex(rowPlace * this.#colCount + colPlace)
  }

  /** `index` counts all drawn cells, row after row. */
  atIndex(index: number): MergedCellInfo | null {
    return this.#areas?.[index] ?? null
  }

  #add(range: SheetRange, rows: RenderedLines, cols: RenderedLines): void {
    const area = placeMerged(range, rows, cols)
    const { startRowIndex, startColIndex, endRowIndex, endColIndex } = area
    for (let row = startRowIndex; row <= endRowIndex; row++) {
      const first = row * this.#colCount
      this.#areas!.fill(area, first + startColIndex, first + endColIndex + 1)
    }
  }
}

/** Where no row (or column) of the merged cell is drawn, its end comes before its start. */
export function placeMerged(
  range: SheetRange,
  rows: RenderedLines,
  cols: RenderedLines,
): MergedCellInfo {
  const [startRow, startCol, endRow, endCol] = range.toArray()
  return {
    startRow,
    startCol,
    endRow,
    endCol,
    startRowIndex: rows.placeFrom(startRow),
    startColIndex: cols.placeFrom(startCol),
    endRowIndex: rows.placeUpTo(endRow),
    endColIndex: cols.placeUpTo(endCol),
  }
}

type LinePart = readonly [first: number, last: number]

export function findMergedRanges(
  sheet: Sheet,
  rowParts: readonly LinePart[],
  colParts: readonly LinePart[],
): Set<SheetRange> {
  const found = new Set<SheetRange>()
  const merges = sheet.getMergePlugin()
  if (!merges) return found
  for (const [top, bottom] of rowParts) {
    for (const [left, right] of colParts) {
      for (const range of merges.getOverlap(new SheetRange(top, left, bottom, right))) {
        found.add(range)
      }
    }
  }
  return found
}

/** The frozen lines and the scrolled ones, apart: between them may lie far more lines than are drawn. */
export function listParts({ indices, fixedCount }: RenderedLines): LinePart[] {
  const parts: LinePart[] = []
  if (fixedCount > 0) parts.push([indices[0]!, indices[fixedCount - 1]!])
  if (indices.length > fixedCount) parts.push([indices[fixedCount]!, indices.at(-1)!])
  return parts
}

/** The cell at which the area's text and fill are drawn. */
export function isMergedStart(area: MergedCellInfo, rowPlace: number, colPlace: number): boolean {
  return rowPlace === area.startRowIndex && colPlace === area.startColIndex
}

export function isMergedEdge(area: MergedCellInfo, rowPlace: number, colPlace: number): boolean {
  return (
    rowPlace === area.startRowIndex ||
    rowPlace === area.endRowIndex ||
    colPlace === area.startColIndex ||
    colPlace === area.endColIndex
  )
}
