import type { NodeJson } from '../../document-json.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { BlockRow } from '../blocks/block-row.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import type { BodySections } from './body-sections.ts'

/** What happens to a row of blocks where one section ends and the next one begins. */
export class SectionEnds {
  readonly #sections: BodySections
  readonly #source: DocxSource
  readonly #story: Story

  constructor(sections: BodySections, source: DocxSource, story: Story) {
    this.#sections = sections
    this.#source = source
    this.#story = story
  }

  /** Gives the frame of the section that the block belongs to. From there on, `row` has its sides. */
  enter(block: XmlElement, row: BlockRow, around: Frame): Frame {
    const sections = this.#sections
    const beginsSection = around.isBody && sections.isUnread
    const frame = sections.frameOf(around, block)
    row.changeSides(frame.width, frame.margins)
    // Other sides may add to the row what is left of the section above, such as the space below its last paragraph.
    if (beginsSection) sections.moveStart(row.last)
    return frame
  }

  /** A section whose first paragraph asks for a page of its own begins there. `above` was the last block before the break. */
  moveBelowBreak(row: BlockRow, above: NodeJson | undefined): void {
    const sections = this.#sections
    if (sections.blocksBefore.at(-1) === above) sections.moveStart(row.last)
  }

  end(row: BlockRow): void {
    const sections = this.#sections
    row.endBorders()
    if (sections.nextBeginsPage) row.breakPage()
    else if (sections.nextBeginsColumn) row.breakColumn()
    sections.end(row.last)
    this.#story.fields.section = sections.index + 1
    this.#source.notes.beginSection(sections.properties)
  }
}
