import { defineComponent } from 'vue'
import type { Size } from '#common/size.ts'
import { scrollTo } from '../dom/scrolling.ts'
import { elementOf } from '../render/element-of.ts'

/**
 * How far an area is scrolled. The component made from it has the element that scrolls as `view`, and in it
 * `inner`.
 */
export const scrolledView = defineComponent({
  data: () => ({
    /** The scrolling element's size, so that scrolling doesn't have to ask for it. */
    viewCachedRect: undefined as Size | undefined,
  }),
  methods: {
    getScrollEl(): HTMLElement | undefined {
      return elementOf(this.$refs.view)
    },
    getInnerEl(): HTMLElement | undefined {
      return elementOf(this.$refs.inner)
    },
    /** Never past the end, also while the view bounces there. */
    getScrollTop(): number {
      const view = this.getScrollEl()
      if (!view) return 0
      const { height } = this.viewCachedRect ?? sizeOf(view)
      return Math.min(view.scrollTop, Math.max(view.scrollHeight - height, 0))
    },
    getScrollLeft(): number {
      return this.getScrollEl()?.scrollLeft ?? 0
    },
    /** px as the browser counts them: from right to left, `left` is 0 or less, unlike in `scrollAxisTo`. */
    setScroll(left?: number | null, top?: number | null): void {
      const view = this.getScrollEl()
      if (view && typeof left === 'number') view.scrollLeft = left
      if (view && typeof top === 'number') view.scrollTop = top
    },
    resetScrollTop(): void {
      this.setScroll(undefined, 0)
    },
    resetScrollLeft(): void {
      this.setScroll(0)
    },
    /** Callers pass `smooth` third; what comes before it has no meaning. */
    ensureVisible(element: Element, _unused?: unknown, smooth = false): void {
      scrollTo(element, { scrollMode: 'if-needed', behavior: smooth ? 'smooth' : 'auto' })
    },
  },
})

export function sizeOf(element: HTMLElement): Size {
  return { height: element.offsetHeight, width: element.offsetWidth }
}
