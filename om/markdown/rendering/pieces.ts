import { type Handler, Parser } from 'htmlparser2'
import { plainShare, weightOf } from './layout-effort.ts'

/** An element that the markup read so far has left open. */
interface OpenElement {
  readonly name: string
  /** where its tag begins */
  readonly start: number
  /** The markup that opens it again in a further piece: its tag, and the head of a table or the summary of details. */
  opening: string
  /** of the next item, if this is an ordered list */
  itemNumber: number
  /** of the elements before it in its piece */
  readonly weightBefore: number
}

/**
 * Characters of markup. The first piece is short, so that the reader has something to read while the
 * page works on the others.
 */
const firstPieceLength = 8_000
const pieceLength = 48_000
/** What the elements of a piece weigh together: their markup may be short. */
const pieceWeight = 1500

/** A longer or heavier element is cut apart: the browser would freeze for seconds over it. */
const longestElement = 128_000
const heaviestElement = 4000

/** A longer or heavier piece is cut wherever that is possible, even within a line. */
const longestPiece = 192_000
const heaviestPiece = 6000
/** What an element takes beside its markup, in characters. */
const elementLength = 10

/** Opening tags and heads beyond this would make every further piece long. */
const longestOpening = 2_000
const mostReopened = 50

/**
 * A piece keeps its margins, so none starts with a heading: its own would add to that of the block
 * before. None starts with a cell either, which would leave its row.
 */
const starts = new Set(
  'article blockquote center details div dl dt hr li ol p pre section table tr ul'.split(' '),
)

/** What each part of an element that is cut apart has again. */
const repeated = new Set(['colgroup', 'summary', 'thead'])

/**
 * Cuts markup into pieces, each to be sanitized and laid out for itself. An element that is open at a
 * cut goes on in the next piece; the browser closes what a piece leaves open.
 */
export function splitIntoPieces(markup: string): string[] {
  return new MarkupCutter(markup).cutAll()
}

class MarkupCutter implements Partial<Handler> {
  readonly #markup: string
  readonly #parser: Parser
  readonly #pieces: string[] = []
  /** from the outermost one on */
  readonly #open: OpenElement[] = []
  /** The current piece: where it starts, what it has again of the one before, and what it holds so far. */
  #start = 0
  #reopened = ''
  #elementCount = 0
  #weight = 0

  constructor(markup: string) {
    this.#markup = markup
    this.#parser = new Parser(this, { decodeEntities: false })
  }

  cutAll(): string[] {
    const { length } = this.#markup
    this.#parser.end(this.#markup)
    if (this.#start < length || this.#pieces.length === 0) this.#cut(length)
    return this.#pieces
  }

  #cut(end: number): void {
    this.#pieces.push(this.#reopened + this.#markup.slice(this.#start, end))
    this.#reopened = this.#open.slice(0, mostReopened).map(reopen).join('')
    this.#start = end
    this.#elementCount = 0
    this.#weight = 0
  }

  onopentag(name: string, attributes: Readonly<Record<string, string>>, isImplied: boolean): void {
    const { startIndex, endIndex } = this.#parser
    if (this.#isCutBefore(name, startIndex)) this.#cut(startIndex)
    const parent = this.#open.at(-1)
    if (name === 'li' && parent) parent.itemNumber = numberOf(attributes.value, parent.itemNumber)
    const isShort = !isImplied && endIndex - startIndex < longestOpening
    this.#open.push({
      name,
      start: startIndex,
      opening: isShort ? this.#markup.slice(startIndex, endIndex + 1) : `<${name}>`,
      itemNumber: numberOf(attributes.start, 1),
      weightBefore: this.#weight,
    })
    this.#elementCount += 1
    this.#weight += weightOf(name, attributes)
  }

  #isCutBefore(name: string, at: number): boolean {
    const length = at - this.#start + this.#elementCount * elementLength
    if (length > longestPiece || this.#weight > heaviestPiece) return true
    if (!starts.has(name)) return false
    const outermost = this.#open[0]
    // What has been cut once is no longer kept together, so its further pieces can be short.
    const isWhole = outermost && outermost.start >= this.#start
    if (!isWhole) {
      return (
        length > (this.#pieces.length > 0 ? pieceLength : firstPieceLength) ||
        this.#weight > pieceWeight
      )
    }
    return (
      at - outermost.start > longestElement ||
      this.#weight - outermost.weightBefore > heaviestElement
    )
  }

  onclosetag(name: string, isImplied: boolean): void {
    const closed = this.#open.pop()
    const parent = this.#open.at(-1)
    if (!closed || !parent) return
    if (name === 'li') parent.itemNumber += 1
    const end = isImplied ? this.#parser.startIndex : this.#parser.endIndex + 1
    if (repeated.has(name) && end - closed.start <= longestOpening) {
      parent.opening += this.#markup.slice(closed.start, end)
    }
  }

  ontext(text: string): void {
    const end = this.#parser.endIndex + 1
    const share = plainShare(text)
    while (text && end - this.#start > longestPiece * share) {
      const from = Math.max(this.#start, end - text.length)
      const to = Math.min(end, from + longestElement * share)
      this.#cut(from + breakWithin(this.#markup.slice(from, to)))
    }
  }
}

/** The number that an attribute holds, if it does. */
function numberOf(attribute: string | undefined, otherwise: number): number {
  const number = Number.parseInt(attribute ?? '', 10)
  return Number.isNaN(number) ? otherwise : number
}

/** A list's own `start` may follow the new one: of two attributes with one name, the first counts. */
function reopen({ name, opening, itemNumber }: OpenElement): string {
  return name === 'ol' ? opening.replace(/^<ol/i, `<ol start="${itemNumber}"`) : opening
}

/** After the last line of the text, or its last word. Without either, after its last whole character. */
function breakWithin(text: string): number {
  const end = text.lastIndexOf('\n') + 1 || text.lastIndexOf(' ') + 1
  return end || text.replace(/[\ud800-\udbff]$/, '').length
}
