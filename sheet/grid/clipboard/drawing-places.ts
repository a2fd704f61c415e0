import { isOneCell } from '../../model/cells/merged-cell.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { DrawingBox } from '../view/drawing-positions.ts'

/** Pictures and charts that touch each other, as one picture for other programs. */
export interface CopiedDrawing {
  /** The cells that it covers. */
  readonly range: SheetRange
  readonly box: DrawingBox
  readonly markup: string
}

/** Cells that are one in the copy, as drawings stand there. */
export interface DrawingPlace {
  readonly range: SheetRange
  readonly markup: string
}

export interface DrawingPlaces {
  readonly inside: readonly DrawingPlace[]
  /** Markup for before and after the table. */
  readonly above: string
  readonly below: string
}

interface Place {
  readonly range: SheetRange
  readonly drawings: readonly CopiedDrawing[]
}

/** Cells under a drawing that are searched for texts. A large chart covers some hundred. */
const mostCovered = 10_000

/**
 * Drawings keep their place in the copied cells where these say nothing, and so do those in a
 * single cell. Titles and logos above all texts come before the table. The others cover texts in
 * the sheet, or reach out of the copied cells, which no table can show: they come behind it.
 */
export function placeDrawings(
  sheet: Sheet,
  copied: SheetRange,
  drawings: readonly CopiedDrawing[],
): DrawingPlaces {
  if (drawings.length === 0) return { inside: [], above: '', below: '' }
  const firstRow = findFirstTextRow(sheet, copied)
  const inside: DrawingPlace[] = []
  const above: CopiedDrawing[] = []
  const below: CopiedDrawing[] = []
  for (const { range, drawings: own } of joinPlaces(drawings)) {
    if (copied.includesRange(range) && (isOneCell(sheet, range) || isFree(sheet, range))) {
      inside.push({ range, markup: writeLines(own).join('<br>') })
    } else {
      const isTitle = range.to.row < firstRow && range.from.col <= copied.to.col
      ;(isTitle ? above : below).push(...own)
    }
  }
  const direction = sheet.isRtl() ? ' dir="rtl"' : ''
  const writeAll = (others: readonly CopiedDrawing[]) =>
    writeLines([...others].sort(fromTop))
      .map(line => `<p${direction}>${line}</p>`)
      .join('')
  return { inside, above: writeAll(above), below: writeAll(below) }
}

/** 0 where there is no text: no drawing then counts as a title above it. */
function findFirstTextRow(sheet: Sheet, copied: SheetRange): number {
  let first = 0
  copied.forAll((row, col) => {
    const isFound = Boolean(sheet.renderCache?.readCellText(row, col))
    if (isFound) first = row
    return !isFound
  })
  return first
}

/**
 * What is copied of whole columns ends with the last that has a text. Drawings that stand beside the rows, in
 * the next column, belong to it too.
 */
export function withDrawnColumn(
  sheet: Sheet,
  copied: SheetRange,
  drawings: readonly CopiedDrawing[],
): SheetRange {
  const next = copied.to.col + 1
  const isInRow = ({ range }: CopiedDrawing) =>
    range.from.col === next && range.from.row <= copied.to.row && isOneCell(sheet, range)
  if (!drawings.some(isInRow)) return copied
  const wider = copied.clone()
  wider.to.col = next
  return wider
}

/** Drawings beside each other may share the cells between them. */
function joinPlaces(drawings: readonly CopiedDrawing[]): Place[] {
  let places: Place[] = []
  for (const drawing of drawings) {
    const range = drawing.range.clone()
    const own = [drawing]
    // The range grows with each place that it takes in, and may then reach others.
    for (let shared = places; shared.length > 0; ) {
      shared = places.filter(place => place.range.overlaps(range))
      for (const place of shared) {
        range.expandByRange(place.range)
        own.push(...place.drawings)
      }
      places = places.filter(place => !shared.includes(place))
    }
    places.push({ range, drawings: own.sort(fromTop) })
  }
  return places
}

function isFree(sheet: Sheet, range: SheetRange): boolean {
  if (range.getHeight() * range.getWidth() > mostCovered) return false
  const merged = sheet.getMergePlugin()?.getOverlap(range) ?? []
  if (!merged.every(cells => range.includesRange(cells))) return false
  const isEmpty = (row: number, col: number) => !sheet.renderCache?.readCellText(row, col)
  return range.forAll(isEmpty) !== false
}

const fromTop = (one: CopiedDrawing, other: CopiedDrawing): number => one.box.top - other.box.top

/** What begins beside the upper half of another one stands beside it in the copy. */
function writeLines(drawings: readonly CopiedDrawing[]): string[] {
  const lines: CopiedDrawing[][] = []
  for (const drawing of drawings) {
    const first = lines.at(-1)?.[0]?.box
    if (first && drawing.box.top < (first.top + first.bottom) / 2) lines.at(-1)!.push(drawing)
    else lines.push([drawing])
  }
  return lines.map(line =>
    line
      .sort((one, other) => one.box.left - other.box.left)
      .map(({ markup }) => markup)
      .join(' '),
  )
}
