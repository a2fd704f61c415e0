/*
 * Sorts the elements of a run by name and passes each on: tabs and breaks to the paragraph's
 * content, drawings to their reader. It keeps no text itself but changes the content and the page
 * count that it shares with the open paragraph, so elements have to come in the order of the
 * document.
 */
import type { XmlElement } from '../../xml/xml-element.ts'
import type { Frame } from '../docx-source.ts'
import type { DrawingReader } from '../drawings/drawing-reader.ts'
import type { PaintedPages } from '../sections/painted-pages.ts'
import { readLeader } from '../styles/tab-stops.ts'
import type { OpenParagraph } from './open-paragraph.ts'
import type { ParagraphContent } from './paragraph-content.ts'
import type { RunFormat } from './run-format.ts'
import type { TextWriter } from './text-writer.ts'

/** Reads what stands between the letters of text that is shown: tabs, breaks and drawings. */
export class LineSigns {
  readonly #frame: Frame
  readonly #content: ParagraphContent
  readonly #pages: PaintedPages
  readonly #texts: TextWriter
  readonly #drawings: DrawingReader

  constructor(paragraph: OpenParagraph, texts: TextWriter, drawings: DrawingReader) {
    this.#frame = paragraph.frame
    this.#content = paragraph.content
    this.#pages = paragraph.source.pages
    this.#texts = texts
    this.#drawings = drawings
  }

  /** Other elements are passed over. */
  read(element: XmlElement, format: RunFormat): void {
    switch (element.name) {
      case 'w:tab':
        this.#content.addTab(this.#texts.marksOf(format))
        return
      case 'w:ptab':
        this.#addPositionedTab(element, format)
        return
      case 'w:lastRenderedPageBreak':
        // Columns are noted like pages, and shown as one.
        if (!this.#frame.aroundColumns) this.#content.notePageStart()
        return
      case 'w:br':
      case 'w:cr':
        this.#readBreak(element, format)
        return
      case 'w:drawing':
      case 'w:pict':
      case 'w:object':
        this.#drawings.read(element, format)
        return
    }
  }

  #readBreak({ attributes }: XmlElement, format: RunFormat): void {
    const type = attributes['w:type']
    const { isBody, aroundColumns } = this.#frame
    const breaksPage = type === 'page' || type === 'column'
    // Outside the body a page or column break adds nothing, not even a line end, unless it also
    // clears all sides.
    if (breaksPage && isBody) {
      // A column break ends a column only in a frame around columns; elsewhere it ends the page.
      const ends = type === 'column' && aroundColumns ? 'column' : 'page'
      this.#content.endPart(ends)
      // The end of a column leaves the page count as it is.
      if (ends === 'page') this.#pages.breakPage()
    } else if (attributes['w:clear'] === 'all') {
      this.#content.goBelowDrawings(this.#texts.marksOf(format))
    } else if (!breaksPage) {
      // Breaks without a type and those that clear just one side end up here.
      this.#content.addLineEnd(this.#texts.marksOf(format))
    }
  }

  /** A tab to the middle or the end of the line, wherever the paragraph's own stops are. */
  #addPositionedTab({ attributes }: XmlElement, format: RunFormat): void {
    const type = attributes['w:alignment']
    const { width } = this.#frame
    // In a frame 600 px wide, 'center' gives a stop at 300 and 'right' one at 600. Any other
    // alignment gives none, so the tab is added just as a plain `w:tab` is.
    this.#content.addTab(
      this.#texts.marksOf(format),
      type === 'center' || type === 'right'
        ? { pos: type === 'center' ? width / 2 : width, type, leader: readLeader(attributes) }
        : undefined,
    )
  }
}
