import type { Axis } from '../../range/coord.ts'
import type { Span } from '../../range/span.ts'

/** A sheet that knows which of its rows and columns are hidden. */
interface SheetWithLines {
  countLines(axis: Axis): number
  isHiddenLine(axis: Axis, line: number): boolean
}

/** The first line that isn't hidden, from `index` on: forwards for a `direction` of 1, backwards for -1. */
export function findShownLine(
  sheet: SheetWithLines,
  axis: Axis,
  index: number,
  direction: number,
): number | undefined {
  const count = sheet.countLines(axis)
  let line = index
  while (line >= 0 && line < count && sheet.isHiddenLine(axis, line)) line += direction
  return line >= 0 && line < count ? line : undefined
}

/** The next line that isn't hidden, from this one on; where there is none, the last one before. */
export function findClosestLine(sheet: SheetWithLines, axis: Axis, line: number): number {
  return findShownLine(sheet, axis, line, 1) ?? findShownLine(sheet, axis, line - 1, -1) ?? line
}

/** Whether a line would stay visible if these were hidden. */
export function hasShownOutside(sheet: SheetWithLines, axis: Axis, { from, to }: Span): boolean {
  return (
    hasShownBetween(sheet, axis, 0, from - 1) ||
    hasShownBetween(sheet, axis, to + 1, sheet.countLines(axis) - 1)
  )
}

/** Whether the runs, in ascending order, have every visible line. */
export function coverAllShown(sheet: SheetWithLines, axis: Axis, runs: readonly Span[]): boolean {
  let next = 0
  for (const { from, to } of runs) {
    if (hasShownBetween(sheet, axis, next, from - 1)) return false
    next = Math.max(next, to + 1)
  }
  return !hasShownBetween(sheet, axis, next, sheet.countLines(axis) - 1)
}

/** Both ends inside */
function hasShownBetween(sheet: SheetWithLines, axis: Axis, first: number, last: number): boolean {
  for (let line = first; line <= last; line++) if (!sheet.isHiddenLine(axis, line)) return true
  return false
}
