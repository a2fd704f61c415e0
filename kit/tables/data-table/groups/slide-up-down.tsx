import { noop } from 'es-toolkit'
import { type CSSProperties, defineComponent, h, nextTick, withDirectives } from 'vue'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { on } from '#kit/core/dom/events.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'

/** ms beyond its duration after which a transition counts as ended, even if the browser hasn't said so */
const patience = 100

/**
 * A box that slides open and shut around content that stays in it. Where content comes and goes,
 * `SlideUpDownTransition` does the sliding.
 */
export const SlideUpDown = defineComponent({
  name: 'SlideUpDown',
  props: {
    expand: Boolean,
    /** ms */
    duration: { type: Number, default: 240 },
    tag: { type: String, default: 'div' },
  },
  emits: eventNames('update:expand', 'expand', 'collapse', 'before-expand', 'before-collapse'),
  data: () => ({
    style: {} as CSSProperties,
    inTransition: false,
    /** Where the running transition leads */
    isOpening: false,
    stopWaiting: noop,
  }),
  watch: {
    expand(expand: boolean) {
      if (!this.inTransition) void this.slide(expand)
      // A running slide goes on to its end, so the owner gets the value back that it had before.
      else if (expand !== this.isOpening) $emit(this, 'update:expand', this.isOpening)
    },
  },
  mounted() {
    $emit(this, this.expand ? 'before-expand' : 'before-collapse')
    this.style = { height: this.expand ? 'auto' : '0px', overflow: 'hidden' }
  },
  beforeUnmount() {
    this.stopWaiting()
  },
  methods: {
    async slide(expand: boolean): Promise<void> {
      const element: HTMLElement = this.$el
      this.inTransition = true
      this.isOpening = expand
      $emit(this, expand ? 'before-expand' : 'before-collapse')
      const full = `${element.scrollHeight}px`
      const [from, to] = expand ? ['0px', full] : [full, '0px']
      this.style = { height: from, overflow: 'hidden' }
      await nextTick()
      // Reading the height applies the style, so that the transition begins there.
      void element.offsetHeight
      if (from === to) {
        this.settle()
        return
      }
      this.waitForEnd(element)
      this.style = { height: to, overflow: 'hidden', transition: `height ${this.duration}ms ease` }
    },
    /** Also by a timer: a box that is hidden meanwhile may get no event at the end. */
    waitForEnd(element: HTMLElement): void {
      const end = (event?: Event) => {
        if (!event || event.target === element) this.settle()
      }
      const stopListening = on(element, ['transitionend', 'transitioncancel'], end)
      const timer = setTimeout(end, this.duration + patience)
      this.stopWaiting = () => {
        stopListening()
        clearTimeout(timer)
      }
    },
    settle(): void {
      this.stopWaiting()
      this.inTransition = false
      // By `expand`, not `isOpening`: an owner that didn't take the old value back gets the new one here.
      this.style = this.expand ? {} : { height: '0px', overflow: 'hidden' }
      $emit(this, this.expand ? 'expand' : 'collapse')
    },
  },
  render() {
    // Closed, it only has no height: the keyboard must not reach what is in it.
    const box = { style: this.style, 'aria-hidden': !this.expand, inert: !this.expand }
    return withDirectives(h(this.tag, box, this.$slots.default?.()), [[orliId]])
  },
})
