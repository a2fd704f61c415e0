import { headerIndex, type LayoutPx } from '../../grid/geometry.ts'
import type { GridInstance } from '../../grid/grid-instance.ts'
import type { Axis } from '../../range/coord.ts'
import { SheetConstants } from '../../shared/constants.ts'

/** How far the headers of rows reach to the side, and those of columns down: px at zoom 1 */
const headerSize = {
  row: SheetConstants.ROW_HEADER_WIDTH,
  col: SheetConstants.COL_HEADER_HEIGHT,
} as const
const active = 'manual-move-active'

/** Where the headers of some lines begin in the unscrolled grid, and how far they reach along the axis */
export interface HeaderSpan {
  readonly offset: LayoutPx
  readonly size: LayoutPx
}

/**
 * What is shown of rows, or of columns, that can be dragged: grabs over their headers, and while they are dragged a block
 * that goes along with the mouse and a guide where they would come to stand.
 */
export class LineMarks {
  readonly #grid: GridInstance
  readonly #isRow: boolean
  /** One over the headers that scroll, and one over the frozen ones */
  readonly #grabs: readonly HTMLElement[]
  readonly #block: HTMLElement
  readonly #guide: HTMLElement
  /** Where the headers began on the other axis when the drag did. Block and guide don't leave that. */
  #across = 0

  constructor(grid: GridInstance, axis: Axis) {
    this.#grid = grid
    this.#isRow = axis === 'row'
    const { panes } = grid.view
    const create = (name: string, parent: HTMLElement) => {
      const element = document.createElement('div')
      element.className = `manual-move-${axis}-${name}`
      parent.append(element)
      return element
    }
    const scrolling = this.#isRow ? panes.scrollableBottomLeft : panes.scrollableTopRight
    this.#grabs = [create('grab', scrolling), create('grab', panes.scrollableTopLeft)]
    this.#block = create('block', grid.rootElement)
    this.#guide = create('guide', grid.rootElement)
  }

  hide(): void {
    for (const element of this.#listElements()) element.classList.remove(active)
  }

  remove(): void {
    for (const element of this.#listElements()) element.remove()
  }

  isGrab(target: EventTarget | null): boolean {
    return this.#grabs.some(grab => grab === target)
  }

  /** Lays the grabs over the headers of the lines, as large as these are at the zoom. */
  showGrabs(from: number, to: number): HeaderSpan {
    const { view } = this.#grid
    const headerOf = (line: number) =>
      this.#isRow ? { row: line, col: headerIndex } : { row: headerIndex, col: line }
    const headers = { from: headerOf(from), to: headerOf(to) }
    const { x, y, width, height } = view.getRangeViewOffset(headers)
    for (const grab of this.#grabs) {
      view.setViewPosition(grab, y, x)
      grab.style.width = `${width}px`
      grab.style.height = `${height}px`
      grab.classList.add(active)
    }
    return this.#isRow ? { offset: y, size: height } : { offset: x, size: width }
  }

  /** Lays block and guide over the lines, in place of the grabs. Gives where the block stands in the view. */
  beginDrag({ offset, size }: HeaderSpan): number {
    for (const grab of this.#grabs) grab.classList.remove(active)
    const { viewport, scroller } = this.#grid.view
    // The marks end with the last column or row, or with the view.
    const end = this.#isRow
      ? Math.min(scroller.getViewWidth(), viewport.getRightOffset() - scroller.getScrollLeft())
      : Math.min(scroller.getViewHeight(), viewport.getBottomOffset() - scroller.getScrollTop())
    this.#across = this.#headerStart
    const blockOffset = this.#toView(offset)
    for (const element of [this.#block, this.#guide]) {
      element.style[this.#isRow ? 'width' : 'height'] = `${end - this.#across}px`
      this.#place(element, blockOffset)
      element.classList.add(active)
    }
    this.#block.style[this.#isRow ? 'height' : 'width'] = `${size}px`
    return blockOffset
  }

  /** `blockOffset` is px in the view. The guide comes before the line `target`. */
  drag(blockOffset: number, target: number): void {
    this.#place(this.#block, Math.max(blockOffset, this.#offsetOf(0)))
    const border = this.#offsetOf(target)
    // Below the last frozen line the guide stays in view, however far the next one is scrolled.
    this.#place(this.#guide, border === this.#frozenSize ? border : this.#toView(border))
  }

  #listElements(): readonly HTMLElement[] {
    return [...this.#grabs, this.#block, this.#guide]
  }

  #offsetOf(line: number): LayoutPx {
    const { viewport } = this.#grid.view
    return (this.#isRow ? viewport.getRowOffset(line) : viewport.getColOffset(line)) ?? 0
  }

  /** Turns a place in the unscrolled grid into one in the view. Frozen lines don't scroll. */
  #toView(offset: LayoutPx): number {
    if (offset < this.#frozenSize) return offset
    const { scroller } = this.#grid.view
    return offset - (this.#isRow ? scroller.getScrollTop() : scroller.getScrollLeft())
  }

  /** px from the upper or left edge of the grid to the first line that scrolls */
  get #frozenSize(): LayoutPx {
    const { freezeWidth, freezeHeight } = this.#grid.view.getFreezeSize()
    return this.#isRow ? freezeHeight : freezeWidth
  }

  get #headerStart(): number {
    const { viewport } = this.#grid.view
    const zoom = this.#grid.getZoomLevel()
    return this.#isRow
      ? viewport.getLeftOffset() - headerSize.row * zoom
      : viewport.getTopOffset() - headerSize.col * zoom
  }

  #place(element: HTMLElement, along: number): void {
    const [top, left] = this.#isRow ? [along, this.#across] : [this.#across, along]
    this.#grid.view.setViewPosition(element, top, left)
  }
}
