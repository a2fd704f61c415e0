import { memoize, once } from 'es-toolkit'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { heightOfText } from '../drawings/height-of-text.ts'
import { referencesIn } from './decoration-references.ts'
import { isExactMargin } from './page-margins.ts'
import { hasCoverPage, type PageSetup } from './page-setup.ts'
import type { Sections } from './sections.ts'

/** Where texts begin below the headers of their sections. Many sections share a header, which is read once. */
export class TopsBelowHeaders {
  readonly #source: DocxSource
  readonly #sections: Sections
  readonly #references = once(() => referencesIn(this.#sections, 'header'))
  readonly #readHeader = memoize((part: string) => this.#source.package.readXml(part))
  /** px of each header, by the width of its lines */
  readonly #heights = new Map<XmlElement, Map<number, number>>()

  constructor(source: DocxSource, sections: Sections) {
    this.#source = source
    this.#sections = sections
  }

  /**
   * px from the paper's upper edge to the text of a section's first page: a header that needs more than the margin moves it
   * down.
   */
  find(page: PageSetup, index = 0): number {
    const section = this.#sections.all[index]
    const id = this.#references()[index]?.get(hasCoverPage(section) ? 'cover' : 'normal')
    const { package: file } = this.#source
    const part = id && file.relationshipsOf(file.mainPart).get(id)?.target
    const header = part && !isExactMargin(section, 'top') ? this.#readHeader(part) : undefined
    if (!header) return page.top
    // The height is an estimate: whatever it is, half of the page is left to the text.
    const end = page.header + this.#heightOf(header, page.contentWidth)
    return Math.min(Math.max(page.top, end), page.top + page.contentHeight / 2)
  }

  #heightOf(header: XmlElement, width: number): number {
    const heights = this.#heights.get(header) ?? new Map<number, number>()
    this.#heights.set(header, heights)
    const height = heights.get(width) ?? heightOfText(header, width, this.#source)
    heights.set(width, height)
    return height
  }
}
