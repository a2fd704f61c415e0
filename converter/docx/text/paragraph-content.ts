import { maxBy } from 'es-toolkit'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import type { PlacedDrawing } from '../../drawing/placed-drawing.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { TabStop } from '../styles/paragraph-properties.ts'
import { lettersOf } from './letters-of.ts'
import type { LineFont, RunFormat } from './run-formats.ts'

export interface DrawingAside extends PlacedDrawing {
  /** index of the part that it belongs to */
  readonly part: number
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

/** What one paragraph holds, gathered run by run. */
export class ParagraphContent {
  /** Page breaks stand between them. */
  readonly parts: NodeJson[][] = [[]]
  readonly bookmarks: string[] = []
  /** Drawings that the text doesn't flow around in its own lines. */
  readonly aside: DrawingAside[] = []
  /** Texts of boxes for which the page has no room (`w:txbxContent`). */
  readonly textsBelow: XmlElement[] = []
  /** Stops that tabs themselves ask for. */
  readonly tabStops: TabStop[] = []
  hasTabs = false
  /** The text is one from right to left. */
  runsLeft = false
  /** px from indent to indent, in the first line */
  lineWidth = 0
  /** of an equation that stands by itself */
  equationAlign: 'left' | 'center' | 'right' | undefined
  /** px that all of its text takes in one line */
  length = 0
  /** how many characters stand in each */
  readonly #fonts = new Map<LineFont, number>()

  get last(): NodeJson[] {
    return this.parts[this.parts.length - 1]!
  }

  get isEmpty(): boolean {
    return this.parts.length === 1 && this.last.length === 0
  }

  /**
   * What all lines get their height from: the font that most of the text stands in, or a higher one as large that is in
   * about every line. So a list of titles in two scripts has even lines.
   */
  get lineFont(): LineFont | undefined {
    const main = maxBy([...this.#fonts], ([, count]) => count)?.[0]
    if (!main) return undefined
    const least = lettersTogether * (this.linesIn(this.lineWidth) - 1)
    const usual = [...this.#fonts].filter(
      ([font, count]) => font === main || (font.size === main.size && count > least),
    )
    return maxBy(usual, ([font]) => font.lineHeight)?.[0]
  }

  /** How many lines of `width` px the text takes, without finding where each ends. */
  linesIn(width: number): number {
    let letters = 0
    for (const count of this.#fonts.values()) letters += count
    const lost = letters > 0 ? (lettersLost * this.length) / letters : 0
    return Math.max(1, Math.ceil(this.length / Math.max(width - lost, 1)))
  }

  addText(text: string, format: RunFormat, marks: readonly MarkJson[]): void {
    if (text === '') return
    const isEastAsian = eastAsianLetters.test(text)
    const font = isEastAsian ? format.eastAsian : format.latin
    this.length += lettersOf(format)[isEastAsian ? 'eastAsian' : 'latin'].ofText(text)
    this.#fonts.set(font, (this.#fonts.get(font) ?? 0) + text.length)
    const nodes = this.last
    const before = nodes[nodes.length - 1]
    // Editing histories cut texts into many runs that look the same.
    if (before?.type === 'text' && before.marks === marks) {
      before.text += text
      return
    }
    nodes.push({ type: 'text', marks, text })
  }

  addNode(node: NodeJson): void {
    this.last.push(node)
  }

  addTab(marks: readonly MarkJson[], stop?: TabStop): void {
    this.hasTabs = true
    if (stop) this.tabStops.push(stop)
    this.last.push(marks.length > 0 ? { type: 'tab', marks } : { type: 'tab' })
  }

  /** It is as high as a letter in its place. */
  addLineEnd(marks: readonly MarkJson[]): void {
    this.last.push({ type: 'hard_break', marks })
  }

  addAside(drawing: PlacedDrawing): void {
    this.aside.push({ ...drawing, part: this.parts.length - 1 })
  }

  /** The text begins below the paragraph's drawings. */
  goBelowDrawings(marks: readonly MarkJson[]): void {
    const isBeside = this.aside.some(({ anchor }) => anchor?.flowsBeside)
    if (!isBeside) this.addLineEnd(marks)
    this.aside.forEach((drawing, index) => {
      const { anchor } = drawing
      if (anchor) this.aside[index] = { ...drawing, anchor: { ...anchor, flowsBeside: false } }
    })
  }

  breakPage(): void {
    this.parts.push([])
  }
}
