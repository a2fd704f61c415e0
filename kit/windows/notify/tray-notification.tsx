/*
 * Draws a notice for the host's notification area and tells the host when it comes and goes.
 * `show` registers the component with the host, which answers through `_show`; that starts the
 * timer that leads to `close`, and after the fade `leave` unregisters it. The person's way out is
 * `closeByPerson`, which may be refused and skips the fade. The timers are kept in one list so
 * that unmounting can stop those still waiting.
 */
import { defineComponent, type PropType } from 'vue'
import { iconAsButton } from '#kit/controls/icon-as-button.ts'
import { Button } from '#kit/core/button/button.tsx'
import { partId } from '#kit/core/directives/orli-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { iconify } from '#kit/core/icon/iconify.ts'
import { sanitizeMarkup } from '#kit/core/text/sanitize-markup.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { getORLI } from '#kit/services/host/host-desktop.ts'
// For the icon of the close button
import '../frame/window-header.tsx'
import { type NotifyType, notifyIconName } from './notify-type.ts'
import './tray-notification.css'

export const NOTIFICATION_INJECT_SYMBOL = 'notification_inject'

/** ms; not negative */
const time = (value: number) => ({
  type: Number,
  default: value,
  // NaN fails, too, since it is not >= 0. Vue only warns about a refused value, and only in
  // development; it still uses it.
  validator: (duration: unknown) => typeof duration === 'number' && duration >= 0,
})

/** px between the notification area and the panel that waits above it */
const startDistance = 6

/** A notice in the notification area of a host desktop, which stacks, places and shows it. */
export const Notification = defineComponent({
  name: 'Notification',
  mixins: [stringKey, iconify],
  inject: { holder: { from: NOTIFICATION_INJECT_SYMBOL, default: undefined } },
  props: {
    /** 0 keeps the panel until it is closed. */
    activeDuration: time(5000),
    easeOutDuration: time(500),
    /** Markup, as the body */
    title: { type: String, default: '' },
    body: { type: String, default: '' },
    icon: { type: String as PropType<NotifyType | ''>, default: '' },
    fbar: Boolean,
    hasCancelBtn: { type: Boolean, default: true },
    hasConfirmBtn: { type: Boolean, default: true },
    cancel: { type: Function as PropType<() => void>, default: () => {} },
    confirm: { type: Function as PropType<() => void>, default: () => {} },
    cancelText: String,
    confirmText: String,
    /** Keeps the panel by answering with false. */
    beforeClose: { type: Function as PropType<() => unknown>, default: () => {} },
    /** Called when the person closes the panel, not when it goes by itself. */
    onClose: Function as PropType<() => void>,
  },
  data: () => ({
    isShow: false,
    isLeave: false,
    visible: 'visible' as 'visible' | 'hidden',
    onDestroy: undefined as (() => void) | undefined,
    timers: [] as ReturnType<typeof setTimeout>[],
  }),
  // Whoever provided the holder gets this component through it. This happens before mounting, so
  // `$el` isn't there yet at that moment.
  created() {
    if (this.holder) Object.assign(this.holder, { notification: this })
  },
  mounted() {
    // The height can only be measured once the element is in place. A panel 100 px high starts at
    // -100 - 6 = -106 px, just out of sight above the area.
    this.setTop(-this.getHeight() - startDistance)
    getORLI()?.KDX?.StatusNotifier?.on?.('taskBarPanelShow', this.close)
  },
  // Vue binds a method once for each component, so `this.close` is the same function that was
  // given to `on`, and the host can find it again.
  beforeUnmount() {
    getORLI()?.KDX?.StatusNotifier?.un?.('taskBarPanelShow', this.close)
    for (const timer of this.timers) clearTimeout(timer)
  },
  methods: {
    // Without a host desktop this does nothing: each step of the chain is optional, so the panel
    // stays unshown.
    show(): void {
      getORLI()?.KDX?.NotifyMgr?.register?.(this)
    },
    /** Called by the host. */
    _show(): void {
      this.isShow = true
      // With the defaults, fading starts after 5000 ms and the panel leaves 500 ms later, at 5500
      // ms. A duration of 0 sets no timer.
      if (this.activeDuration > 0) this.timers.push(setTimeout(this.close, this.activeDuration))
    },
    /** Fades the panel out before it leaves. */
    close(): void {
      this.isLeave = true
      // `easeOutDuration` should match the length of the transition in the stylesheet, as the
      // panel is taken away after this time whether or not the fade has ended.
      this.timers.push(setTimeout(this.leave, this.easeOutDuration))
    },
    /** The host takes the panel away. */
    leave(): void {
      getORLI()?.KDX?.NotifyMgr?.unregister?.(this)
    },
    async closeByPerson(): Promise<void> {
      // Only false itself keeps the panel; undefined, which the default handler gives, lets it go.
      // A promise is awaited, so the question may be put in a dialog.
      if ((await this.beforeClose()) === false) return
      this.onClose?.()
      this.leave()
    },
    setTop(top: number): void {
      this.$el.style.top = `${top}px`
    },
    // Gives 0 before mounting, when there is no element to measure.
    getHeight(): number {
      const root: HTMLElement | undefined = this.$el
      return root?.offsetHeight ?? 0
    },
    // Sets `visibility` rather than `display`, so a hidden panel keeps its size and `getHeight`
    // still measures it.
    setVisible(isVisible: boolean): void {
      this.visible = isVisible ? 'visible' : 'hidden'
    },
    setDestroyCallback(callback: () => void): void {
      this.onDestroy = callback
    },
    renderMessage() {
      const { $slots, icon, title, body } = this
      // Title and body are put in as HTML, so both pass through `sanitizeMarkup` first. Keep that
      // call if another text is ever set this way.
      const text = {
        class: 'v-notification-body',
        innerHTML: sanitizeMarkup(body),
        // The host handles clicks on links or other parts of the body; without a host they have no
        // extra effect.
        onClick: (event: MouseEvent) => getORLI()?.KDX?.Utils?.Notify?.BindEvent?.(event),
      }
      // A slot replaces its default part, and the `body` slot also replaces the click handling
      // that goes with the default body.
      return (
        <div class="v-notification-wrapper">
          {$slots.icon?.() ??
            (icon && (
              <Icon name={notifyIconName(icon)} class="v-notification-icon" type={this.iconType} />
            ))}
          <div class="v-notification-body-wrapper">
            <div class="v-notification-title" innerHTML={sanitizeMarkup(title)} />
            {$slots.body?.() ?? <div {...text} />}
          </div>
        </div>
      )
    },
    // The buttons only call `cancel` and `confirm`. Neither closes the panel, so a handler that
    // wants it gone has to see to that.
    renderFooter() {
      const skip = this.cancelText ?? this._i18n('common', 'skip')
      const enable = this.confirmText ?? this._i18n('common', 'enable')
      return (
        <div class="v-notification-footer-wrapper">
          {this.hasCancelBtn && (
            <Button
              type="styleless"
              class="v-notification-footer-skip-btn"
              orliId={partId(this, 'fbar-cancel')}
              onClick={() => this.cancel()}
            >
              {{ default: () => skip }}
            </Button>
          )}
          {this.hasConfirmBtn && (
            <Button
              type="footbar"
              suffix="main"
              orliId={partId(this, 'fbar-commit')}
              onClick={() => this.confirm()}
            >
              {{ default: () => enable }}
            </Button>
          )}
        </div>
      )
    },
  },
  render() {
    const { $slots, isShow, isLeave, fbar } = this
    const close = iconAsButton(this._i18n('common', 'close'), () => void this.closeByPerson())
    return (
      <div class="v-notification-container" style={{ visibility: this.visible }}>
        <div class={['v-notification-panel', { show: isShow, leave: isLeave }]}>
          <Icon name="window-tool-close" class="close-btn" svgIconSet="set22" {...close} />
          {$slots.wrapper?.() ?? this.renderMessage()}
          {$slots.footer?.() ?? (fbar && this.renderFooter())}
        </div>
      </div>
    )
  },
})
