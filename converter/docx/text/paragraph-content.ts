import type { AttrsJson, FootnoteReferenceJson, MarkJson, NodeJson } from '../../document-json.ts'
import type { AnchoredDrawing } from '../../drawing/placed-drawing.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { EmptyContents } from '../fields/field.ts'
import type { TabStop } from '../styles/tab-stops.ts'
import { ParagraphLetters } from './paragraph-letters.ts'
import type { RunFormat } from './run-format.ts'

export interface DrawingAside extends AnchoredDrawing {
  /** index of the part that it belongs to */
  readonly part: number
  /** on how many pages after its first one that part had gone on, where its author saw the drawing */
  readonly page: number
}

/** Where a paragraph's text begins, and the number with it: page breaks may stand above. */
export function textStart(parts: readonly (readonly NodeJson[])[]): number {
  return Math.max(
    0,
    parts.findIndex(({ length }) => length > 0),
  )
}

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
  /** Numbers of notes stand in it, or their signs. */
  refersToNotes = false
  readonly letters = new ParagraphLetters()
  /** how long the last part is: UTF-16 units of its texts, and 1 for each other node */
  #signs = 0

  get last(): NodeJson[] {
    return this.parts[this.parts.length - 1]!
  }

  get isEmpty(): boolean {
    return this.parts.length === 1 && this.last.length === 0
  }

  addBookmark(name: string | undefined): void {
    if (name) this.bookmarks.push(name)
  }

  addText(text: string, format: RunFormat, marks: readonly MarkJson[]): void {
    if (text === '') return
    this.letters.add(text, format, marks)
    this.#signs += text.length
    const nodes = this.last
    const before = nodes[nodes.length - 1]
    const [frame = ''] = (before?.type === 'text' && keycap.exec(text)) || []
    if (frame) before!.text += frame
    const rest = text.slice(frame.length)
    if (rest === '') return
    // Editing histories cut texts into many runs that look the same. These share one list of marks (`SharedMarks`).
    if (before?.type === 'text' && before.marks === marks) {
      before.text += rest
      return
    }
    nodes.push({ type: 'text', marks, text: rest })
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

  /** `marks` are those of a letter in its place: it makes the line as high as that would. */
  addLineEnd(marks: readonly MarkJson[], attrs?: AttrsJson<'hard_break'>): void {
    this.letters.endLine()
    this.addNode({ type: 'hard_break', ...(attrs && { attrs }), marks })
  }

  addAside(drawing: AnchoredDrawing): void {
    const page = this.pageStarts.at(-1)!.length
    this.aside.push({ ...drawing, part: this.parts.length - 1, page })
  }

  /** Puts nodes before all that a part holds. */
  addBefore(part: number, added: readonly NodeJson[]): void {
    this.parts[part]!.unshift(...added)
    const moved = (at: number) => at + added.length
    // A page that began with the part begins with what is added.
    this.pageStarts[part] = this.pageStarts[part]!.map(at => (at > 0 ? moved(at) : 0))
    this.footnotes[part] = this.footnotes[part]!.map(({ at, id }) => ({ at: moved(at), id }))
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

  /** A page or a column ends here, and the next part begins. */
  endPart(ends: 'page' | 'column'): void {
    this.endsColumns.push(ends === 'column')
    this.parts.push([])
    this.footnotes.push([])
    this.pageStarts.push([])
    this.#signs = 0
  }
}
