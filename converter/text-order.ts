import { rightToLeftLetter } from '#common/text/characters/right-to-left-letters.ts'
import type { MarkJson, NodeJson } from './document-json.ts'

/** Characters for which the engine lays out a paragraph from right to left, unless its direction is said */
const mayTurn = /[\u0590-\u08ff\u200f\ufb1d-\ufdfd\ufe70-\ufefc]/

/** Says the direction of a paragraph where that isn't clear from its letters. */
export function directionAttrs(nodes: readonly NodeJson[], isRightToLeft: boolean) {
  if (isRightToLeft) return { direction: 'rtl' } as const
  return nodes.some(({ text }) => text && mayTurn.test(text)) ? ({ direction: 'ltr' } as const) : {}
}

const leftwardLanguages =
  /^(?:ar|ckb|dv|fa|he|iw|ji|ks|prs|ps|sd|syr|ug|ur|yi)\b|^(?:ku|pa|uz|az|kk)-arab\b|^ku-iq\b|^pa-pk\b/i

/** Whether a language is written from right to left. */
export const isWrittenLeft = (language: string): boolean => leftwardLanguages.test(language)

/** How a run puts its text in order. */
export interface RunOrder {
  readonly runsLeft: boolean
  /** See `TextOrder`. */
  readonly partsNumbers?: boolean
}

type Marks = readonly MarkJson[]

const isOrder = ({ _ }: MarkJson) => _ === 'text_direction'

/** The direction that a text has by its marks. Undefined for that of its paragraph. */
export const directionOf = (node: NodeJson | undefined) => node?.marks?.find(isOrder)?.value

/**
 * Texts of one look share one array of marks. They are to share one with a direction added, too, so that is made only
 * once.
 */
const ordered = new WeakMap<Marks, Map<string, Marks>>()

/** The marks of a text, with one more where it runs to the other side than its paragraph. */
export function withOrder(
  marks: Marks,
  { runsLeft, partsNumbers = false }: RunOrder,
  paragraphRunsLeft: boolean,
): Marks {
  if (runsLeft === paragraphRunsLeft && !partsNumbers) return marks
  const key = `${runsLeft} ${partsNumbers}`
  const known = ordered.get(marks) ?? new Map<string, Marks>()
  ordered.set(marks, known)
  let found = known.get(key)
  if (!found) {
    const value = runsLeft ? 'rtl' : 'ltr'
    found = [{ _: 'text_direction', value, ...(partsNumbers && { partsNumbers }) }, ...marks]
    known.set(key, found)
    plain.set(found, marks)
  }
  return found
}

/** Like `withOrder`, for a run of slides and drawings. `runsLeft` tells of its language, if it names one: it has no direction. */
export function withLanguage(
  marks: Marks,
  { text = '' }: NodeJson,
  runsLeft: boolean | undefined,
  paragraphRunsLeft: boolean,
): Marks {
  if (runsLeft === undefined) return marks
  // Many decks name one language for all their texts, so letters of the other direction count for more.
  const [firstLetter] = /\p{L}/u.exec(text) ?? []
  const isOfOthers = runsLeft
    ? firstLetter !== undefined && !rightToLeftLetter.test(firstLetter)
    : rightToLeftLetter.test(text)
  if (isOfOthers) return marks
  return withOrder(marks, { runsLeft }, paragraphRunsLeft)
}

/** by marks with a direction or without, those without it */
const plain = new WeakMap<Marks, Marks>()

/** Whether two texts look the same, whichever way they run. */
export const lookAlike = (a: NodeJson, b: NodeJson | undefined): boolean =>
  b?.type === 'text' && withoutOrder(a.marks) === withoutOrder(b.marks)

const noMarks: Marks = []

/** The marks without a direction: the same array for all texts that look alike. */
export function withoutOrder(marks: Marks = noMarks): Marks {
  const found = plain.get(marks) ?? marks.filter(mark => !isOrder(mark))
  plain.set(marks, found)
  return found
}

/** Whether a text runs to the left, by its letters or, where it has none, by its marks. */
export function runsLeft(
  { text = '', marks = noMarks }: NodeJson,
  paragraphRunsLeft: boolean,
): boolean {
  const [firstLetter] = /\p{L}/u.exec(text) ?? []
  if (firstLetter !== undefined) return rightToLeftLetter.test(firstLetter)
  const direction = marks.find(isOrder)?.value
  return direction ? direction === 'rtl' : paragraphRunsLeft
}
