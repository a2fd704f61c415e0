/*
 * Supplies a panel's footer as properties, state and methods for a component to build on; it has
 * no `render` of its own. That component calls `renderFooter` where the footer belongs, and should
 * look at `footer` first, since `renderFooter` draws both buttons even when `footer` is undefined.
 * Whether the status line shows is the owner's state: after a delay this code only asks, by event,
 * for it to be hidden.
 */
import { defineComponent, type PropType, type VNode } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { deprecate } from '#kit/core/console.ts'
import { partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { isMobileUpTo, mobileBreakpointProp } from '#kit/services/breakpoint/mobile-breakpoint.ts'
import { Layout } from '#kit/services/layout/layout.tsx'
import { StatusBar, statusTextProps } from './status-bar.tsx'

/** False hides a button; an object adds to its properties. */
export interface PanelFooter {
  /**
   * Left out counts as shown, so an empty object means both buttons with their defaults.
   */
  readonly cancel?: boolean | object
  readonly confirm?: boolean | object
}

/**
 * The values also serve as class names on the button region.
 */
type ButtonDirection = 'row' | 'column-reverse'

/** What stands below the content of a panel: its two buttons, and perhaps a line that says how far its work is. */
export const panelFooter = defineComponent({
  mixins: [stringKey],
  props: {
    fbar: { type: [Boolean, Object] as PropType<boolean | PanelFooter>, default: true },
    /** "spin", or "statusbar" for the line in the footer; anything else only masks the panel. */
    loadingType: { type: String, default: 'spin' },
    ...statusTextProps,
    showStatusBar: Boolean,
    statusBarState: { type: String, default: 'loading' },
    autoHideStatusBar: { type: Boolean, default: true },
    /** ms */
    autoHideTimer: { type: Number, default: 5000 },
    cancel: { type: Function as PropType<() => void>, default: () => {} },
    confirm: { type: Function as PropType<() => void>, default: () => {} },
    cancelBtnDisabled: Boolean,
    confirmBtnDisabled: Boolean,
    cancelText: String,
    confirmText: String,
    /** Gives the footer a class, for the style sheets of apps. */
    fluidFooter: { type: Boolean, default: true },
    footerDirection: {
      type: Object as PropType<{ mobile?: ButtonDirection; desktop?: ButtonDirection }>,
      // An object from the owner replaces this default as a whole. With `{ mobile:
      // 'column-reverse' }` there is no `desktop` value, and `renderFooter` falls back to "row".
      default: () => ({ mobile: 'row', desktop: 'row' }),
    },
    /** The widest breakpoint at which the panel looks as on phones; false for none */
    mobileBreakpoint: mobileBreakpointProp,
    /** Deprecated: use `fbar`. */
    hasFbar: { type: Boolean, default: true },
  },
  emits: eventNames('update:show-status-bar'),
  data: () => ({
    hideTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  }),
  computed: {
    // Undefined means no footer, an empty object a plain one. `hasFbar: false` wins over whatever
    // `fbar` says.
    footer(): PanelFooter | undefined {
      // The property defaults to true, so only an owner that turns it off gets here and sees the
      // deprecation notice.
      if (!this.hasFbar) {
        deprecate('hasFbar', 'fbar', this)
        return undefined
      }
      if (typeof this.fbar === 'object') return this.fbar
      return this.fbar ? {} : undefined
    },
    isMobile(): boolean {
      return isMobileUpTo(this.mobileBreakpoint, this)
    },
  },
  watch: { statusBarState: 'delayHideStatusBar', showStatusBar: 'delayHideStatusBar' },
  // A timer still running would otherwise emit for a component that is gone.
  beforeUnmount() {
    clearTimeout(this.hideTimer)
  },
  methods: {
    /** Every new state begins the waiting time again. */
    delayHideStatusBar(): void {
      // Must come before the early return: a change back to "loading" has to stop the countdown of
      // the state before it, or the line would be asked to vanish in the middle of the work.
      clearTimeout(this.hideTimer)
      if (!this.autoHideStatusBar || this.statusBarState === 'loading') return
      // With the default 5000 ms, a state that changes at 0 and again at 3000 leads to the event
      // at 8000, not at 5000.
      this.hideTimer = setTimeout(
        () => $emit(this, 'update:show-status-bar', false),
        this.autoHideTimer,
      )
    },
    renderButton(role: 'cancel' | 'confirm'): VNode | undefined {
      // Only `false` removes the button; a missing footer or a missing entry counts as true.
      const setting = this.footer?.[role] ?? true
      if (!setting) return undefined
      const isConfirm = role === 'confirm'
      // The owner's text goes first, then the translated one. The role "confirm" is called
      // "commit" in the texts and in the id below.
      const text = this[`${role}Text`] ?? this._i18n('common', isConfirm ? 'commit' : 'cancel')
      // Order matters: the owner's object overrides what stands above it, so `{ disabled: true }`
      // beats `confirmBtnDisabled`, but not `onClick`, which follows it.
      const button = {
        type: 'footbar' as const,
        suffix: isConfirm ? 'main' : 'cancel',
        activeFormItem: false,
        disabled: this[`${role}BtnDisabled`],
        orliId: partId(this, isConfirm ? 'fbar-commit' : 'fbar-cancel'),
        ...(typeof setting === 'object' && setting),
        // Looks the function up at the click, so a changed property takes effect, and calls it
        // without the event.
        onClick: () => this[role](),
      }
      return <Button {...button}>{{ default: () => text }}</Button>
    },
    renderFooter(reachClasses: Record<string, boolean>): VNode {
      const { $slots, isMobile, footerDirection } = this
      const direction = footerDirection[isMobile ? 'mobile' : 'desktop'] ?? 'row'
      const { loadingText, successText, errorText } = this
      // A function, so that the slot or the status line is built only if `loadingType` is
      // "statusbar".
      const status = () =>
        $slots['status-bar']?.() ?? (
          <StatusBar
            state={this.statusBarState}
            show={this.showStatusBar}
            {...{ loadingText, successText, errorText }}
          />
        )
      // The slot "fbar" takes the place of both buttons; their settings and the direction then
      // have no effect.
      const buttons = () =>
        $slots.fbar?.() ?? (
          <div class={['default pull-right button-region', direction]}>
            {this.renderButton('cancel')}
            {this.renderButton('confirm')}
          </div>
        )
      return (
        <Layout
          type="panel-fbar"
          class={['fbar-wrapper', { 'fbar-wrapper--fluid': this.fluidFooter }, reachClasses]}
        >
          {{ default: () => [this.loadingType === 'statusbar' && status(), buttons()] }}
        </Layout>
      )
    },
  },
})
