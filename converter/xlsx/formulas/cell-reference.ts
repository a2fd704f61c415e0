import { positiveModulo } from '#common/positive-modulo.ts'
import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import type { BlockSize } from '#sheet/model/workbook/snapshot.ts'
import { coordToLabel, type LabelCoord } from '#sheet/syntax/coord-labels.ts'
import { extractSheetName, isSameSheetName } from '#sheet/syntax/labels.ts'

/** A reference of a formula that may be written for other cells. */
export interface CellReference {
  /** Before the cells, with "!", or empty. */
  readonly prefix: string
  /** The ends, or the one cell. */
  readonly parts: readonly LabelCoord[]
  /** A range that is used as one value: it stands for its cell in the formula's own row or column. */
  readonly isReduced: boolean
}

/** How far a cell is from the one that a formula was written for, in rows and columns */
interface Distance {
  readonly down: number
  readonly right: number
}

/**
 * The reference as it reads in the cell at `row` and `col`, which lies `distance` from the one that it was written for.
 * Undefined where a reduced range has no cell in that row or column.
 */
export function writeReference(
  { prefix, parts, isReduced }: CellReference,
  distance: Distance,
  row: number,
  col: number,
): string | undefined {
  const moved = parts.map(part => movePart(part, distance))
  if (moved.some(isOutside)) return '#REF!'
  if (!isReduced) return prefix + moved.map(coordToLabel).join(':')
  const cell = reduceToCell(moved, row, col)
  return cell && prefix + coordToLabel(cell)
}

/**
 * The same reference as it reads in a cell so far from the one that it is written for. Beyond the sheet's last row or
 * column it goes on with the first.
 */
export function wrapReference(reference: CellReference, distance: Distance): CellReference {
  const parts = reference.parts.map(part => {
    const { row, col, ...marks } = movePart(part, distance)
    return {
      ...marks,
      ...(row !== undefined && { row: positiveModulo(row, sheetLimits.rows) }),
      ...(col !== undefined && { col: positiveModulo(col, sheetLimits.cols) }),
    }
  })
  return { ...reference, parts }
}

/** Whether the reference means something else in other cells. */
export function isRelative({ parts }: CellReference): boolean {
  return parts.some(part => hasRelativeRow(part) || hasRelativeCol(part))
}

const hasRelativeRow = ({ row, isRowAbs }: LabelCoord): boolean => row !== undefined && !isRowAbs
const hasRelativeCol = ({ col, isColAbs }: LabelCoord): boolean => col !== undefined && !isColAbs

export function hasSeveralCells(reference: CellReference): boolean {
  const { height, width } = measureReference(reference)
  return height > 1 || width > 1
}

export function measureReference(reference: CellReference): BlockSize {
  const { top, left, bottom, right } = boundsOf(reference)
  return { height: bottom - top + 1, width: right - left + 1 }
}

/** What two ranges have in common; undefined for nothing. Without a prefix they are on the sheet `homeName`. */
export function intersect(
  a: CellReference,
  b: CellReference,
  homeName: string,
): CellReference | undefined {
  const sheetOf = ({ prefix }: CellReference) => (prefix ? extractSheetName(prefix) : homeName)
  if (!isSameSheetName(sheetOf(a), sheetOf(b))) return undefined
  const [from, to] = [boundsOf(a), boundsOf(b)]
  const top = Math.max(from.top, to.top)
  const left = Math.max(from.left, to.left)
  const bottom = Math.min(from.bottom, to.bottom)
  const right = Math.min(from.right, to.right)
  if (top > bottom || left > right) return undefined
  const all = [...a.parts, ...b.parts]
  const fixed = { isRowAbs: !all.some(hasRelativeRow), isColAbs: !all.some(hasRelativeCol) }
  const start = { row: top, col: left, ...fixed }
  const parts =
    top === bottom && left === right ? [start] : [start, { row: bottom, col: right, ...fixed }]
  return { prefix: a.prefix || b.prefix, parts, isReduced: false }
}

function movePart(part: LabelCoord, { down, right }: Distance): LabelCoord {
  return {
    ...part,
    ...(part.row !== undefined && { row: part.row + (part.isRowAbs ? 0 : down) }),
    ...(part.col !== undefined && { col: part.col + (part.isColAbs ? 0 : right) }),
  }
}

function isOutside({ row = 0, col = 0 }: LabelCoord): boolean {
  return row < 0 || col < 0 || row >= sheetLimits.rows || col >= sheetLimits.cols
}

function boundsOf({ parts }: Pick<CellReference, 'parts'>) {
  const rows = parts.flatMap(part => part.row ?? [])
  const cols = parts.flatMap(part => part.col ?? [])
  return {
    top: rows.length ? Math.min(...rows) : 0,
    bottom: rows.length ? Math.max(...rows) : sheetLimits.rows - 1,
    left: cols.length ? Math.min(...cols) : 0,
    right: cols.length ? Math.max(...cols) : sheetLimits.cols - 1,
  }
}

function reduceToCell(
  parts: readonly LabelCoord[],
  row: number,
  col: number,
): LabelCoord | undefined {
  const { top, bottom, left, right } = boundsOf({ parts })
  if (left === right && top <= row && row <= bottom) return { row, col: left }
  if (top === bottom && left <= col && col <= right) return { row: top, col }
  return undefined
}
