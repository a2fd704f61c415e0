import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { isUnseen } from '../unseen-lines.ts'

/*
 * Where the text up to a noted page end is a little too high for the page, its paragraphs move closer together. All lengths
 * are px.
 */

/** The share of the space between paragraphs, empty lines included, that they may lose to fit on the page. */
const mostCloser = 1 / 2

/** The blocks on the page up to `last`, if any. Only those below its drawings, which end at `drawingsEnd`, can move. */
export interface PlacedBlocks {
  readonly last: Element | undefined
  readonly drawingsEnd: number
}

/** By how much the last block can move up at most. */
export const findMostCloser = (placed: PlacedBlocks): number =>
  gapsAbove(movableBlocks(placed)) * mostCloser

/** Moves the last block up by `over`, or as far as it can, and those above it by their share. */
export function moveCloser(placed: PlacedBlocks, over: number): void {
  const blocks = movableBlocks(placed)
  const share = Math.min(over / gapsAbove(blocks), mostCloser)
  if (!(share > 0)) return
  for (const at of blocks) {
    const block = PmElement.fly(at)!
    block.setBlockerPadding(block.getBlockerPadding() - gapAbove(at) * share)
  }
}

/** The blocks that can move up without reaching into a drawing: all behind the first one below all drawings. */
function movableBlocks({ last, drawingsEnd }: PlacedBlocks): Element[] {
  const blocks: Element[] = []
  for (let at: Element | null | undefined = last; at; at = at.previousElementSibling)
    blocks.push(at)
  blocks.reverse()
  let top = 0
  const first = blocks.findIndex(block => {
    if (top >= drawingsEnd) return true
    top += heightOf(block) + PmElement.fly(block)!.getBlockerPadding()
    return false
  })
  return first === -1 ? [] : blocks.slice(first + 1)
}

const gapsAbove = (blocks: readonly Element[]): number =>
  blocks.reduce((sum, block) => sum + gapAbove(block), 0)

/** What is free between the block and the letters above it, which may be less than its paddings if it moved up already. */
function gapAbove(block: Element): number {
  const before = PmElement.fly(block.previousElementSibling!)!
  const below =
    before.getBottomPaddingHeight() + (isUnseen(before.getNode()) ? before.getContentHeight() : 0)
  const own = PmElement.fly(block)!
  return Math.max(own.getTopPaddingHeight() + own.getBlockerPadding() + below, 0)
}
