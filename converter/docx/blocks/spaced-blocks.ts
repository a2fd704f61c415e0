import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { lowerDrawings } from '../drawings/moved-drawings.ts'
import { flatHeight, flatParagraph, isFlat } from '../flat-paragraph.ts'
import type { Margins } from '../tables/cell-margins.ts'
import type { ReadParagraph } from '../text/paragraph-builder.ts'
import { beginsInBreak, belowFirstBreak, breakNode, partsAndBreaks } from './paragraph-breaks.ts'
import {
  type Spaces,
  setSpace,
  spaceParts,
  withoutSpaceAbove,
  withSpaces,
} from './paragraph-spaces.ts'
import { SpaceRules, type UpperParagraph } from './space-rules.ts'

/** The paragraph right above the next block */
interface LastParagraph extends UpperParagraph {
  /** what keeps the space below it; undefined where drawings, a table or an empty space stand for the paragraph */
  readonly node: NodeJson | undefined
  /** A table draws its borders, and has no space below itself: what follows keeps that. */
  readonly isBordered?: boolean
  /** The next block is wider, as columns end here. Space below this one would lengthen its column and the lines beside it. */
  readonly isInColumns?: boolean
}

/**
 * Blocks below each other, with the spaces between them. The space below a paragraph depends on the next block, so the
 * last node may still change when that is added. Nodes are changed here alone, and never replaced: sections remember
 * which one they end with.
 */
export class SpacedBlocks {
  readonly #nodes: NodeJson[] = []
  readonly #rules: SpaceRules
  #margins: Margins | undefined
  /** Undefined where a page begins, and below tables and drawings. */
  #last: LastParagraph | undefined

  constructor(joinsSpacing: boolean, margins?: Margins) {
    this.#rules = new SpaceRules(joinsSpacing)
    this.#margins = margins
  }

  get nodes(): readonly NodeJson[] {
    return this.#nodes
  }

  get margins(): Margins | undefined {
    return this.#margins
  }

  /** Whether anything stands on the last page. */
  get isPageBegun(): boolean {
    const above = this.#nodes.at(-1)
    return above !== undefined && above.type !== 'page_break'
  }

  /** Borders around paragraphs don't count, though a table draws them. */
  get endsInTable(): boolean {
    return this.#nodes.at(-1)?.type === 'table' && !this.#last?.isBordered
  }

  /** px that the margins keep above the next block */
  get #marginAbove(): number {
    return this.#nodes.length === 0 ? (this.#margins?.top ?? 0) : 0
  }

  addParagraph(paragraph: ReadParagraph): void {
    if (this.isPageBegun && beginsInBreak(paragraph)) {
      // A line for the break alone could be all that stands on a page.
      this.addBreak(breakNode({ endsColumn: paragraph.endsColumns[0] }))
      this.#addText(withoutSpaceAbove(belowFirstBreak(paragraph)))
    } else this.#addText(paragraph)
  }

  #addText(paragraph: ReadParagraph): void {
    const { above, parts, endsColumns, endsInBreak, endOnNextPage, base } = paragraph
    // Nobody sees it: the next one follows the one above it.
    if (parts.length === 0 && above.length === 0 && !endsInBreak) return
    this.#nodes.push(...above)
    const { space, added } = this.#settleAbove(paragraph)
    const [first, ...others] = parts
    const before = first && above.length === 0 ? this.#moveSpaceOffGround(first, space) : space
    const after = this.#rules.below(paragraph.properties)
    // Drawings count from where the paragraph's own space begins.
    const lowered = first && added > 0 ? [lowerDrawings(first, added), ...others] : parts
    const spaced = spaceParts(lowered, { before, after }, base)
    // Between two breaks, the author left a page free.
    if (!first && endsInBreak && this.#nodes.at(-1)?.type === 'page_break') {
      this.#nodes.push(flatParagraph())
    }
    const last = spaced.at(-1)
    for (const node of partsAndBreaks(spaced, endsColumns)) {
      if (node.type === 'page_break') this.addBreak(node)
      else this.#addPart(node, paragraph, node === last ? after : 0)
    }
    if (endsInBreak && endOnNextPage) {
      this.#addPart(withSpaces(endOnNextPage, { before: 0, after }, base), paragraph, after)
    } else if (!last && !endsInBreak) this.#last = { paragraph, node: undefined, after: 0 }
  }

  /** `after` is the px that `node` keeps below itself. */
  #addPart(node: NodeJson, paragraph: ReadParagraph, after: number): void {
    this.#nodes.push(node)
    this.#last = { paragraph, node, after }
  }

  /**
   * Settles the space below the last block. Gives the px above `lower`, and how many of these the margins and the block
   * above have `added` to its own.
   */
  #settleAbove(lower: ReadParagraph): { space: number; added: number } {
    const last = this.#last
    const margin = this.#marginAbove
    if (!last || last.isBordered) {
      const isBelowTable = this.#nodes.at(-1)?.type === 'table'
      const { own, left } = this.#rules.belowOther(lower, last, isBelowTable)
      return { space: own + left + margin, added: left + margin }
    }
    const { ofUpper, ofLower } = this.#rules.between(last, lower)
    if (ofUpper !== last.after) this.#keepBelow(last, ofUpper)
    return { space: ofLower + margin, added: margin }
  }

  /**
   * The engine colours a paragraph's spaces too, office programs only its lines. So the space between two paragraphs, one
   * of which has a ground, goes to the other one. `before` is the part that `lower` has above itself; gives what is left of
   * it there.
   */
  #moveSpaceOffGround(lower: NodeJson, before: number): number {
    const upper = this.#last
    const ground = lower.attrs?.backgroundColor
    // At the top of a page, and below columns, tables and drawings, no paragraph above can keep the space.
    if ((!upper?.node || upper.isInColumns) && ground && before > flatHeight) {
      this.#nodes.push(flatParagraph(before))
      return 0
    }
    if (!upper?.node || upper.node.attrs?.backgroundColor === ground) return before
    const space = upper.after + before
    const ofUpper = upper.node.attrs?.backgroundColor ? 0 : space
    this.#keepBelow(upper, ofUpper)
    return space - ofUpper
  }

  /** The table keeps no space for what is above it. */
  addTable(table: NodeJson): void {
    // Borders above are a table, too: even less space keeps the two apart.
    const least = this.#last?.isBordered ? 0 : flatHeight
    const space = this.#takeSpaceBelow()
    if (space > least) this.#addRoom(space)
    this.#last = undefined
    this.#nodes.push(table)
  }

  /** Leaves the space above `first`, the first paragraph between borders: the table that draws these has none. */
  makeRoomForBorders(first: ReadParagraph): void {
    const { space } = this.#settleAbove(first)
    const last = this.#last
    const above = this.#nodes.at(-1)
    if (last?.node?.attrs?.backgroundColor) {
      const free = this.#takeSpaceBelow() + space
      if (free > flatHeight) this.#addRoom(free)
    } else if (last?.node) this.#keepBelow(last, last.after + space)
    // A text begins with a paragraph, and one keeps two tables apart.
    else if (!above || above.type === 'table' || space > flatHeight) {
      this.#nodes.push(flatParagraph(space))
    }
    this.#last = undefined
  }

  /** Adds the table that draws borders around paragraphs, of which `last` is the last. */
  addBordered(table: NodeJson, { paragraph, after }: UpperParagraph): void {
    this.#nodes.push(table)
    this.#last = { paragraph, node: undefined, after, isBordered: true }
  }

  /** Adds lines that hold nothing but drawings. */
  addDrawingLines(lines: readonly NodeJson[]): void {
    // The space below borders is left to what follows the lines.
    if (!this.#last?.isBordered) this.#last = undefined
    this.#nodes.push(...lines)
  }

  /** Adds drawings that take up no room, in a paragraph that nobody sees. */
  addDrawings(drawings: readonly NodeJson[], attrs?: AttrsJson<'paragraph'>): void {
    if (drawings.length === 0) return
    const holder = flatParagraph()
    this.#nodes.push({ ...holder, attrs: { ...holder.attrs, ...attrs }, content: [...drawings] })
  }

  /** Gives drawings that take up no room to the paragraph above. */
  addDrawingsAbove(drawings: readonly NodeJson[]): void {
    if (drawings.length === 0) return
    if (this.#nodes.at(-1)?.type !== 'paragraph') this.#nodes.push(flatParagraph())
    const above = this.#nodes.at(-1)!
    above.content = [...drawings, ...(above.content ?? [])]
  }

  /** Adds the end of a column or page. A page that has just begun isn't ended again. */
  addBreak(node: NodeJson): void {
    // Nobody needs the space, but a ground would colour it.
    this.#takeSpaceBelow()
    this.#last = undefined
    const above = this.#nodes.at(-1)
    if (node.attrs?.endsColumn) this.#nodes.push(node)
    // The page ends with the column.
    else if (above?.attrs?.endsColumn) delete above.attrs
    else if (this.isPageBegun) this.#nodes.push(node)
  }

  /**
   * To be called where a section ends that may hold nothing, and the next one begins a page. Such a section leaves its page free,
   * several of them one together. `sectionEnd` is the last node of the section before. Below a page break, the end of a section
   * takes no page.
   */
  leavePageFree(sectionEnd: NodeJson | undefined): void {
    const nodes = this.#nodes
    const last = nodes.at(-1)
    if (last?.type !== 'page_break' || last !== sectionEnd) return
    // A free page holds an unseen paragraph between two breaks.
    const isFree = nodes.at(-3)?.type === 'page_break' && isFlat(nodes.at(-2)!)
    if (!isFree) nodes.push(flatParagraph())
  }

  /**
   * What follows stands between other margins. It may run in columns, of which only the first would keep a space that is
   * left to the next paragraph.
   */
  changeSides(margins: Margins | undefined, isWider: boolean): void {
    this.#margins = margins
    const space = this.#takeSpaceBelow()
    if (this.#last && space > flatHeight) {
      this.#addRoom(space)
      this.#last = { paragraph: this.#last.paragraph, node: undefined, after: space }
    }
    if (this.#last && isWider) this.#last = { ...this.#last, isInColumns: true }
  }

  /** The blocks of a container, all of which begin with a paragraph. */
  finish(): NodeJson[] {
    this.#endText()
    return this.#withFirstParagraph()
  }

  /** Like `finish`, for text that others stand below, such as that of a header or box: the space below its last lines counts. */
  finishInside(): NodeJson[] {
    const space = this.#endText()
    if (space > flatHeight) this.#addRoom(space)
    return this.#withFirstParagraph()
  }

  /**
   * Like `finish`, for paragraphs between borders, `before` and `after` px from those above and below them. The space that
   * `last` asks for is left to what stands below the table.
   */
  finishBordered({ before, after }: Spaces): { nodes: readonly NodeJson[]; last: UpperParagraph } {
    const last = this.#last!
    const first = this.#nodes[0]!
    first.attrs = { ...first.attrs, paddingTop: before }
    this.#keepBelow(last, after)
    return { nodes: this.#nodes, last }
  }

  #withFirstParagraph(): NodeJson[] {
    if (this.#nodes[0]?.type !== 'paragraph') {
      this.#nodes.unshift(flatParagraph(this.#margins?.top))
    }
    return this.#nodes
  }

  /** The last paragraph keeps the margin below the text. Gives the px that it can't keep, as it has a ground or borders. */
  #endText(): number {
    const last = this.#last
    if (!last?.node && !last?.isBordered) return 0
    // What web pages leave between paragraphs isn't there below the last one.
    const own = last.paragraph.properties.autoAfter ? 0 : last.after
    const space = own + (this.#margins?.bottom ?? 0)
    if (!last.node) return space
    const kept = last.node.attrs?.backgroundColor === undefined ? space : 0
    if (kept !== last.after) this.#keepBelow(last, kept)
    return space - kept
  }

  #keepBelow(last: LastParagraph, after: number): void {
    this.#last = { ...last, after }
    const { node, paragraph } = last
    if (!node) return
    node.attrs ??= {}
    setSpace(node.attrs, 'paddingBottom', after, paragraph.base.after)
  }

  /** px that the last paragraph can't keep below itself: its borders end above them, or its ground would colour them. */
  #takeSpaceBelow(): number {
    const last = this.#last
    if (last?.isBordered) return last.after
    if (!last?.node?.attrs?.backgroundColor || !last.after) return 0
    setSpace(last.node.attrs, 'paddingBottom', 0, last.paragraph.base.after)
    return last.after
  }

  /** An empty paragraph keeps the space. It stands on the page of the next block if what is above it does. */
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
