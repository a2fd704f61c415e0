/*
 * Rewrites ranges stacked below or beside each other as one formula text. Both directions read
 * their arguments as plain ranges, whose sizes follow from the labels alone, then split them into
 * single columns and nest those in conditions. The result is undefined if an argument is anything
 * else, the sizes differ or there are too many columns.
 */
import { labelToCoord } from '#sheet/syntax/coord-labels.ts'

interface PlainRange {
  readonly text: string
  readonly height: number
  readonly width: number
}

/** Columns of one result: each is a condition within the one before. */
const mostColumns = 20

const rangeForm =
  /^(?:(?:'(?:[^']|'')*'|[\p{L}\p{N}_.]+)!)?(\$?[A-Z]{1,3}\$?\d{1,7})(?::(\$?[A-Z]{1,3}\$?\d{1,7}))?$/iu

/** Undefined for anything but the name of cells. */
export function readPlainRange(text: string): PlainRange | undefined {
  const [, first, last = first] = rangeForm.exec(text) ?? []
  if (first === undefined || last === undefined) return undefined
  const [from, to] = [labelToCoord(first), labelToCoord(last)]
  // Corners may come in either order: "B3:A1" is 3 high and 2 wide.
  const sizeOf = (start = 0, end = 0) => Math.abs(end - start) + 1
  return { text, height: sizeOf(from.row, to.row), width: sizeOf(from.col, to.col) }
}

/** Ranges below each other. Undefined where the formula doesn't say how wide they are. */
export function stackDown(args: readonly string[]): string | undefined {
  const ranges = readPlainRanges(args)
  if (!ranges || ranges.some(({ width }) => width !== ranges[0]!.width)) return undefined
  return placeColumns(
    Array.from(
      { length: ranges[0]!.width },
      (_, at) => `FLATTEN(${ranges.map(range => columnOf(range, at)).join()})`,
    ),
  )
}

/** Ranges beside each other. */
export function stackAcross(args: readonly string[]): string | undefined {
  const ranges = readPlainRanges(args)
  if (!ranges || ranges.some(({ height }) => height !== ranges[0]!.height)) return undefined
  return placeColumns(
    ranges.flatMap(range => Array.from({ length: range.width }, (_, at) => columnOf(range, at))),
  )
}

function readPlainRanges(args: readonly string[]): readonly PlainRange[] | undefined {
  const ranges = args.map(readPlainRange).filter(range => range !== undefined)
  // One unreadable argument rejects them all, and so does an empty list, which `reduceRight` in
  // `placeColumns` would throw on.
  const isPlain = ranges.length > 0 && ranges.length === args.length
  return isPlain && ranges.every(({ width }) => width <= mostColumns) ? ranges : undefined
}

function columnOf({ text, width }: PlainRange, at: number): string {
  return width === 1 ? text : `INDEX(${text},0,${at + 1})`
}

function placeColumns(columns: readonly string[]): string | undefined {
  if (columns.length > mostColumns) return undefined
  const place = `SEQUENCE(1,${columns.length})`
  // The last column starts the fold and needs no condition: A1:A3 and C1:C3 give
  // "IF(SEQUENCE(1,2)=1,A1:A3,C1:C3)", and a single column stays as it is.
  return columns.reduceRight((rest, column, at) => `IF(${place}=${at + 1},${column},${rest})`)
}
