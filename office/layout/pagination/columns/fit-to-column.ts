import type { Node } from '#office/model/nodes/node.ts'
import type { TextColumn } from '#office/schema/containers/column-sections.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { previousSegment } from '#office/view/core/pm-element/segments.ts'
import { firstLineOf } from '../../lines/element-results.ts'
import type { ParagraphRooms } from '../../lines/paragraph-rooms.ts'

/**
 * Where the columns of a section have different widths, lines are as long as the one is wide in which they come to stand.
 * Tells whether those of the block are other ones than before, and have to be drawn again.
 */
export function fitToColumn(block: Element, { width }: TextColumn, rooms: ParagraphRooms): boolean {
  const node = peekRecord(block)?.node
  const meant = node && meantWidth(node)
  if (!meant) return false
  const px = meant - width
  const firstLine = (previousSegment(block) && firstLineOf(block)) || 0
  const before = rooms.getEndRooms(node)
  const above = before.filter(each => each.firstLine < firstLine)
  const next = (above.at(-1)?.px ?? 0) === px ? above : [...above, { firstLine, px }]
  const isSame =
    next.length === before.length &&
    next.every((each, at) => each.firstLine === before[at]!.firstLine && each.px === before[at]!.px)
  if (!isSame) rooms.setEndRooms(node, next)
  return !isSame
}

/** px: its indents are made for a column as wide as this. */
const meantWidth = (node: Node): number | undefined =>
  node.is('Paragraph') ? (node.attrs.columnWidth as number | undefined) : undefined
