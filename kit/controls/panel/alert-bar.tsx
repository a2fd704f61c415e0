/*
 * Draws a coloured notice with an optional status icon, a clickable text, an action and a close
 * button, and pins it in view through `Affix` if asked to. `render` sets up the wrapping and the
 * layout; `renderBar` runs inside the layout's slot and puts the pieces together. The bar keeps no
 * state of its own: clicks go to the owner's handlers, and closing is only reported as an event.
 * Icon settings are read through the config getter.
 */
import { defineComponent, type PropType, withDirectives } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { useConfigConsumer } from '#kit/core/config/config-consumer.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { clickByKey } from '#kit/core/dom/click-by-key.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import {
  vIconStatusError,
  vIconStatusInfo,
  vIconStatusNormal,
  vIconStatusProcessing,
  vIconStatusWarning,
  vIconToastClose,
} from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { withWrap } from '#kit/core/render/with-wrap.ts'
import { RichText } from '#kit/core/text/rich-text.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { Layout } from '#kit/services/layout/layout.tsx'
import { iconAsButton } from '../icon-as-button.ts'
import { Affix } from './affix.tsx'
import './alert-bar.css'

// `renderIcon` joins the prefix and a status to one of these names, so a status that is renamed or
// added in `statuses` needs its icon here too.
registerIcon('alert-bar-status-info', vIconStatusInfo)
registerIcon('alert-bar-status-processing', vIconStatusProcessing)
registerIcon('alert-bar-status-normal', vIconStatusNormal)
registerIcon('alert-bar-status-warning', vIconStatusWarning)
registerIcon('alert-bar-status-error', vIconStatusError)
registerIcon('alert-bar-close', vIconToastClose)

/**
 * From the colour in `suffix` to a status. Colours not listed, such as the default "grey", become
 * "info" in `renderIcon`.
 */
const statuses = new Map([
  ['blue', 'processing'],
  ['green', 'normal'],
  ['orange', 'warning'],
  ['red', 'error'],
])

/**
 * Made once, outside `render`: a component created anew at each rendering would be a different
 * type to Vue, which would then mount the bar again every time.
 */
const WithAffix = withWrap(Affix)

/** What scrolls around the bar: a panel or the pane of a tab */
interface AlertBarContainer {
  /**
   * May be missing or give nothing; `Affix` then measures against the window.
   */
  getScrollEl?(): Element | null | undefined
}

/** A notice across the page. Hiding it is up to its owner. */
export const AlertBar = defineComponent({
  name: 'AlertBar',
  mixins: [
    stringKey,
    iconify,
    useConfigConsumer('alertBar'),
    inject<'alert-bar-container', Provided<AlertBarContainer>>('alert-bar-container'),
  ],
  props: {
    text: { type: String, default: '' },
    /** the colour */
    suffix: { type: String, default: 'grey' },
    /** True takes the status from the colour, a text names it, an object has the icon's properties. */
    icon: {
      type: [Boolean, String, Object] as PropType<boolean | string | object>,
      default: false,
    },
    showClose: Boolean,
    /** "button", "link", or none */
    actionType: { type: [Boolean, String] as PropType<string | false>, default: false },
    actionText: { type: String, default: 'close' },
    actionCls: { type: String, default: '' },
    textCls: { type: String, default: '' },
    onClick: { type: Function as PropType<(event: MouseEvent) => void>, default: () => {} },
    onClickActionBtn: { type: Function as PropType<(bar: unknown) => void>, default: () => {} },
    closeIcon: { type: Object, default: () => ({}) },
    /** Keeps the bar in view at the top of what scrolls around it. */
    affix: { type: [Boolean, Object] as PropType<boolean | object>, default: false },
  },
  emits: eventNames('close'),
  methods: {
    // With `true`, "orange" leads to "alert-bar-status-warning"; the text "error" leads to
    // "alert-bar-status-error" whatever the colour. An object starts from the colour's icon too,
    // but is spread last, so its own `name` or `type` wins.
    renderIcon(icon: true | string | object) {
      const status = typeof icon === 'string' ? icon : (statuses.get(this.suffix) ?? 'info')
      const properties = {
        name: `alert-bar-status-${status}`,
        type: this.iconType,
        ...(typeof icon === 'object' && icon),
      }
      return <Icon class="alert-bar-status-icon" {...properties} />
    },
    renderAction() {
      const content = this.actionText
      const classes = ['v-alert-bar-action right', this.actionCls]
      // The handler gets the bar's instance, not the click event.
      const act = () => this.onClickActionBtn(this)
      if (this.actionType === 'button') {
        return (
          <Button
            size="small"
            class={classes}
            suffix={this.suffix}
            activeFormItem={false}
            orliId={partId(this, 'action-button')}
            onClick={act}
          >
            {{ default: () => content }}
          </Button>
        )
      }
      // Any other type, `false` included, means no action at all.
      if (this.actionType !== 'link') return undefined
      const more = ['v-alert-bar-action__link', { 'has-close': this.showClose }]
      return (
        <button type="button" class={[classes, more]} onClick={act}>
          {content}
        </button>
      )
    },
    renderClose() {
      // The configured values come last and replace single defaults: a `closeIcon` with only a
      // `size` keeps the name, icon set and type given here.
      const icon = {
        name: 'alert-bar-close',
        svgIconSet: 'set21',
        size: [20, 20] as const,
        type: this.iconType,
        ...this.getAlertBarConfigValue('closeIcon'),
      }
      // Nothing is hidden here; the bar stays until the owner stops rendering it.
      const close = () => $emit(this, 'close')
      return (
        <Icon
          class="v-alert-bar-close right"
          {...iconAsButton(this._i18n('common', 'close'), close)}
          {...icon}
        />
      )
    },
    renderBar() {
      // Only `false` stands for no icon, hence the strict comparisons below.
      const icon: boolean | string | object = this.getAlertBarConfigValue('icon')
      // The same classes go on the bar and on its text, so style rules can start from either.
      const parts = {
        'has-icon': icon !== false,
        'has-btn': this.actionType === 'button',
        'has-link': this.actionType === 'link',
        'has-close': this.showClose,
      }
      // A `div` takes no focus and answers no keys by itself, so the text gets a tab stop and a
      // key handler beside its click. The bar around it has tabindex -1: scripts can focus it, the
      // Tab key skips it.
      const message = {
        class: ['v-alert-bar-text', this.textCls, parts],
        tabindex: 0,
        onClick: this.onClick,
        onKeydown: clickByKey,
      }
      // The slot "text" replaces the `text` property entirely.
      return (
        <div class={['v-alert-bar', `v-alert-bar-${this.suffix}`, parts]} tabindex="-1">
          {icon !== false && this.renderIcon(icon)}
          <div {...message}>
            {this.$slots.text?.() ?? <RichText text={this.text} allowAttrs={['href', 'target']} />}
          </div>
          {this.renderAction()}
          {this.showClose && this.renderClose()}
        </div>
      )
    },
  },
  render() {
    // `target` is a function because `Affix` asks for it at each measurement, so a scroll element
    // that appears later is still found. An object in `affix` is spread after it: `{ offsetTop: 10
    // }` keeps the container as target and adds the distance, while a `target` of its own replaces
    // the container.
    const affix = {
      target: () => this['alert-bar-container']?.instance.getScrollEl?.(),
      ...(typeof this.affix === 'object' && this.affix),
    }
    // What the owner passes beside the properties goes to `Affix`, or to the bar where there is none.
    const root = { type: 'alert-bar', ...(!this.affix && this.$attrs) }
    // Called from the slot below, thus during rendering, which `withDirectives` requires.
    const layout = () =>
      withDirectives(<Layout {...root}>{{ default: this.renderBar }}</Layout>, [[orliId]])
    return (
      <WithAffix wrap={this.affix} {...affix}>
        {{ default: () => [layout()] }}
      </WithAffix>
    )
  },
})
