import { sum } from 'es-toolkit'
import { measuringContext } from '#common/measuring-context.ts'

/** How the letters of a text follow each other. Lengths are in em. */
export interface LetterRow {
  /**
   * From the start of the text to each letter. Undefined where they follow each other as the letters of some font do: the
   * text only has to be as long as in the drawing then. Signs of formulas and the columns of tables have places.
   */
  readonly places: readonly number[] | undefined
  /** of the whole text; 0 where the drawing doesn't say it */
  readonly length: number
}

/**
 * `advances` are em from each letter to the next, as the drawing has them; what it says of the last one is often wrong.
 * `family` is the font that shows the text: mostly not the one that the drawing was made with.
 */
export function rowOfLetters(text: string, advances: readonly number[], family: string): LetterRow {
  const widths = text.length === advances.length ? measureLetters(text, family) : undefined
  if (!widths) return { places: undefined, length: sum(advances) }
  const apart = withoutLigatures(advances, widths)
  const [steps, lastStep] = [apart.slice(0, -1), apart.at(-1)!]
  const lastWidth = widths.at(-1)!
  if (steps.length === 0) return placeSingle(lastStep, lastWidth)
  const stretch = sum(steps) / (sum(widths.slice(0, -1)) || 1)
  const expected = stretch * lastWidth
  const isOwnWidth = lastStep > leastLastStep * expected && lastStep < mostLastStep * expected
  const length = sum(steps) + (isOwnWidth ? lastStep : expected)
  const isUsual =
    !standAlone(text) || (lastStep < mostWidth && mayBeOfOneFont(steps, widths, stretch))
  return { places: isUsual ? undefined : advances.map((_, at) => sum(steps.slice(0, at))), length }
}

/**
 * Fonts draw letters such as "ti" as one, which has the room of both: the second has none in the drawing. Each gets its
 * own. A last letter without room may as well be one whose room the drawing doesn't say.
 */
function withoutLigatures(advances: readonly number[], widths: readonly number[]): number[] {
  const apart = [...advances]
  for (let start = 0, end = 1; start < advances.length; start = end, end += 1) {
    while (end < advances.length - 1 && advances[end] === 0) end += 1
    const width = sum(widths.slice(start, end))
    if (end === start + 1 || width === 0) continue
    for (let at = start; at < end; at += 1) apart[at] = (advances[start]! * widths[at]!) / width
  }
  return apart
}

/** Their look or place depends on the letters beside them, or they take two units of a string. */
const joined = /[\u0590-\u1cff\ud800-\udfff]/

/** Whether each letter may be placed and measured by itself. */
export const standAlone = (text: string): boolean => !joined.test(text)

/** Letters. Longer texts are whole lines, which nobody draws as formulas or columns. */
const longestText = 200

/** em of each letter by itself; undefined where that takes too long or can't be had */
function measureLetters(text: string, family: string): number[] | undefined {
  const isMeasured = text.length > 0 && text.length <= longestText
  const context = isMeasured ? measuringContext() : undefined
  if (!context) return undefined
  const size = 100
  context.font = `${size}px ${family}`
  return Array.from({ length: text.length }, (_, at) => context.measureText(text[at]!).width / size)
}

/** em. No letter is as wide: equation editors write twice the height of the letters behind the last one. */
const mostWidth = 1.9

/**
 * What a drawing says of the last letter is taken for its width between these shares of the width that it should have.
 * Copies of newer drawings have 0 there, and formulas of open office programs about half of it.
 */
const leastLastStep = 0.7
const mostLastStep = 1.4
/** The same of a letter that is alone, and may be one of a very narrow font. */
const leastSingleStep = 0.4

/** A letter that is alone in much more room stands in its middle: stretched to fill that, its lines would only get thicker. */
function placeSingle(room: number, width: number): LetterRow {
  if (room <= leastSingleStep * width || room >= mostWidth) return { places: undefined, length: 0 }
  const places = room > mostLastStep * width ? [(room - width) / 2] : undefined
  return { places, length: room }
}

/** How much narrower or wider all letters of a font may be than those of the font that shows them */
const narrowest = 0.7
const widest = 1.4
/** em by which single letters may differ beyond that */
const mostDifference = 0.3

/** em from letter to letter in fonts whose letters all have the same width: 0.5 in the narrowest, 0.6 in most */
const leastFixedWidth = 0.45
const mostFixedWidth = 0.65
const mostFixedDifference = 0.1

/** Whether there may be a font whose letters follow each other by `steps`. On average they are `stretch` of `widths`. */
function mayBeOfOneFont(
  steps: readonly number[],
  widths: readonly number[],
  stretch: number,
): boolean {
  const [least, most] = [Math.min(...steps), Math.max(...steps)]
  const hasFixedWidth =
    least > leastFixedWidth && most < mostFixedWidth && most - least < mostFixedDifference
  if (hasFixedWidth) return true
  if (stretch < narrowest || stretch > widest) return false
  return steps.every((step, at) => Math.abs(step - stretch * widths[at]!) <= mostDifference)
}
