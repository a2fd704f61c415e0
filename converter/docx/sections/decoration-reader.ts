import { Allowance } from '#common/painting/allowance.ts'
import { mostOfPage } from '#common/painting/costs.ts'
import { PageBudget } from '#common/painting/page-budget.ts'
import type { AttrsJson, NodeJson, WatermarkJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import { placeByPage } from '../drawings/header-drawings.ts'
import { FieldStack } from '../fields/field-stack.ts'
import { ListMap } from '../numbering/list-map.ts'
import { NumberCounter } from '../numbering/number-counter.ts'
import { StoryReader } from '../story-reader.ts'
import type { DecorationType } from './decoration-references.ts'
import type { PageSetup } from './page-setup.ts'
import { PaintedPages } from './painted-pages.ts'
import { type PlacedFooter, placedFooter } from './placed-footer.ts'
import { readWatermark } from './watermark.ts'

/** How many pages a phone has drawn at a time, with those around the view. Each has copies of its header and footer. */
const pagesInView = 8

/** Bytes of all headers and footers together, five times what any real file has. */
const mostText = 2_000_000

/** Nodes of all headers and footers together, many times what any real file has: they are drawn at once. */
const mostNodes = 10_000

/** Pages that a header's blocks may fill by a rough estimate. Only one page has to show them. */
const highestContent = 2

/** What a header or footer takes from the pages that show it. */
export interface PageLook {
  /** with the page numbers of their own section */
  readonly page: PageSetup
  /** the width of their lines, and what they have beside them */
  readonly sides: Pick<Frame, 'width' | 'margins'>
  /** The text begins beside it if it is higher than the margin. */
  readonly staysInMargin: boolean
}

/** What tells the copies of one part from each other */
const copyMarks = /^(?:w14:(?:para|text)Id|w:rsid\w*)$/

interface DecorationPart {
  readonly part: string
  readonly xml: XmlElement
}

/** Reads headers and footers, each from a part of its own. */
export class DecorationReader {
  readonly #source: DocxSource
  readonly #relationships: Story['relationships']
  /** The parts that were opened, whose text counts once. */
  readonly #opened = new Set<string>()
  /** ms that all of them together may take to be laid out */
  readonly #layout = new Allowance(mostOfPage.object / pagesInView)
  /** bytes of the parts that were opened, and of those that were read once more */
  #text = 0
  #repeatedText = 0
  /** of all that was read */
  #nodes = 0
  /** by part, the first id that led to the same content */
  readonly #firstIds = new Map<string, string>()
  /** by content, the first id that led to it */
  readonly #idsOfContents = new Map<string, string>()
  /** Found last. Who has asked whether a part is there reads the same one next, so it isn't parsed twice. */
  #latest: DecorationPart | undefined

  constructor(source: DocxSource, documentPart: string) {
    this.#source = source
    this.#relationships = source.package.relationshipsOf(documentPart)
  }

  has(id: string | undefined): boolean {
    return this.#find(id) !== undefined
  }

  /** The first id that led to the same content: some programs write a copy of it for each section. */
  firstLike(id: string | undefined): string | undefined {
    const part = id === undefined ? undefined : this.#relationships.get(id)?.target
    if (id === undefined || part === undefined) return id
    const known = this.#firstIds.get(part)
    if (known !== undefined) return known
    const found = this.#find(id)
    const content = found && this.#contentOf(found)
    const first = (content && this.#idsOfContents.get(content)) ?? id
    this.#firstIds.set(part, first)
    if (content) this.#idsOfContents.set(content, first)
    return first
  }

  #contentOf({ part, xml }: DecorationPart): string {
    const relationships = [...this.#source.package.relationshipsOf(part)]
    return JSON.stringify([xml.children, relationships], (key, value) =>
      copyMarks.test(key) ? undefined : value,
    )
  }

  /** Whether another one may be read. */
  get hasRoom(): boolean {
    return this.#nodes < mostNodes
  }

  /** Counts that the one which `id` leads to is read once more, with other headings in it. False if that is too much. */
  takeRoomToRepeat(id: string | undefined): boolean {
    const part = this.#find(id)?.part
    if (part !== undefined) this.#repeatedText += this.#source.package.sizeOf(part)
    return this.#repeatedText <= mostText
  }

  /**
   * The one that `id` leads to. `name` is what pages call it, and `titleOf` gives the headings that they repeat.
   */
  read(
    type: DecorationType,
    name: string,
    id: string | undefined,
    { page, sides, staysInMargin }: PageLook,
    titleOf: Story['titleOf'],
  ): NodeJson {
    const found = this.#find(id)
    if (!found) return emptyDecoration(type, name)
    const { part, xml } = found
    const budget = new PageBudget(`A ${type}`, page, this.#layout)
    const source = { ...this.#source, page, pages: new PaintedPages(page, budget) }
    const relationships = source.package.relationshipsOf(part)
    const lists = new ListMap(`${type}-${name}-`)
    const fields = new FieldStack()
    const counter = new NumberCounter()
    const story = { kind: type, relationships, lists, counter, fields, titleOf }
    // Without a grid: that is only for the text of the pages.
    const frame: Frame = { ...sides, depth: 0, isBody: false }
    const seen = keepSeen(new StoryReader(source, story).read(xml, frame), source)
    const content =
      type === 'header' ? placeByPage(seen, page, this.#source.paragraphs.usual) : seen
    this.#nodes += countNodes(content)
    // Office programs keep no distance between a header and the text, and the engine does unless it is told not to.
    const attrs: AttrsJson<DecorationType> = { type: name, text_distance: 0 }
    if (staysInMargin) attrs.staysInMargin = true
    if (lists.json.size > 0) attrs.listMap = Object.fromEntries(lists.json)
    return { type, attrs, content }
  }

  /** Undefined for a footer that doesn't say itself where it stands. The node is what was read of it. */
  placeOf(
    id: string | undefined,
    { content = [] }: NodeJson,
    page: PageSetup,
  ): PlacedFooter | undefined {
    const xml = this.#find(id)?.xml
    return xml && placedFooter(xml, content, { ...this.#source, page })
  }

  /** That of the first of these headers which has one. */
  findWatermark(ids: Iterable<string>): WatermarkJson | undefined {
    for (const id of new Set(ids)) {
      const { package: file, images } = this.#source
      const found = this.#find(id)
      const watermark =
        found && readWatermark(found.xml, file.relationshipsOf(found.part), file, images)
      if (watermark) return watermark
    }
    return undefined
  }

  /** Headers and footers for which there is no room any more aren't found. */
  #find(id: string | undefined): DecorationPart | undefined {
    const part = id === undefined ? undefined : this.#relationships.get(id)?.target
    if (part === undefined) return undefined
    if (part === this.#latest?.part) return this.#latest
    if (!this.#takeRoomFor(part)) return undefined
    const xml = this.#source.package.readXml(part)
    this.#latest = xml && { part, xml }
    return this.#latest
  }

  /** Counts the part among those that were opened. False for one that would be too much text. */
  #takeRoomFor(part: string): boolean {
    if (this.#opened.has(part)) return true
    const size = this.#source.package.sizeOf(part)
    if (this.#text + size > mostText) return false
    this.#text += size
    this.#opened.add(part)
    return true
  }
}

function countNodes(nodes: readonly NodeJson[]): number {
  return nodes.reduce((count, { content = [] }) => count + countNodes(content), nodes.length)
}

/** Without the blocks for which no page has room. */
function keepSeen(blocks: NodeJson[], { page, paragraphs }: DocxSource): NodeJson[] {
  const { usual } = paragraphs
  let room = page.height * highestContent
  const last = blocks.findIndex(block => {
    room -= blocksHeight([block], page.contentWidth, usual)
    return room < 0
  })
  return last === -1 ? blocks : blocks.slice(0, last + 1)
}

export function emptyDecoration(type: DecorationType, name: string): NodeJson {
  return {
    type,
    attrs: { type: name } satisfies AttrsJson<DecorationType>,
    content: [{ type: 'paragraph' }],
  }
}
