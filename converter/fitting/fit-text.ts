import {
  type FittableText,
  type SetText,
  type TextRoom,
  type Tightness,
  untightened,
} from './fittable-text.ts'
import { fittingRules } from './fitting-rules.ts'

/** of the size of letters; nobody sees less */
const step = 0.01

/** Sets a text so that it keeps to all that it can keep to: as the file has it, or as little tighter as that takes. */
export function fitText<T extends SetText>(text: FittableText<T>, room: TextRoom): T {
  const setIn = remember(text.set)
  let tightness = untightened
  let set = setIn(tightness)
  for (const rule of fittingRules) {
    const before = set
    const isKept = (one: T) => rule.isKept(one, room, before)
    if (!rule.isFor(text, set) || isKept(set)) continue
    const closer = { ...tightness, hasCloseLines: tightness.hasCloseLines || rule.lines }
    const found = findLoosest(closer, rule.letters, tried => isKept(setIn(tried)))
    if (!found && !rule.isSure) continue
    tightness = found ?? { ...closer, letters: rule.letters }
    set = setIn(tightness)
  }
  return set
}

/** Rules try what others have tried before them. */
function remember<T>(set: (tightness: Tightness) => T): (tightness: Tightness) => T {
  const known = new Map<string, T>()
  return tightness => {
    const key = `${tightness.letters} ${tightness.hasCloseLines}`
    const found = known.get(key) ?? set(tightness)
    known.set(key, found)
    return found
  }
}

/** The largest letters that are enough, if any are that keep that share of their size. */
function findLoosest(
  start: Tightness,
  leastLetters: number,
  isEnough: (tightness: Tightness) => boolean,
): Tightness | undefined {
  if (isEnough(start)) return start
  const withLetters = (steps: number) => ({ ...start, letters: start.letters - steps * step })
  let tooFew = 0
  let enough = Math.floor((start.letters - leastLetters) / step + 1e-6)
  if (enough <= 0 || !isEnough(withLetters(enough))) return undefined
  while (enough - tooFew > 1) {
    const middle = (tooFew + enough) >> 1
    if (isEnough(withLetters(middle))) enough = middle
    else tooFew = middle
  }
  return withLetters(enough)
}
