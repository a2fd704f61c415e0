import type { Node } from '#office/model/nodes/node.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { allSegments, nextSegment, previousSegment } from '#office/view/core/pm-element/segments.ts'
import { getLineResult } from '../../lines/element-results.ts'
import type { ParagraphRooms } from '../../lines/paragraph-rooms.ts'

interface LineEnd {
  readonly page: number
  readonly paragraph: Node
  /** in its joined text */
  readonly offset: number
  /** the offset at which the page's part of the paragraph begins */
  readonly from: number
}

/** What changes a block and has it drawn with its new lines. */
export interface LineChanges {
  /** The block is needed whole. */
  join(block: Element): void
  /** The paragraph has other lines now. */
  drawAgain(paragraph: Element): void
}

/** Lines that end where a page was noted to end, in blocks or in their cells. They are forgotten once the page is filled again. */
export class NotedLineEnds {
  readonly #rooms: ParagraphRooms
  readonly #ends = new WeakMap<Node, readonly LineEnd[]>()

  constructor(rooms: ParagraphRooms) {
    this.#rooms = rooms
  }

  /** Has a line of the paragraph end at `end.offset`. The paragraph is the block itself, or stands in a cell of it. */
  add(
    block: Element,
    paragraph: Element,
    end: Omit<LineEnd, 'paragraph' | 'from'>,
    changes: LineChanges,
  ): void {
    const { node } = peekRecord(block)!
    const own = peekRecord(paragraph)!.node!
    const first = findChildContainer(paragraph)?.firstElementChild
    const from = (first && getLineResult(first)?.from) ?? 0
    this.#set(node!, [...(this.#ends.get(node!) ?? []), { ...end, paragraph: own, from }], own)
    changes.drawAgain(paragraph)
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
    this.#rooms.setLineEnds(paragraph, new Map(own.map(({ offset, from }) => [offset, from])))
  }
}
