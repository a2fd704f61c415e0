import { clamp } from 'es-toolkit'
import { type StandIn, shareOfDigits, shareOfSpaces } from './device-fonts.ts'
import type { FontFigures } from './font-figures.ts'

/** The scale at which a stand-in is drawn, for all characters or those of a range. */
export interface LetterScale {
  readonly scale: number
  readonly range?: string
}

/** Code points, from the first to the last */
type Range = readonly [first: number, last: number]

/** of a font's size, in 1/1000; in a line of a dozen spaces nobody sees less */
const leastError = 15
/** Digits that are more out of proportion stand out among the letters. */
const mostUneven = 1.04

const spaceRanges: readonly Range[] = [
  [0x20, 0x20],
  [0xa0, 0xa0],
]
/** With #, $, %, ¢, £, ¥ and €, as `$3,750` and 62% look uneven in two sizes. */
const digitRanges: readonly Range[] = [
  [0x23, 0x25],
  [0x30, 0x39],
  [0xa2, 0xa5],
  [0x20ac, 0x20ac],
]
const underscoreRanges: readonly Range[] = [[0x5f, 0x5f]]

/** of a font's size, in 1/1000: what `FontFigures` leaves out */
const usualUnderscore = 500

/**
 * How large a stand-in is drawn. People line words up with spaces, cells are as wide as their numbers, and forms have rows of
 * underscores: where these would be wider or narrower than in the font itself, they have a size of their own, and letters
 * make up for it.
 */
export function scalesOf(font: FontFigures, cut: number, standIn: StandIn): readonly LetterScale[] {
  const { kind, widths, spaces, digits } = font
  const scale = widths[cut]! / standIn.width
  const space = spaces?.[cut]
  const digit = digits?.[cut]
  const underscore = font.underscore ?? (kind === 'mono' ? widths[0]! : usualUnderscore)
  // The width of an average character, without the shares of spaces and digits that have a scale of their own.
  let restOfFont = widths[cut]!
  let restOfStandIn = standIn.width
  const scales: LetterScale[] = []
  const others: Range[] = []
  // `inSample` is how much of the stand-in's average width these characters make up.
  const add = (ranges: readonly Range[], drawn: number, inSample: number) => {
    scales.push({ scale: drawn, range: toText(ranges) })
    others.push(...ranges)
    restOfFont -= drawn * inSample
    restOfStandIn -= inSample
  }
  if (differs(space, scale * standIn.space)) {
    add(spaceRanges, space / standIn.space, shareOfSpaces * standIn.space)
  }
  // Where spaces have a size of their own, letters have another than `scale`, and so would digits.
  if (differs(digit, (restOfFont / restOfStandIn) * standIn.digit)) {
    const drawn = clamp(digit / standIn.digit, scale / mostUneven, scale * mostUneven)
    add(digitRanges, drawn, shareOfDigits * standIn.digit)
  }
  if (differs(underscore, scale * standIn.underscore)) {
    // The sample has none.
    add(underscoreRanges, underscore / standIn.underscore, 0)
  }
  if (scales.length === 0) return [{ scale }]
  // The letters' face stands last, as Chromium asks that first: where it asks the face for spaces before, it counts some spaces
  // twice.
  return [...scales, { scale: restOfFont / restOfStandIn, range: toText(allBut(others)) }]
}

const differs = (own: number | undefined, drawn: number): own is number =>
  own !== undefined && Math.abs(own - drawn) >= leastError

function allBut(ranges: readonly Range[]): readonly Range[] {
  const rest: Range[] = []
  let next = 0
  for (const [first, last] of ranges.toSorted(([a], [b]) => a - b)) {
    if (first > next) rest.push([next, first - 1])
    next = last + 1
  }
  return [...rest, [next, 0x10ffff]]
}

/** As style sheets write them */
const toText = (ranges: readonly Range[]): string =>
  ranges
    .map(([first, last]) => `U+${first.toString(16)}${last > first ? `-${last.toString(16)}` : ''}`)
    .join()
