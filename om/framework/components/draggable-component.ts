/*
 * Ties the hand tool to a zoomable component: rendering binds the drag to one element, and the
 * three drag methods of the subclass answer it.
 */
import { bindHandToolDrag, type DragState } from '../input/hand-tool-drag.ts'
import { ZoomableComponent, type ZoomableComponentConfig } from './zoomable-component.ts'

/** Can be dragged with the hand tool. */
export abstract class DraggableComponent<
  Config extends ZoomableComponentConfig = ZoomableComponentConfig,
> extends ZoomableComponent<Config> {
  /**
   * Asked for once, after `super.render`, so it may be an element that the rendering has made.
   */
  abstract getDraggableEl(): HTMLElement

  /** Gives whether the drag starts. */
  abstract onMouseDragStart(event: MouseEvent, drag: DragState): boolean
  abstract onMouseDrag(event: MouseEvent, drag: DragState): void
  abstract onMouseDragEnd(event: MouseEvent, drag: DragState): void

  override render(wrapper: HTMLElement): void {
    // Without this, rendering again would bind the drag a second time.
    if (this.getComponent()) return
    super.render(wrapper)
    bindHandToolDrag(this.getDraggableEl(), {
      start: (event, drag) => this.onMouseDragStart(event, drag),
      move: (event, drag) => this.onMouseDrag(event, drag),
      end: (event, drag) => this.onMouseDragEnd(event, drag),
    })
  }
}
