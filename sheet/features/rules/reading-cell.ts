import type { Axis, Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { fromR1C1ToA1, getFormulaBound } from '../../syntax/r1c1.ts'
import { lostReference } from '../../syntax/rewrite-references.ts'
import type { RelativeTexts } from './relative-texts.ts'

/** The cells of a rule, as far as its formulas are concerned */
export interface RuleCells {
  readonly ranges: readonly SheetRange[]
  /** The cell for which the formulas are written. */
  getRefCell(): Coord
  /** The cell that is the reference cell after a removal, as it stands before. None where no cell stays. */
  findRemovalAnchor(axis: Axis, index: number, count: number): Coord | undefined
}

/**
 * The cell from which formulas are read while they change: the reference cell, or where the formulas leave the sheet for
 * that one, the next for which they don't. Written for the former they would be lost for all cells. `margin` counts lines
 * at the sheet's start that they mustn't read.
 */
export function findReadingCell(
  texts: RelativeTexts,
  rule: RuleCells,
  stays: (cell: Coord) => boolean = () => true,
  margin: Partial<Coord> = {},
): Coord {
  const { row = 0, col = 0 } = getFormulaBound(Object.values(texts), true)
  const reach = { row: row + (margin.row ?? 0), col: col + (margin.col ?? 0) }
  const first = rule.getRefCell()
  if (first.row >= reach.row && first.col >= reach.col) return first
  const cells = rule.ranges.flatMap(range => {
    const corner = range.getTopLeftCorner()
    const cell = { row: Math.max(corner.row, reach.row), col: Math.max(corner.col, reach.col) }
    return range.includes(cell) ? [cell] : []
  })
  // Where no cell of the rule reads them, they are kept as a cell further on would, for the rule
  // may come back.
  return (
    cells.find(stays) ??
    cells[0] ?? { row: Math.max(first.row, reach.row), col: Math.max(first.col, reach.col) }
  )
}

/** Lines of the rule's own sheet came or, with a negative delta, went. */
export interface LineChange {
  readonly axis: Axis
  readonly index: number
  readonly delta: number
  /** What that makes of a formula */
  readonly follow: (text: string) => string
}

/** As `findReadingCell`, but a cell that stays when lines go. `former` is the one that they would be read from else. */
export function findStayingCell(
  texts: RelativeTexts,
  rule: RuleCells,
  change: LineChange,
): { readonly former: Coord; readonly staying: Coord | undefined } {
  const { axis, index, delta } = change
  const isRemoved = (cell: Coord) => index <= cell[axis] && cell[axis] < index - delta
  const former = findReadingCell(texts, rule, cell => !isRemoved(cell))
  const staying = isRemoved(former) ? findNextCell(former, rule, change) : former
  return { former, staying }
}

/** Which cell the formulas are written for when lines go, and with them the one that read them. */
function findNextCell(
  reading: Coord,
  rule: RuleCells,
  { axis, index, delta }: LineChange,
): Coord | undefined {
  const next = { ...reading, [axis]: index - delta }
  const isNextOwn = rule.ranges.some(range => range.includes(next))
  // The rule's first cell may stay and yet be one that can't read them.
  const first = rule.getRefCell()[axis]
  const staysFirst = first < index || index - delta <= first
  return isNextOwn && staysFirst ? next : rule.findRemovalAnchor(axis, index, -delta)
}

/**
 * A cell whose formulas lose nothing with the first lines of the sheet. With these may go what the rule's first cell
 * reads, while the others still have theirs. Undefined where all lose something.
 */
export function findUnharmedCell(
  texts: RelativeTexts,
  rule: RuleCells,
  staying: Coord,
  { axis, delta, follow }: LineChange,
): Coord | undefined {
  if (!losesCells(texts, follow, staying)) return staying
  if (rule.getRefCell()[axis] < -delta) return undefined
  const further = findReadingCell(texts, rule, () => true, { [axis]: -delta })
  return losesCells(texts, follow, further) ? undefined : further
}

function losesCells(
  texts: RelativeTexts,
  follow: (text: string) => string,
  { row, col }: Coord,
): boolean {
  return Object.values(texts).some(text => {
    const written = fromR1C1ToA1(text, row, col)
    return !written.includes(lostReference) && follow(written).includes(lostReference)
  })
}
