import type { SheetRange } from '../../range/sheet-range.ts'
import { isMobile } from '../../shared/platform.ts'
import type { Bound, LayoutPx } from '../geometry.ts'
import type { SheetView } from '../view/sheet-view.ts'
import type { SelectionArea } from './selection-area.ts'
import { SelectionBox } from './selection-box.ts'
import './selection.css'

/** An area is in the panes with frozen lines only where it begins among these. */
const panes = [
  { name: 'scrollableTopLeft', hasFrozenRows: true, hasFrozenCols: true },
  { name: 'scrollableTopRight', hasFrozenRows: true, hasFrozenCols: false },
  { name: 'scrollableBottomLeft', hasFrozenRows: false, hasFrozenCols: true },
  { name: 'scrollableBottomRight', hasFrozenRows: false, hasFrozenCols: false },
] as const

/** What the selections ask of the grid that they lie over. */
export interface SelectionViewOwner {
  readonly view: SheetView
  isReadonly(): boolean
}

/**
 * Shows areas as elements over the cells. Each has one element in every pane: the panes cut off what isn't
 * theirs, and take the elements along when they scroll.
 */
export class SelectionView {
  readonly #owner: SelectionViewOwner
  /** In the order of `panes`. Used again by whichever areas there are. */
  readonly #boxes: (readonly SelectionBox[])[] = []
  readonly #boxesByArea = new Map<SelectionArea, readonly SelectionBox[]>()

  constructor(owner: SelectionViewOwner) {
    this.#owner = owner
  }

  /** Shows these areas and no others. */
  refreshSelections(areas: readonly SelectionArea[]): void {
    this.#boxesByArea.clear()
    for (const area of areas) if (!area.isEmpty()) this.updateSelection(area)
    for (const boxes of this.#boxes.slice(this.#boxesByArea.size)) hide(boxes)
  }

  updateSelection(area: SelectionArea): void {
    let boxes = this.#boxesByArea.get(area)
    if (!boxes) {
      const index = this.#boxesByArea.size
      boxes = this.#boxes[index] ??= this.#createBoxes()
      this.#boxesByArea.set(area, boxes)
    }
    this.#draw(area, boxes)
  }

  getSelectionScreenRects(area: SelectionArea): DOMRect[] | undefined {
    return this.#boxesByArea.get(area)?.map(({ element }) => element.getBoundingClientRect())
  }

  /** Until the area is drawn again, as the next one. For apps that embed the engine. */
  hideSelectionBorder(area: SelectionArea): void {
    for (const box of this.#boxesByArea.get(area) ?? []) box.hideBorder()
  }

  hideSelectionBackground(area: SelectionArea): void {
    for (const box of this.#boxesByArea.get(area) ?? []) box.hideFill()
  }

  isEventOnSelectionCorner({ target }: Event): boolean {
    return this.isSelectionCorner(target)
  }

  isSelectionCorner(target: EventTarget | null): target is Element {
    return hasClass(target, 'orli-o-sh-view-selection-corner')
  }

  isBottomRightCorner(target: EventTarget | null): boolean {
    return hasClass(target, 'bottom-right')
  }

  isEventOnSelectionMovableBorder({ target }: Event): boolean {
    return hasClass(target, 'selection-border-movable')
  }

  #createBoxes(): SelectionBox[] {
    const elements = this.#owner.view.panes
    return panes.map(({ name }) => new SelectionBox(elements[name], isMobile))
  }

  #draw(area: SelectionArea, boxes: readonly SelectionBox[]): void {
    const range = area.cellRange
    const cells = range && this.#getBound(range)
    if (!cells || cells.width <= 0 || cells.height <= 0) {
      hide(boxes)
      return
    }
    const { view } = this.#owner
    const { freezeWidth, freezeHeight } = view.getFreezeSize()
    const isInFrozenRows = cells.y < freezeHeight
    const isInFrozenCols = cells.x < freezeWidth
    const bound = growBound(cells, area.outerOffset)
    const clear = area.hasHighlight ? this.#getBound(range.highlight) : undefined
    const isMovable = area.hasHighlight && !this.#owner.isReadonly()
    const hasCorner = area.hasCorner && !this.#owner.isReadonly()
    for (const [at, { hasFrozenRows, hasFrozenCols }] of panes.entries()) {
      const box = boxes[at]!
      const isShown = (!hasFrozenRows || isInFrozenRows) && (!hasFrozenCols || isInFrozenCols)
      box.element.hidden = !isShown
      if (isShown) box.draw(area, bound, { view, clear, isMovable, hasCorner })
    }
  }

  #getBound(range: SheetRange): Bound<LayoutPx> {
    const corners = { from: range.getTopLeftCorner(), to: range.getBottomRightCorner() }
    const whole = { isWholeRows: range.isRowType(), isWholeCols: range.isColType() }
    return this.#owner.view.getRangeViewOffset(corners, whole)
  }
}

function hasClass(target: EventTarget | null, name: string): target is Element {
  return target instanceof Element && target.classList.contains(name)
}

function hide(boxes: readonly SelectionBox[]): void {
  for (const { element } of boxes) element.hidden = true
}

/** Covers the grid line before the cells too. */
function growBound({ x, y, width, height }: Bound<LayoutPx>, by: number): Bound<LayoutPx> {
  return { x: x - 1 - by, y: y - 1 - by, width: width + 1 + 2 * by, height: height + 1 + 2 * by }
}
