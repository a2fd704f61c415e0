import { sum } from 'es-toolkit'
import { measuringContext } from '#common/measuring-context.ts'

/**
 * em by which a letter may stand closer to the next one, or farther off, than in a text of the same length: another font
 * has each of its letters a little wider or narrower, and that adds up.
 */
const usualError = 0.3
/** A font may be that much narrower or wider than the one that is drawn instead. */
const narrowest = 0.7
const widest = 1.4

/** em from letter to letter where all have the same width: 0.5 in the narrowest such fonts, 0.6 in most */
const fixedWidths = [0.45, 0.65] as const
const fixedError = 0.1

/** em. No letter is as wide: equation editors write twice the height behind the last one. */
const mostAdvance = 1.9
/**
 * What stands behind the last letter, in terms of its usual width: only between these is it likely to be the letter's own.
 * Copies of newer drawings have 0 there.
 */
const leastLastAdvance = 0.4
const mostLastAdvance = 1.4

/** Their letters depend on each other, or take more than one sign each. */
const joined = /[\u0590-\u1cff\ud800-\udfff]/

/** Letters. Longer texts are whole lines; formulas and tables draw a few letters at once. */
const longestText = 200

/** How the letters of a text follow each other. */
export interface LetterRow {
  /**
   * em from the start to each letter, where they don't follow each other as usual: formulas have their signs so, and
   * tables their columns. A single one may stand in the middle of its room.
   */
  readonly places: readonly number[] | undefined
  /** em; 0 where the drawing doesn't say it */
  readonly length: number
}

/** `advances` are em from each letter to the next. What stands behind the last one is often false. */
export function rowOfLetters(text: string, advances: readonly number[], family: string): LetterRow {
  const isTold = text.length === advances.length && text.length <= longestText
  const context = isTold ? measuringContext() : undefined
  if (!context) return { places: undefined, length: sum(advances) }
  context.font = `100px ${family}`
  const usual = Array.from(
    { length: text.length },
    (_, at) => context.measureText(text[at]!).width / 100,
  )
  const last = advances.at(-1)!
  const own = advances.slice(0, -1)
  if (own.length === 0) return placeSingle(last, usual[0]!)
  const share = sum(own) / (sum(usual.slice(0, -1)) || 1)
  const expected = share * usual.at(-1)!
  const isLikely = last > leastLastAdvance * expected && last < mostLastAdvance * expected
  const length = sum(own) + (isLikely ? last : expected)
  const isUsual = joined.test(text) || (last < mostAdvance && isOfOneFont(own, usual, share))
  return { places: isUsual ? undefined : advances.map((_, at) => sum(own.slice(0, at))), length }
}

/**
 * A letter that is alone in much more room stands in its middle: stretched to the length of its text, its lines would only
 * get thicker.
 */
function placeSingle(room: number, usual: number): LetterRow {
  if (room <= leastLastAdvance * usual || room >= mostAdvance)
    return { places: undefined, length: 0 }
  const places = room > mostLastAdvance * usual ? [(room - usual) / 2] : undefined
  return { places, length: room }
}

/** Whether a font may have letters that wide. They are `share` of the usual ones together. */
function isOfOneFont(
  advances: readonly number[],
  usual: readonly number[],
  share: number,
): boolean {
  const [least, most] = [Math.min(...advances), Math.max(...advances)]
  const hasFixedWidth = least > fixedWidths[0] && most < fixedWidths[1] && most - least < fixedError
  return (
    hasFixedWidth ||
    (share >= narrowest &&
      share <= widest &&
      advances.every((advance, at) => Math.abs(advance - share * usual[at]!) <= usualError))
  )
}

/** Whether each letter may be placed and measured by itself. */
export const standAlone = (text: string): boolean => !joined.test(text)
