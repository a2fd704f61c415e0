import { watch } from 'vue'
import type { Scrollable } from '../components/scrollable.ts'
import { useHandToolStore } from '../stores/hand-tool.ts'
import { bindMouseDrag } from './mouse-drag.ts'
import './hand-tool-drag.css'

/** What a drag remembers from one event to the next. It starts empty. */
export interface DragState {
  x?: number
  y?: number
  scrollLeft?: number
  scrollTop?: number
}

export interface DragHandlers {
  /** Gives whether the drag starts. */
  start(event: MouseEvent, drag: DragState): boolean
  move(event: MouseEvent, drag: DragState): void
  end(event: MouseEvent, drag: DragState): void
}

/** Passes drags on while the hand tool is in use. Gives the function that unbinds. */
export function bindHandToolDrag(element: HTMLElement, handlers: DragHandlers): () => void {
  const handTool = useHandToolStore()
  const stopFollowing = watch(
    () => handTool.draggable,
    draggable => element.classList.toggle('orli-om-draggable', draggable),
    { immediate: true },
  )
  const unbind = bindMouseDrag<DragState>(
    element,
    (event, drag) => {
      const starts = handTool.draggable && handlers.start(event, drag)
      element.classList.toggle('orli-om-grabbing', starts)
      return starts
    },
    (event, drag) => {
      if (handTool.draggable) handlers.move(event, drag)
    },
    (event, drag) => {
      element.classList.remove('orli-om-grabbing')
      handlers.end(event, drag)
    },
  )
  return () => {
    stopFollowing()
    unbind()
  }
}

/** Handlers of a drag that scrolls: the content follows the pointer. */
export function scrollDrag(
  getScrollable: () => Scrollable,
  getPosition = ({ clientX: x, clientY: y }: MouseEvent) => ({ x, y }),
): DragHandlers {
  return {
    start(event, drag) {
      const { scrollLeft, scrollTop } = getScrollable()
      Object.assign(drag, getPosition(event), { scrollLeft, scrollTop })
      return true
    },
    move(event, { x = 0, y = 0, scrollLeft = 0, scrollTop = 0 }) {
      const position = getPosition(event)
      getScrollable().scrollTo(scrollLeft - (position.x - x), scrollTop - (position.y - y))
    },
    end() {},
  }
}
