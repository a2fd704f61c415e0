/*
 * Turns the headers and footers of master pages into parts of the built document and gives their
 * ids. `add` first looks for an id that it gave for the same master and element. Only without one
 * does it write the text, put frame, distance and page ground around it, and store the part. Ids,
 * count and the note on even pages last as long as the object, so all sections of a document have
 * to share one.
 */
import { type BuiltDocument, documentPart } from '../../container/built-document.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { holdRun, makeRoom } from './empty-room.ts'
import { ListNumbering } from './list-numbering.ts'
import { makePageGround } from './page-ground.ts'
import { frameText, hasFrame } from './page-text-frame.ts'
import type { PageTextPlace } from './page-text-references.ts'
import type { PageTextKind } from './page-text-room.ts'
import { trimCell } from './paragraph-spaces.ts'
import { noSection } from './section-look.ts'
import type { TextParts } from './text-parts.ts'
import { TextWriter } from './text-writer.ts'

/** The headers and footers of a text, each written once into a part of its own. */
export class PageTexts {
  readonly #styles: OdfStyles
  readonly #partsOf: (part: string) => TextParts
  readonly #file: BuiltDocument
  /** by the master whose pages have them, then by their own elements */
  readonly #ids = new Map<XmlElement | undefined, Map<XmlElement, string>>()
  #count = 0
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
  add(
    kind: PageTextKind,
    text: XmlElement,
    { distance, height, look, page }: PageTextPlace,
  ): string {
    // The element alone wouldn't do as a key: one empty header stands in for all missing ones,
    // while the ground written with it depends on the master.
    const ids = this.#ids.get(page) ?? new Map<XmlElement, string>()
    this.#ids.set(page, ids)
    // Even pages without a text of their own pass the same element as the usual ones, and so get
    // the same id.
    const known = ids.get(text)
    if (known !== undefined) return known
    this.#hasEvenPages ||= text.name.endsWith('-left')
    // Headers and footers share the count: a header and then a footer get the numbers 1 and 2.
    const target = documentPart(`${kind}${++this.#count}`)
    const lists = new ListNumbering(this.#styles)
    const parts = this.#partsOf(target)
    const writer = new TextWriter(this.#styles, lists, parts)
    const marginAt = (side: string) => readTwips(look.get(`fo:margin-${side}`)) ?? 0
    const section = { ...noSection, left: marginAt('left'), right: marginAt('right') }
    const hasSpaceAtCellEnd = kind === 'header' && parts.habits.hasSpaceAtHeaderEnd
    const written = trimCell(writer.write(text, section), {
      hasSpaceAtTop: true,
      hasSpaceAtCellEnd,
    })
    // The distance is added outside of the frame, so that ground and lines end where the text
    // does.
    const blocks = hasFrame(look) ? [frameText(written, look, height)] : written
    const room = makeRoom(kind === 'header' ? 'after' : 'before', distance)
    const ground = kind === 'header' && page && makePageGround(page, this.#styles, parts)
    const behind = ground ? [holdRun(ground)] : []
    const all = kind === 'header' ? [...behind, ...blocks, ...room] : [...room, ...blocks]
    const id = this.#file.addPageText(kind, all, target)
    ids.set(text, id)
    return id
  }
}
