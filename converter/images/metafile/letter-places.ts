import { measuringContext } from '#common/measuring-context.ts'

/** em that a letter may stand off the place that it has in a text of the same length */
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
  const places: number[] = []
  const usual: number[] = []
  let [place, usualPlace] = [0, 0]
  for (const [at, letter] of Array.from(text).entries()) {
    places.push(place)
    usual.push(usualPlace)
    place += advances[at]!
    usualPlace += context.measureText(letter).width / 100
  }
  const share = places.at(-1)! / (usual.at(-1)! || 1)
  const isUsual =
    share >= narrowest &&
    share <= widest &&
    places.every((own, at) => Math.abs(own - share * usual[at]!) <= usualError)
  return isUsual ? undefined : places
}
