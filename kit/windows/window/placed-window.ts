import { type CSSProperties, defineComponent, nextTick, type PropType, watch } from 'vue'
import { useConfigConsumer } from '#kit/core/config/config-consumer.ts'
import type { Rect } from '#kit/core/dom/geometry.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { roomOf } from './window-room.ts'

export type Length = number | string

const length = { type: [Number, String] as PropType<Length> }

export function toNumber(value: Length | undefined): number | undefined {
  return value === undefined ? undefined : Number(value)
}

/** How large a window is, and where it stands in its container. */
export const placedWindow = defineComponent({
  mixins: [useConfigConsumer('window')],
  props: {
    /** px, or "auto" for that of the content */
    width: { ...length, default: 300 },
    height: { ...length, default: 300 },
    /** px, as the next three */
    minWidth: length,
    minHeight: length,
    maxWidth: length,
    maxHeight: length,
    /** "launch" is a free window, "component" part of a page. */
    type: { type: String as PropType<'launch' | 'component'>, default: 'launch' },
  },
  emits: eventNames('window-resize'),
  data: () => ({
    hidden: true,
    top: 0,
    left: 0,
    currentWidth: 0,
    currentHeight: 0,
    /** The size follows the content. */
    autoWidth: false,
    autoHeight: false,
  }),
  computed: {
    isComponentType(): boolean {
      return this.type === 'component'
    },
    innerWidth(): Length {
      return this.getWindowConfigValue('width')
    },
    innerMinHeight(): number | undefined {
      return toNumber(this.getWindowConfigValue('minHeight'))
    },
  },
  created() {
    watch(() => this.innerWidth, this.takeWidth, { immediate: true })
    watch(() => this.height, this.takeHeight, { immediate: true })
  },
  methods: {
    getWindowEl(): HTMLElement {
      return this.$el
    },
    getContainer(): HTMLElement {
      return this.getWindowEl()?.parentElement ?? document.body
    },
    /** Where the window can be dragged: px from the container's corner, as `top` and `left` */
    getConstrainRect(): Rect {
      const { width, height } = roomOf(this.getContainer())
      return { top: 0, left: 0, right: width, bottom: height }
    },
    takeWidth(width: Length): void {
      this.autoWidth = width === 'auto'
      if (!this.autoWidth) this.currentWidth = Number(width)
    },
    takeHeight(height: Length): void {
      this.autoHeight = height === 'auto'
      if (!this.autoHeight) this.currentHeight = Number(height)
    },
    getCurrentWidth(): number {
      return this.autoWidth ? this.getWindowEl().offsetWidth : this.currentWidth
    },
    getCurrentHeight(): number {
      return this.autoHeight ? this.getWindowEl().offsetHeight : this.currentHeight
    },
    getWidth(): number {
      return this.getCurrentWidth()
    },
    getHeight(): number {
      return this.getCurrentHeight()
    },
    /** As the owner has set it; `getWidth` and `getHeight` tell what the window has. */
    getSize(): { width: Length; height: Length } {
      return { width: this.width, height: this.height }
    },
    setPosition(left: number, top: number): void {
      this.left = left
      this.top = top
    },
    async reportResize(): Promise<void> {
      await nextTick()
      $emit(this, 'window-resize')
    },
  },
})

/** px; `top` and `left` count from the container's corner. */
export interface WindowPlace {
  readonly top: number
  readonly left: number
  readonly width: number
  readonly height: number
}

/** For what stands in for a window while it is moved or resized */
export function placeStyle({ top, left, width, height }: WindowPlace): CSSProperties {
  return { top: `${top}px`, left: `${left}px`, width: `${width}px`, height: `${height}px` }
}
