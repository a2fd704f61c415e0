import type { OfficePackage } from './container/office-package.ts'
import type { MarkJson, NodeJson } from './document-json.ts'

export const rightToLeftLetter = /[\u0590-\u08ff\ufb1d-\ufdfd\ufe70-\ufefc]/

/** Characters for which the engine lays out a paragraph from right to left, unless its direction is said */
const mayTurn = /[\u0590-\u08ff\u200f\ufb1d-\ufdfd\ufe70-\ufefc]/

/** Says the direction of a paragraph where that isn't clear from its letters. */
export function directionAttrs(nodes: readonly NodeJson[], isRightToLeft: boolean) {
  if (isRightToLeft) return { direction: 'rtl' } as const
  return nodes.some(({ text }) => text && mayTurn.test(text)) ? ({ direction: 'ltr' } as const) : {}
}

/**
 * The part that names the program which wrote the file. Our readers of other formats add one where the direction of each run
 * counts, see `ordersByRuns`.
 */
export const programPart = 'docProps/app.xml'
const contentTypes = '[Content_Types].xml'

/**
 * Whether the program that wrote a file lays out each run in the direction that the run itself has. Online editors go
 * by the letters alone. They are recognised by having the part `settings`, as all programs do, without naming a
 * program. Files made of other formats have no list of content types, and count only if they name a program.
 */
export function ordersByRuns(file: OfficePackage, settings: string | undefined): boolean {
  if (file.has(programPart)) return true
  return file.has(contentTypes) && !(settings && file.has(settings))
}

const leftwardLanguages =
  /^(?:ar|ckb|dv|fa|he|iw|ji|ks|ps|sd|syr|ug|ur|yi)\b|^(?:ku|pa|uz|az|kk)-arab\b|^ku-iq\b|^pa-pk\b/i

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

/**
 * Texts of one look share one array of marks. They are to share one with a direction added, too, so that is made only
 * once.
 */
const ordered = new WeakMap<Marks, Map<string, Marks>>()

/** The marks of a text, with one more where it runs to the other side than its paragraph. */
export function withOrder(
  marks: Marks,
  { runsLeft, partsNumbers = false }: RunOrder,
  inParagraph: boolean,
): Marks {
  if (runsLeft === inParagraph && !partsNumbers) return marks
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

/** Like `withOrder`, for a run of slides and drawings, which names its language instead. */
export function withLanguage(
  marks: Marks,
  { text = '' }: NodeJson,
  runsLeft: boolean | undefined,
  inParagraph: boolean,
): Marks {
  if (runsLeft === undefined) return marks
  // Many decks name one language for all their texts, so letters of the other direction count for more.
  const [firstLetter] = /\p{L}/u.exec(text) ?? []
  const isOfOthers = runsLeft
    ? firstLetter !== undefined && !rightToLeftLetter.test(firstLetter)
    : rightToLeftLetter.test(text)
  if (isOfOthers) return marks
  return withOrder(marks, { runsLeft }, inParagraph)
}

const plain = new WeakMap<Marks, Marks>()

/** Whether two texts look the same, whichever way they run. */
export const lookAlike = (a: NodeJson, b: NodeJson | undefined): boolean =>
  b?.type === 'text' && withoutOrder(a.marks ?? noMarks) === withoutOrder(b.marks ?? noMarks)

const noMarks: Marks = []

function withoutOrder(marks: Marks): Marks {
  const found = plain.get(marks) ?? marks.filter(mark => !isOrder(mark))
  plain.set(marks, found)
  return found
}

/** Whether a text runs to the left, by its letters or, where it has none, by its marks. */
export function runsLeft({ text = '', marks = noMarks }: NodeJson, inParagraph: boolean): boolean {
  const [firstLetter] = /\p{L}/u.exec(text) ?? []
  if (firstLetter !== undefined) return rightToLeftLetter.test(firstLetter)
  const direction = marks.find(isOrder)?.value
  return direction ? direction === 'rtl' : inParagraph
}

/** Spaces and the Arabic comma, semicolon and question mark, which are typed among words of either direction */
const signsAtEnd = /(?<![\s\u060c\u061b\u061f])[\s\u060c\u061b\u061f]+$/
const signAtStart = /[^\s\u060c\u061b\u061f]/

const directionOf = (node: NodeJson | undefined) => node?.marks?.find(isOrder)?.value
const isDrawing = (node: NodeJson | undefined) =>
  node !== undefined && !['text', 'tab', 'hard_break'].includes(node.type)

/**
 * Takes spaces at the ends of runs out of their run's direction. So a space between words of two directions is drawn between
 * them, whichever run holds it: had it been elsewhere on the author's screen, they would have typed another one.
 */
export function freeEndSpaces(nodes: NodeJson[]): void {
  if (!nodes.some(directionOf)) return
  for (let at = nodes.length - 1; at >= 0; at--) {
    if (!endsThere(nodes, at, 1)) continue
    const { text = '' } = nodes[at]!
    const from = text.search(signsAtEnd)
    if (from >= 0) free(nodes, at, from, text.length)
  }
  for (let at = 0; at < nodes.length; at++) {
    if (!endsThere(nodes, at, -1)) continue
    const { text = '' } = nodes[at]!
    const to = text.search(signAtStart)
    if (to !== 0) free(nodes, at, 0, to < 0 ? text.length : to)
  }
}

/** Whether the node is the last one of its direction, going forwards (1) or backwards (-1) from it. */
function endsThere(nodes: readonly NodeJson[], at: number, step: 1 | -1): boolean {
  const direction = directionOf(nodes[at])
  if (!direction || nodes[at]!.type !== 'text') return false
  let next = at + step
  while (isDrawing(nodes[next]) && !directionOf(nodes[next])) next += step
  return directionOf(nodes[next]) !== direction
}

/**
 * Takes the characters between `from` and `to`, which begin or end the text at this index, out of its direction: they join the
 * text beside it, or become one of their own.
 */
function free(nodes: NodeJson[], at: number, from: number, to: number): void {
  const node = nodes[at]!
  const { text = '', marks = noMarks } = node
  const freed = { ...node, text: text.slice(from, to), marks: withoutOrder(marks) }
  const kept = { ...node, text: text.slice(0, from) + text.slice(to) }
  const isFirst = from === 0 && to < text.length
  const parts = isFirst ? [freed, kept] : [kept, freed]
  const beside = nodes[isFirst ? at - 1 : at + 1]
  if (beside?.type === 'text' && beside.marks === freed.marks) {
    beside.text = isFirst ? beside.text + freed.text : freed.text + beside.text!
    freed.text = ''
  }
  nodes.splice(at, 1, ...parts.filter(part => part.text))
}
