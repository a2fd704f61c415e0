import { defineComponent, type PropType, type StyleValue, vShow, withDirectives } from 'vue'
import { slotsWithoutPrefix } from '#kit/core/slots.ts'
import './spin.css'
import { SpinInner } from './spin-inner.tsx'

/** Lays a mask and a spinner over its content while something loads. */
export const Spin = defineComponent({
  name: 'Spin',
  props: {
    /** "circle": mask and spinner over the content; "large-dots": dots in its place, spinning or not */
    type: { type: String as PropType<'circle' | 'large-dots'>, default: 'circle' },
    spinning: Boolean,
    mask: { type: Boolean, default: true },
    /** Draw the mask without the spinner. */
    onlyMask: Boolean,
    maskStyle: [String, Object, Array] as PropType<StyleValue>,
    /** ms until mask and spinner show, so that quick loads don't make the page flicker */
    delay: { type: Number, default: 0 },
    tip: String,
    showIcon: { type: Boolean, default: true },
  },
  data() {
    return {
      prefix: 'v-spin',
      delayedShow: false,
      delayTimer: undefined as ReturnType<typeof setTimeout> | undefined,
    }
  },
  watch: {
    spinning(spinning: boolean) {
      if (spinning) this.startDelay()
    },
  },
  mounted() {
    this.startDelay()
  },
  beforeUnmount() {
    clearTimeout(this.delayTimer)
  },
  methods: {
    startDelay(): void {
      clearTimeout(this.delayTimer)
      this.delayedShow = this.delay <= 0
      if (this.delayedShow) return
      this.delayTimer = setTimeout(() => {
        this.delayedShow = true
      }, this.delay)
    },
    renderSpinner() {
      return (
        this.$slots['spin-inner']?.() ?? (
          <SpinInner tip={this.tip} prefix={this.prefix} showIcon={this.showIcon}>
            {slotsWithoutPrefix('inner-', this)}
          </SpinInner>
        )
      )
    },
    renderCircle() {
      const shows = this.delayedShow && this.spinning
      const mask = <div class="v-spin-wrapper-masking" style={this.maskStyle} />
      return [
        withDirectives(mask, [[vShow, this.mask && shows]]),
        this.$slots.default?.(),
        shows && !this.onlyMask && this.renderSpinner(),
      ]
    },
  },
  render() {
    return (
      <div class={['v-spin-wrapper', this.type]}>
        {this.type === 'circle' && this.renderCircle()}
        {this.type === 'large-dots' && <div class="loader-inner" />}
      </div>
    )
  },
})
