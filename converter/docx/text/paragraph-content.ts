import { maxBy } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import type { AttrsJson, FootnoteReferenceJson, MarkJson, NodeJson } from '../../document-json.ts'
import type { AnchoredDrawing } from '../../drawing/placed-drawing.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import type { LetterWidths } from '../../fonts/letter-widths.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { EmptyContents } from '../fields/field.ts'
import { lettersOf } from '../lines/letters-of.ts'
import type { TabStop } from '../styles/tab-stops.ts'
import type { LineFont, RunFormat } from './run-format.ts'

export interface DrawingAside extends AnchoredDrawing {
  /** index of the part that it belongs to */
  readonly part: number
  /** how many letters and other signs of that part stood before the page on which its author saw it */
  readonly pageStart: number
}

/** Where a paragraph's text begins, and the number with it: page breaks may stand above. */
export function textStart(parts: readonly (readonly NodeJson[])[]): number {
  return Math.max(
    0,
    parts.findIndex(({ length }) => length > 0),
  )
}

/** A line ends before the word that doesn't fit: it lacks half a word, on average. */
const lettersLost = 3

/** Letters in another font come in words: fewer for each line leave some lines without any. */
const lettersTogether = 8

/** What stands in the other font of an East Asian text: the signs that both have stand in either. */
const letterOfOthers = /[\u0020-\u10ff\u1200-\u1fff]/g
/** The frame around a digit, as large as a key: in another font than that it would stand beside it. */
const keycap = /^\ufe0f?\u20e3/

/** No paragraph is as long as so many pages. */
const mostPageStarts = 500

/** What one paragraph holds, gathered run by run. */
export class ParagraphContent {
  /** Page breaks stand between them. */
  readonly parts: NodeJson[][] = [[]]
  readonly bookmarks: string[] = []
  /** Drawings that the text doesn't flow around in its own lines. */
  readonly aside: DrawingAside[] = []
  /** Texts of other files that it names, and of boxes for which the page has no room (`w:txbxContent`). */
  readonly textsBelow: XmlElement[] = []
  /** For each part, how many letters and other signs stood before each page that its author saw begin. */
  readonly pageStarts: number[][] = [[]]
  /** For each part, the footnotes that it refers to. */
  readonly footnotes: FootnoteReferenceJson[][] = [[]]
  /** Stops that tabs themselves ask for. */
  readonly tabStops: TabStop[] = []
  /** px from the text's edge to where the text begins after a marker; no stop before that counts */
  markerStop: number | undefined
  /** of a table of contents that ends here and is still to be made */
  emptyContents: EmptyContents | undefined
  hasTabs = false
  /** For each break between the parts, whether it ends a column, and no page. */
  readonly endsColumns: boolean[] = []
  /** The text is one from right to left. */
  runsLeft = false
  /** px from indent to indent, in the first line */
  lineWidth = 0
  /** words with their reading above them, which are among its nodes */
  readonly readings: NodeJson[] = []
  /** of an equation that stands by itself */
  equationAlign: 'left' | 'center' | 'right' | undefined
  /** px of all text that was measured */
  #length = 0
  /** px that all of it takes in one line at most: short texts need no more, and measuring them takes time */
  #mostLength = 0
  #unmeasured: (readonly [text: string, letters: LetterWidths])[] = []
  /** those that its author set */
  #lineEnds = 0
  /** letters and other signs in the last part */
  #signs = 0
  /** how many characters stand in each */
  readonly #fonts = new Map<LineFont, number>()
  /** px that texts stand above the line, or below it */
  readonly #raises = new Set<number>()
  #hasScripts = false
  /** Numbers of notes stand in it, or their signs. */
  refersToNotes = false

  get last(): NodeJson[] {
    return this.parts[this.parts.length - 1]!
  }

  get isEmpty(): boolean {
    return this.parts.length === 1 && this.last.length === 0
  }

  /** All of its text stands equally far above the line, or below it. */
  get isRaised(): boolean {
    return this.#raises.size === 1 && !this.#raises.has(0)
  }

  /** px that all of its text takes in one line */
  get length(): number {
    for (const [text, letters] of this.#unmeasured) this.#length += letters.ofText(text)
    this.#unmeasured = []
    return this.#length
  }

  /**
   * What all lines get their height from: the highest font of a single line, else the one that most of the text stands
   * in, or a higher one as large that is in about every line. So a list of titles in two scripts has even lines.
   */
  get lineFont(): LineFont | undefined {
    const main = maxBy([...this.#fonts], ([, count]) => count)?.[0]
    if (!main) return undefined
    const higher = [...this.#fonts].filter(([font]) => font.lineHeight > main.lineHeight)
    // Most texts have one font: finding out how many lines they take costs time.
    if (higher.length === 0) return main
    const lines = this.linesIn(this.lineWidth)
    const least = lettersTogether * (lines - 1)
    const usual = higher.filter(
      ([font, count]) => lines === 1 || (font.size === main.size && count > least),
    )
    return maxBy(usual, ([font]) => font.lineHeight)?.[0] ?? main
  }

  /**
   * pt of the largest letters that fit into a line of `font`: letters of one script may be larger than those of another and
   * need lower lines.
   */
  largestIn({ size, lineHeight }: LineFont): number {
    let largest = size
    for (const other of this.#fonts.keys()) {
      if (other.lineHeight <= lineHeight) largest = Math.max(largest, other.size)
    }
    return largest
  }

  /** Of all that a line may hold, only its raised and lowered letters are drawn smaller than `font`. */
  hasOnlyScriptsBelow({ size }: LineFont): boolean {
    return this.#hasScripts && [...this.#fonts.keys()].every(font => font.size >= size)
  }

  /** How many lines of `width` px the text takes, without finding where each ends. */
  linesIn(width: number): number {
    let letters = 0
    for (const count of this.#fonts.values()) letters += count
    const least = this.#lineEnds + 1
    if (letters === 0 || this.#mostLength <= width || this.length <= width) return least
    // In narrow columns words are short, or broken.
    const lost = Math.min((lettersLost * this.length) / letters, width / 3)
    return Math.max(least, Math.ceil(this.length / Math.max(width - lost, 1)))
  }

  addText(text: string, format: RunFormat, marks: readonly MarkJson[]): void {
    if (text === '') return
    const isEastAsian = eastAsianLetters.test(text)
    this.#unmeasured.push([text, lettersOf(format)[isEastAsian ? 'eastAsian' : 'latin']])
    // Hardly a letter is wider than its size.
    this.#mostLength += text.length * pxFromPt(format.latin.size)
    const others = isEastAsian ? (text.match(letterOfOthers)?.length ?? 0) : text.length
    this.#countLetters(format.latin, others)
    this.#countLetters(format.eastAsian, text.length - others)
    this.#signs += text.length
    this.#raises.add(format.raise)
    this.#hasScripts ||= marks.some(({ _ }) => _ === 'superscript' || _ === 'subscript')
    const nodes = this.last
    const before = nodes[nodes.length - 1]
    const [frame = ''] = (before?.type === 'text' && keycap.exec(text)) || []
    if (frame) before!.text += frame
    const rest = text.slice(frame.length)
    if (rest === '') return
    // Editing histories cut texts into many runs that look the same.
    if (before?.type === 'text' && before.marks === marks) {
      before.text += rest
      return
    }
    nodes.push({ type: 'text', marks, text: rest })
  }

  /** A font in which nothing is written makes no line higher. */
  #countLetters(font: LineFont, count: number): void {
    if (count > 0) this.#fonts.set(font, (this.#fonts.get(font) ?? 0) + count)
  }

  addNode(node: NodeJson): void {
    this.#signs++
    this.last.push(node)
  }

  addTab(marks: readonly MarkJson[], stop?: TabStop): void {
    this.hasTabs = true
    if (stop) this.tabStops.push(stop)
    this.addNode(marks.length > 0 ? { type: 'tab', marks } : { type: 'tab' })
  }

  /** It is as high as a letter in its place. */
  addLineEnd(marks: readonly MarkJson[], attrs?: AttrsJson<'hard_break'>): void {
    this.#lineEnds++
    this.addNode({ type: 'hard_break', ...(attrs && { attrs }), marks })
  }

  addAside(drawing: AnchoredDrawing): void {
    const pageStart = this.pageStarts.at(-1)!.at(-1) ?? 0
    this.aside.push({ ...drawing, part: this.parts.length - 1, pageStart })
  }

  /** The text goes on below the paragraph's drawings, and those of others that stand there. */
  goBelowDrawings(marks: readonly MarkJson[]): void {
    const isBeside = this.aside.some(({ anchor }) => anchor.flowsBeside)
    if (!isBeside || this.last.length > 0) {
      this.addLineEnd(marks, { goesBelow: true })
      return
    }
    this.aside.forEach((drawing, index) => {
      this.aside[index] = { ...drawing, anchor: { ...drawing.anchor, flowsBeside: false } }
    })
  }

  /** Its author saw what follows at the top of a page. */
  notePageStart(): void {
    const starts = this.pageStarts.at(-1)!
    if (starts.at(-1) !== this.#signs && starts.length < mostPageStarts) starts.push(this.#signs)
  }

  referToFootnote(id: string): void {
    this.footnotes.at(-1)!.push({ at: this.#signs, id })
  }

  breakPage(endsColumn = false): void {
    this.endsColumns.push(endsColumn)
    this.parts.push([])
    this.footnotes.push([])
    this.pageStarts.push([])
    this.#signs = 0
  }
}
