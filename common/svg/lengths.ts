import { pixelsPer } from '../css-units.ts'
import type { Size } from '../size.ts'

/** px; NaN for what depends on something else */
export function lengthOf(text: string): number {
  const [, value = '', unit = ''] = /^([-+.\de]*\d\.?)\s*([a-z%]*)$/i.exec(text.trim()) ?? []
  return Number(value || Number.NaN) * pixelsPer(unit.toLowerCase() || 'px')
}

/** The sum of lengths that a style has, by what they are counted in */
export interface Lengths {
  readonly count: number
  readonly px: number
  readonly em: number
  /** of the view */
  readonly percent: number
}

const lengthPattern = /([\d.]+)(?:r?em|%)|[\d.][^\s,]*/gi

export function readLengths(text: string): Lengths {
  const sum = { count: 0, px: 0, em: 0, percent: 0 }
  for (const [length, number] of text.matchAll(lengthPattern)) {
    sum.count += 1
    if (number === undefined) sum.px += lengthOf(length)
    else sum[length.endsWith('%') ? 'percent' : 'em'] += Number(number)
  }
  return sum
}

/**
 * User units, of lengths that belong to lines. Per cent are parts of the view's diagonal, divided by √2: of a square view, that
 * is its side.
 */
export function unitsOf({ px, em, percent }: Lengths, fontSize: number, view: Size): number {
  const side = Math.hypot(view.width, view.height) / Math.SQRT2
  // A font size or view that isn't known (NaN) only matters to lengths that depend on it.
  return px + (em && em * fontSize) + (percent && (percent * side) / 100)
}
