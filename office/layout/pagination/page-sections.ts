import type { Node } from '#office/model/nodes/node.ts'
import type { PageSection } from '#office/schema/containers/page-sections.ts'
import type { PageSize } from '#office/schema/node-state.ts'
import type { MarginDecorator } from './decorator-table.ts'
import { findChangedSection } from './find-changed-section.ts'

interface SectionPage {
  readonly section: number
  readonly isFirst: boolean
}

/** The page that a section's first block is on. */
interface FirstPage {
  readonly page: number
  /** what it counts as */
  readonly number: number
}

/**
 * Tells the pages of a document's sections apart. The first block on a page settles which section it belongs to, so
 * pages have to be told in order while they are filled.
 */
export class PageSections {
  #sections: readonly PageSection[] = []
  #hasPapers = false
  #blockCount = 0
  /** the positions of their first blocks in the edit area */
  #starts: readonly number[] = []
  #byStart: ReadonlyMap<number, number> = new Map()
  /** by section, as far as their first blocks are placed */
  readonly #firstPages: FirstPage[] = []
  /** by page */
  readonly #pages: SectionPage[] = []

  /**
   * Gives the page from which on pages may have other sections than before; undefined where these only moved, or where no page
   * has the changed ones yet.
   */
  update(sections: readonly PageSection[] = [], area: Node | undefined): number | undefined {
    // Infinite if none has changed. If it is the number of old sections, a new one came behind them.
    const changed = findChangedSection(this.#sections, sections)
    // A new section that begins among the blocks of before takes them from the last one, whose pages may change, too.
    const isDivided =
      changed === this.#sections.length && sections[changed]!.block < this.#blockCount
    const last = isDivided ? changed - 1 : changed
    const firstChanged = last < 0 ? 0 : this.#firstPages[last]?.page
    this.#firstPages.length = Math.min(this.#firstPages.length, changed)
    this.#sections = sections
    this.#hasPapers ||= sections.some(({ paper }) => paper !== undefined)
    this.#blockCount = area?.childCount ?? 0
    this.#readStarts(area)
    return firstChanged
  }

  #readStarts(area: Node | undefined): void {
    // Without sections, there is nothing to look for among what may be thousands of blocks.
    const blocks = this.hasAny ? (area?.getContent() ?? []) : []
    const positions: number[] = []
    let position = 0
    for (const { nodeSize } of blocks) {
      positions.push(position)
      position += nodeSize
    }
    this.#starts = this.#sections.map(({ block }) => positions[block] ?? Number.POSITIVE_INFINITY)
    this.#byStart = new Map(this.#starts.map((start, index) => [start, index]))
  }

  get hasAny(): boolean {
    return this.#sections.length > 0
  }

  /** Whether some pages may have another size than the document's, or had one before a change. */
  get hasPapers(): boolean {
    return this.#hasPapers
  }

  /** `position` is that of the page's first block, `isWhole` false for the rest of one. */
  beginPage(page: number, position: number, isWhole: boolean): void {
    let section = this.#pages[page - 1]?.section ?? 0
    while ((this.#starts[section + 1] ?? Number.POSITIVE_INFINITY) <= position) section++
    const isFirst = page === 0 || (isWhole && this.#starts[section] === position)
    this.#pages[page] = { section, isFirst }
    if (isFirst) this.#setFirstPage(section, page)
  }

  /** The block at `position` begins on the page. Tells whether a section begins with it. */
  place(page: number, position: number): boolean {
    const section = this.#byStart.get(position)
    if (section === undefined) return false
    this.#setFirstPage(section, page)
    return true
  }

  #setFirstPage(section: number, page: number): void {
    const before = this.#firstPages[section - 1]
    const { number: own, side } = this.#sections[section]!
    let number = own ?? (before ? before.number + page - before.page : 1)
    if (side && (number % 2 === 0) !== (side === 'even')) number++
    this.#firstPages[section] = { page, number }
  }

  /** The type of the header or footer that the page shows; null for none. */
  typeOf(page: number, kind: MarginDecorator): string | null {
    const { section, isFirst } = this.#find(page)
    const cover = isFirst ? this.#sections[section]?.[kind]?.cover : undefined
    // An empty type says that there is none.
    return (cover ?? this.#usualType(section, page, kind)) || null
  }

  /** The type that names the first chapter to begin on the page, if that does so below the page's top. */
  chapterTypeOf(page: number, kind: MarginDecorator): string | undefined {
    const { section, isFirst } = this.#find(page)
    const own = this.#sections[section]
    if (isFirst && (own?.isChapter || own?.[kind]?.cover !== undefined)) return undefined
    for (let next = section + 1; this.#firstPages[next]?.page === page; next++) {
      if (this.#sections[next]?.isChapter) return this.#usualType(next, page, kind)
    }
    return undefined
  }

  #usualType(section: number, page: number, kind: MarginDecorator): string | undefined {
    const { even, normal } = this.#sections[section]?.[kind] ?? {}
    return even !== undefined && this.numberOf(page) % 2 === 0 ? even : normal
  }

  /** px above and below the page's text, where it has its own. */
  marginsOf(page: number): PageSection['margins'] {
    return this.#sections[this.#find(page).section]?.margins
  }

  /** How large the page is, where it hasn't the document's size. */
  paperOf(page: number): PageSize | undefined {
    return this.#hasPapers ? this.#sections[this.#find(page).section]?.paper : undefined
  }

  /** What the page counts as. */
  numberOf(page: number): number {
    const first = this.#firstPages[this.#find(page).section] ?? { page: 0, number: 1 }
    return first.number + page - first.page
  }

  numberFormatOf(page: number): string | undefined {
    return this.#sections[this.#find(page).section]?.numberFormat
  }

  /** How many pages the page's section has, of `all`. */
  pageCountOf(page: number, all: number): number {
    const { section } = this.#find(page)
    let first = section
    while (this.#sections[first]?.isWithin) first--
    let next = section + 1
    while (this.#sections[next]?.isWithin) next++
    return this.#endOf(next, all) - (this.#firstPages[first]?.page ?? 0)
  }

  /**
   * The index behind the last page that counts for the sections before this one. A page on which this one begins below their
   * text is still theirs.
   */
  #endOf(section: number, all: number): number {
    const page = this.#firstPages[section]?.page ?? all
    const isShared = page < all && this.#find(page).section < section
    return isShared ? page + 1 : page
  }

  /** Of pages without text, such as those for drawings below it, the last one with text tells. */
  #find(page: number): SectionPage {
    return this.#pages[page] ?? { section: this.#pages.at(-1)?.section ?? 0, isFirst: page === 0 }
  }
}
