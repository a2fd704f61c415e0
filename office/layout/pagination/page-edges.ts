import type { LineResult } from '#common/text/lines/line-results.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { TextNode } from '#office/model/nodes/text-node.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { nextSegment, previousSegment } from '#office/view/core/pm-element/segments.ts'
import { getLineResult } from '../lines/element-results.ts'
import { findDrawingsOver } from '../lines/line-over.ts'

declare module '#office/view/core/pm-element/element-data.ts' {
  interface ElementData {
    /** px that the last line of a paragraph is higher than its letters; stays when a paragraph at rest gives its lines up */
    space_in_line: number
  }
}

/*
 * Where a page ends by itself, word processors drop the space between the paragraphs above and below. All
 * lengths are px.
 */

/** What a block has above its first letters on a page that it begins. */
export function spaceAbove(block: Element): number {
  return isParagraph(block) ? PmElement.fly(block)!.getTopPaddingHeight() : 0
}

/** What a block has below its last letters, whose lines may be spaced. */
export function spaceBelow(block: Element): number {
  if (!isParagraph(block)) return 0
  return PmElement.fly(block)!.getBottomPaddingHeight() + spaceInLine(block)
}

/** So many empty lines may stand beyond the page that they end. More of them are there to fill one. */
export const mostBeyond = 3

/**
 * What is free below the last letters in the block. Where it ends a few empty lines, that is below the letters above these,
 * which may all stand beyond the page.
 */
export function unseenBelow(block: Element): number {
  const seen = lastSeen(block)
  let space = spaceBelow(seen)
  for (let at = block; at !== seen; at = at.previousElementSibling!) space += heightOf(at)
  return space
}

/** The block, or what is above it and the empty lines that end in it. */
export function lastSeen(block: Element): Element {
  let seen = block
  for (let lines = 0; lines < mostBeyond && isUnseen(peekRecord(seen)?.node); lines++) {
    if (!seen.previousElementSibling) break
    seen = seen.previousElementSibling
  }
  return seen
}

/**
 * Whether no line is seen from this block on up to a page break or the document's end, and that is short. Drawings over the
 * text have places of their own.
 */
export function endsUnseen(block: Element): boolean {
  const node = peekRecord(block)?.node
  if (!node?.is('Paragraph')) return false
  const drawings = findDrawingsOver(node).length
  return isBlankLine(node, node.getContent().slice(drawings)) && isLastSeen(block)
}

/** Whether the block is a whole table whose place is at the end of its page, with nothing to be seen below it. */
export function belongsAtFoot(block: Element): boolean {
  const isMeant = peekRecord(block)?.node?.attrs.isAtFoot === true
  return isMeant && !previousSegment(block) && !nextSegment(block) && isLastSeen(block)
}

function isLastSeen(block: Element): boolean {
  const parent = peekRecord(block)?.node?.getState<Node>('parent')
  if (!parent) return false
  const { index } = parent.findIndex(readOffset(block) ?? 0)
  let beyond = 0
  for (let at = index + 1; beyond < mostBeyond; at++) {
    const next = parent.maybeChild(at)
    if (!next || next.is('PageBreak')) return true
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

/** The frame of a table shows its space, too. Further down, it would lie on the footer. */
const mostBelowRows = 20

/**
 * What a row of a table that ends on the page has below its last letters, which have to be there. Of a high space only
 * what may reach over the page's end counts.
 */
export function spaceBelowRow(row: Element): number {
  const data = peekRecord(row)?.data
  if (!data) return 0
  const height = PmElement.fly(row)!.getContentHeight()
  const ownHeight = data.table_row_height ?? 0
  // Cells over several rows end here or below.
  if (data.table_row_spans !== undefined || height > ownHeight) return 0
  let needed = data.table_row_min_height ?? 0
  for (const cell of row.children) {
    const last = findChildContainer(cell)?.lastElementChild
    if (last) needed = Math.max(needed, heightOf(cell) - spaceBelow(last))
  }
  return Math.min(Math.max(height - needed, 0), mostBelowRows)
}

function isParagraph(block: Element): boolean {
  return peekRecord(block)?.node?.is('Paragraph') === true
}

/** A paragraph at rest has no lines, but was on a page before. */
function spaceInLine(paragraph: Element): number {
  const handle = new PmElement(paragraph)
  const line = findChildContainer(paragraph)?.lastElementChild
  const result = line && getLineResult(line)
  if (!result) return handle.getData('space_in_line') ?? 0
  const space = spaceOf(result)
  handle.setData('space_in_line', space)
  return space
}

/** What a line is higher than its letters. */
export function spaceOf({ inlines, metrics }: LineResult): number {
  const letters = inlines.reduce(
    (highest, { metrics }) => Math.max(highest, metrics.textBoxAscent + metrics.textBoxDescent),
    0,
  )
  return letters > 0 ? Math.max(0, metrics.height - letters) : 0
}
