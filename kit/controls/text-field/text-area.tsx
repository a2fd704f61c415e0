import autosize from 'autosize'
import { debounce } from 'es-toolkit'
import { defineComponent, nextTick, type PropType } from 'vue'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { TextAreaScroller } from './text-area-scroller.ts'

interface AreaSize {
  readonly minRows?: number
  readonly maxRows?: number
  /** px; 18 by default, as text-field.css sets it */
  readonly lineHeight?: number
}

/** ms after a change of size until the text area is measured again */
const resizeWait = 30

/** px: a text area's padding above and below its lines, as text-field.css sets it */
const areaPadding = 2 * 5

/**
 * The size and the scrollbar of a field's text area. The field itself draws the area, under the ref
 * "field", and beside it what `renderAreaScrollbar` gives. Fields of one line have no text area. Which of
 * the two a field is, and whether its area grows with the text, is settled when it is mounted.
 */
export const textArea = defineComponent({
  props: {
    disabled: Boolean,
    /** A text area as high as its text, within these limits */
    autosize: { type: [Boolean, Object] as PropType<boolean | AreaSize>, default: false },
  },
  data: () => ({ stopWatchingSize: undefined as (() => void) | undefined }),
  computed: {
    areaLimits() {
      const size: AreaSize = typeof this.autosize === 'object' ? this.autosize : {}
      const { minRows = 2, maxRows, lineHeight = 18 } = size
      return {
        rows: minRows,
        style: { maxHeight: maxRows && `${maxRows * lineHeight + areaPadding}px` },
      }
    },
  },
  async mounted() {
    const area = this.area()
    if (!area) return
    await nextTick()
    if (!area.isConnected) return
    if (this.autosize) {
      area.addEventListener('autosize:resized', this.updateTextFieldHeight)
      autosize(area)
    }
    this.updateTextFieldHeight()
    // The keyboard reaches whatever scrolls; here that is the text area itself.
    this.scroller()?.scrollbar.getScrollEl()?.setAttribute('tabindex', '-1')
    this.stopWatchingSize = addResizeListener(area, debounce(this.measureArea, resizeWait))
  },
  beforeUnmount() {
    this.stopWatchingSize?.()
    const area = this.area()
    if (area) autosize.destroy(area)
  },
  methods: {
    area(): HTMLTextAreaElement | undefined {
      const field = this.$refs.field
      return field instanceof HTMLTextAreaElement ? field : undefined
    },
    /** Made anew each time: it keeps nothing but these elements. */
    scroller(): TextAreaScroller | undefined {
      const area = this.area()
      const { scrollbar, standIn } = this.$refs
      return (
        area &&
        new TextAreaScroller(
          area,
          scrollbar as InstanceType<typeof Scrollbar>,
          standIn as HTMLElement,
        )
      )
    },
    /** Lets the scrollbar beside a text area follow its text. */
    updateTextFieldHeight(): void {
      this.scroller()?.refresh()
    },
    /** An area that grows with its text tells itself when it has done so. */
    followTyping(): void {
      if (!this.autosize) this.updateTextFieldHeight()
    },
    measureArea(): void {
      const area = this.area()
      if (!area?.offsetParent) return
      if (this.autosize) autosize.update(area)
      this.updateTextFieldHeight()
    },
    renderAreaScrollbar() {
      return (
        <Scrollbar
          ref="scrollbar"
          class="textarea-fake-scrollbar"
          hasPadding
          showXRail={false}
          disabled={this.disabled}
          onScroll={() => this.scroller()?.followScrollbar()}
        >
          {{ default: () => <div ref="standIn" class="fake-textarea" /> }}
        </Scrollbar>
      )
    },
  },
})
