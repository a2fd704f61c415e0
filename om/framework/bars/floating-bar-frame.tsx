import { defineComponent, onMounted, onUnmounted, shallowRef } from 'vue'
import type { Point } from '#common/point.ts'
import { clampValue } from '#kit/core/clamp-value.ts'
import { useElementSize } from '#om/shell/components/element-size.ts'
import { PanelClass } from '#om/shell/panel-class.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { bindFingerDrag } from '../input/finger-drag.ts'
import { bindMouseDrag } from '../input/mouse-drag.ts'
import { floatingBarHeight, useFloatingBarStore } from '../stores/floating-bar.ts'
import './floating-bar.css'

/** The bar over the lower end of the view. It can be dragged, and stays inside the view. */
export const OMFloatingBar = defineComponent({
  name: 'OMFloatingBar',
  props: {
    /** px at the lower end of the view that the bar never covers */
    lowerInset: { type: Number, default: 0 },
  },
  setup(props, { slots }) {
    const view = useViewStore()
    const position = useFloatingBarStore()
    const frame = shallowRef<HTMLElement | null>(null)
    const { width } = useElementSize(frame)

    // In a view smaller than the bar, the lower limits win: the upper left corner stays visible.
    const place = () => {
      const top = position.centerY - floatingBarHeight / 2
      const left = position.centerX - width.value / 2
      const lowest = view.height - props.lowerInset - floatingBarHeight
      return {
        '--om-floating-bar-height': `${floatingBarHeight}px`,
        top: `${clampValue(top, view.fitTop, lowest)}px`,
        left: `${clampValue(left, 0, view.width - width.value)}px`,
      }
    }

    let unbind: (() => void) | undefined
    onMounted(() => {
      unbind = bindBarDrag(frame.value!)
    })
    onUnmounted(() => unbind?.())

    return () => (
      // biome-ignore lint/a11y/noStaticElementInteractions: a press leaves the focus, and so the keys, in the document
      <div
        ref={frame}
        class={['fbar', PanelClass.ACTION_PANEL]}
        style={place()}
        onMousedown={event => event.preventDefault()}
      >
        {slots.default?.()}
      </div>
    )
  },
})

function bindBarDrag(frame: HTMLElement): () => void {
  const view = useViewStore()
  const position = useFloatingBarStore()
  /** px from the pointer to the bar's centre, the same all through a drag */
  let toCenter: Point = { x: 0, y: 0 }
  const start = (event: MouseEvent): void => {
    // From where the bar is seen: the stored centre may be one that only another type's smaller bar can have.
    toCenter = {
      x: frame.offsetLeft + frame.offsetWidth / 2 - event.clientX,
      y: frame.offsetTop + frame.offsetHeight / 2 - event.clientY,
    }
  }
  const move = (event: MouseEvent): void => {
    const halfWidth = frame.offsetWidth / 2
    const halfHeight = frame.offsetHeight / 2
    position.setCenterPosition(
      clampValue(event.clientX + toCenter.x, halfWidth, view.width - halfWidth),
      clampValue(event.clientY + toCenter.y, view.fitTop + halfHeight, view.height - halfHeight),
    )
  }
  const unbindMouse = bindMouseDrag(
    frame,
    event => {
      if ((event.target as Element).closest('button')) return false
      start(event)
      return true
    },
    move,
    () => {},
  )
  // On a phone there is nothing but buttons to take hold of.
  const unbindFinger = bindFingerDrag(frame, start, move)
  return () => {
    unbindMouse()
    unbindFinger()
  }
}
