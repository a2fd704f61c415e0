import type { NodeJson } from '../../document-json.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import type { DecorationReader } from './decoration-reader.ts'
import { type PageBorders, readPageBorders } from './page-borders.ts'
import { hasCoverPage, readNumberFormat } from './page-setup.ts'
import type { DecorationType, PageKind } from './sections.ts'

/**
 * By the kind of page, what pages call the header or footer that they show; "" for none. Without one of their own,
 * the first page and even ones are like all others.
 */
export type ShownTypes = Readonly<Partial<Record<PageKind, string>>>

/** Each is drawn once, for the pages to copy. Later pages go on with what those before them show. */
const mostDecorations = 300

interface Decoration {
  readonly type: DecorationType
  /** the relationship that leads to its part */
  readonly id: string | undefined
  /** of the pages' numbers */
  readonly numberFormat: string | undefined
  readonly borders: PageBorders | undefined
}

export interface ShownDecoration {
  node: NodeJson
  /** around the pages that show it */
  readonly borders: PageBorders | undefined
}

/** The headers and footers that a document's pages show, each of them once. */
export class ShownDecorations {
  readonly all: ShownDecoration[] = []
  readonly #source: DocxSource
  readonly #reader: DecorationReader
  readonly #names = new Map<string, string>()
  readonly #lastNames = new Map<string, string>()

  constructor(source: DocxSource, reader: DecorationReader) {
    this.#source = source
    this.#reader = reader
  }

  /** `references` are those of the section's headers or footers. */
  add(
    type: DecorationType,
    section: XmlElement | undefined,
    references: ReadonlyMap<PageKind, string> | undefined,
  ): ShownTypes {
    const bordersOf = (kind: PageKind) =>
      type === 'header' ? readPageBorders(section, kind, this.#source) : undefined
    const [borders, coverBorders] = [bordersOf('normal'), bordersOf('cover')]
    const hasTitle = hasCoverPage(section)
    const numberFormat = readNumberFormat(section)
    const usual = { type, numberFormat, borders }
    const shown: { -readonly [K in PageKind]?: string } = {
      normal: this.#nameOf({ ...usual, id: references?.get('normal') }, 'normal'),
    }
    if (hasTitle || !borders !== !coverBorders) {
      const id = references?.get(hasTitle ? 'cover' : 'normal')
      shown.cover = this.#nameOf({ ...usual, id, borders: coverBorders }, 'cover')
    }
    if (this.#source.settings.hasEvenHeaders) {
      shown.even = this.#nameOf({ ...usual, id: references?.get('even') }, 'even')
    }
    return shown
  }

  /** The first one of each kind has the place that every document has for it. */
  #nameOf(decoration: Decoration, kind: PageKind): string {
    const key = JSON.stringify(decoration)
    const place = `${decoration.type} ${kind}`
    const name = this.#names.get(key) ?? this.#read(decoration, kind, this.#lastNames.get(place))
    this.#names.set(key, name)
    this.#lastNames.set(place, name)
    return name
  }

  #read(
    { type, id, numberFormat, borders }: Decoration,
    kind: PageKind,
    last: string | undefined,
  ): string {
    if (!borders && !this.#reader.has(id)) return ''
    if (this.all.length >= mostDecorations) return last ?? ''
    const isFirst = !this.all.some(({ node }) => node.type === type && node.attrs?.type === kind)
    const name = isFirst ? kind : `${type}${this.all.length + 1}`
    this.all.push({ node: this.#reader.read(type, name, id, numberFormat), borders })
    return name
  }
}
