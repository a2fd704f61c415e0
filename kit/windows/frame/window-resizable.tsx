import { defineComponent, type PropType, Teleport } from 'vue'
import { followDrag } from '#kit/core/dom/pointer-drag.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { placeStyle, type WindowPlace } from '../window/placed-window.ts'
import type { WindowProperty } from '../window/window-geometry.ts'
import { type Handle, handles, renderHandles, resizePlace } from './resize-handles.tsx'
import './window-resizable.css'

/** What a part of the frame asks of its window */
export interface SizedWindow {
  getCurrentWidth(): number
  getCurrentHeight(): number
  getContainer(): HTMLElement
}

/** px: room for the title bar's tools, and for a hand to make the window larger again */
const leastSize = { minWidth: 160, minHeight: 80 }

/** The edges and corners by which a window is resized. A ghost shows its size until the release. */
export const WindowResizable = defineComponent({
  name: 'Resizable',
  mixins: [inject<'window', Provided<SizedWindow>>('window')],
  props: {
    windowProperty: { type: Object as PropType<Partial<WindowProperty>>, default: () => ({}) },
  },
  emits: eventNames('resize-end'),
  data: () => ({
    direction: undefined as Handle | undefined,
    ghost: undefined as WindowPlace | undefined,
  }),
  methods: {
    start(handle: Handle, press: MouseEvent | TouchEvent): void {
      const { top = 0, left = 0 } = this.windowProperty
      const owner = this.window?.instance
      const [width, height] = [owner?.getCurrentWidth() ?? 0, owner?.getCurrentHeight() ?? 0]
      const start = { top, left, width, height }
      const { minWidth = leastSize.minWidth, minHeight = leastSize.minHeight } = this.windowProperty
      // A window that is smaller already, as its owner wants it, doesn't jump to the least size.
      const limits = {
        ...this.windowProperty,
        minWidth: Math.min(minWidth, width),
        minHeight: Math.min(minHeight, height),
      }
      this.direction = handle
      this.ghost = start
      followDrag(press, {
        onMove: (dx, dy) => {
          this.ghost = resizePlace(start, handle, [dx, dy], limits)
        },
        onEnd: () => {
          const place = this.ghost
          this.direction = undefined
          this.ghost = undefined
          $emit(this, 'resize-end', place)
        },
      })
    },
    isShown(handle: Handle): boolean {
      const shown = this.windowProperty.resizeHandles ?? 'all'
      return shown.includes('all') || shown.includes(handle)
    },
    renderGhost() {
      const { ghost, direction } = this
      const container = this.window?.instance.getContainer()
      if (!ghost || !container) return undefined
      return (
        <Teleport to={container}>
          <div class="v-window-resizable-ghost" style={placeStyle(ghost)} />
          <div class="v-window-resizable-resizing-mask" style={{ cursor: `${direction}-resize` }} />
        </Teleport>
      )
    },
  },
  render() {
    if (this.windowProperty.isFit) return undefined
    return (
      <div class="v-window-resizable">
        {this.renderGhost()}
        {renderHandles(handles.filter(this.isShown), this.start)}
      </div>
    )
  },
})
