import { Allowance } from '#common/painting/allowance.ts'
import { mostOfPage } from '#common/painting/costs.ts'
import { PageBudget } from '#common/painting/page-budget.ts'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import { placeByPage } from '../drawings/header-drawings.ts'
import { FieldStack } from '../fields/field-stack.ts'
import { ListMap } from '../numbering/list-map.ts'
import { NumberCounter } from '../numbering/number-counter.ts'
import { StoryReader } from '../story-reader.ts'
import type { DecorationParts } from './decoration-parts.ts'
import type { DecorationType } from './decoration-references.ts'
import type { PageSetup } from './page-setup.ts'
import { PaintedPages } from './painted-pages.ts'
import { type PlacedFooter, placedFooter } from './placed-footer.ts'

/** How many pages a phone has drawn at a time, with those around the view. Each has copies of its header and footer. */
const pagesInView = 8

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

/** Which header or footer is read */
interface NamedPart {
  readonly type: DecorationType
  /** what pages call it */
  readonly name: string
  /** the relationship that leads to its part */
  readonly id: string | undefined
}

/** Reads headers and footers, each from a part of its own. */
export class DecorationReader {
  readonly #source: DocxSource
  readonly #parts: DecorationParts
  /** ms that all of them together may take to be laid out */
  readonly #layout = new Allowance(mostOfPage.object / pagesInView)
  /** of all that was read */
  #nodes = 0

  constructor(source: DocxSource, parts: DecorationParts) {
    this.#source = source
    this.#parts = parts
  }

  /** Whether another one may be read. */
  get hasRoom(): boolean {
    return this.#nodes < mostNodes
  }

  /** `titleOf` gives the headings that it repeats. */
  read(
    { type, name, id }: NamedPart,
    { page, sides, staysInMargin }: PageLook,
    titleOf: Story['titleOf'],
  ): NodeJson {
    const found = this.#parts.find(id)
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
    const xml = this.#parts.find(id)?.xml
    return xml && placedFooter(xml, content, { ...this.#source, page })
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
