/*
 * Draws one notice with an icon, a title, a text and an optional footer, and asks to be closed
 * when its time is up. The card never removes itself: the timer and the close icon both end in
 * `close`, which only calls `onClose`, so whoever shows the card has to take it away. The
 * `duration` watcher owns the timer, and the level from the popup manager is held from mounting to
 * unmounting.
 */
import { defineComponent, type ExtractPropTypes, type PropType } from 'vue'
import { iconAsButton } from '#kit/controls/icon-as-button.ts'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { Button } from '#kit/core/button/button.tsx'
import { clickByKey } from '#kit/core/dom/click-by-key.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconWintoolClose } from '#kit/core/icon/icon-registry.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { A } from '#kit/panels/typography/typography.tsx'
import { NotifyType, notifyIconName } from './notify-type.ts'
import '#kit/core/theme.css'
import './notifications.css'

registerIcon('notify-tray-close', vIconWintoolClose)

/**
 * Properties other than `text` end up on the link or button itself.
 */
interface ActionSettings {
  readonly text?: string
  readonly [property: string]: unknown
}

/** A text, or true for what the slot holds */
const content = { type: [String, Boolean] as PropType<string | boolean>, default: true }
/** False for no button. A text or `text` replaces the usual caption; the rest are properties. */
const action = {
  type: [Boolean, String, Object] as PropType<boolean | string | ActionSettings>,
  default: true,
}

/**
 * The `on...` callbacks are declared as properties, so Vue hands them to the component, which
 * calls them itself, and doesn't attach them to the root element as listeners.
 */
export const notificationV2Props = {
  id: { type: String, default: '' },
  title: content,
  content,
  /** A type of notice, the properties of an icon, or true for what the slot holds */
  icon: {
    type: [Boolean, String, Object] as PropType<boolean | string | object>,
    default: false,
    // Only strings are checked, against the values of `NotifyType`; booleans and objects pass.
    validator: (icon: unknown) =>
      typeof icon !== 'string' || Object.values<string>(NotifyType).includes(icon),
  },
  /** The quiet one of the two actions in the footer */
  cancel: action,
  confirm: action,
  onCancel: Function as PropType<(event: Event) => void>,
  onConfirm: Function as PropType<(event: Event) => void>,
  onClose: Function as PropType<() => void>,
  fbar: Boolean,
  /** ms until the card closes itself; it never does without a number */
  duration: { type: [Number, Boolean] as PropType<number | boolean>, default: 5000 },
}

export type NotificationProps = Partial<ExtractPropTypes<typeof notificationV2Props>>

/** A notice that goes by itself after a while. */
export const NotificationV2 = defineComponent({
  name: 'NotificationV2',
  mixins: [stringKey],
  props: notificationV2Props,
  data: () => ({
    zIndex: undefined as number | undefined,
    timer: undefined as ReturnType<typeof setTimeout> | undefined,
  }),
  watch: {
    duration: {
      immediate: true,
      // Runs at creation and on each change, and always starts from the full time: a card set to
      // `false` after 3 s and then back to 5000 stays another 5 s. Both `true` and `false` leave
      // it without a timer.
      handler(duration: number | boolean) {
        clearTimeout(this.timer)
        if (typeof duration === 'number') this.timer = setTimeout(this.close, duration)
      },
    },
  },
  mounted() {
    this.zIndex = getAppProperties(this).$popupManager?.acquireZIndex()
  },
  beforeUnmount() {
    clearTimeout(this.timer)
    // Gives back only a level that was really acquired; without a popup manager `zIndex` is still
    // undefined.
    if (this.zIndex !== undefined) getAppProperties(this).$popupManager?.releaseZIndex()
  },
  methods: {
    close(): void {
      this.onClose?.()
    },
    renderIcon() {
      const { icon, $slots } = this
      if (icon === true) return $slots.icon?.()
      // A string becomes the name of the icon for that type; an object is used as the icon's
      // properties as it is.
      const properties =
        typeof icon === 'string' ? { name: notifyIconName(icon as NotifyType) } : icon
      return <Icon {...properties} />
    },
    renderActions() {
      // Brings the three forms of an action into one: 'Later' becomes { text: 'Later' }, and
      // `true` becomes an empty object, so that the usual caption applies.
      const settings = (value: boolean | string | ActionSettings): ActionSettings => {
        if (typeof value === 'string') return { text: value }
        return typeof value === 'object' ? value : {}
      }
      // Taking `text` out here keeps it from being passed on as an attribute.
      const { text: skip = this._i18n('common', 'skip'), ...cancel } = settings(this.cancel)
      const { text: enable = this._i18n('common', 'enable'), ...confirm } = settings(this.confirm)
      // With `href`, the browser already provides focus and a click on Enter. Without it, the link
      // needs a role, a tab stop and a key handler to work as a button.
      const skipProperties: object = {
        ...('href' in cancel ? {} : { role: 'button', tabindex: 0, onKeydown: clickByKey }),
        class: 'v-notification-v2__footer-skip',
        ...cancel,
        // Stands after `...cancel`, so an `onClick` among the settings can't replace the call of
        // `onCancel`.
        onClick: (event: Event) => this.onCancel?.(event),
      }
      return [
        this.cancel !== false && <A {...skipProperties}>{{ default: () => skip }}</A>,
        this.confirm !== false && (
          <Button
            type="footbar"
            suffix="main"
            {...confirm}
            onClick={(event: Event) => this.onConfirm?.(event)}
          >
            {{ default: () => enable }}
          </Button>
        ),
      ]
    },
  },
  render() {
    const { $slots, title, content: text, icon } = this
    // Properties that make the icon act as a button; used only when the `actions` slot isn't
    // filled.
    const close = iconAsButton(this._i18n('common', 'close'), this.close)
    return (
      <div class="v-notification-v2" role="status" style={{ '--z-index': this.zIndex }}>
        <div class="v-notification-v2__container">
          {icon && <div class="v-notification-v2__icon">{this.renderIcon()}</div>}
          <div class="v-notification-v2__body">
            <div class="v-notification-v2__title">{title === true ? $slots.title?.() : title}</div>
            <div class="v-notification-v2__content">
              {text === true ? $slots.content?.() : text}
            </div>
          </div>
          <div class="v-notification-v2__actions">
            {$slots.actions?.() ?? <Icon name="notify-tray-close" svgIconSet="set22" {...close} />}
          </div>
        </div>
        {this.fbar && (
          <div class="v-notification-v2__footer">{$slots.footer?.() ?? this.renderActions()}</div>
        )}
      </div>
    )
  },
})
