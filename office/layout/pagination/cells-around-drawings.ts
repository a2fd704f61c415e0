/*
 * Once a table cell's content is drawn, goes through its blocks from top to bottom and moves them
 * clear of the cell's drawings. Each block's place depends on the heights of those above, so a
 * block is redrawn and padded before its height is added. At the end the cell grows to hold
 * drawings that reach below its text.
 */
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { findDrawingsOver } from '../lines/line-over.ts'
import type { PaginatorPlugin } from './paginator-plugin.ts'
import type { RestingBlocks } from './resting-blocks.ts'
import { TextAroundDrawings } from './text-around-drawings.ts'

/** px; no drawing reaches as far */
const noEdge = 1_000_000

/** The text of a cell keeps clear of its drawings as that of a page does, and the cell is as high as both. */
export class CellsAroundDrawings {
  readonly #draw: DrawPlugin
  readonly #blocks: RestingBlocks

  constructor(paginator: PaginatorPlugin, draw: DrawPlugin, blocks: RestingBlocks) {
    this.#draw = draw
    this.#blocks = blocks
    const options = { checker: 'TableCell' }
    paginator.bindEvent(draw, 'afterChildRender', this.onCellDrawAfterChildRender, this, options)
  }

  onCellDrawAfterChildRender(cell: Node, element: Element, pass: DomRenderPass, pos: number): void {
    if (!pass.isTarget('major') || !cell.getContent().some(holdsObstacle)) return
    const container = findChildContainer(element)
    if (!container) return
    const around = new TextAroundDrawings(this.#draw)
    // px already added above each block. It outlives a new start from the top, so only the
    // difference is applied: a gap of 30 that becomes 12 adds -18.
    const gaps = new Map<Element, number>()
    let top = 0
    let child = container.firstElementChild
    while (child) {
      const place = { page: 0, top, paperTop: -noEdge, paperBottom: noEdge }
      const { isStale, gap, startsAgain } = around.place(child, place)
      if (startsAgain) {
        top = 0
        child = container.firstElementChild
        continue
      }
      // Steps past the cell's own start, then to the block within it: 40 + 1 + 7 = 48.
      if (isStale) this.#blocks.drawAgain(child, pos + 1 + (readOffset(child) ?? 0))
      const before = gaps.get(child) ?? 0
      if (gap !== before) {
        addPadding(child, 'paddingTop', gap - before)
        gaps.set(child, gap)
      }
      top += heightOf(child)
      child = child.nextElementSibling
    }
    // With text down to 80 and a drawing down to 100, the last block gets 20 more below.
    const missing = around.bottomOf(0) - top
    if (missing > 0) addPadding(container.lastElementChild!, 'paddingBottom', missing)
    new PmElement(element).syncDrawSize()
  }
}

function holdsObstacle(block: Node): boolean {
  return block.is('Paragraph') && findDrawingsOver(block).some(({ obstacle }) => obstacle)
}

function addPadding(block: Element, side: 'paddingTop' | 'paddingBottom', space: number): void {
  const element = new PmElement(block)
  const { style } = block as HTMLElement
  style[side] = `${(Number.parseFloat(style[side]) || 0) + space}px`
  const [top, bottom] = element._getPaddingHeight() ?? [0, 0]
  // The recorded padding changes by the same amount as the style, as heights are worked out from
  // records.
  element._setPaddingHeight(side === 'paddingTop' ? [top + space, bottom] : [top, bottom + space])
}
