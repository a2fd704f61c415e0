import type { DrawingPosition } from '../../model/plugin/drawing-record.ts'
import type { SheetView } from '../view/sheet-view.ts'
import { getRenderPosition, keepInSheet, type Rect } from './place-drawing.ts'

/** A picture or chart that lies over the grid and moves with it. */
export abstract class DrawingView {
  readonly id: string
  protected readonly view: SheetView

  constructor(id: string, view: SheetView) {
    this.id = id
    this.view = view
  }

  updateViewPosition(position: DrawingPosition): void {
    this.resize(this.getRenderPositionInView(position))
  }

  getRenderPositionInView(position: DrawingPosition): Rect {
    return keepInSheet(this.view, getRenderPosition(this.view, position))
  }

  protected abstract resize(rect: Rect): void
  abstract destroy(): void

  protected place(element: HTMLElement, { top, left, width, height }: Rect): void {
    element.style.width = `${width}px`
    element.style.height = `${height}px`
    this.view.setViewPosition(element, top, left)
  }
}

export function createOverlay(): HTMLElement {
  const overlay = document.createElement('div')
  overlay.className = 'orli-o-sh-drawing-overlay'
  return overlay
}
