import { cellBorder, cellPadding } from '#common/text/engine-measures.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readPx } from '../property-values.ts'
import type { Border, CellBorders } from '../styles/borders.ts'

/** px between a cell's edges and its text */
export interface Margins {
  readonly top: number
  readonly right: number
  readonly bottom: number
  readonly left: number
}

/** px of the line around a cell that the engine takes from each side of its text; office programs don't */
const engineBorder = cellBorder / 2

/** px; none of a real table is wider. */
const widestMargin = 200
/** px that the usual margins of office programs are wider than the engine's, at most */
const hair = 2

/** what cells keep free that say nothing of it */
const engineMargins: Margins = { top: 0, right: cellPadding, bottom: 0, left: cellPadding }

/** Adds what a table or cell says (`w:tblCellMar`, `w:tcMar`) to what holds without it. */
export function readMargins(element: XmlElement | undefined, below?: Margins): Margins | undefined {
  if (!element) return below
  const side = (name: string, other: string, usual: number): number => {
    const margin = childElement(element, name) ?? childElement(element, other)
    const length = readPx(margin?.attributes['w:w'])
    return length === undefined ? usual : Math.min(Math.max(length, 0), widestMargin)
  }
  const { top, right, bottom, left } = below ?? engineMargins
  return {
    top: side('w:top', 'w:top', top),
    right: side('w:right', 'w:end', right),
    bottom: side('w:bottom', 'w:bottom', bottom),
    left: side('w:left', 'w:start', left),
  }
}

/** The text of a row's cells begins below the widest margin that any of them has above. */
export function lowerTop(margins: Margins | undefined, top: number): Margins | undefined {
  return top > (margins?.top ?? 0) ? { ...(margins ?? engineMargins), top } : margins
}

export function addBelow(margins: Margins | undefined, space: number): Margins | undefined {
  if (space <= 0) return margins
  const { bottom, ...others } = margins ?? engineMargins
  return { ...others, bottom: bottom + space }
}

/**
 * The margins of a cell where cells stand apart. The engine's cells have no space between them and share their borders, so
 * the margins are wider by the space, and above and below also by the cell's own border. Double borders hold both already.
 */
export function addSpacing(
  { top, right, bottom, left }: Margins = engineMargins,
  spacing: number,
  edges: CellBorders,
): Margins {
  const roomAt = (line: Border | undefined) =>
    line?.style === 'double' ? 0 : spacing + (line?.width ?? 0) / 2
  return {
    top: top + roomAt(edges.top),
    right: right + spacing,
    bottom: bottom + roomAt(edges.bottom),
    left: left + spacing,
  }
}

/**
 * What text has to keep free beyond the engine's own margins. Undefined for the usual ones of office programs, which are
 * wider by no more than a `hair`. Narrower ones count in full: the longest word of a column may need every pixel.
 */
export function additionalMargins(margins: Margins | undefined): Margins | undefined {
  if (!margins) return undefined
  const besides = (side: 'left' | 'right'): number => {
    const extra = margins[side] - engineMargins[side]
    if (extra < 0) return extra - engineBorder
    return extra < hair ? 0 : extra
  }
  const { top, bottom } = margins
  const additional = { top, right: besides('right'), bottom, left: besides('left') }
  return Object.values(additional).some(length => length !== 0) ? additional : undefined
}

/** px that letters keep from the line at a cell's side, however narrow the margin is */
const leastGap = 1

/**
 * px that text moves away from the border at the side where it begins. It stays as wide: only long lines reach the other
 * border, and they need all the room.
 */
export function gapsToLines(
  { left, right }: Margins = engineMargins,
  edges: CellBorders,
): Pick<Margins, 'left' | 'right'> {
  const gapTo = (line: Border | undefined, margin: number) =>
    line?.width ? Math.max(0, leastGap + engineBorder - margin) : 0
  return { left: gapTo(edges.left, left), right: gapTo(edges.right, right) }
}

/** px of a cell's width that its text doesn't get */
export function sideRoom(margins: Margins | undefined): number {
  const additional = additionalMargins(margins)
  return 2 * cellPadding + (additional?.left ?? 0) + (additional?.right ?? 0)
}
