import { noop } from 'es-toolkit'
import { defineComponent, markRaw, type PropType, Transition } from 'vue'
import { isDefined } from '#common/is-defined.ts'
import { iconAsButton } from '#kit/controls/icon-as-button.ts'
import { afterResize } from '#kit/core/align/after-resize.ts'
import type { AlignTarget, ConstrainOptions, Point } from '#kit/core/align/align-manager.ts'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconToastClose } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { freeTop, type ToastPlace } from './free-top.ts'
import './toast.css'

registerIcon('toast-close', vIconToastClose)

export interface ToastAlignment {
  /** By default the element that the toast is opened in */
  anchorEl?: AlignTarget
  offset?: Point
  /** The points of the toast and of the anchor that come together; by default "t->t", top to top */
  align?: string
  /** false: the toast may hang over the edges of its container */
  constrainMode?: boolean | ConstrainOptions
  /** Changes nothing (`AlignOptions`). */
  absoluteMode?: boolean
  containerEl?: HTMLElement
}

/** ms */
const defaultDelay = 5000

/** A short message that goes away by itself. */
export const Toast = defineComponent({
  name: 'Toast',
  mixins: [hasPopupContainer, iconify, stringKey],
  props: {
    text: { type: String, default: '' },
    /** ms; true is the usual time, false keeps the toast until it is closed */
    delay: {
      type: [Number, String, Boolean] as PropType<number | string | boolean>,
      default: defaultDelay,
    },
    /** Whether there is a button that closes the toast; by default only in interactive ones */
    showClose: { type: Boolean, default: undefined },
    /** The toast stays while the pointer is on it. */
    interactive: Boolean,
    icon: { type: [String, Boolean] as PropType<string | false>, default: false },
    actionBtnText: { type: String, default: '' },
    actionBtnCls: { type: String, default: '' },
    textCls: { type: String, default: '' },
    onClick: { type: Function as PropType<(event: MouseEvent) => void>, default: () => {} },
    onClickActionBtn: { type: Function as PropType<(toast: unknown) => void>, default: () => {} },
    /** The entrance; true is "fadeInUp" */
    animate: { type: [Boolean, String] as PropType<boolean | string>, default: true },
    onDestroy: { type: Function as PropType<() => void>, default: () => {} },
  },
  data() {
    return {
      prefix: 'v-toast',
      /** px */
      left: 0,
      top: 0,
      destroyTimer: undefined as ReturnType<typeof setTimeout> | undefined,
      isDestroyed: false,
      stopFollowing: noop,
      /** Toasts that came before this one in the same element; `openToast` sets them before it aligns. */
      olderToasts: markRaw([]) as readonly { readonly place: () => ToastPlace | undefined }[],
    }
  },
  computed: {
    hasClose(): boolean {
      return this.showClose ?? this.interactive
    },
  },
  mounted() {
    this.startTimer()
  },
  beforeUnmount() {
    this.stopTimer()
    this.stopFollowing()
  },
  methods: {
    startTimer(): void {
      this.stopTimer()
      if (this.delay === false || this.isDestroyed) return
      const delay = this.delay === true ? defaultDelay : Number(this.delay)
      this.destroyTimer = setTimeout(this.destroy, delay)
    },
    stopTimer(): void {
      clearTimeout(this.destroyTimer)
    },
    handleMouseenter(): void {
      if (this.interactive) this.stopTimer()
    },
    handleMouseleave(): void {
      if (this.interactive) this.startTimer()
    },
    destroy(): void {
      if (this.isDestroyed) return
      this.isDestroyed = true
      this.stopTimer()
      // Else each toast would keep the one before it, and so all that there ever were.
      this.olderToasts = markRaw([])
      const element: Element = this.$el
      this.onDestroy()
      // `openToast` unmounts the toast by `onDestroy`; one in a template would stay.
      element.remove()
    },
    /** Undefined once the toast is gone */
    place(): ToastPlace | undefined {
      if (this.isDestroyed) return undefined
      const { offsetWidth: width, offsetHeight: height } = this.$el as HTMLElement
      return { left: this.left, top: this.top, width, height }
    },
    /** Places the toast now, and again whenever the page is resized. */
    doAlign(target: AlignTarget, options: ToastAlignment = {}): void {
      this.stopFollowing()
      this.stopFollowing = afterResize(() => this.doAlign(target, options))
      const { constrainMode: constrain = true, absoluteMode = true, align = 't->t' } = options
      const aligned = getAppProperties(this).$alignManager?.getAlignToXYv2(
        this.$el,
        options.anchorEl ?? target,
        align,
        {
          offset: options.offset,
          constrain,
          absoluteMode,
          containerEl: options.containerEl ?? this.$el.offsetParent,
        },
      )
      if (!aligned) return
      this.left = aligned.x
      this.top = aligned.y
      const own = this.place()
      const others = this.olderToasts.map(toast => toast.place()).filter(isDefined)
      // "b->b" puts its bottom at that of the anchor: the next ones stand above it.
      const isAtBottom = align.startsWith('b')
      if (own) this.top = freeTop(own, others, isAtBottom ? 'up' : 'down')
    },
    renderToast() {
      const { iconType } = this
      return (
        <div
          class={['v-toast', { 'has-icon': this.icon, 'has-close': this.hasClose }]}
          style={{ left: `${this.left}px`, top: `${this.top}px` }}
          role="status"
          onMouseenter={this.handleMouseenter}
          onMouseleave={this.handleMouseleave}
        >
          {this.icon && <Icon name={this.icon} type={iconType} />}
          {/* biome-ignore lint/a11y/useKeyWithClickEvents: only tells of the click */}
          {/* biome-ignore lint/a11y/noStaticElementInteractions: see above */}
          <div class={['v-toast-text', this.textCls]} onClick={event => this.onClick(event)}>
            {this.text}
          </div>
          {this.actionBtnText && (
            <button
              type="button"
              class={['v-toast-action-btn', this.actionBtnCls]}
              onClick={() => this.onClickActionBtn(this)}
            >
              {this.actionBtnText}
            </button>
          )}
          {this.hasClose && (
            <Icon
              name="toast-close"
              class="v-toast-close-btn"
              svgIconSet="set24"
              type={iconType}
              {...iconAsButton(this._i18n('common', 'close'), this.destroy)}
            />
          )}
        </div>
      )
    },
  },
  render() {
    if (!this.animate) return this.renderToast()
    const name = this.animate === true ? 'fadeInUp' : this.animate
    return (
      <Transition name={name} appear>
        {{ default: this.renderToast }}
      </Transition>
    )
  },
})
