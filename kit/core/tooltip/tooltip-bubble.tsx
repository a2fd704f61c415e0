/*
 * Draws one tooltip bubble and times its coming and going. `show` renders it and starts the delay,
 * `place` measures it, moves it beside its target and makes it visible, and `hide` fades it before
 * nothing is rendered. The options are data, so `copyOptions` can replace them while the bubble
 * shows; the props stay as they were at creation. The pointer and presses outside only emit
 * events, which the host's callbacks answer.
 */
import { noop } from 'es-toolkit'
import { defineComponent, nextTick, type PropType, withDirectives } from 'vue'
import { afterResize } from '../align/after-resize.ts'
import type { Point } from '../align/align-manager.ts'
import { getAppProperties } from '../app-properties.ts'
import { clickoutside } from '../directives/clickoutside.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit } from '../events/registry.ts'
import { PortalTarget } from '../popup/portal-target.tsx'
import { type BubblePlace, placeBubble } from './bubble-place.ts'
import {
  defaultOptions,
  isWorthShowing,
  type TooltipOptions,
  TooltipType,
  TriggerAction,
} from './tooltip-options.ts'
import './tooltip.css'

type Timer = ReturnType<typeof setTimeout>

interface BubbleState extends BubblePlace {
  opacity: number
  /** False: nothing is rendered. */
  showTooltip: boolean
  /** False: rendered, but hidden while its place is worked out. */
  visible: boolean
  /** What the bubble was last asked to stand beside, where it has no target */
  point: Point
  /** A trigger holds the bubble. */
  isActive: boolean
  zIndex: number | undefined
  showTimeout: Timer | undefined
  hideTimeout: Timer | undefined
  stopFollowing: () => void
}

const pressTriggers = new Set<TriggerAction>([
  TriggerAction.CLICK,
  TriggerAction.LONG_PRESS,
  TriggerAction.FOCUS,
])

/** The bubble of one host element. The tooltip directive makes it, shows it and takes it away. */
export const TooltipBubble = defineComponent({
  name: 'TooltipBubble',
  inheritAttrs: false,
  props: {
    attachToElement: {
      type: [Object, Boolean] as PropType<HTMLElement | boolean>,
      default: false,
    },
    arrow: Boolean,
    /** A press on it isn't one outside of the bubble: the host element. */
    extraElement: Object as PropType<HTMLElement>,
    tipContainer: {
      type: Function as PropType<() => HTMLElement | null | undefined>,
      // For a prop of type Function, Vue takes this function itself as the default instead of
      // calling it for one, so `containerEl` can call it.
      default: () => undefined,
    },
    portalName: { type: String, default: '' },
    triggerAction: {
      type: String as PropType<TriggerAction>,
      default: TriggerAction.HOVER,
      validator: (value: unknown) => Object.values<unknown>(TriggerAction).includes(value),
    },
    interactive: Boolean,
    usePortal: Boolean,
    type: {
      type: String as PropType<TooltipType>,
      default: TooltipType.HINT,
      validator: (value: unknown) => Object.values<unknown>(TooltipType).includes(value),
    },
  },
  emits: eventNames('trigger-show', 'trigger-hide'),
  data: (): TooltipOptions & BubbleState => ({
    ...defaultOptions,
    x: 0,
    y: 0,
    arrowPlacement: '',
    arrowShift: 0,
    opacity: 0,
    showTooltip: false,
    visible: false,
    point: [0, 0],
    isActive: false,
    zIndex: undefined,
    showTimeout: undefined,
    hideTimeout: undefined,
    stopFollowing: noop,
  }),
  computed: {
    // What a portal sends isn't known here, so a bubble with a portal doesn't count as empty.
    isEmpty(): boolean {
      return !this.usePortal && this.content === ''
    },
  },
  watch: {
    // Serves a text that comes after the delay. One that comes earlier needs nothing here, as the
    // pending timer still calls `place`.
    isEmpty(isEmpty: boolean) {
      // Its place was worked out without the text.
      if (!isEmpty && this.visible) void this.place()
    },
    disabled(disabled: boolean) {
      if (disabled) this.hide()
    },
  },
  mounted() {
    this.zIndex = getAppProperties(this).$popupManager?.acquireZIndex()
    this.stopFollowing = afterResize(this.followTarget)
  },
  beforeUnmount() {
    this.stopFollowing()
    // The timer of `hide` runs on: `onDeactivate` is still to be called.
    clearTimeout(this.showTimeout)
    // Only a bubble that got a z-index gives one back, which keeps the manager's count even.
    if (this.zIndex !== undefined) getAppProperties(this).$popupManager?.releaseZIndex()
  },
  methods: {
    /** Every request restarts the delay, so the bubble comes once the pointer rests. */
    show(x = 0, y = 0): void {
      // Before the timers are cancelled: a bubble that is being hidden must still go.
      if (this.disabled) return
      this.cancelTimers()
      // Called with each request and before the delay, so an owner can bring the text in the
      // meantime.
      this.onActivate()
      // Rendered ahead of the delay, since `place` measures `$el`, which is a mere placeholder
      // node until then.
      this.showTooltip = true
      this.point = [x, y]
      // With a delay of 300, requests at 0 and 200 ms lead to one `place` at 500 ms, beside the
      // later point.
      this.showTimeout = setTimeout(this.place, this.delay)
    },
    async place(): Promise<void> {
      const [x, y] = this.point
      // Measured at the container's corner: near an edge the bubble would be narrower.
      this.x = 0
      this.y = 0
      this.visible = false
      // Lets Vue write the corner position, the hidden state and any new text to the page;
      // measuring sooner would take the old size.
      await nextTick()
      // Only an element is a target. With a boolean the bubble goes to the point, taken as a box
      // without size.
      const target =
        this.attachToElement instanceof HTMLElement
          ? this.attachToElement
          : { left: x, top: y, width: 0, height: 0 }
      const elements = { bubble: this.$el, target, containerEl: this.containerEl() }
      const wish = { align: this.align, offset: this.offset, hasArrow: this.arrow }
      const { $alignManager } = getAppProperties(this)
      const place = $alignManager
        ? placeBubble($alignManager, elements, wish)
        : { x, y, arrowPlacement: '', arrowShift: 0 }
      Object.assign(this, place)
      this.visible = true
      this.opacity = this.bgOpacity
    },
    // `hide` leaves `visible` true and only sets the opacity to 0. Without the check of both, a
    // resize during the fade would call `place`, which brings the bubble back to full opacity.
    followTarget(): void {
      const isShown = this.visible && this.opacity > 0
      if (isShown && this.attachToElement instanceof HTMLElement) void this.place()
    },
    hide(): void {
      // Drops a pending `show` as well, so a bubble still in its delay doesn't appear after it was
      // told to go.
      this.cancelTimers()
      this.opacity = 0
      this.hideTimeout = setTimeout(() => {
        this.onDeactivate()
        this.showTooltip = false
      }, this.dismissTime)
    },
    cancelTimers(): void {
      clearTimeout(this.showTimeout)
      clearTimeout(this.hideTimeout)
    },
    shouldShow(host: HTMLElement): boolean {
      return isWorthShowing(this.overflowOnly, host)
    },
    // Asked anew for each use: the bubble's own container first, then the popup manager's, then
    // the body.
    containerEl(): HTMLElement {
      const manager = getAppProperties(this).$popupManager
      return this.tipContainer?.() ?? manager?.getTipContainerEl() ?? document.body
    },
    // While nothing is rendered, `$el` is Vue's placeholder. Vue puts the real element where that
    // stands, so moving it first brings the bubble into the container.
    mountOnContainer(): void {
      const container = this.containerEl()
      if (this.$el.parentNode !== container) container.append(this.$el)
    },
    removeFromContainer(): void {
      this.$el.remove()
    },
    onPointer(event: MouseEvent): void {
      if (!this.interactive || this.triggerAction !== TriggerAction.HOVER) return
      $emit(this, event.type === 'mouseenter' ? 'trigger-show' : 'trigger-hide', event)
    },
    onClickOutside(): void {
      // An explicit true or false wins. Undefined leaves it to the trigger: a press outside ends a
      // bubble on click, but not one on hover.
      if (this.hideWhenClickOutside ?? pressTriggers.has(this.triggerAction)) {
        $emit(this, 'trigger-hide')
      }
    },
  },
  render() {
    if (!this.showTooltip) return null
    const { arrow, interactive, type } = this
    const bubble = (
      <div
        role="tooltip"
        class={[this.cls, 'v-tooltip-directive', type, { 'has-arrow': arrow, interactive }]}
        style={{
          left: `${this.x}px`,
          top: `${this.y}px`,
          opacity: this.opacity,
          transition: `opacity ${this.transitionTime[0]}ms`,
          visibility: this.visible && !this.isEmpty ? 'visible' : 'hidden',
          zIndex: this.zIndex,
        }}
        onMouseenter={this.onPointer}
        onMouseleave={this.onPointer}
      >
        {arrow && (
          <i
            class="tooltip-arrow"
            data-placement={this.arrowPlacement}
            style={{ '--arrow-shift': `${this.arrowShift}px` }}
          />
        )}
        {this.usePortal ? (
          <PortalTarget name={this.portalName} customClass="tip-portal" />
        ) : (
          <span {...(this.isHtml ? { innerHTML: this.content } : { textContent: this.content })} />
        )}
      </div>
    )
    return withDirectives(bubble, [[clickoutside, this.onClickOutside, this.extraElement]])
  },
})
