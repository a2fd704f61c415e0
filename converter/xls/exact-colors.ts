import { readColor } from './colors.ts'
import type { RecordReader } from './record-reader.ts'

/** A colour as modern files name it, with its attributes there. */
export type ExactColor = Readonly<Record<string, string | number>>

/** What records of 2007 and later add to the look of a cell, by their numbers. */
export const colored = {
  pattern: 4,
  ground: 5,
  top: 7,
  bottom: 8,
  left: 9,
  right: 10,
  diagonal: 11,
  text: 13,
} as const

export type ExactColors = ReadonlyMap<number, ExactColor>

const coloredPlaces: ReadonlySet<number> = new Set(Object.values(colored))
const colorKind = { indexed: 1, rgb: 2, theme: 3 } as const
/** bytes of the place and size of an addition, which its size counts */
const headSize = 4
/** the `i16` that stands for a tint of 1 */
const fullTint = 0x7fff

/** Reads a counted list of additions to a cell's format, which itself names the nearest colours of the palette. */
export function readExactColors(record: RecordReader): ExactColors {
  const colors = new Map<number, ExactColor>()
  const count = record.u16()
  for (let index = 0; index < count; index++) {
    const place = record.u16()
    const addition = record.clone()
    const size = addition.u16()
    if (coloredPlaces.has(place)) {
      const kind = addition.u16()
      const color = readExactColor(addition, kind, addition.i16() / fullTint)
      if (color) colors.set(place, color)
    }
    const placeSize = 2
    record.skip(Math.max(size, headSize) - placeSize)
  }
  return colors
}

/**
 * The four bytes of a colour. `tint` makes it lighter or darker, up to 1 or -1. Undefined for one that is left open.
 */
export function readExactColor(
  record: RecordReader,
  kind: number,
  tint: number,
): ExactColor | undefined {
  if (kind === colorKind.indexed) return { indexed: record.u32(), tint }
  if (kind === colorKind.theme) return { theme: record.u32(), tint }
  return kind === colorKind.rgb ? { rgb: `FF${readColor(record)}`, tint } : undefined
}
