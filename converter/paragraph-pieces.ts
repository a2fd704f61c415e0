import { liesOverText } from '#office/drawing/geometry/drawing-config.ts'
import type { AttrsJson, FootnoteReferenceJson, NodeJson } from './document-json.ts'
import { goingOn } from './going-on.ts'
import { configOf } from './node-attrs.ts'

/** How long the engine takes for a text node beside its text, as a number of characters */
const textCost = 5
/**
 * The same for other nodes, such as drawings and tabs. It is low, so that a paragraph with a thousand drawings stays whole:
 * they may be the parts of one figure.
 */
const objectCost = 12
/** What other nodes really take. It counts in a paragraph that is cut anyway. */
const cutObjectCost = 40
/** how far before the end of a piece a space is looked for */
const longestWord = 200
/** A piece that is as full ends at the next line break of its author, where nobody sees the cut. */
const fullEnough = 3 / 4

/** Whether a paragraph takes the engine longer than a text of `limit` characters does. */
export function isLongerThan({ content = [] }: NodeJson, limit: number): boolean {
  let length = 0
  for (const { text } of content) {
    length += text === undefined ? objectCost : textCost + text.length
  }
  return length > limit
}

/** Several paragraphs that look like one, each as long as a text of `limit` characters, or a little longer. */
export function piecesOf(node: NodeJson, limit: number): NodeJson[] {
  return asParagraphs(node, cutInlines(node.content ?? [], limit))
}

/** As `piecesOf`, cut behind so many letters and other signs. The places are in order, and within the text. */
export function piecesFrom(node: NodeJson, places: readonly number[]): NodeJson[] {
  const pieces: Piece[] = [{ from: 0, inlines: [] }]
  let signs = 0
  let next = 0
  for (const inline of node.content ?? []) {
    const { text } = inline
    const end = signs + (text?.length ?? signsOf(inline))
    let from = signs
    for (; next < places.length && places[next]! < end; next++) {
      const place = places[next]!
      const before = pieces.at(-1)!
      if (text && place > from) {
        before.inlines.push({ ...inline, text: text.slice(from - signs, place - signs) })
      }
      // The end of the piece ends the line, too.
      if (before.inlines.at(-1)?.type === 'hard_break') before.inlines.pop()
      else before.goesOn = true
      pieces.push({ from: place, inlines: [] })
      from = place
    }
    pieces
      .at(-1)!
      .inlines.push(text && from > signs ? { ...inline, text: text.slice(from - signs) } : inline)
    signs = end
  }
  return asParagraphs(node, pieces)
}

/** Drawings over the text are none of its signs. */
function signsOf(inline: NodeJson): number {
  const config = configOf(inline)
  return config && liesOverText(config) ? 0 : 1
}

function asParagraphs(node: NodeJson, pieces: readonly Piece[]): NodeJson[] {
  const { attrs = {}, content: _content, ...paragraph } = node
  return pieces.map(({ from, inlines, goesOn }, index) => {
    const isLast = index === pieces.length - 1
    const to = isLast ? Number.POSITIVE_INFINITY : pieces[index + 1]!.from
    return {
      ...paragraph,
      attrs: {
        ...(index === 0 ? attrs : belowFirst(attrs, index)),
        ...placesWithin(attrs, from, to),
        ...(!isLast && { paddingBottom: 0 }),
        ...(goesOn && { goesOn }),
      },
      content: inlines,
    }
  })
}

function belowFirst(attrs: AttrsJson<'paragraph'>, index: number): AttrsJson<'paragraph'> {
  const others = goingOn(attrs, `.${index}`)
  return { ...others, indentFirst: others.indentLeft ?? 0, paddingTop: 0 }
}

/** Places in a paragraph's text are counted from where the piece begins. */
function placesWithin(attrs: AttrsJson<'paragraph'>, from: number, to: number) {
  const pageStarts = attrs.pageStarts as readonly number[] | undefined
  const footnotes = attrs.footnotes as readonly FootnoteReferenceJson[] | undefined
  const isWithin = (at: number) => at >= from && at < to
  return {
    ...(pageStarts && { pageStarts: pageStarts.filter(isWithin).map(at => at - from) }),
    ...(footnotes && {
      footnotes: footnotes
        .filter(({ at }) => isWithin(at))
        .map(footnote => ({ ...footnote, at: footnote.at - from })),
    }),
  }
}

interface Piece {
  /** letters and other signs before it */
  readonly from: number
  readonly inlines: NodeJson[]
  /** Its last line goes on in the next piece. */
  goesOn?: boolean
}

function cutInlines(inlines: readonly NodeJson[], limit: number): Piece[] {
  let piece: NodeJson[] = []
  const pieces: Piece[] = [{ from: 0, inlines: piece }]
  let room = limit
  let signs = 0
  const beginPiece = (from = signs, goesOn = true) => {
    if (goesOn) pieces.at(-1)!.goesOn = true
    piece = []
    pieces.push({ from, inlines: piece })
    room = limit
  }
  for (const [index, inline] of inlines.entries()) {
    if (room <= 0) beginPiece()
    if (inline.text === undefined) {
      signs += signsOf(inline)
      room -= cutObjectCost
      const isFull = room < limit * (1 - fullEnough) && index < inlines.length - 1
      // The end of the piece ends the line, too.
      if (isFull && inline.type === 'hard_break') beginPiece(signs, false)
      else piece.push(inline)
      continue
    }
    room -= textCost
    const { text } = inline
    let from = 0
    while (text.length - from > room) {
      const end = findCut(text, from, room)
      if (end > from) piece.push({ ...inline, text: text.slice(from, end) })
      from = end
      beginPiece(signs + from)
      room -= textCost
    }
    if (from < text.length) piece.push({ ...inline, text: text.slice(from) })
    room -= text.length - from
    signs += text.length
  }
  return pieces
}

/** Behind the last space near the end of the next `room` characters; within a word only where it must be. */
function findCut(text: string, from: number, room: number): number {
  const end = from + Math.max(room, 0)
  const start = Math.max(from, end - longestWord)
  const space = text.slice(start, end).lastIndexOf(' ')
  if (space >= 0) return start + space + 1
  if (room < longestWord) return from
  const isInsideCharacter = /[\udc00-\udfff]/.test(text.charAt(end))
  return isInsideCharacter ? end + 1 : end
}
