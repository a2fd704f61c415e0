import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import { rangeToBound } from '#sheet/syntax/coord-labels.ts'
import { extractSheetName } from '#sheet/syntax/labels.ts'

/** Rows and columns from 0, both ends inside. */
export interface Area {
  readonly top: number
  readonly left: number
  readonly bottom: number
  readonly right: number
}

export type Corner = Pick<Area, 'top' | 'left'>

const lastRow = sheetLimits.rows - 1
const lastCol = sheetLimits.cols - 1

/** Reads "A1", "A1:B2", "A:B" or "1:2"; "$" may stand in it. */
export function readArea(label: string | undefined): Area | undefined {
  if (!label) return undefined
  const { top, left, bottom, right } = rangeToBound(label)
  if (top === undefined && left === undefined) return undefined
  // A name such as "Jan" reads like a column.
  if ((top === undefined || left === undefined) && !label.includes(':')) return undefined
  if ((top ?? 0) < 0 || (left ?? 0) > lastCol || (top ?? 0) > lastRow) return undefined
  return {
    top: top ?? 0,
    left: left ?? 0,
    bottom: Math.min(bottom ?? lastRow, lastRow),
    right: Math.min(right ?? lastCol, lastCol),
  }
}

/** Reads "Sheet1!A1:B2" and "'My sheet'!A1". */
export function readSheetArea(
  reference: string,
): { readonly sheetName: string; readonly area: Area } | undefined {
  const [, prefix, label] = /^((?:'(?:[^']|'')*'|[^'!]*)!)([^!,]+)$/.exec(reference) ?? []
  const area = readArea(label)
  return prefix && area ? { sheetName: extractSheetName(prefix), area } : undefined
}

/** Reads a list of areas parted by white space. */
export function readAreas(labels: string | undefined): Area[] {
  return (labels ?? '')
    .trim()
    .split(/\s+/)
    .flatMap(label => readArea(label) ?? [])
}

/**
 * The cell that a rule for all these areas is written for: the upper left one of the least area around them. There must
 * be at least one area.
 */
export function cornerOf(areas: readonly Area[]): Corner {
  return areas.reduce<Corner>(
    (corner, { top, left }) => ({
      top: Math.min(corner.top, top),
      left: Math.min(corner.left, left),
    }),
    areas[0]!,
  )
}

export function countCells({ top, left, bottom, right }: Area): number {
  return (bottom - top + 1) * (right - left + 1)
}

export function isInside({ top, left, bottom, right }: Area, row: number, col: number): boolean {
  return top <= row && row <= bottom && left <= col && col <= right
}

export function overlaps(one: Area, other: Area): boolean {
  return (
    one.top <= other.bottom &&
    other.top <= one.bottom &&
    one.left <= other.right &&
    other.left <= one.right
  )
}

/** What of an area lies within another one, which it overlaps, and what beside it. */
export function cutArea(
  area: Area,
  cut: Area,
): { readonly inside: Area; readonly outside: readonly Area[] } {
  const top = Math.max(area.top, cut.top)
  const left = Math.max(area.left, cut.left)
  const bottom = Math.min(area.bottom, cut.bottom)
  const right = Math.min(area.right, cut.right)
  const around: readonly Area[] = [
    { ...area, bottom: top - 1 },
    { top, left: area.left, bottom, right: left - 1 },
    { top, left: right + 1, bottom, right: area.right },
    { ...area, top: bottom + 1 },
  ]
  return {
    inside: { top, left, bottom, right },
    outside: around.filter(rest => rest.top <= rest.bottom && rest.left <= rest.right),
  }
}
