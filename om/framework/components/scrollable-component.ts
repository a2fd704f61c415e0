/*
 * Joins the hooks of a drag to the scrolling of the wrapper around the component. The three drag
 * methods hand the event and the drag's state to one shared `scrollDrag` object, which asks back
 * through the getters here for what to scroll and where the pointer is.
 */
import type { Point } from '#common/point.ts'
import { type DragState, scrollDrag } from '../input/hand-tool-drag.ts'
import { DraggableComponent } from './draggable-component.ts'
import type { Scrollable } from './scrollable.ts'
import type { ZoomableComponentConfig } from './zoomable-component.ts'

export interface ScrollableComponentConfig extends ZoomableComponentConfig {
  /** the scroll state of the item view's scroll wrapper */
  readonly scrollable: Scrollable
}

/** Lives in a scroll wrapper, which a drag scrolls. */
export abstract class ScrollableComponent<
  Config extends ScrollableComponentConfig = ScrollableComponentConfig,
> extends DraggableComponent<Config> {
  /**
   * Both are asked for at the time of the call, so an override in a subclass counts. The field
   * doesn't exist yet while the base constructors run.
   */
  readonly #scrolling = scrollDrag(
    () => this.getScrollable(),
    event => this.getEventPosition(event),
  )

  /**
   * Works during construction too, as the config is set before anything is rendered.
   */
  getScrollable(): Scrollable {
    return this._config.scrollable
  }

  /**
   * Needs a rendered component: before `render` there is no element to give.
   */
  getDraggableEl(): HTMLElement {
    return this.getComponent()!
  }

  getEventPosition(event: MouseEvent): Point {
    return { x: event.clientX, y: event.clientY }
  }

  onMouseDragStart(event: MouseEvent, drag: DragState): boolean {
    return this.#scrolling.start(event, drag)
  }

  onMouseDrag(event: MouseEvent, drag: DragState): void {
    this.#scrolling.move(event, drag)
  }

  onMouseDragEnd(event: MouseEvent, drag: DragState): void {
    this.#scrolling.end(event, drag)
  }
}
