import { type BuiltDocument, documentPart } from '../../container/built-document.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { makeRoom } from './empty-room.ts'
import { ListNumbering } from './list-styles.ts'
import type { PageTextKind, PageTextPlace } from './page-layouts.ts'
import { frameText, hasFrame } from './page-text-frame.ts'
import { noSection } from './section-look.ts'
import { type TextParts, TextWriter } from './text-writer.ts'

/** The headers and footers of a text, each written once into a part of its own. */
export class PageTexts {
  readonly #styles: OdfStyles
  readonly #partsOf: (part: string) => TextParts
  readonly #file: BuiltDocument
  readonly #ids = new Map<XmlElement, string>()
  #hasEvenPages = false

  constructor(styles: OdfStyles, partsOf: (part: string) => TextParts, file: BuiltDocument) {
    this.#styles = styles
    this.#partsOf = partsOf
    this.#file = file
  }

  /** Whether even pages have any of their own. */
  get hasEvenPages(): boolean {
    return this.#hasEvenPages
  }

  /** See `PageTextWriter`. */
  add(kind: PageTextKind, text: XmlElement, { distance, height, look }: PageTextPlace): string {
    const known = this.#ids.get(text)
    if (known !== undefined) return known
    this.#hasEvenPages ||= text.name.endsWith('-left')
    const target = documentPart(`${kind}${this.#ids.size + 1}`)
    const lists = new ListNumbering(this.#styles)
    const writer = new TextWriter(this.#styles, lists, this.#partsOf(target))
    const marginAt = (side: string) => readTwips(look.get(`fo:margin-${side}`)) ?? 0
    const around = { ...noSection, left: marginAt('left'), right: marginAt('right') }
    const written = writer.write(text, around)
    const blocks = hasFrame(look) ? [frameText(written, look, height)] : written
    const room = makeRoom(kind === 'header' ? 'after' : 'before', distance)
    const all = kind === 'header' ? [...blocks, ...room] : [...room, ...blocks]
    const id = this.#file.addPageText(kind, all, target)
    this.#ids.set(text, id)
    return id
  }
}
