import type { NodeJson, PageSectionJson } from '../../document-json.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import type { Chapters } from './chapters.ts'
import type { DecorationParts } from './decoration-parts.ts'
import { DecorationReader, type PageLook } from './decoration-reader.ts'
import type { DecorationType, PageKind } from './decoration-references.ts'
import { type PageBorders, readPageBorders } from './page-borders.ts'
import { distanceOf, isExactMargin } from './page-margins.ts'
import { readChapterNumber, readNumberFormat } from './page-number-format.ts'
import { hasCoverPage, readPageSetup } from './page-setup.ts'
import { RepeatedTitles } from './repeated-titles.ts'
import { frameOfSection } from './section-frame.ts'
import { comparePapers, pageOfSection } from './section-paper.ts'

export type ShownTypes = PageSectionJson['header']

/** Each is drawn once, for the pages to copy. Later pages go on with what those before them show. */
const mostDecorations = 300

interface Decoration extends PageLook {
  readonly type: DecorationType
  /** the relationship that leads to its part */
  readonly id: string | undefined
  /** px from the paper's edge */
  readonly distance: number
  readonly borders: PageBorders | undefined
}

export interface ShownDecoration {
  node: NodeJson
  /** px from the paper's edge */
  readonly distance: number
  /** around the pages that show it */
  readonly borders: PageBorders | undefined
}

/** The headers and footers that a document's pages show, each of them once. */
export class ShownDecorations {
  readonly all: ShownDecoration[] = []
  readonly #source: DocxSource
  readonly #reader: DecorationReader
  readonly #parts: DecorationParts
  readonly #titles: RepeatedTitles
  /** the section whose margins the document has */
  readonly #main: XmlElement | undefined
  /** the names that pages call them, by all that they show (`#keyOf`) */
  readonly #names = new Map<string, string>()
  /** by type and kind of page, the name of the latest one */
  readonly #lastNames = new Map<string, string>()

  constructor(
    source: DocxSource,
    parts: DecorationParts,
    chapters: Chapters,
    main: XmlElement | undefined,
  ) {
    this.#source = source
    this.#reader = new DecorationReader(source, parts)
    this.#parts = parts
    this.#titles = new RepeatedTitles(chapters, parts)
    this.#main = main
  }

  /** What the section's pages show. `references` are those of its headers or footers. */
  add(
    type: DecorationType,
    section: XmlElement | undefined,
    references: ReadonlyMap<PageKind, string> | undefined,
  ): ShownTypes {
    const shown = this.addLater(type, section, references)
    const [borders, coverBorders] = (['normal', 'cover'] as const).map(kind =>
      this.#bordersOf(type, section, kind),
    )
    const hasCover = hasCoverPage(section)
    // The lines around the first page, or around all others, need a header that only these have.
    const hasOwnBorders = (borders === undefined) !== (coverBorders === undefined)
    if (!hasCover && !hasOwnBorders) return shown
    const id = this.#parts.firstLike(references?.get(hasCover ? 'cover' : 'normal'))
    const usual = this.#usualIn(type, section)
    const cover = this.#nameOf({ ...usual, id, borders: coverBorders }, 'cover')
    return { ...shown, cover }
  }

  /** Like `add`, for pages in the midst of the section, where a heading that they repeat gives way to the next one. */
  addLater(
    type: DecorationType,
    section: XmlElement | undefined,
    references: ReadonlyMap<PageKind, string> | undefined,
  ): ShownTypes {
    const usual = {
      ...this.#usualIn(type, section),
      borders: this.#bordersOf(type, section, 'normal'),
    }
    const nameOf = (kind: PageKind) =>
      this.#nameOf({ ...usual, id: this.#parts.firstLike(references?.get(kind)) }, kind)
    const normal = nameOf('normal')
    return this.#source.settings.hasEvenHeaders ? { normal, even: nameOf('even') } : { normal }
  }

  /** The levels of the headings that these headers or footers repeat, once they are added. */
  levelsIn(references: ReadonlyMap<PageKind, string> | undefined): number[] {
    const ids = [...(references?.values() ?? [])]
    return ids.flatMap(id => [...this.#titles.levelsIn(this.#parts.firstLike(id))])
  }

  #usualIn(type: DecorationType, section: XmlElement | undefined) {
    const { page } = this.#source
    const { width, margins } = frameOfSection(section, this.#main, page)
    return {
      type,
      page: {
        ...pageOfSection(section, this.#main, page),
        numberFormat: readNumberFormat(section),
        chapterNumber: readChapterNumber(section),
      },
      sides: { width, margins },
      distance: distanceOf(section, type),
      staysInMargin: isExactMargin(section, type === 'header' ? 'top' : 'bottom'),
    }
  }

  #bordersOf(
    type: DecorationType,
    section: XmlElement | undefined,
    kind: PageKind,
  ): PageBorders | undefined {
    const { page } = this.#source
    // They count from the section's own margins, also on paper like that of all others.
    const saysPaper = comparePapers(section, this.#main) !== 'unknown'
    const own = saysPaper ? readPageSetup(section, page.gutterSide === 'top') : page
    const borders = readPageBorders(section, kind, own, this.#source)
    // A page's footer lies over its header.
    return type === (borders?.isInFront ? 'footer' : 'header') ? borders : undefined
  }

  /** What pages call it: it is read unless one that shows the same was. Empty where they have none. */
  #nameOf(decoration: Decoration, kind: PageKind): string {
    const place = `${decoration.type} ${kind}`
    const known = this.#names.get(this.#keyOf(decoration))
    const name = known ?? this.#read(decoration, kind, this.#lastNames.get(place))
    // The key may have changed: reading has told which headings it repeats.
    this.#names.set(this.#keyOf(decoration), name)
    this.#lastNames.set(place, name)
    return name
  }

  #keyOf(decoration: Decoration): string {
    return JSON.stringify([decoration, this.#titles.shownIn(decoration.id)])
  }

  #read(
    { type, id, distance, borders, ...look }: Decoration,
    kind: PageKind,
    last: string | undefined,
  ): string {
    if (!borders && !this.#parts.find(id)) return ''
    if (this.all.length >= mostDecorations || !this.#reader.hasRoom) return last ?? ''
    // The first one of each kind has the name that every document has for it.
    const isFirst = !this.all.some(({ node }) => node.type === type && node.attrs?.type === kind)
    const name = isFirst ? kind : `${type}${this.all.length + 1}`
    const node = this.#reader.read({ type, name, id }, look, this.#titles.startReading(id))
    const placed = type === 'footer' ? this.#reader.placeOf(id, node, look.page) : undefined
    if (placed) node.content = [placed.table]
    this.all.push({ node, distance: placed?.distance ?? distance, borders })
    return name
  }
}
