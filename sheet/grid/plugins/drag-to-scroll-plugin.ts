import type { Coord } from '../../range/coord.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { isMobile } from '../../shared/platform.ts'
import { headerIndex } from '../geometry.ts'
import { GridPlugin } from '../grid-plugin.ts'
import type { DraggedCells } from '../hooks/grid-hooks.ts'

/** px inside the grid's edge at which scrolling begins */
const margin = isMobile ? 0 : 15
/** px per ms, however far the mouse is outside */
const speed = 1
/** ms that count for the first frame */
const firstFrame = 1000 / 60

/** Before the cells, among them or after them */
type Side = -1 | 0 | 1

/** What scrolls, and what is taken along */
interface DragKind {
  /** The selection stays as it is. */
  readonly scrollOnly: boolean
  readonly noVertical: boolean
  readonly noHorizontal: boolean
  /** The cells that are picked for a formula. Without them it is the selection that grows. */
  readonly picked: DraggedCells | undefined
}

interface DragScroll extends DragKind {
  /** px of the window between which nothing scrolls */
  readonly boundaries: {
    readonly top: number
    readonly left: number
    readonly right: number
    readonly bottom: number
  }
  directionX: Side
  directionY: Side
}

/** Scrolls while the mouse drags beyond the cells, and takes the end of the selection along. */
export class DragToScrollPlugin extends GridPlugin {
  static override readonly pluginName = 'orliDragToScroll'

  #drag: DragScroll | null = null
  #frame: number | undefined

  override initHook(): void {
    const grid = this.hot
    grid.addHook('afterOnCellMouseDown', (_, event) => {
      if (isContextClick(event)) return
      const { rows, cols } = grid.selections.multiSelections.selectedHeader
      this.#start({ noVertical: cols, noHorizontal: rows })
    })
    grid.addHook('afterFormulaSelect', (_, picked) => {
      const { row, col } = picked.from
      this.#start({ picked, noVertical: row < 0, noHorizontal: col < 0 })
    })
    grid.addHook('afterOnCellCornerMouseDown', (_, event) => {
      if (!isContextClick(event)) this.#start()
    })
    grid.addHook('afterOnSelectionBorderMouseDown', (_, event) => {
      if (!isContextClick(event)) this.#start({ scrollOnly: true })
    })
    grid.addHook('afterManualMoveSetup', (_, axis) =>
      this.#start({ scrollOnly: true, noVertical: axis === 'col', noHorizontal: axis === 'row' }),
    )
    grid.addHook('onTargetMouseOver', (_, event) => this.#check(event))
    grid.addHook('onTargetMouseUp', () => this.#end())
    grid.addHook('beforeHotDestroy', () => this.#end())
  }

  #start({
    scrollOnly = false,
    noVertical = false,
    noHorizontal = false,
    picked,
  }: Partial<DragKind> = {}): void {
    const view = this.getView()
    const root = this.hot.rootElement.getBoundingClientRect()
    const headers = { row: headerIndex, col: headerIndex }
    const corner = view.getRangeBound({ from: headers, to: headers })
    const isRtl = view.isRtl()
    this.#drag = {
      boundaries: {
        top: corner.y + corner.height,
        left: isRtl ? root.left + margin : corner.x + corner.width,
        right: isRtl ? corner.x : root.right - margin,
        bottom: root.bottom - margin,
      },
      scrollOnly,
      noVertical,
      noHorizontal,
      picked,
      directionX: 0,
      directionY: 0,
    }
  }

  #end(): void {
    this.#drag = null
    if (this.#frame !== undefined) cancelAnimationFrame(this.#frame)
    this.#frame = undefined
  }

  #check({ clientX, clientY }: MouseEvent): void {
    const drag = this.#drag
    if (!drag) return
    const { top, left, right, bottom } = drag.boundaries
    drag.directionX = drag.noHorizontal ? 0 : sideOf(clientX, left, right)
    drag.directionY = drag.noVertical ? 0 : sideOf(clientY, top, bottom)
    if (drag.directionX !== 0 || drag.directionY !== 0) this.#requestScroll()
  }

  #requestScroll(since?: number): void {
    this.#frame ??= requestAnimationFrame(now => {
      this.#frame = undefined
      const drag = this.#drag
      if (!drag || (drag.directionX === 0 && drag.directionY === 0)) return
      const distance = Math.round(speed * (since === undefined ? firstFrame : now - since))
      const view = this.getView()
      view.scrollOffset(view.reverseIfRtl(drag.directionX * distance), drag.directionY * distance)
      if (!drag.scrollOnly) this.#extend(drag)
      this.#requestScroll(now)
    })
  }

  /** To the line that comes into view next. */
  #extend({ picked, directionX, directionY }: DragScroll): void {
    const { multiSelections, fill } = this.hot.selections
    const view = this.getView()
    const sheet = this.getSheet()
    const filling = this.hot.getPlugin('orliAutofill')
    const isFilling = filling?.isInProgress() === true
    const selected = multiSelections.getActive()?.cellRange
    const range = picked ?? (isFilling ? (fill.cellRange ?? selected) : selected)
    if (!sheet || !range) return
    const end: Coord = { ...range.to }
    const across = view.reverseIfRtl(directionX)
    if (across < 0) end.col = Math.max(view.getFirstVisibleCol() - 1, 0)
    if (across > 0) end.col = Math.min(view.getLastVisibleCol() + 1, sheet.countCols() - 1)
    if (directionY < 0) end.row = Math.max(view.getFirstVisibleRow() - 1, 0)
    if (directionY > 0) end.row = Math.min(view.getLastVisibleRow() + 1, sheet.countRows() - 1)
    if (end.row === range.to.row && end.col === range.to.col) return
    if (picked) picked.extendTo(end)
    else if (isFilling) filling.showBorder(end)
    else multiSelections.moveSelect(end)
    // At the sheet's end nothing scrolls, and nothing else would draw.
    this.hot.fastRender()
  }
}

function sideOf(value: number, start: number, end: number): Side {
  if (value < start) return -1
  return value > end ? 1 : 0
}
