import { isSameBox } from '../../model/plugin/compare-positions.ts'
import type { DrawingPosition } from '../../model/plugin/drawing-position.ts'
import type { SheetView } from '../view/sheet-view.ts'
import { getRenderPosition, keepInSheet, type Rect } from './drawing-rect.ts'

/** A picture or chart that lies over the grid and moves with it. */
export abstract class DrawingView {
  readonly id: string
  protected readonly view: SheetView
  #rect: Rect = { top: 0, left: 0, width: 0, height: 0 }

  constructor(id: string, view: SheetView) {
    this.id = id
    this.view = view
  }

  /** Its elements: several where frozen lines cut it. */
  abstract get overlays(): readonly HTMLElement[]

  /** What of it can be copied; null before it was shown. */
  abstract getDrawableDom(): HTMLImageElement | HTMLCanvasElement | null

  /** Where it lies in the unscrolled grid. */
  get rect(): Rect {
    return this.#rect
  }

  updateViewPosition(position: DrawingPosition): void {
    this.resize(getRenderPosition(this.view, position))
  }

  getRenderPositionInView(position: DrawingPosition): Rect {
    return this.limit(getRenderPosition(this.view, position))
  }

  /** The nearest place that it may have. */
  limit(rect: Rect): Rect {
    return keepInSheet(this.view, rect)
  }

  /** Gives it another place, or another size, or both. Answers whether it had to. */
  resize(wanted: Rect): boolean {
    const rect = this.limit(wanted)
    if (isSameBox(rect, this.#rect)) return false
    this.#rect = rect
    this.placeOverlays()
    return true
  }

  protected placeOverlays(): void {
    const { top, left, width, height } = this.#rect
    for (const overlay of this.overlays) {
      overlay.style.width = `${width}px`
      overlay.style.height = `${height}px`
      this.view.setViewPosition(overlay, top, left)
    }
  }

  hasOverlay(element: Element): boolean {
    return this.overlays.some(overlay => overlay === element)
  }

  /** Frames it in a colour, as another person's selection; without one the frame goes. */
  updateSelection(color?: string): void {
    for (const overlay of this.overlays) {
      overlay.querySelector(':scope > .orli-o-sh-drawing-selection')?.remove()
      if (!color) continue
      const frame = document.createElement('div')
      frame.className = 'orli-o-sh-drawing-selection'
      frame.style.borderColor = color
      overlay.append(frame)
    }
  }

  destroy(): void {
    for (const overlay of this.overlays) overlay.remove()
  }
}

export function createOverlay(): HTMLElement {
  const overlay = document.createElement('div')
  overlay.className = 'orli-o-sh-drawing-overlay'
  return overlay
}
