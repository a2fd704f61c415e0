import { smallOverhang } from '#common/text/lines/text-fitter.ts'
import type { NodeJson } from '../document-json.ts'
import { markedSize } from '../fonts/size-mark.ts'
import { layOutText } from '../measuring/lay-out-text.ts'
import {
  type FittableText,
  type SetText,
  type TextRoom,
  type Tightness,
  untightened,
} from './fittable-text.ts'
import { boxRules, type FittingRule, lineWidth } from './fitting-rules.ts'

/** The share by which something gives way at a time: nobody sees less. */
const step = 0.01
/** Of steps: divisions that should give a whole number of them may give a little less. */
const roundingError = 1e-6

/** What can give way step by step. Each rule has one of them do so at most. */
const ways = ['letters', 'tracking', 'lineHeight'] as const

/** Sizes of letters in a text. One with more stays as it is: fitting would measure each size dozens of times. */
const mostSizes = 100

/** Sets a text as the file has it, or only as much tighter as it takes to keep to the rules. */
export function fitText<T extends SetText>(
  text: FittableText<T>,
  room: TextRoom,
  rules: readonly FittingRule[] = boxRules,
): T {
  const setIn = remember(text.set)
  let tightness = untightened
  let set = setIn(tightness)
  if (countSizes(set.paragraphs) > mostSizes) return set
  for (const rule of rules) {
    const before = set
    const isKept = (one: T) => rule.isKept(one, room, before)
    if (!rule.isFor(text, set, room) || isKept(set)) continue
    const { hasCloseLines = false } = rule.gives
    const start = { ...tightness, hasCloseLines: tightness.hasCloseLines || hasCloseLines }
    // Rules that only make letters smaller are for lines that are too wide.
    const isTooWide = rule.gives.letters !== undefined && !hasCloseLines
    const guess = isTooWide ? () => tightness.letters * shareInOneLine(set) : undefined
    const found = findLoosest(start, rule.gives, tried => isKept(setIn(tried)), guess)
    if (!found && !rule.givesAnyway) continue
    tightness = found ?? { ...start, ...rule.gives }
    set = setIn(tightness)
  }
  return set
}

function countSizes(paragraphs: readonly NodeJson[]): number {
  const sizes = new Set<number | undefined>()
  for (const { content = [] } of paragraphs) {
    for (const { marks } of content) sizes.add(markedSize(marks))
  }
  return sizes.size
}

/** Sets the text once for each tightness: rules try what others have tried before them. */
function remember<T>(set: (tightness: Tightness) => T): (tightness: Tightness) => T {
  const known = new Map<string, T>()
  return tightness => {
    const { letters, tracking, lineHeight, hasCloseLines } = tightness
    const key = `${letters} ${tracking} ${lineHeight} ${hasCloseLines}`
    const found = known.get(key) ?? set(tightness)
    known.set(key, found)
    return found
  }
}

/** The share of their size at which no paragraph has more lines than its author ended. */
function shareInOneLine({ paragraphs, usual, width }: SetText): number {
  let share = Number.POSITIVE_INFINITY
  for (const paragraph of paragraphs) {
    const room = (1 + smallOverhang) * lineWidth(paragraph, width)
    const { lines } = layOutText([paragraph], Number.POSITIVE_INFINITY, usual)
    for (const line of lines) share = Math.min(share, room / Math.max(line.width, 1))
  }
  return share
}

/**
 * The tightness closest to `start` that is enough; undefined where even `limit` isn't. Browsers take long for each new size
 * of letters: a good `guess` saves trying most of them.
 */
function findLoosest(
  start: Tightness,
  limit: Partial<Tightness>,
  isEnough: (tightness: Tightness) => boolean,
  guess?: () => number,
): Tightness | undefined {
  if (isEnough(start)) return start
  const way = ways.find(one => limit[one] !== undefined)
  if (!way) return undefined
  const giving = (steps: number) => ({ ...start, [way]: start[way] - steps * step })
  const most = Math.floor((start[way] - limit[way]!) / step + roundingError)
  if (most <= 0) return undefined
  let tooFew = 0
  let enough = most
  const tryOut = (steps: number) => {
    if (steps <= tooFew || steps >= enough) return
    if (isEnough(giving(steps))) enough = steps
    else tooFew = steps
  }
  if (guess) {
    const guessed = Math.ceil((start[way] - guess()) / step)
    for (const steps of [guessed, guessed - 1, guessed + 1]) tryOut(steps)
  }
  if (enough === most && !isEnough(giving(most))) return undefined
  while (enough - tooFew > 1) tryOut((tooFew + enough) >> 1)
  return giving(enough)
}
