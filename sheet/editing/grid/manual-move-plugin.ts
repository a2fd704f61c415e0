import { headerIndex, type LayoutPx } from '../../grid/geometry.ts'
import { GridPlugin } from '../../grid/grid-plugin.ts'
import { disableViewEvent } from '../../grid/input/view-event.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import { type Axis, otherAxis } from '../../range/coord.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { whenDone } from './when-done.ts'
import './manual-move-plugin.css'

/** How far the headers of rows reach to the side, and those of columns down: px at zoom 1 */
const headerSize = {
  row: SheetConstants.ROW_HEADER_WIDTH,
  col: SheetConstants.COL_HEADER_HEIGHT,
} as const
const active = 'manual-move-active'
/** Class of the grid's root while lines are dragged */
const moving = 'manual-moving'

/** Whole rows or columns that are selected, and may be taken at their headers */
interface GrabbedLines {
  readonly axis: Axis
  readonly from: number
  readonly to: number
  /** Where the headers of the lines begin in the unscrolled grid, and how far they reach */
  readonly offset: LayoutPx
  readonly size: LayoutPx
}

interface Drag {
  /** px of the page along the axis, where the mouse went down */
  readonly origin: number
  /** Where the block that shows the lines stood in the view when the mouse went down */
  readonly blockOffset: number
  /** Where the headers begin on the other axis, which the marks don't leave */
  readonly across: number
  /** By how many lines they move: before `from`, or behind `to` */
  delta: number
}

interface Marks {
  /** One over the headers that scroll, and one over the frozen ones */
  readonly grabs: readonly HTMLElement[]
  readonly block: HTMLElement
  readonly guide: HTMLElement
}

/** Moves whole rows or columns by dragging their headers. */
export class ManualMovePlugin extends GridPlugin {
  static override readonly pluginName = 'orliManualMove'

  #marks!: Readonly<Record<Axis, Marks>>
  #lines: GrabbedLines | null = null
  #drag: Drag | null = null

  override initHook(): void {
    const grid = this.hot
    this.#marks = { row: this.#createMarks('row'), col: this.#createMarks('col') }
    grid.addHook('afterSelectionEnd', () => this.#offer())
    grid.addHook('afterSelection', () => this.reset())
    grid.addHook('afterDeselect', () => this.reset())
    grid.addHook('beforeHideSheet', () => this.reset())
    // A zoom, or another size of a line, has moved the headers.
    grid.addHook('afterRender', () => {
      if (!this.#lines || this.#drag) return
      const { axis, from, to } = this.#lines
      this.#showGrabs(axis, from, to)
    })
    const follow = (axis: Axis) => (_: unknown, sheetId: string, index: number) => {
      const isMoved = this.#lines?.axis === axis && index <= this.#lines.to
      if (isMoved && sheetId === grid.sheetId) this.reset()
    }
    grid.addHook('afterCreateRow', follow('row'))
    grid.addHook('afterRemoveRow', follow('row'))
    grid.addHook('afterCreateCol', follow('col'))
    grid.addHook('afterRemoveCol', follow('col'))
    grid.addHook('onTargetMouseDown', (_, event) => this.#press(event))
    grid.addHook('onTargetMouseOver', (_, event) => this.#move(event))
    grid.addHook('onTargetMouseUp', () => void this.#release())
  }

  reset(): void {
    if (!this.#lines) return
    const { grabs, block, guide } = this.#marks[this.#lines.axis]
    for (const element of [...grabs, block, guide]) element.classList.remove(active)
    this.hot.rootElement.classList.remove(moving)
    this.#lines = null
    this.#drag = null
  }

  override destroy(): void {
    for (const { grabs, block, guide } of Object.values(this.#marks)) {
      for (const element of [...grabs, block, guide]) element.remove()
    }
  }

  #createMarks(axis: Axis): Marks {
    const { panes } = this.getView()
    const create = (name: string, parent: HTMLElement) => {
      const element = document.createElement('div')
      element.className = `manual-move-${axis}-${name}`
      parent.append(element)
      return element
    }
    const scrolling = axis === 'row' ? panes.scrollableBottomLeft : panes.scrollableTopRight
    return {
      grabs: [create('grab', scrolling), create('grab', panes.scrollableTopLeft)],
      block: create('block', this.hot.rootElement),
      guide: create('guide', this.hot.rootElement),
    }
  }

  /** Lets whole lines be taken that were selected by their headers. */
  #offer(): void {
    this.reset()
    const sheet = this.getSheet()
    const [range, ...others] = this.hot.getMultiSelectedRange()
    const { rows, cols } = this.hot.selections.multiSelections.selectedHeader
    if (!sheet || !range || others.length > 0 || rows === cols || this.hot.isReadonly()) return
    const axis = rows ? 'row' : 'col'
    const across = otherAxis(axis)
    const [first, last] = [range.getTopLeftCorner(), range.getBottomRightCorner()]
    const isWhole = last[across] - first[across] + 1 === sheet.countLines(across)
    const isAll = last[axis] - first[axis] + 1 === sheet.countLines(axis)
    if (!isWhole || isAll) return
    this.#showGrabs(axis, first[axis], last[axis])
  }

  /** Lays the marks by which lines are grabbed over their headers, as large as these are at the zoom. */
  #showGrabs(axis: Axis, from: number, to: number): void {
    const view = this.getView()
    const headerOf = (line: number) =>
      axis === 'row' ? { row: line, col: headerIndex } : { row: headerIndex, col: line }
    const { x, y, width, height } = view.getRangeViewOffset({
      from: headerOf(from),
      to: headerOf(to),
    })
    const [offset, size] = axis === 'row' ? [y, height] : [x, width]
    this.#lines = { axis, from, to, offset, size }
    for (const grab of this.#marks[axis].grabs) {
      view.setViewPosition(grab, y, x)
      grab.style.width = `${width}px`
      grab.style.height = `${height}px`
      grab.classList.add(active)
    }
  }

  #press(event: MouseEvent): void {
    const lines = this.#lines
    if (!lines || event.button !== 0 || isContextClick(event)) return
    const { grabs, block, guide } = this.#marks[lines.axis]
    if (!grabs.some(grab => grab === event.target)) return
    for (const grab of grabs) grab.classList.remove(active)
    const isRow = lines.axis === 'row'
    const { viewport, scroller } = this.getView()
    const zoom = this.hot.getZoomLevel()
    const start = isRow
      ? viewport.getLeftOffset() - headerSize.row * zoom
      : viewport.getTopOffset() - headerSize.col * zoom
    // The marks end with the last column or row, or with the view.
    const end = isRow
      ? Math.min(scroller.getViewWidth(), viewport.getRightOffset() - scroller.getScrollLeft())
      : Math.min(scroller.getViewHeight(), viewport.getBottomOffset() - scroller.getScrollTop())
    const blockOffset = this.#toView(lines.offset)
    this.#drag = { origin: this.#pointOf(event), blockOffset, across: start, delta: 0 }
    for (const element of [block, guide]) {
      element.style[isRow ? 'width' : 'height'] = `${end - start}px`
      this.#place(element, blockOffset, start)
      element.classList.add(active)
    }
    block.style[isRow ? 'height' : 'width'] = `${lines.size}px`
    this.hot.rootElement.classList.add(moving)
    this.hot.runHooks('afterManualMoveSetup', lines.axis)
    disableViewEvent(event)
  }

  #move(event: MouseEvent): void {
    const [lines, drag] = [this.#lines, this.#drag]
    if (!lines || !drag) return
    const { axis, from, to } = lines
    const view = this.getView()
    const moved = this.#pointOf(event) - drag.origin
    const distance = axis === 'col' ? view.reverseIfRtl(moved) : moved
    const line = Math.max(view.getCoordFromEvent(event)[axis], 0)
    drag.delta = line < from ? line - from : line > to ? line - to : 0
    const target = drag.delta < 0 ? line : drag.delta > 0 ? line + 1 : from
    const { block, guide } = this.#marks[axis]
    const offset = Math.max(drag.blockOffset + distance, this.#offsetOf(axis, 0))
    this.#place(block, offset, drag.across)
    const border = this.#offsetOf(axis, target)
    // Below the last frozen line the guide stays in view, however far the next one is scrolled.
    const guideOffset = border === this.#frozenSize ? border : this.#toView(border)
    this.#place(guide, guideOffset, drag.across)
  }

  async #release(): Promise<void> {
    const [lines, drag] = [this.#lines, this.#drag]
    const sheet = this.getSheet()
    if (!lines || !drag || !sheet) return
    const { axis, from, to } = lines
    const { delta } = drag
    const isBackward = delta < 0
    const count = to - from + 1
    const [start, amount1, amount2] = isBackward
      ? [from + delta, -delta, count]
      : [from, count, delta]
    this.reset()
    const action = this.hot.getAction()
    const move = axis === 'row' ? action?.moveRow : action?.moveCol
    const isDone =
      delta !== 0 &&
      (await whenDone(
        this.hot,
        move?.call(action, sheet.sheetId, start, amount1, amount2, isBackward),
      ))
    if (isDone) this.#select(axis, from + delta, to + delta)
    else this.#offer()
    this.hot.focusInputField()
  }

  #select(axis: Axis, from: number, to: number): void {
    const { from: first, to: last } = this.getSheet()!.getLineRange(axis, from, to)
    const cells: RangeJson = [first.row, first.col, last.row, last.col]
    this.hot.selectRanges([cells])
  }

  #offsetOf(axis: Axis, line: number): LayoutPx {
    const { viewport } = this.getView()
    return (axis === 'row' ? viewport.getRowOffset(line) : viewport.getColOffset(line)) ?? 0
  }

  /** Turns a place in the unscrolled grid into one in the view. Frozen lines don't scroll. */
  #toView(offset: LayoutPx): number {
    if (offset < this.#frozenSize) return offset
    const { scroller } = this.getView()
    const isRow = this.#lines!.axis === 'row'
    return offset - (isRow ? scroller.getScrollTop() : scroller.getScrollLeft())
  }

  /** px from the upper or left edge of the grid to the first line that scrolls */
  get #frozenSize(): LayoutPx {
    const { freezeWidth, freezeHeight } = this.getView().getFreezeSize()
    return this.#lines!.axis === 'row' ? freezeHeight : freezeWidth
  }

  #place(element: HTMLElement, along: number, across: number): void {
    const [top, left] = this.#lines!.axis === 'row' ? [along, across] : [across, along]
    this.getView().setViewPosition(element, top, left)
  }

  #pointOf({ pageX, pageY }: MouseEvent): number {
    return this.#lines?.axis === 'row' ? pageY : pageX
  }
}
