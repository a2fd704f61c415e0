import type { Mark } from '#office/model/marks/mark.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { TextNode } from '#office/model/nodes/text-node.ts'
import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { isWhole, lastSegment } from '#office/view/core/pm-element/segments.ts'
import { findDrawingsOver } from '../lines/line-over.ts'
import { spaceBelow } from './page-edges.ts'

/*
 * Empty lines at the end of a page make no page of their own: they may stand beyond its end, where nobody sees them.
 */

/** So many empty lines may stand beyond the end of a page. Authors type more of them to get to the next page. */
export const mostBeyond = 3

/**
 * px that are free below the last letters on the page, if the block is the last there. Up to `mostBeyond` empty lines at its
 * end count as free.
 */
export function unseenBelow(block: Element): number {
  const seen = lastSeen(block)
  let space = spaceBelow(seen)
  for (let at = block; at !== seen; at = at.previousElementSibling!) space += heightOf(at)
  return space
}

/** The block, or the one above it where it is the last of a few empty lines. */
export function lastSeen(block: Element): Element {
  let seen = block
  for (let lines = 0; lines < mostBeyond && isUnseen(peekRecord(seen)?.node); lines++) {
    if (!seen.previousElementSibling) break
    seen = seen.previousElementSibling
  }
  return seen
}

/**
 * Whether the block is an empty line, and only a few more stand between it and a page break or the document's end. Drawings over
 * the text don't count: they have places of their own.
 */
function endsUnseen(block: Element): boolean {
  const node = peekRecord(block)?.node
  if (!node?.is('Paragraph')) return false
  const drawings = findDrawingsOver(node).length
  return isBlankLine(node, node.getContent().slice(drawings)) && isLastSeen(block)
}

/** px that the block may reach over the end of the page. Empty lines alone are no reason for another one. */
export function overhangOf(
  block: Element,
  { spaceEndsWithPage }: { readonly spaceEndsWithPage: boolean },
): number {
  if (!spaceEndsWithPage) return 0
  return endsUnseen(block) ? Number.POSITIVE_INFINITY : spaceBelow(lastSegment(block))
}

/** Whether the block is a whole table whose place is at the end of its page, with nothing to be seen below it. */
export function belongsAtFoot(block: Element): boolean {
  const isMeant = peekRecord(block)?.node?.attrs.isAtFoot === true
  return isMeant && isWhole(block) && isLastSeen(block)
}

function isLastSeen(block: Element): boolean {
  const parent = peekRecord(block)?.node?.getState<Node>('parent')
  if (!parent) return false
  const { index } = parent.findIndex(readOffset(block) ?? 0)
  let beyond = 0
  for (let at = index + 1; beyond < mostBeyond; at++) {
    const next = parent.maybeChild(at)
    if (!next || next.is('PageBreak')) return true
    // Drawn behind the block that refers to it, but shown at the foot of the page
    if (next.attrs.footnote !== undefined) continue
    if (!isUnseen(next)) return false
    beyond++
  }
  return false
}

/** An empty line, or one of spaces. One in a list or with a ground is to be seen. */
export function isUnseen(node: Node | undefined): boolean {
  return node?.is('Paragraph') === true && isBlankLine(node, node.getContent())
}

function isBlankLine({ attrs }: Node, content: readonly Node[]): boolean {
  if (attrs.listId || attrs.backgroundColor || !content.every(isBlank)) return false
  return content.reduce((size, text) => size + text.nodeSize, 0) <= mostSpaces
}

/** Longer lines of spaces stand for something. */
const mostSpaces = 10

const isBlank = (text: Node): boolean =>
  text instanceof TextNode && text.text.trim() === '' && !text.marks.some(showsSpaces)

const showsSpaces = (mark: Mark): boolean => mark.is('Underline') || mark.is('BackgroundColor')
