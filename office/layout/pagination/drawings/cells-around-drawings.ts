import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import { findChildContainer, pmParent } from '#office/view/core/pm-element/children.ts'
import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { isFirstSegment } from '#office/view/core/pm-element/segments.ts'
import { posBeforeFromDOM } from '#office/view/plugins/dompos/pos-from-dom.ts'
import { findDrawingsOver } from '../../lines/line-over.ts'
import { fits } from '../filling/fit.ts'
import type { PaginatorPlugin } from '../paginator-plugin.ts'
import type { RestingBlocks } from '../resting-blocks.ts'
import type { BlockPlace } from './block-place.ts'
import type { Clearance } from './place-paragraph.ts'
import { TextAroundDrawings } from './text-around-drawings.ts'

/** px; no drawing reaches as far */
const noEdge = 1_000_000

/** The text of a cell keeps clear of its drawings as that of a page does, and the cell is as high as both. */
export class CellsAroundDrawings {
  readonly #draw: DrawPlugin
  readonly #blocks: RestingBlocks
  /** those with drawings that text keeps clear of */
  readonly #cells = new WeakSet<Node>()
  /** px that tables went down for drawings */
  readonly #gaps = new WeakMap<Element, number>()

  constructor(paginator: PaginatorPlugin, draw: DrawPlugin, blocks: RestingBlocks) {
    this.#draw = draw
    this.#blocks = blocks
    const options = { checker: 'TableCell' }
    paginator.bindEvent(draw, 'afterChildRender', this.onCellDrawAfterChildRender, this, options)
  }

  onCellDrawAfterChildRender(cell: Node, element: Element, pass: DomRenderPass, pos: number): void {
    if (!pass.isTarget('major') || !cell.getContent().some(holdsObstacle)) return
    this.#cells.add(cell)
    this.#place(element, pos)
    new PmElement(element).syncDrawSize()
  }

  /** The cell was put together from its parts. */
  placeJoined(cell: Element): void {
    if (this.#has(cell)) this.#place(cell, posBeforeFromDOM(cell))
  }

  /**
   * What a cell has on a further page is beside none of the drawings before. Tells whether its lines are other
   * ones now.
   */
  placeRest(cell: Element): boolean {
    if (!this.#has(cell)) return false
    const pos = posBeforeFromDOM(cell)
    const around = new TextAroundDrawings(this.#draw)
    let top = 0
    let hasChanged = false
    let child = findChildContainer(cell)?.firstElementChild
    while (child) {
      const isOther = this.#settle(child, around.place(child, placeAt(top)), pos)
      // What is below a paragraph that stays as it was does so, too.
      if (!isOther && peekRecord(child)?.node?.is('Paragraph')) break
      hasChanged ||= isOther
      top += heightOf(child)
      child = child.nextElementSibling
    }
    return hasChanged
  }

  /**
   * Whether a drawing of the cell's paragraph would reach over the end of the space, and lie on the footer. For paragraphs
   * outside of tables, `DrawingPlaces` sees to that.
   */
  isTooHigh(paragraph: Element, space: number): boolean {
    const cell = pmParent(paragraph)
    if (!cell || !this.#has(cell) || !isFirstSegment(paragraph)) return false
    return findDrawingsOver(peekRecord(paragraph)!.node!).some(
      ({ alignment, obstacle }) =>
        alignment === 'over' && obstacle && !fits(obstacle.bottom, space),
    )
  }

  #has(cell: Element): boolean {
    const node = peekRecord(cell)?.node
    return node !== undefined && this.#cells.has(node)
  }

  #place(element: Element, pos: number): void {
    const container = findChildContainer(element)
    if (!container) return
    const around = new TextAroundDrawings(this.#draw)
    let top = 0
    let child = container.firstElementChild
    while (child) {
      const clearance = around.place(child, placeAt(top))
      // At most once for each paragraph: then the place of its drawings is settled.
      if (clearance.startsAgain) {
        around.beginAgain(placeAt(0).page)
        top = 0
        child = container.firstElementChild
        continue
      }
      this.#settle(child, clearance, pos)
      top += heightOf(child)
      child = child.nextElementSibling
    }
    const missing = around.bottomOf(0) - top
    if (missing > 0) addPadding(container.lastElementChild!, 'paddingBottom', missing)
  }

  /** Tells whether the block of the cell at `pos` has other lines now, or another place. */
  #settle(block: Element, { isStale = false, gap }: Clearance, pos: number): boolean {
    if (isStale) this.#blocks.drawAgain(block, pos + 1 + (readOffset(block) ?? 0))
    const before = this.#gaps.get(block) ?? 0
    if (gap === before) return isStale
    addPadding(block, 'paddingTop', gap - before)
    this.#gaps.set(block, gap)
    return true
  }
}

const placeAt = (top: number): BlockPlace => ({
  page: 0,
  top,
  drawingsTop: top,
  paperTop: -noEdge,
  paperBottom: noEdge,
  footerTop: noEdge,
  textBottom: noEdge,
})

function holdsObstacle(block: Node): boolean {
  return block.is('Paragraph') && findDrawingsOver(block).some(({ obstacle }) => obstacle)
}

function addPadding(block: Element, side: 'paddingTop' | 'paddingBottom', space: number): void {
  const element = new PmElement(block)
  const { style } = block as HTMLElement
  style[side] = `${(Number.parseFloat(style[side]) || 0) + space}px`
  const [top, bottom] = element._getPaddingHeight() ?? [0, 0]
  element._setPaddingHeight(side === 'paddingTop' ? [top + space, bottom] : [top, bottom + space])
}
