import { type CSSProperties, defineComponent, type PropType } from 'vue'
import { on } from '#kit/core/dom/events.ts'
import { raf } from '#kit/core/dom/frame.ts'
import { addResizeListener } from '#kit/core/dom/observers.ts'

/** Above the controls that scroll below the pinned content, under the scrollbar and what opens */
const zIndex = 5

/**
 * Keeps its content in view at an edge of the target while the page scrolls on. The wrapper stays in
 * the flow with the content's size, so nothing below jumps, and its place tells where the content
 * would stand.
 */
export const Affix = defineComponent({
  name: 'Affix',
  props: {
    /** Gives the element at whose edge the content stays; without one it is the window. */
    target: Function as PropType<() => Element | null | undefined>,
    /** Elements whose scrolling counts; by default all */
    scrollContainers: { type: Array as PropType<readonly EventTarget[]>, default: () => [] },
    /** px kept free between the content and the target's top edge */
    offsetTop: { type: Number, default: 0 },
    /** px, likewise at the bottom edge */
    offsetBottom: { type: Number, default: 0 },
    fix: { type: String as PropType<'top' | 'bottom'>, default: 'top' },
    innerClass: { type: Object, default: () => ({}) },
    innerStyle: { type: Object as PropType<CSSProperties>, default: () => ({}) },
  },
  data: () => ({
    fixed: false as false | 'top' | 'bottom',
    /** px; `top` counts from the top of the window. */
    top: 0,
    width: 0,
    height: 0,
    isWaiting: false,
    stops: [] as (() => void)[],
  }),
  mounted() {
    const containers = this.scrollContainers.length > 0 ? this.scrollContainers : [window]
    const options = { capture: true, passive: true }
    this.stops = [
      ...containers.map(container => on(container, 'scroll', this.measureSoon, options)),
      addResizeListener(this.$refs.inner as Element, this.measureSoon),
      // Pinned content has a width of its own, and doesn't notice that the page's has changed.
      addResizeListener(this.$el, this.measureSoon),
    ]
  },
  beforeUnmount() {
    for (const stop of this.stops) stop()
  },
  methods: {
    /** Scrolling reports more often than the screen is drawn. */
    measureSoon(): void {
      if (this.isWaiting) return
      this.isWaiting = true
      raf(() => {
        this.isWaiting = false
        if (this.$refs.inner) this.updatePos()
      })
    },
    updatePos(): void {
      const page = document.documentElement
      const target = this.target?.() ?? page
      // The root element itself moves when the page scrolls.
      const edges =
        target === page ? { top: 0, bottom: page.clientHeight } : target.getBoundingClientRect()
      const place = this.$el.getBoundingClientRect()
      const { height } = (this.$refs.inner as Element).getBoundingClientRect()
      const upperLimit = edges.top + this.offsetTop
      const lowerLimit = edges.bottom - this.offsetBottom
      this.width = place.width
      this.height = height
      this.fixed = false
      if (this.fix === 'top' && place.top < upperLimit) {
        this.fixed = 'top'
        this.top = upperLimit
      } else if (this.fix === 'bottom' && place.top + height > lowerLimit) {
        this.fixed = 'bottom'
        this.top = lowerLimit - height
      }
    },
  },
  render() {
    const { fixed, top, width, height } = this
    const size = { width: `${width}px`, height: `${height}px` }
    const { innerStyle } = this
    // Sticky content needs a distance at which to stick. Other content, once released, would be moved by it.
    const released =
      innerStyle.position === 'sticky' ? { top: `${top}px`, ...innerStyle } : innerStyle
    const style: CSSProperties = fixed
      ? { zIndex, ...innerStyle, position: 'fixed', top: `${top}px`, width: size.width }
      : released
    return (
      <div class="affix-wrapper">
        {fixed && <div class="affix-placeholder" style={size} />}
        <div ref="inner" class={['affix-inner', this.innerClass]} style={style}>
          {this.$slots.default?.()}
        </div>
      </div>
    )
  },
})
