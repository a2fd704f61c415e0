import type { Node } from '#office/model/nodes/node.ts'
import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { previousSegment } from '#office/view/core/pm-element/segments.ts'
import type { BlockAhead } from '../blocks-ahead.ts'
import { isUnseen, mostBeyond } from '../unseen-lines.ts'
import { hasNotes, isNotedAtTop } from './noted-page-starts.ts'

/*
 * Where its author ended a page, all of its text stood on it if no other page is noted up to there. A little that is too
 * high here would have a page for itself. The end of the text counts as such a place. All lengths are px, from the top of the
 * first block.
 */

export interface PageEnd {
  /** where the page is full */
  readonly full: number
  /** so far down its text may reach all the same, closer together and into the margin */
  readonly to: number
  /** below the last letters above the first block */
  readonly spaceAbove: number
  /** the last block that stands on the page */
  readonly last: Element | undefined
  /** The page begins where its author saw it begin. */
  readonly isInStep: boolean
}

/**
 * Where the break is, if the text above it reaches over the page's end and yet belongs there. Null where that can't be told
 * yet: too few blocks are drawn.
 */
export function findEndAtBreak(
  blocks: Iterable<BlockAhead>,
  { full, to, spaceAbove, last, isInStep }: PageEnd,
): number | null | undefined {
  let first: Element | undefined
  let end: Element | undefined
  let top = 0
  let beyond = spaceAbove
  let emptyLines = 0
  // What reaches over the end may have begun a page that has no note. Hardly any author leaves one block alone on a page, so
  // a single one stood above the break.
  let blocksOver = 0
  if (to + beyond < 0) return undefined
  for (const block of blocks) {
    const { element, node } = block
    if (!node) return undefined
    if (node.is('PageBreak')) {
      const next = nextInText(element, isUnseen)
      if (!next) return null
      return top > full && isNotedAtTop(next) && !endsBelowNote(last) ? top : undefined
    }
    if (!previousSegment(element) && hasNotes(node)) return undefined
    const { height, spaceBelow } = block
    if (isUnseen(node)) {
      if (++emptyLines <= mostBeyond) beyond += height
    } else {
      emptyLines = 0
      if (top + height - spaceBelow > full && ++blocksOver > 1) return undefined
      beyond = spaceBelow
    }
    top += height
    if (top > to + beyond) return undefined
    first ??= element
    end = element
  }
  if (!end || nextInText(end)) return null
  // Nothing is noted behind the end of the text, so its page has to begin at a note.
  const isNoted = isInStep && beginsAtNote(last ? firstOnPage(last) : first!)
  return top > full && isNoted && !endsBelowNote(last) ? top : null
}

function firstOnPage(last: Element): Element {
  let first = last
  while (first.previousElementSibling) first = first.previousElementSibling
  return first
}

/** Of the first block on a page that begins where its author saw it begin */
function beginsAtNote(first: Element): boolean {
  const node = peekRecord(first)?.node
  return previousSegment(first) !== undefined || (node !== undefined && isNotedAtTop(node))
}

/** Whether its author saw a page begin within a page's blocks, but for the first one. */
function endsBelowNote(last: Element | undefined): boolean {
  for (let at = last; at?.previousElementSibling; at = at.previousElementSibling) {
    const node = peekRecord(at)?.node
    if (node && hasNotes(node)) return true
  }
  return false
}

/** The next block of the text that isn't to be skipped. Footnotes are drawn behind the blocks that refer to them. */
function nextInText(block: Element, isSkipped?: (node: Node) => boolean): Node | undefined {
  const parent = peekRecord(block)?.node?.getState<Node>('parent')
  if (!parent) return undefined
  let { index } = parent.findIndex(readOffset(block) ?? 0)
  let next = parent.maybeChild(++index)
  while (next && (next.attrs.footnote !== undefined || isSkipped?.(next)))
    next = parent.maybeChild(++index)
  return next ?? undefined
}
