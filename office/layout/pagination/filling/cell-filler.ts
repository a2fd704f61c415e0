import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { lastSegment } from '#office/view/core/pm-element/segments.ts'
import { cellMarginOf, mostBelowRows } from '../page-edges.ts'
import { BlockFiller } from './block-filler.ts'
import { type BlockCut, type BlockFit, FillResult, Need, type NeedType } from './fit.ts'
import type { PlaceAdded, Split } from './split-element.ts'

/**
 * Cuts cells between their blocks or through one. The text keeps the cell's margins from the edges that the cut
 * makes; the space below the last paragraph counts as part of them.
 */
export class CellFiller extends BlockFiller {
  protected override measureChildren(cell: Element, space: number, need: NeedType): BlockFit {
    const margin = cellMarginOf(peekRecord(cell)?.node, 'marginBottom')
    const room = space - margin
    const fit = super.measureChildren(cell, room, need)
    if (fit === FillResult.ALL) return fit
    const first = findChildContainer(cell)?.firstElementChild
    const child = fit === FillResult.NONE ? first : fit.child
    const below = child ? paddingBelow(lastSegment(child)) : 0
    // The child was measured as if the space below its text needed room above the margin. But that space may lie in the
    // margin, or even beyond the page's end, where nobody misses it: so the child is measured again, with more room.
    const overhang = this.spaceFiller.spaceEndsWithPage ? below : Math.min(margin, below)
    if (!child || overhang <= 0) return fit
    let height = 0
    for (let above = child.previousElementSibling; above; above = above.previousElementSibling) {
      height += heightOf(above)
    }
    const ownNeed = child === first ? need : Need.NOTHING
    const more = this.spaceFiller.measure(child, room - height + overhang, ownNeed)
    if (more === FillResult.NONE) return fit
    if (more !== FillResult.ALL) return { child, inner: more, room: space }
    const next = child.nextElementSibling
    return next ? { child: next, room: space } : fit
  }

  override cut(cell: Element, cut: BlockCut, place?: PlaceAdded): Split {
    const split = super.cut(cell, cut, place)
    const last = findChildContainer(split.front)?.lastElementChild
    const node = peekRecord(cell)?.node
    const below = cellMarginOf(node, 'marginBottom') - (last ? paddingBelow(last) : 0)
    setPadding(split.front, 'paddingBottom', below)
    setPadding(split.rest, 'paddingTop', cellMarginOf(node, 'marginTop'))
    if (last && cut.room !== undefined) {
      const front = new PmElement(split.front)
      const over = front.getContentHeight() - cut.room - mostBelowRows
      leaveOutBelow(last, Math.min(over, -below))
      front.updateContentSize()
    }
    return split
  }

  override joinNext(cell: Element, next: Element, grown: Set<Element>): void {
    const last = findChildContainer(cell)?.lastElementChild
    if (last) leaveOutBelow(last, 0)
    super.joinNext(cell, next, grown)
    setPadding(cell, 'paddingBottom', Number.parseFloat((next as HTMLElement).style.paddingBottom))
  }
}

function paddingBelow(block: Element): number {
  const isParagraph = peekRecord(block)?.node?.is('Paragraph')
  return isParagraph ? PmElement.fly(block)!.getBottomPaddingHeight() : 0
}

/** Of the space below the last paragraph on a page, `px` would take the cell's frame into the footer. */
function leaveOutBelow(paragraph: Element, px: number): void {
  const { style } = paragraph as HTMLElement
  const margin = px > 0 ? `${-px}px` : ''
  if (style.marginBottom === margin) return
  style.marginBottom = margin
  const element = new PmElement(paragraph)
  const [above, below] = element.calcPaddingHeight()!
  element._setPaddingHeight([above, below - Math.max(px, 0)])
}

function setPadding(cell: Element, side: 'paddingTop' | 'paddingBottom', space: number): void {
  const { style } = cell as HTMLElement
  const padding = space > 0 ? `${space}px` : ''
  if (style[side] === padding) return
  style[side] = padding
  const element = new PmElement(cell)
  element._setPaddingHeight(element.calcPaddingHeight()!)
}
