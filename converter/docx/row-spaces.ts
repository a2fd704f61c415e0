import { pxFromPt } from '#common/css-units.ts'
import type { NodeJson } from '../document-json.ts'
import { round } from '../round.ts'
import { flatHeight, flatParagraph } from './flat-paragraph.ts'
import type { ParagraphProperties } from './styles/paragraph-properties.ts'
import type { ReadParagraph } from './text/paragraph-builder.ts'

/** "Automatic" spaces: what browsers leave between paragraphs, or a fixed one where these add up */
const automaticSpaces = { joined: pxFromPt(14), fixed: pxFromPt(5) } as const

/** The last paragraph, which may still get another space below itself. */
interface LastParagraph {
  readonly paragraph: ReadParagraph
  readonly node: NodeJson | undefined
  /** px below it */
  after: number
  /** What follows is wider: what this keeps below itself belongs to its columns, and so do the lines between them. */
  readonly isInColumns?: boolean
}

interface SpaceAbove {
  /** px above the paragraph */
  readonly space: number
  /** how many of these the table above it keeps below itself */
  readonly ofTable: number
}

/**
 * The spaces between the blocks of a row. Each depends on what stands above and below it, so the last paragraph is kept
 * until the next block is known.
 */
export class RowSpaces {
  readonly #nodes: NodeJson[]
  readonly #joinsSpacing: boolean
  /** undefined where a page, a table or a drawing is above the next block */
  #previous: LastParagraph | undefined
  /** px that the lines around paragraphs above the next block keep below themselves */
  #belowFrame = 0
  /** the last paragraph between these lines */
  #framed: ReadParagraph | undefined

  /** `nodes` are the blocks of the row, among which this puts empty ones where nothing else can keep a space. */
  constructor(nodes: NodeJson[], joinsSpacing: boolean) {
    this.#nodes = nodes
    this.#joinsSpacing = joinsSpacing
  }

  /** `node` is what follows has above itself, with `after` px below it. */
  setLast(paragraph: ReadParagraph, node: NodeJson | undefined, after: number): void {
    this.#previous = { paragraph, node, after }
  }

  forgetLast(): void {
    this.#previous = undefined
  }

  /** What follows stands between other margins. Of columns, only the first would keep a distance that is left to it. */
  changeSides(isWider: boolean): void {
    const paragraph = this.#belowFrame > 0 ? this.#framed : this.#previous?.paragraph
    const space = this.#belowFrame + this.#takeColoredSpace()
    if (paragraph && space > flatHeight) {
      this.#addRoom(space)
      this.#belowFrame = 0
      this.setLast(paragraph, undefined, space)
    }
    if (this.#previous && isWider) this.#previous = { ...this.#previous, isInColumns: true }
  }

  /** What is below the last paragraph ends with its page. */
  endPage(): void {
    this.#belowFrame = 0
    this.#takeColoredSpace()
    this.forgetLast()
  }

  /** A table follows that keeps no space for the paragraph above it. */
  beginBlock(): void {
    if (this.#belowFrame > 0) this.#addRoom(this.#belowFrame)
    this.#belowFrame = 0
    const space = this.#takeColoredSpace()
    if (space > flatHeight) this.#addRoom(space)
    this.forgetLast()
    this.#framed = undefined
  }

  /** A table has no space around itself: the paragraph above keeps that of the first one in it, and `margin` px. */
  beginFrame(first: ReadParagraph, margin: number): void {
    const space = this.above(first).space + margin
    const above = this.#nodes.at(-1)
    const previous = this.#previous
    if (previous?.node?.attrs?.backgroundColor) {
      const left = this.#takeColoredSpace() + space
      if (left > flatHeight) this.#addRoom(left)
    } else if (previous?.node) leaveBelow(previous, previous.after + space)
    else if (!above || above.type === 'table' || space > flatHeight) {
      this.#nodes.push(flatParagraph(space))
    }
    this.forgetLast()
  }

  /** The next block keeps what the last paragraph of `inner` has below itself, but for `below` px within the lines. */
  endFrame(inner: RowSpaces, below: number): void {
    const last = inner.#previous
    if (last) leaveBelow(last, below)
    this.forgetLast()
    this.#framed = last?.paragraph
    this.#belowFrame = last?.after ?? 0
  }

  /** Settles the space between the last block and this paragraph. */
  above(paragraph: ReadParagraph): SpaceAbove {
    const previous = this.#previous
    if (!previous) return this.#belowOtherBlock(paragraph)
    const { properties, styleId, isListed } = paragraph
    const isSameStyle = previous.paragraph.styleId === styleId
    const isSameList = previous.paragraph.isListed && isListed
    const { autoAfter, contextualSpacing } = previous.paragraph.properties
    if ((isSameList && autoAfter) || (isSameStyle && contextualSpacing)) {
      previous.after = 0
      leaveBelow(previous, 0)
    }
    const isClose =
      (isSameStyle && properties.contextualSpacing) || (isSameList && properties.autoBefore)
    if (isClose) return { space: 0, ofTable: 0 }
    const before = properties.autoBefore ? this.#automaticSpace : (properties.before ?? 0)
    const space = this.#joinsSpacing ? Math.max(0, before - previous.after) : before
    return { space, ofTable: 0 }
  }

  #belowOtherBlock({ properties, styleId }: ReadParagraph): SpaceAbove {
    const isSameStyle = this.#framed?.styleId === styleId
    // Paragraphs with lines around themselves, too, may keep no space from others of their style.
    const isClose = isSameStyle && this.#framed?.properties.contextualSpacing
    const below = isClose ? 0 : this.#belowFrame
    this.#belowFrame = 0
    const isBelowTable = this.#nodes.at(-1)?.type === 'table'
    const automatic = isBelowTable ? this.#automaticSpace : 0
    const own = properties.autoBefore ? automatic : (properties.before ?? 0)
    const before = isBelowTable && isSameStyle && properties.contextualSpacing ? 0 : own
    const space = this.#joinsSpacing ? Math.max(before, below) : before + below
    return { space, ofTable: space - before }
  }

  /** px that a paragraph keeps below itself, if the next one doesn't change it */
  below({ autoAfter, after = 0 }: ParagraphProperties): number {
    return autoAfter ? this.#automaticSpace : after
  }

  get #automaticSpace(): number {
    return this.#joinsSpacing ? automaticSpaces.joined : automaticSpaces.fixed
  }

  /**
   * The engine colours a paragraph's spaces too, office programs only its lines. So the space between
   * two paragraphs goes to the one without a ground. Gives what is left to the lower one.
   */
  leaveGround(lower: NodeJson, before: number): number {
    const previous = this.#previous
    const upper = previous?.node
    // At the top, below columns, and after a page's beginning or a table, nobody else keeps the space.
    if ((!upper || previous?.isInColumns) && lower.attrs?.backgroundColor && before > flatHeight) {
      this.#nodes.push(flatParagraph(before))
      return 0
    }
    if (!upper || upper.attrs?.backgroundColor === lower.attrs?.backgroundColor) return before
    const space = previous.after + before
    previous.after = upper.attrs?.backgroundColor ? 0 : space
    leaveBelow(previous, previous.after)
    return space - previous.after
  }

  /** Like `leaveGround`, where no paragraph follows: gives the px that the last one, which has a ground, left below itself. */
  #takeColoredSpace(): number {
    const previous = this.#previous
    if (!previous?.node?.attrs?.backgroundColor || !previous.after) return 0
    leaveBelow(previous, 0)
    return previous.after
  }

  /** The last paragraph keeps `margin` px below the text, unless it has a ground: then gives the px that are left. */
  end(margin: number): number {
    const last = this.#previous
    if (!last?.node) return 0
    // What web pages leave between paragraphs isn't there below the last one.
    const own = last.paragraph.properties.autoAfter ? 0 : last.after
    const space = own + margin
    const hasGround = last.node.attrs?.backgroundColor !== undefined
    const kept = hasGround ? 0 : space
    if (kept !== last.after) leaveBelow(last, kept)
    return space - kept
  }

  /** Like `end`, where other text follows below the row: what is left has room there. */
  endInside(margin: number): void {
    if (this.#belowFrame > flatHeight) this.#addRoom(this.#belowFrame)
    const space = this.end(margin)
    if (space > flatHeight) this.#addRoom(space)
  }

  /** It stands on the page of the next block if what is above it does. */
  #addRoom(space: number): void {
    const room = flatParagraph(space)
    if (isKeptWithNext(this.#nodes.at(-1))) room.attrs!.keepWithNext = true
    this.#nodes.push(room)
  }
}

/** A heading with lines around it is a table. */
function isKeptWithNext(block: NodeJson | undefined): boolean {
  if (!block || block.type === 'paragraph') return block?.attrs?.keepWithNext === true
  return isKeptWithNext(block.content?.at(-1))
}

function leaveBelow({ node, paragraph }: LastParagraph, space: number): void {
  if (node) setSpace(node, 'paddingBottom', space, paragraph.base.after)
}

/** Nodes name only what differs from what they inherit. */
export function setSpace(
  node: NodeJson,
  key: 'paddingTop' | 'paddingBottom',
  value: number,
  inherited: number,
): void {
  node.attrs ??= {}
  if (value === inherited) delete node.attrs[key]
  else node.attrs[key] = round(value)
}
