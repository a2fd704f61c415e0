import {
  type ComponentPublicInstance,
  defineComponent,
  type PropType,
  watch,
  withDirectives,
} from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconWhitetip } from '#kit/core/icon/icon-registry.ts'
import { Portal } from '#kit/core/popup/portal.tsx'
import { definePropType } from '#kit/core/props.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipHost } from '#kit/core/tooltip/tooltip-host.ts'
import type { TooltipProps, TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { findBreakpointManager } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { isMobileUpTo } from '#kit/services/breakpoint/mobile-breakpoint.ts'
import '#kit/core/theme.css'
import './whitetip.css'

registerIcon('whitetip', vIconWhitetip)

/** What the sign needs of the form item around it. */
interface TipFormItem extends ComponentPublicInstance {
  readonly inFlexForm?: boolean
  readonly isFieldDisabled?: boolean
}

/** A small sign that explains what stands beside it. */
export const Whitetip = defineComponent({
  name: 'Whitetip',
  mixins: [inject<'form-item', Provided<TipFormItem>>('form-item')],
  props: {
    /** The text of the tip; false where it shows the slot instead */
    content: { type: [String, Boolean] as PropType<string | false>, default: '' },
    disabled: Boolean,
    /** ms, as `transitionTime` */
    delay: { type: Number, default: 300 },
    transitionTime: {
      type: definePropType<readonly [fadeIn: number, grace: number]>(Array),
      default: () => [500, 100],
    },
    /** "adaptive" is a click on narrow screens, else the pointer alone. */
    triggerAction: {
      type: String as PropType<'hover' | 'click' | 'adaptive'>,
      default: 'adaptive',
    },
    /**
     * The widest breakpoint that counts as a narrow screen. True or false decides by itself, and by default the
     * breakpoint manager does.
     */
    mobileBreakpoint: { type: [String, Boolean] as PropType<string | boolean>, default: undefined },
    /** By default "small" in flex forms and on dark backgrounds */
    size: String as PropType<'normal' | 'small'>,
    /** "white" is for dark backgrounds. */
    type: { type: String as PropType<'normal' | 'white'>, default: 'normal' },
    /** By default everywhere but in flex forms */
    hasMargin: { type: Boolean, default: undefined },
    hasPadding: { type: Boolean, default: true },
    /** Keeps the narrow look of texts for what the slot holds. */
    forceSimple: Boolean,
    portalName: { type: String, default: () => `whitetip-${uuid()}` },
    tooltipOptions: { type: Object, default: () => ({}) },
    tipContainer: Function as PropType<TooltipProps['tipContainer']>,
  },
  emits: eventNames('activate', 'deactivate'),
  data: () => ({
    isFieldDisabled: false,
    stopFollowing: undefined as (() => void) | undefined,
  }),
  computed: {
    looksDisabled(): boolean {
      return this.disabled || this.isFieldDisabled
    },
    isMobile(): boolean {
      if (typeof this.mobileBreakpoint === 'boolean') return this.mobileBreakpoint
      if (this.mobileBreakpoint !== undefined) return isMobileUpTo(this.mobileBreakpoint, this)
      return findBreakpointManager(getAppProperties(this), this)?.mobile ?? false
    },
    isInFlexForm(): boolean {
      return this['form-item']?.instance.inFlexForm ?? false
    },
    innerSize(): 'normal' | 'small' {
      return this.size ?? (this.isInFlexForm || this.type === 'white' ? 'small' : 'normal')
    },
  },
  created() {
    this['form-item']?.register(this, this.registerFormItemOnCreated)
  },
  beforeUnmount() {
    this.stopFollowing?.()
    this['form-item']?.unregister(this)
  },
  methods: {
    registerFormItemOnCreated(item: TipFormItem): void {
      this.stopFollowing = watch(
        () => item.isFieldDisabled ?? false,
        disabled => {
          this.isFieldDisabled = disabled
        },
        { immediate: true },
      )
    },
    /** Whether the tip shows the slot. The name is the one that apps know. */
    useSlot(): boolean {
      return this.content === false
    },
    hideTooltip(): void {
      const host: TooltipHost = this.$el
      host._ovc_tooltip_e_hide_cb?.()
    },
    /** The open tip, for owners that ask what counts as inside them. */
    getExtraElements(): TooltipHost['_tooltip'] {
      const host: TooltipHost = this.$el
      return host._tooltip
    },
    tipOpts(): TooltipValue {
      const look = this.useSlot() && !this.forceSimple ? 'complex-tip' : 'text-tip'
      const adaptive = this.isMobile ? 'click' : 'hover'
      return {
        content: this.content || '',
        type: 'info',
        cls: `v-whitetip-tooltip ${this.hasPadding ? look : 'no-padding'}`,
        delay: this.delay,
        bgOpacity: 1,
        offset: [25, 25],
        attachToElement: true,
        interactive: true,
        onActivate: () => $emit(this, 'activate'),
        onDeactivate: () => $emit(this, 'deactivate'),
        transitionTime: this.transitionTime,
        triggerAction: this.triggerAction === 'adaptive' ? adaptive : this.triggerAction,
        tipContainer: this.tipContainer,
        ...(this.useSlot() && { usePortal: true, portalName: this.portalName }),
        ...this.tooltipOptions,
      }
    },
    renderIcon() {
      const hasMargin = this.hasMargin ?? !this.isInFlexForm
      const classes = ['v-whitetip-icon', this.type, { 'has-margin': hasMargin }]
      return <Icon name="whitetip" class={classes} />
    },
  },
  render() {
    const { $slots, looksDisabled, portalName } = this
    const usesSlot = this.useSlot()
    const readerId = `sr-${portalName}`
    const root = {
      class: ['v-whitetip-wrapper', this.innerSize, { disabled: looksDisabled }],
      role: 'img',
      tabindex: 0,
      'aria-label': this.content || undefined,
      'aria-describedby': usesSlot ? readerId : undefined,
    }
    const content = () => $slots.default?.()
    return withDirectives(
      <div {...root}>
        {$slots.custom?.({ disabled: looksDisabled }) ?? this.renderIcon()}
        {usesSlot && [
          <div id={readerId} class="v-whitetip-reader-text">
            {content()}
          </div>,
          <Portal to={portalName}>{{ default: content }}</Portal>,
        ]}
      </div>,
      [[tooltip, this.tipOpts()], [orliId]],
    )
  },
})
