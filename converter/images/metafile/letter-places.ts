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

/** Their letters depend on each other, or take more than one sign each. */
const joined = /[\u0590-\u1cff\ud800-\udfff]/

/** Letters. Longer texts are lines, and the letters of formulas come in few. */
const longestText = 200

/**
 * em from the start of a text to each of its letters, where they don't follow each other as usual: formulas have their
 * signs so, and tables their columns. `advances` are em from each letter to the next.
 */
export function placesOfLetters(
  text: string,
  advances: readonly number[],
  family: string,
): readonly number[] | undefined {
  if (text.length < 2 || text.length !== advances.length || text.length > longestText)
    return undefined
  const context = joined.test(text) ? undefined : measuringContext()
  if (!context) return undefined
  context.font = `100px ${family}`
  const usual = Array.from(text, letter => context.measureText(letter).width / 100)
  // Nothing follows the last one.
  const own = advances.slice(0, -1)
  const share = sum(own) / (sum(usual.slice(0, -1)) || 1)
  const isUsual =
    share >= narrowest &&
    share <= widest &&
    own.every((advance, at) => Math.abs(advance - share * usual[at]!) <= usualError)
  return isUsual ? undefined : advances.map((_, at) => sum(own.slice(0, at)))
}
