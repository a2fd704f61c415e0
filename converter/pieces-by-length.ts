import { isLowSurrogate } from '#common/text/code-points.ts'
import type { NodeJson } from './document-json.ts'
import { asParagraphs, type Piece, signsOf } from './paragraph-pieces.ts'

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
  const filling = new PieceFilling(limit)
  const { content = [] } = node
  for (const [index, inline] of content.entries()) {
    if (inline.text !== undefined) filling.addText(inline, inline.text)
    else filling.addObject(inline, index === content.length - 1)
  }
  return asParagraphs(node, filling.pieces)
}

/** Fills piece after piece with what a paragraph holds. */
class PieceFilling {
  readonly pieces: Piece[] = [{ from: 0, inlines: [] }]
  readonly #limit: number
  /** how many characters the last piece still has room for */
  #room: number
  /** letters and other signs in all pieces */
  #signs = 0

  constructor(limit: number) {
    this.#limit = limit
    this.#room = limit
  }

  addObject(inline: NodeJson, isLast: boolean): void {
    if (this.#room <= 0) this.#cutLine()
    this.#signs += signsOf(inline)
    this.#room -= cutObjectCost
    const isFull = this.#room < this.#limit * (1 - fullEnough) && !isLast
    // The end of the piece ends the line, too.
    if (isFull && inline.type === 'hard_break') this.#beginPiece()
    else this.#push(inline)
  }

  addText(inline: NodeJson, text: string): void {
    if (this.#room <= 0) this.#cutLine()
    this.#room -= textCost
    let from = 0
    while (text.length - from > this.#room) {
      const isBegun = this.pieces.at(-1)!.inlines.length > 0
      const end = findCut(text, from, this.#room, isBegun)
      this.#addPart(inline, text.slice(from, end))
      from = end
      this.#cutLine()
      this.#room -= textCost
    }
    this.#addPart(inline, text.slice(from))
  }

  #addPart(inline: NodeJson, text: string): void {
    if (text) this.#push({ ...inline, text })
    this.#room -= text.length
    this.#signs += text.length
  }

  #push(inline: NodeJson): void {
    this.pieces.at(-1)!.inlines.push(inline)
  }

  #cutLine(): void {
    this.pieces.at(-1)!.goesOn = true
    this.#beginPiece()
  }

  #beginPiece(): void {
    this.pieces.push({ from: this.#signs, inlines: [] })
    this.#room = this.#limit
  }
}

/**
 * Behind the last space near the end of the next `room` characters. Where there is none, a piece that is begun and nearly full
 * ends before the text, and any other within the word, which loses one character at least.
 */
function findCut(text: string, from: number, room: number, isBegun: boolean): number {
  const end = from + Math.max(room, isBegun ? 0 : 1)
  const start = Math.max(from, end - longestWord)
  const space = text.slice(start, end).lastIndexOf(' ')
  if (space >= 0) return start + space + 1
  if (isBegun && room < longestWord) return from
  return isLowSurrogate(text.charCodeAt(end)) ? end + 1 : end
}
