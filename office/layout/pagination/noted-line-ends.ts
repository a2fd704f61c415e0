import type { Node } from '#office/model/nodes/node.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { allSegments, nextSegment, previousSegment } from '#office/view/core/pm-element/segments.ts'
import type { ParagraphRooms } from '../lines/paragraph-rooms.ts'

interface LineEnd {
  readonly page: number
  readonly paragraph: Node
  /** in its joined text */
  readonly offset: number
}

/** What changes a block and has it drawn with its new lines. */
export interface LineChanges {
  /** The block is needed whole. */
  join(block: Element): void
  /** The paragraph has other lines now. */
  drawAgain(paragraph: Element): void
}

/** Lines that end where a page was noted to end, in blocks or in their cells. A page that is filled again begins without. */
export class NotedLineEnds {
  readonly #rooms: ParagraphRooms
  readonly #ends = new WeakMap<Node, readonly LineEnd[]>()

  constructor(rooms: ParagraphRooms) {
    this.#rooms = rooms
  }

  add(block: Element, paragraph: Element, end: Omit<LineEnd, 'paragraph'>, to: LineChanges): void {
    const { node } = peekRecord(block)!
    const own = peekRecord(paragraph)!.node!
    this.#set(node!, [...(this.#ends.get(node!) ?? []), { ...end, paragraph: own }], own)
    to.drawAgain(paragraph)
  }

  /** Forgets the ends on this page and on further ones. */
  forget(block: Element, page: number, changes: LineChanges): void {
    const node = peekRecord(block)?.node
    const ends = node && this.#ends.get(node)
    if (!ends) return
    const isRest = previousSegment(block) !== undefined
    const kept = ends.filter(end => isRest && end.page < page)
    const changed = new Set(ends.filter(end => !kept.includes(end)).map(end => end.paragraph))
    if (changed.size === 0) return
    if (nextSegment(block)) changes.join(block)
    for (const paragraph of changed) {
      this.#set(node, kept, paragraph)
      const segments = paragraph.dom ? allSegments(paragraph.dom) : []
      const segment = segments.find(each => block.contains(each))
      if (segment) changes.drawAgain(segment)
    }
  }

  #set(block: Node, ends: readonly LineEnd[], paragraph: Node): void {
    this.#ends.set(block, ends)
    const own = ends.filter(end => end.paragraph === paragraph)
    this.#rooms.setLineEnds(paragraph, new Set(own.map(({ offset }) => offset)))
  }
}
