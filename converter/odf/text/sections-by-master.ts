import type { FootnoteLine } from '../../text-settings.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { footnoteLineOf } from './footnote-line.ts'
import type { PageFollower } from './page-flow.ts'
import { pageColor } from './page-ground.ts'
import { findPage, masterAfterTitle } from './page-masters.ts'
import { hasColumns, makeSection } from './page-section.ts'
import { roomAboveTitle } from './page-text-room.ts'
import type { PageTexts } from './page-texts.ts'
import type { PageTurn } from './page-turn.ts'
import { partOfSection, type SectionColumns } from './section-columns.ts'

/** Follows a text from master page to master page: the pages between two of them become a section. */
export class SectionsByMaster implements PageFollower {
  readonly #styles: OdfStyles
  readonly #texts: PageTexts
  #master: string | undefined
  #firstNumber: number | undefined
  readonly #titleRooms: number[] = []
  /** `w:sectPr` of the pages since the last turn: each part with other columns repeats it. */
  #section: XmlElement | undefined
  #columns: SectionColumns | undefined
  /** whether the current part begins below another one, on the same page */
  #hasPartAbove = false
  readonly #colors = new Set<string | undefined>()
  #footnoteLine: FootnoteLine | undefined

  /** `texts` takes the headers and footers. */
  constructor(styles: OdfStyles, texts: PageTexts) {
    this.#styles = styles
    this.#texts = texts
  }

  /**
   * 1/20 pt that are missing above the text of each section's first page, for those that have ended. Parts with
   * other columns count as sections; those that begin below another part have 0.
   */
  get titleRooms(): readonly number[] {
    return this.#titleRooms
  }

  get hasColumns(): boolean {
    return hasColumns(this.#master, this.#styles)
  }

  /** that of all pages, once the last section has ended; modern texts have but one */
  get color(): string | undefined {
    const [color] = this.#colors
    return this.#colors.size === 1 ? color : undefined
  }

  /** that of the first pages which have any, as modern texts have but one */
  get footnoteLine(): FootnoteLine | undefined {
    return this.#footnoteLine
  }

  /** Gives the end of the section before, unless the pages go on as they are. */
  turn({ master, isFirst, endsTitle, number }: PageTurn): XmlElement | undefined {
    const afterTitle =
      isFirst || !endsTitle ? undefined : masterAfterTitle(this.#master, this.#styles)
    const next = master ?? afterTitle
    if (next === undefined) return undefined
    const ended = isFirst ? undefined : this.endSection(afterTitle !== undefined)
    this.#master = next
    this.#firstNumber = number
    this.#section = undefined
    this.#hasPartAbove = false
    return ended
  }

  /** What follows runs in these columns, or in those of its pages. Gives the end of what is above, if there is anything. */
  turnColumns(columns: SectionColumns | undefined, isFirst: boolean): XmlElement | undefined {
    const ended = isFirst ? undefined : this.endSection()
    this.#columns = columns
    this.#hasPartAbove = !isFirst
    return ended
  }

  /** `isAlone` for a single page: a title before pages of another layout, or all that the text has. */
  endSection(isAlone = false): XmlElement {
    const beginsPage = !isAlone && !this.#hasPartAbove
    this.#titleRooms.push(beginsPage ? roomAboveTitle(this.#master, this.#styles) : 0)
    this.#colors.add(pageColor(findPage(this.#master, this.#styles), this.#styles))
    this.#footnoteLine ??= footnoteLineOf(this.#master, this.#styles)
    const addText: PageTexts['add'] = (kind, text, place) => this.#texts.add(kind, text, place)
    const pages = { firstNumber: this.#firstNumber, isAlone }
    this.#section ??= makeSection(this.#master, this.#styles, addText, pages)
    return partOfSection(this.#section, this.#columns, this.#hasPartAbove)
  }
}
