import { defineComponent, nextTick, type PropType, withDirectives } from 'vue'
import { afterResize } from '../align/after-resize.ts'
import type { AlignResult, AlignTarget, Point } from '../align/align-manager.ts'
import { getArrowPlacement } from '../align/anchors.ts'
import { inReadingDirection } from '../align/placement.ts'
import { getAppProperties } from '../app-properties.ts'
import { clickoutside } from '../directives/clickoutside.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit } from '../events/registry.ts'
import { PortalTarget } from '../popup/portal-target.tsx'
import { noop } from '../values.ts'
import {
  defaultOptions,
  isWorthShowing,
  type TooltipOptions,
  TooltipType,
  TriggerAction,
} from './tooltip-options.ts'
import './tooltip.css'

type Timer = ReturnType<typeof setTimeout>

interface BubbleState {
  /** px in the container */
  x: number
  y: number
  arrowPlacement: string
  /** px by which the arrow is moved along its side, to point at the target still */
  arrowShift: number
  opacity: number
  /** False: nothing is rendered. */
  showTooltip: boolean
  /** False: rendered, but hidden while its place is worked out. */
  visible: boolean
  /** A trigger holds the bubble. */
  isActive: boolean
  zIndex: number | undefined
  showTimeout: Timer | undefined
  hideTimeout: Timer | undefined
  stopFollowing: () => void
}

/** px by which an arrow keeps the bubble away from its target */
const arrowRoom = 9

/** By the side of the bubble on which the arrow is: at its top, the bubble moves down. */
const arrowOffsets = new Map<string | undefined, Point>([
  ['top', [0, arrowRoom]],
  ['bottom', [0, -arrowRoom]],
  ['left', [arrowRoom, 0]],
  ['right', [-arrowRoom, 0]],
])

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
    isActive: false,
    zIndex: undefined,
    showTimeout: undefined,
    hideTimeout: undefined,
    stopFollowing: noop,
  }),
  watch: {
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
    if (this.zIndex !== undefined) getAppProperties(this).$popupManager?.releaseZIndex()
  },
  methods: {
    /** Every request restarts the delay, so the bubble comes once the pointer rests. */
    show(x = 0, y = 0): void {
      // Before the timers are cancelled: a bubble that is being hidden must still go.
      if (this.disabled) return
      this.cancelTimers()
      this.onActivate()
      this.showTooltip = true
      this.showTimeout = setTimeout(() => this.place(x, y), this.delay)
    },
    async place(x: number, y: number): Promise<void> {
      // Measured at the container's corner: near an edge the bubble would be narrower.
      this.x = 0
      this.y = 0
      this.visible = false
      await nextTick()
      const target =
        this.attachToElement instanceof HTMLElement
          ? this.attachToElement
          : { left: x, top: y, width: 0, height: 0 }
      const containerEl = this.containerEl()
      const { pos, offset } = inReadingDirection(
        { pos: this.align, offset: this.effectiveOffset() },
        containerEl,
      )
      const aligned = getAppProperties(this).$alignManager?.getAlignToXYv2(this.$el, target, pos, {
        offset,
        containerEl,
      })
      this.x = aligned?.x ?? x
      this.y = aligned?.y ?? y
      this.arrowPlacement = aligned?.arrowPlacement ?? ''
      this.arrowShift = aligned && this.arrow ? this.findArrowShift(aligned, target, offset) : 0
      this.visible = true
      this.opacity = this.bgOpacity
    },
    followTarget(): void {
      const isShown = this.visible && this.opacity > 0
      if (isShown && this.attachToElement instanceof HTMLElement) void this.place(0, 0)
    },
    /** The opposite of how far the bubble was pushed back into view */
    findArrowShift(
      { x, y, anchor, arrowPlacement }: AlignResult,
      target: AlignTarget,
      offset: Point,
    ): number {
      const free = getAppProperties(this).$alignManager?.getAlignToXYv2(this.$el, target, anchor, {
        offset,
        containerEl: this.containerEl(),
        constrain: false,
      })
      if (!free) return 0
      return /^(top|bottom)/.test(arrowPlacement) ? free.x - x : free.y - y
    },
    hide(): void {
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
    effectiveOffset(): Point {
      const [x, y] = this.offset
      if (!this.arrow) return [x, y]
      const [side] = getArrowPlacement(this.align).split('-')
      const [moreX, moreY] = arrowOffsets.get(side) ?? [0, 0]
      return [x + moreX, y + moreY]
    },
    containerEl(): HTMLElement {
      const manager = getAppProperties(this).$popupManager
      return this.tipContainer?.() ?? manager?.getTipContainerEl() ?? document.body
    },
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
          visibility: this.visible ? 'visible' : 'hidden',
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
