/*
 * Lets the mouse drag the end of a row or column header, and fits lines to their texts on a double
 * click or a call. Hovering a header stores it in `#line` and puts the handle at its end; a press
 * on the handle copies it to `#drag`, moves change only the size there, and the release passes
 * ranges and sizes to the action of the host. The sheet isn't changed here. The subclasses give
 * the axis and the way to measure a line.
 */
import type { Sheet } from '../../model/cells/sheet.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { mergeAxisSpans } from '../../shared/line-runs.ts'
import { type Bound, headerIndex, type ViewPx } from '../geometry.ts'
import type { LineSizes } from '../grid-action.ts'
import { GridPlugin } from '../grid-plugin.ts'
import { disableViewEvent } from '../input/view-event.ts'
import { toWholeLines } from '../selection/whole-lines.ts'
import { measureAutoWidth } from './auto-width.ts'
import './line-resize.css'

/** px at zoom 1 */
const limits = {
  row: { least: SheetConstants.MIN_ROW_HEIGHT, most: SheetConstants.MAX_ROW_HEIGHT },
  col: { least: SheetConstants.MIN_COL_WIDTH, most: SheetConstants.MAX_COL_WIDTH },
} as const

/** px at zoom 1 */
const handleSize = 3

/** The header whose end the mouse may drag. */
interface ResizedLine {
  readonly index: number
  /**
   * In px of the view at the present zoom, unlike the limits and the sizes given to the action.
   */
  readonly bound: Bound<ViewPx>
}

interface ResizeDrag extends ResizedLine {
  /** px of the window along the axis, where the mouse went down */
  readonly origin: number
  /**
   * The length the header would get, zoomed and within the limits. It starts as the present
   * length, by which `#release` knows that nothing changed.
   */
  size: ViewPx
}

/** A handle at the end of the header under the mouse, where the workbook can be changed. */
abstract class LineResizePlugin extends GridPlugin {
  /**
   * Set only after the base constructor has returned, so no field initializer or constructor here
   * may read it.
   */
  protected abstract readonly axis: Axis

  readonly #handle = document.createElement('div')
  readonly #guide = document.createElement('div')
  /** The header that the mouse was over last; that of a drag stays until its end. */
  #line: ResizedLine | null = null
  #drag: ResizeDrag | null = null

  override initHook(): void {
    const grid = this.hot
    const name = this.axis === 'row' ? 'manualRowResizer' : 'manualColumnResizer'
    this.#handle.className = name
    this.#guide.className = `${name}Guide`
    this.#hide()
    grid.rootElement.append(this.#handle, this.#guide)
    grid.addHook('afterOnCellMouseOver', (_, _event, cell, _merged, bound) =>
      this.#hover(cell, bound),
    )
    // The handle stands at a place of the view, which is wrong once the cells move or change size.
    // The next hover or drag move shows it again.
    grid.addHook('afterScroll', () => this.#hide())
    grid.addHook('afterSetZoomLevel', () => this.#hide())
    grid.addHook('onTargetMouseDown', (_, event) => this.#press(event))
    grid.addHook('onTargetMouseOver', (_, event) => this.#move(event))
    grid.addHook('onTargetMouseUp', (_, event) => void this.#release(event))
    grid.addHook('onTargetDblClick', (_, event) => {
      if (event.target !== this.#handle || !this.#line) return
      void this.autoResize(this.#listRanges(this.#line.index))
    })
  }

  /** As wide or high as the texts ask: the given lines, or all in which something is selected. */
  async autoResize(ranges = this.#listSelected()): Promise<void> {
    // One list for each span of adjoining lines, with an entry for each line: columns 1 to 2 give
    // `[[w1, w2]]`.
    const sizes = mergeAxisSpans(ranges, this.axis).map(({ from, to }) =>
      Array.from({ length: to - from + 1 }, (_, at) => this.measure(this.getSheet()!, from + at)),
    )
    await this.#resize(ranges, sizes)
  }

  /** px at zoom 1, null for the size that the grid finds itself */
  protected abstract measure(sheet: Sheet, index: number): number | null

  #hover(cell: Coord, bound: Bound<ViewPx>): void {
    const across = this.axis === 'row' ? cell.col : cell.row
    const index = cell[this.axis]
    // During a drag the mouse passes other headers, which must not take over `#line`. Without an
    // action there is nothing to offer, so no handle appears.
    if (this.#drag || across !== headerIndex || index < 0 || !this.#getAction()) return
    this.#line = { index, bound }
    this.#place(this.#lengthOf(bound))
  }

  #press(event: MouseEvent): void {
    if (event.target !== this.#handle || !this.#line || isContextClick(event)) return
    const { bound } = this.#line
    this.#drag = { ...this.#line, origin: this.#pointOf(event), size: this.#lengthOf(bound) }
    this.#guide.hidden = false
    disableViewEvent(event)
  }

  #move(event: MouseEvent): void {
    const drag = this.#drag
    if (!drag) return
    const { least, most } = limits[this.axis]
    const zoom = this.hot.getZoomLevel()
    const moved = this.#pointOf(event) - drag.origin
    // Where columns run from right to left, a move to the left makes them wider.
    const distance = this.axis === 'col' ? this.getView().reverseIfRtl(moved) : moved
    const size = this.#lengthOf(drag.bound) + distance
    // The limits hold at zoom 1, so they are scaled to match the px of the mouse.
    drag.size = Math.min(Math.max(size, least * zoom), most * zoom)
    this.#place(drag.size)
  }

  async #release(event: MouseEvent): Promise<void> {
    const drag = this.#drag
    if (!drag) return
    // Cleared before the action is awaited, so that later moves don't go on with a finished drag.
    this.#drag = null
    this.#guide.hidden = true
    disableViewEvent(event)
    // A press without a move, as in a double click, resizes nothing.
    if (drag.size === this.#lengthOf(drag.bound)) return
    // Back to zoom 1 in whole px: 200 px at zoom 1.5 become 133.
    const size = Math.floor(drag.size / this.hot.getZoomLevel())
    await this.#resize(this.#listRanges(drag.index), size)
  }

  async #resize(ranges: readonly SheetRange[], sizes: LineSizes): Promise<void> {
    // Undefined without an action, and the handle then stays, as it does when the action answers
    // false. The focus goes back to the input field either way.
    const isDone = await this.#getAction()?.(this.getSheet()!.sheetId, ranges, sizes)
    if (isDone) this.#hide()
    this.hot.focusInputField()
  }

  #getAction() {
    const action = this.hot.getAction()
    const resize = this.axis === 'row' ? action?.resizeRows : action?.resizeCols
    // Taken off its object the method would lose its `this`.
    return resize?.bind(action)
  }

  /** All lines that are selected whole, if this is one of them, else this one alone. */
  #listRanges(index: number): SheetRange[] {
    const isRow = this.axis === 'row'
    // With columns B and C selected whole, a drag at C resizes both; a drag at D resizes D alone.
    // Selections of mere cells don't count.
    const selected = this.hot
      .getMultiSelectedRange()
      .filter(range => (isRow ? range.isRowType() : range.isColType()))
    const cell = isRow ? { row: index, col: 0 } : { row: 0, col: index }
    return selected.some(range => range.includes(cell))
      ? selected
      : [toWholeLines(this.getSheet()!, this.axis, { from: index, to: index })]
  }

  #listSelected(): SheetRange[] {
    const spans = mergeAxisSpans(this.hot.getMultiSelectedRange(), this.axis)
    // Cells B4:C5 become the whole columns B and C.
    return spans.map(span => toWholeLines(this.getSheet()!, this.axis, span))
  }

  /** Puts the handle, and the guide with it, at the end of the header as if that had this length. */
  #place(length: ViewPx): void {
    // `#line` must be set: `#hover` sets it just before, and a drag can start only from one.
    const { x, y, width, height } = this.#line!.bound
    const view = this.getView()
    // Rounded down: 3 px at zoom 1, 1 px at zoom 0.5.
    const thickness = Math.floor(handleSize * this.hot.getZoomLevel())
    const isRow = this.axis === 'row'
    const handle = this.#handle
    handle.hidden = false
    handle.style.width = `${isRow ? width : thickness}px`
    handle.style.height = `${isRow ? thickness : height}px`
    // The handle lies inside the end of the header: one at x 151 dragged to a length of 141 has it
    // at 151 + 141 - 3 = 289.
    const [top, left] = isRow ? [y + length - thickness, x] : [y, x + length - thickness]
    view.setViewPosition(handle, top, left)
    view.setViewPosition(this.#guide, top, left)
  }

  /**
   * Leaves `#line` and `#drag` alone, so a drag outlives a scroll.
   */
  #hide(): void {
    this.#handle.hidden = true
    this.#guide.hidden = true
  }

  #lengthOf({ width, height }: Bound<ViewPx>): ViewPx {
    return this.axis === 'row' ? height : width
  }

  #pointOf({ clientX, clientY }: MouseEvent): number {
    return this.axis === 'row' ? clientY : clientX
  }
}

export class ColumnResizeGridPlugin extends LineResizePlugin {
  static override readonly pluginName = 'orliManualColumnResize'

  protected override readonly axis = 'col'

  protected override measure(sheet: Sheet, col: number): number | null {
    // A column that yields no measured width keeps its stored one; null is left only if it has
    // neither.
    return measureAutoWidth(sheet, col) ?? sheet.getDataModel().getColInfo(col)?.w ?? null
  }
}

export class RowResizeGridPlugin extends LineResizePlugin {
  static override readonly pluginName = 'orliManualRowResize'

  protected override readonly axis = 'row'

  /** Rows grow with their texts by themselves. */
  protected override measure(): null {
    return null
  }
}
