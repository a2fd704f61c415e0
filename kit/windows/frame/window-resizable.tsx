import { defineComponent, type PropType, Teleport } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { followDrag } from '#kit/core/scrollbar/pointer-drag.ts'
import { clampValue } from '#kit/core/values.ts'
import type { WindowPlace, WindowProperty } from '../window/window-geometry.ts'
import './window-resizable.css'

export const handles = ['nw', 'ne', 'sw', 'se', 'n', 's', 'w', 'e'] as const
export type Handle = (typeof handles)[number]

/** What a part of the frame asks of its window */
export interface FramedWindow {
  getCurrentWidth(): number
  getCurrentHeight(): number
  getContainer(): HTMLElement
}

/**
 * The place of a window one of whose edges or corners was dragged by `dx` and `dy` px. It keeps the
 * window's limits, and an edge doesn't leave the container at its left or top.
 */
export function resizePlace(
  start: WindowPlace,
  handle: Handle,
  [dx, dy]: readonly [number, number],
  limits: Partial<WindowProperty>,
): WindowPlace {
  const { minWidth = 0, maxWidth = Number.POSITIVE_INFINITY } = limits
  const { minHeight = 0, maxHeight = Number.POSITIVE_INFINITY } = limits
  let { top, left, width, height } = start
  if (handle.includes('e')) width = clampValue(width + dx, minWidth, maxWidth)
  if (handle.includes('s')) height = clampValue(height + dy, minHeight, maxHeight)
  if (handle.includes('w')) {
    width = clampValue(width - Math.max(dx, -start.left), minWidth, maxWidth)
    left = start.left + start.width - width
  }
  if (handle.includes('n')) {
    height = clampValue(height - Math.max(dy, -start.top), minHeight, maxHeight)
    top = start.top + start.height - height
  }
  return { top, left, width, height }
}

/** The edges and corners by which a window is resized. A ghost shows its size until the release. */
export const WindowResizable = defineComponent({
  name: 'Resizable',
  mixins: [inject<'window', Provided<FramedWindow>>('window')],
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
      this.direction = handle
      this.ghost = start
      followDrag(press, {
        onMove: (dx, dy) => {
          this.ghost = resizePlace(start, handle, [dx, dy], this.windowProperty)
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
      const style = Object.fromEntries(
        Object.entries(ghost).map(([name, value]) => [name, `${value}px`]),
      )
      return (
        <Teleport to={container}>
          <div class="v-window-resizable-ghost" style={style} />
          <div class="v-window-resizable-resizing-mask" style={{ cursor: `${direction}-resize` }} />
        </Teleport>
      )
    },
    renderHandle(handle: Handle) {
      const press = (event: MouseEvent | TouchEvent) => this.start(handle, event)
      const attributes = {
        class: ['handler', `v-window-resizable-${handle}`],
        onMousedown: press,
        onTouchstart: press,
      }
      return <div key={handle} {...attributes} />
    },
  },
  render() {
    if (this.windowProperty.isFit) return undefined
    return (
      <div class="v-window-resizable">
        {this.renderGhost()}
        {handles.filter(this.isShown).map(this.renderHandle)}
      </div>
    )
  },
})
