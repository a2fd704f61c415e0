import type { Node } from '#office/model/nodes/node.ts'
import { TextNode } from '#office/model/nodes/text-node.ts'
import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { previousSegment } from '#office/view/core/pm-element/segments.ts'

/** What `hasNotes` gave: long tables are asked for each of their pages. */
const hasNotesByNode = new WeakMap<Node, boolean>()

/** Whether a page was noted to begin within the block. */
export function hasNotes(node: Node): boolean {
  if (node.is('Paragraph')) return node.attrs.pageStarts !== undefined
  let has = hasNotesByNode.get(node)
  if (has === undefined) {
    has = node.getContent().some(hasNotes)
    hasNotesByNode.set(node, has)
  }
  return has
}

/** Whether a page was noted to begin with the paragraph. */
export const beganPage = ({ attrs }: Node): boolean =>
  (attrs.pageStarts as readonly number[] | undefined)?.[0] === 0

/** Whether a page was noted to begin with the first letter of the block. */
export function isNotedAtTop(block: Node): boolean {
  if (block.is('Paragraph')) return beganPage(block)
  return block.firstChild ? isNotedAtTop(block.firstChild) : false
}

/** by text or cell: the index of the last block in which a page was noted to begin */
const lastNotedIndices = new WeakMap<Node, number>()

function lastNotedIndex(parent: Node): number {
  let index = lastNotedIndices.get(parent)
  if (index === undefined) {
    index = parent.getContent().findLastIndex(hasNotes)
    lastNotedIndices.set(parent, index)
  }
  return index
}

/**
 * Whether no page began with the block when its author last saw it: it has no note of that, while it or a later block has notes.
 * Pages behind the last note may have come since.
 */
export function beganNoPage(block: Element): boolean {
  const node = peekRecord(block)?.node
  const parent = node?.getState<Node>('parent')
  if (!node?.is('Paragraph') || !parent || previousSegment(block)) return false
  if (beganPage(node) || !hasLetterFirst(node)) return false
  return parent.findIndex(readOffset(block) ?? 0).index <= lastNotedIndex(parent)
}

/** Page starts are only noted in plain text: blocks that begin with a picture or a link have none in any case. */
const hasLetterFirst = ({ firstChild }: Node): boolean =>
  firstChild instanceof TextNode && !firstChild.marks.some(mark => mark.is('Link'))
