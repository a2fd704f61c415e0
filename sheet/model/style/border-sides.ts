import { isList } from '#common/is-list.ts'
import type { BorderList } from './part-records.ts'

/** Each a colour with "#"; null for no line. Of a side that is missing nothing is said. */
export interface BorderSides {
  top?: string | null
  right?: string | null
  bottom?: string | null
  left?: string | null
}

/** Sides by name, all four in a list, or one colour for all. */
export type BorderValue = BorderSides | BorderList | string | null | undefined

/** Bits that tell which lines of a range an operation means. */
export const BorderSide = {
  NONE: 0,
  TOP: 1,
  RIGHT: 2,
  BOTTOM: 4,
  LEFT: 8,
  /** The four above */
  OUTER: 15,
  /** Lines between the rows of the range */
  HORIZONTAL: 16,
  /** Lines between its columns */
  VERTICAL: 32,
  /** The two above */
  INNER: 48,
  ALL: 63,
} as const

export const sideBits = [
  ['top', BorderSide.TOP],
  ['right', BorderSide.RIGHT],
  ['bottom', BorderSide.BOTTOM],
  ['left', BorderSide.LEFT],
] as const

/** What stands for all sides at once holds for each: null takes their lines, undefined says nothing of them. */
export function toBorderSides(value: BorderValue): BorderSides {
  if (typeof value !== 'object' || value === null) {
    return { top: value, right: value, bottom: value, left: value }
  }
  if (!isList(value)) return value
  const [top, right, bottom, left] = value
  return { top, right, bottom, left }
}

/** Whether there is no border, or all four sides are said to have no line. A side that isn't given may have one. */
export function isEmptyBorder(sides: BorderSides | null | undefined): boolean {
  return !sides || sideBits.every(([side]) => sides[side] === null)
}

/** A copy of `base` in which the sides named by `bits` are those of `source`. */
export function mergeBorderSides(
  base: BorderSides | null | undefined,
  source: BorderValue,
  bits: number,
): BorderSides {
  const merged = base ? { ...base } : toBorderSides(base)
  const sides = toBorderSides(source)
  for (const [side, bit] of sideBits) {
    if (bits & bit) merged[side] = sides[side]
  }
  return merged
}

/** Lays the lines of `change` over those of `base`; where it has none, the old ones stay. */
export function mergeBorders(
  base: BorderSides | null | undefined,
  change: BorderSides | null | undefined,
): BorderSides | null | undefined {
  if (!base) return change
  if (!change) return base
  const merged: BorderSides = {}
  for (const [side] of sideBits) merged[side] = change[side] ?? base[side]
  return merged
}
