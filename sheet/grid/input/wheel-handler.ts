import { isMac } from '../../shared/platform.ts'
import type { InputGrid } from './input-grid.ts'
import { WheelZoomAccumulator } from './wheel-zoom-accumulator.ts'

/** px of a line, for wheels that count in lines */
const lineHeight = 10

/** The wheel scrolls, and zooms about the pointer while Ctrl is held. */
export class WheelHandler {
  readonly #grid: InputGrid
  readonly #zoomTravel = new WheelZoomAccumulator()

  constructor(grid: InputGrid) {
    this.#grid = grid
  }

  handle(event: WheelEvent): void {
    event.preventDefault()
    event.stopPropagation()
    if (event.ctrlKey) this.#zoom(event)
    else this.#scroll(event)
  }

  #zoom(event: WheelEvent): void {
    const grid = this.#grid
    const level = grid.getZoomLevel()
    const steps = this.#zoomTravel.add(event.deltaY, level * 100)
    if (steps === 0) return
    grid.view.updateCanvasBound()
    grid.setZoomLevelWithCenter(level - steps / 100, grid.view.getViewPoint(event))
  }

  #scroll({ deltaX, deltaY, deltaMode, shiftKey }: WheelEvent): void {
    const { view } = this.#grid
    const unit = this.#getUnit(deltaMode)
    let [dx, dy] = [deltaX * unit, deltaY * unit]
    // Macs swap the axes themselves.
    if (shiftKey && !isMac) [dx, dy] = [dy, dx]
    view.scrollOffset(Math.round(view.reverseIfRtl(dx)), Math.round(dy))
  }

  /** px. Wheels count in pages where people have set the system to that. */
  #getUnit(deltaMode: number): number {
    if (deltaMode === WheelEvent.DOM_DELTA_PAGE) return this.#grid.view.scroller.getClientHeight()
    return deltaMode === WheelEvent.DOM_DELTA_LINE ? lineHeight : 1
  }
}
