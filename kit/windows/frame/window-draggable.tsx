import { defineComponent, nextTick, type PropType, Teleport } from 'vue'
import { getEventPageXY, on } from '#kit/core/dom/events.ts'
import type { Rect } from '#kit/core/dom/geometry.ts'
import { canDrag, followDrag } from '#kit/core/dom/pointer-drag.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { rememberFocus } from '#kit/core/focus/remember-focus.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { elementOf } from '#kit/core/render/element-of.ts'
import { placeStyle, type WindowPlace } from '../window/placed-window.ts'
import type { WindowProperty } from '../window/window-geometry.ts'
import type { SizedWindow } from './window-resizable.tsx'
import './window-resizable.css'

/** A press that moves by fewer pixels of the screen (not of the page) is a click, and no drag. */
const dragThreshold = 5

interface DraggedWindow extends SizedWindow {
  getConstrainRect(): Rect
  readonly $refs: Readonly<Record<string, unknown>>
}

const isInView = (x: number, y: number) =>
  x >= 0 && y >= 0 && x <= window.innerWidth && y <= window.innerHeight

/** Moves a window by its title bar. A ghost moves, until the release. */
export const WindowDraggable = defineComponent({
  name: 'Draggable',
  mixins: [inject<'window', Provided<DraggedWindow>>('window')],
  props: {
    windowProperty: { type: Object as PropType<Partial<WindowProperty>>, default: () => ({}) },
    /** One more class of the ghost */
    prefixCls: String,
  },
  emits: eventNames('dragging', 'drag-end'),
  data: () => ({
    ghost: undefined as WindowPlace | undefined,
    stopListening: undefined as (() => void) | undefined,
  }),
  async mounted() {
    await nextTick()
    const header = this.headerEl()
    if (header) this.stopListening = on(header, ['mousedown', 'touchstart'], this.start)
  },
  beforeUnmount() {
    this.stopListening?.()
  },
  methods: {
    headerEl(): HTMLElement | undefined {
      return elementOf(this.window?.instance.$refs.header)
    },
    start(press: MouseEvent | TouchEvent): void {
      const { isFit, top = 0, left = 0 } = this.windowProperty
      const owner = this.window?.instance
      if (isFit || !owner || !canDrag(press)) return
      const returnFocus = rememberFocus()
      const { top: highest } = owner.getConstrainRect()
      const [startX, startY] = getEventPageXY(press)
      const [width, height] = [owner.getCurrentWidth(), owner.getCurrentHeight()]
      let place: WindowPlace = { top, left, width, height }
      followDrag(press, {
        onMove: (dx, dy) => {
          const distance = Math.max(Math.abs(dx), Math.abs(dy))
          if (distance < dragThreshold / window.devicePixelRatio) return
          // The title bar would follow the pointer out of sight.
          if (!isInView(startX + dx - window.scrollX, startY + dy - window.scrollY)) return
          // Above the container, the title bar could not be reached any more.
          place = { ...place, top: Math.max(highest, top + dy), left: left + dx }
          if (!this.ghost) $emit(this, 'dragging', true)
          this.ghost = place
        },
        // Also after a mere click, with the place that the window has.
        onEnd: async () => {
          if (this.ghost) $emit(this, 'dragging', false)
          this.ghost = undefined
          await nextTick()
          returnFocus()
          $emit(this, 'drag-end', { top: place.top, left: place.left })
        },
      })
    },
    /** The title bar's own picture, since the window is hidden meanwhile */
    showTitle(ghost: unknown): void {
      const header = this.headerEl()
      if (ghost instanceof HTMLElement && header && !ghost.firstChild) {
        ghost.append(header.cloneNode(true))
      }
    },
  },
  render() {
    const { ghost } = this
    const container = this.window?.instance.getContainer()
    if (!ghost || !container) return undefined
    return (
      <Teleport to={container}>
        <div
          ref={this.showTitle}
          class={['v-window-draggable', this.prefixCls]}
          style={placeStyle(ghost)}
        />
      </Teleport>
    )
  },
})
