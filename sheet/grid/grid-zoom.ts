import type { Sheet } from '../model/cells/sheet.ts'
import type { ScrollPlace } from './geometry.ts'
import type { HookRunner } from './hooks/grid-hooks.ts'
import type { SheetView } from './view/sheet-view.ts'

interface ZoomedGrid extends HookRunner {
  readonly sheet: Sheet | null
  readonly view: SheetView
  render(): void
}

/** 1 is 100 %. */
export interface ZoomLimit {
  readonly min: number
  readonly max: number
}

/** How large a grid shows its cells, and which of them stay in place when that changes. */
export class GridZoom {
  readonly limit: ZoomLimit
  readonly #grid: ZoomedGrid

  constructor(grid: ZoomedGrid, { min = 0.1, max = 5 }: Partial<ZoomLimit> = {}) {
    this.#grid = grid
    this.limit = { min, max }
  }

  get level(): number {
    return this.#grid.view.viewport.getZoomLevel()
  }

  /** The nearest level that the grid can have: a whole percentage within its limits. */
  limitLevel(level: number): number {
    const { min, max } = this.limit
    return Math.min(Math.max(Math.round(level * 100) / 100, min), max)
  }

  /** `place` is where to scroll to, in px at the new level. Without it the cells at the top left corner stay there. */
  setLevel(wanted: number, place?: ScrollPlace): void {
    const grid = this.#grid
    const { viewport, scroller } = grid.view
    const level = this.limitLevel(wanted)
    const isChanged = level !== this.level
    const scale = level / this.level
    // Read before the zoom changes: a sheet that becomes smaller may scroll by itself.
    const { left, top } = place ?? {
      left: scroller.getScrollLeft() * scale,
      top: scroller.getScrollTop() * scale,
    }
    if (isChanged) {
      viewport.setZoomLevel(level)
      if (grid.sheet) {
        viewport.updateSheet(grid.sheet)
        grid.view.adjustCornerContainerSize(grid.sheet)
      }
    }
    if (place || isChanged) {
      scroller.setScrollLeft(left)
      scroller.setScrollTop(top)
    }
    if (!isChanged) return
    grid.runHooks('afterSetZoomLevel', level)
    grid.render()
  }

  /** The point of the view stays over the same cell. */
  setLevelAround(wanted: number, { x, y }: { readonly x: number; readonly y: number }): void {
    const scale = this.limitLevel(wanted) / this.level
    if (scale === 1) return
    const { scroller } = this.#grid.view
    this.setLevel(wanted, {
      left: (x + scroller.getScrollLeft()) * scale - x,
      top: (y + scroller.getScrollTop()) * scale - y,
    })
  }
}
