import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import type { ColSpanJson, RowJson } from '../sheet-json.ts'

/** px of rows for which neither they nor their sheet name a height: 15 pt */
export const usualRowHeight = 20

/** Enough for a sheet to look like one, however little it holds. */
export const leastRows = 100
export const leastCols = 26
/** px: sheets go on beside and below their cells, at least to the end of a large screen. */
const leastLength = 2000

/** What is known of the rows or columns of a sheet. */
interface Axis<Lines> {
  /** those that the file describes: rows by their numbers from 0, columns in spans that count from 1 */
  readonly lines: Lines
  /** px of those that have no size of their own */
  readonly size: number
  /** the count up to the last one with cells */
  readonly used: number
}

/** `isRestHidden`: all rows that the file doesn't name are hidden. */
export function countRows(
  { lines, size, used }: Axis<Readonly<Record<number, RowJson>>>,
  isRestHidden: boolean,
): number {
  if (isRestHidden) return Math.min(Math.max(used, 1), sheetLimits.rows)
  const sizeOf = (row: number) => (lines[row]?.hidden ? 0 : (lines[row]?.h ?? size))
  return Math.max(leastRows, used, countToFill(sizeOf, sheetLimits.rows))
}

export function countCols({ lines, size, used }: Axis<readonly ColSpanJson[]>): number {
  const spans = lines.toSorted((one, other) => one.start - other.start)
  let at = 0
  const sizeOf = (col: number) => {
    while (at < spans.length && spans[at]!.end <= col) at++
    const span = spans[at]
    if (!span || span.start > col + 1) return size
    return span.hidden ? 0 : (span.w ?? size)
  }
  return Math.max(leastCols, used, countToFill(sizeOf, sheetLimits.cols))
}

/** Asks for the lines one after the other. Where the last ones are all hidden, the sheet ends before them. */
function countToFill(sizeOf: (line: number) => number, most: number): number {
  let count = 0
  let length = 0
  for (let line = 0; line < most && length < leastLength; line++) {
    const size = sizeOf(line)
    length += size
    if (size > 0) count = line + 1
  }
  return count
}
