/*
 * Draws the message box from the state that `AskingWindow` holds, and wires its buttons to the
 * handlers of `AnsweringWindow`. `render` hands `renderBox` to the inherited frame; that fills a
 * panel with a footer of buttons and a body, which is either a progress bar or icon, title,
 * message and password field. A question arrives as `opts`, `innerButtons` and `currentProgress`,
 * so a new one redraws the same box. Sizes and paddings are read through the config mixin, and the
 * breakpoint manager resolves those given by breakpoint.
 */
import { defineComponent, type PropType, type VNode } from 'vue'
import { Panel } from '#kit/controls/panel/panel.tsx'
import { Input } from '#kit/controls/text-field/text-field.tsx'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { Button } from '#kit/core/button/button.tsx'
import { useConfigConsumer } from '#kit/core/config/config-consumer.ts'
import { partId } from '#kit/core/directives/orli-id.ts'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { isLeftArrow, isRightArrow } from '#kit/core/dom/keys.ts'
import { sanitizeMarkup } from '#kit/core/text/sanitize-markup.ts'
import { Form } from '#kit/forms/form/form.tsx'
import { FormItem } from '#kit/forms/form/form-item.tsx'
import { ProgressBar } from '#kit/panels/progress-bar/progress-bar.tsx'
import { findBreakpointManager } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { ModalWindow } from '../modal/modal-window.tsx'
import { AnsweringWindow } from './answering-window.ts'
import type { ButtonSlot } from './message-record.ts'
import './message-box-window.css'

type Length = number | string
type ByBreakpoint<Value> = Readonly<Record<string, Value>>

/** Draws the box: its text or progress, its buttons, and the field for a password. */
export const MessageBoxWindow = defineComponent({
  name: 'MessageBoxWindow',
  extends: AnsweringWindow,
  mixins: [useConfigConsumer('messageBoxWindow', 'MessageBox')],
  props: {
    width: { type: [Number, String], default: 480 },
    minWidth: { type: [Number, String], default: 420 },
    height: { type: [Number, String], default: 'auto' },
    /** px at either side on small screens */
    densePadding: {
      type: Object as PropType<ByBreakpoint<number>>,
      default: () => ({ sm: 40, xxs: 20 }),
    },
    footerDirection: {
      type: [String, Object, Boolean] as PropType<string | ByBreakpoint<string> | false>,
      default: false,
    },
    mobileBreakpoint: {
      type: [String, Boolean, Object] as PropType<string | boolean | object>,
      default: () => ({ fit: false, center: 'sm' }),
    },
    loadingType: { type: String, default: 'statusbar' },
  },
  computed: {
    innerWidth(): Length {
      return this.getMessageBoxConfigValue('width')
    },
    // Stays undefined when nothing is configured, because `Number(undefined)` would give NaN. A
    // configured '222' becomes 222, so the value has to be a plain number.
    innerMinHeight(): number | undefined {
      const height: Length | undefined = this.getMessageBoxConfigValue('minHeight')
      return height === undefined ? undefined : Number(height)
    },
    // False means a row. A string is taken as it is, and an object is looked up for the
    // breakpoint, with a row again when there is no manager or no fitting entry.
    innerFooterDirection(): string {
      const direction = this.footerDirection || 'row'
      if (typeof direction === 'string') return direction
      const breakpoints = findBreakpointManager(getAppProperties(this), this)
      return breakpoints?.getSuitableValue(direction) ?? 'row'
    },
  },
  methods: {
    getSidePadding(): number {
      const padding: number | ByBreakpoint<number> = this.getMessageBoxConfigValue('densePadding')
      if (typeof padding === 'number') return padding
      return findBreakpointManager(getAppProperties(this), this)?.getSuitableValue(padding) ?? 0
    },
    // In Vue this method replaces the one of the same name that it extends, so `ModalWindow`'s has
    // to be called by hand. Clearing the owner's reference keeps its next question from going to a
    // box that is gone.
    hideFromOwner(): boolean {
      const owner = this.owner as { messageBox?: unknown } | undefined
      if (owner?.messageBox) owner.messageBox = undefined
      return ModalWindow.methods?.hideFromOwner.call(this) ?? false
    },
    /** The arrows go from button to button. */
    onArrowKeydown(event: KeyboardEvent): void {
      if (!isLeftArrow(event) && !isRightArrow(event)) return
      const root: HTMLElement = this.$el
      const fields = 'input, textarea, select, [contenteditable]'
      // In a text field the arrows move the caret, so they must not take the focus away from the
      // password.
      if (event.target instanceof Element && event.target.matches(fields)) return
      const buttons = [...root.querySelectorAll<HTMLElement>('.button-region > .v-btn')]
      const current = buttons.indexOf(document.activeElement as HTMLElement)
      // Without a focused button `current` is -1, and either arrow goes to the first one. Of two
      // buttons, a step of 1 from index 1 gives 2, where there is none, and the focus stays.
      const next = current < 0 ? 0 : current + arrowStep(event, root)
      buttons[next]?.focus()
    },

    // A button without text isn't drawn. The other members are spread after `orliId`, so a record
    // that brings its own id replaces the one made here.
    renderButton(slot: ButtonSlot): VNode | undefined {
      const { text, ...button } = this.innerButtons[slot] ?? {}
      if (!text) return undefined
      const press = {
        leftCustom: this.onLeftCustomButton,
        cancel: this.onCancelButton,
        confirm: this.onConfirmButton,
      }[slot]
      // Apps rely on the other two having the same id.
      const id = partId(this, slot === 'confirm' ? 'fbar-commit' : 'fbar-cancel')
      return (
        <Button
          key={slot}
          activeFormItem={false}
          orliId={id}
          {...button}
          onClick={() => void press()}
        >
          {{ default: () => text }}
        </Button>
      )
    },
    // In a row the left button has a region of its own; in `column-reverse` it shares that of the
    // other two. Either way it comes first in the document, and the arrows follow that order.
    renderFooter() {
      const direction = this.innerFooterDirection
      const left = this.renderButton('leftCustom')
      return [
        direction === 'row' && left && (
          <div class={['default pull-left button-region', direction]}>{left}</div>
        ),
        <div class={['default pull-right button-region', direction]}>
          {direction === 'column-reverse' && left}
          {this.renderButton('cancel')}
          {this.renderButton('confirm')}
        </div>,
      ]
    },
    renderPassword() {
      const label = this.textOf('password') + this.textOf('pure_colon')
      const value = {
        modelValue: this.inputPassword,
        'onUpdate:modelValue': (next: unknown) => {
          this.inputPassword = String(next)
        },
      }
      const id = (role: string) => partId(this, `password-form${role}`)
      const field = () => (
        <Input type="password" inputAttrs={{ name: 'password' }} orliId={id('-input')} {...value} />
      )
      const item = () => (
        <FormItem class="password-form-item" label={label} orliId={id('-item')}>
          {{ default: field }}
        </FormItem>
      )
      return <Form orliId={id('')}>{{ default: item }}</Form>
    },
    renderMessage() {
      const { msg = '', useHtml, isHtmlContent } = this.opts
      const isMarkup = useHtml || isHtmlContent
      // Plain text goes in as `textContent`, so that tags in it are shown as they were typed;
      // markup passes through `sanitizeMarkup` before it becomes `innerHTML`.
      const content = isMarkup ? { innerHTML: sanitizeMarkup(msg) } : { textContent: msg }
      return msg && <div class="dialog-content" tabindex={0} {...content} />
    },
    // The `content` slot takes the place of the message and of the password field, whereas
    // `dialog-content` takes that of the message alone.
    renderContent() {
      const { $slots, opts } = this
      if ($slots.content) return $slots.content({ content: opts.msg, opts })
      return [
        $slots['dialog-content']?.() ?? this.renderMessage(),
        opts.type === 'password' && this.renderPassword(),
      ]
    },
    renderPanelBody() {
      const { $slots, opts } = this
      const { title = '', iconCls, type } = opts
      // The bar gets title and info from `currentProgress`; icon, message and the slots of the
      // body aren't drawn with it.
      if (type === 'progress') return <ProgressBar {...this.currentProgress} />
      const classes = {
        'has-icon': iconCls,
        'has-title': title,
        'is-password': type === 'password',
      }
      return (
        <div class={['message-box-body', classes]}>
          {iconCls && (
            <div class={['dialog-icon-wrapper', iconCls]}>
              <div class={['dialog-icon', iconCls]} />
            </div>
          )}
          {$slots.title?.({ title, opts }) ??
            (title && (
              <div class="dialog-title" tabindex={0}>
                {$slots['dialog-title']?.() ?? title}
              </div>
            ))}
          {this.renderContent()}
        </div>
      )
    },
    renderBox() {
      const { $slots, opts, innerButtons: buttons } = this
      // Whatever the panel emits here clears the whole status, with `loading` and the error text,
      // not just the flag of the bar.
      const hideStatus = { 'onUpdate:showStatusBar': this.clearStatus }
      return (
        <Panel
          class={['message-box', { 'is-password': opts.type === 'password' }]}
          loading={this.loading}
          loadingType={this.loadingType}
          showStatusBar={this.showStatusBar}
          statusBarState={this.statusBarState}
          errorText={this.errorText}
          orliId={partId(this, 'panel')}
          {...hideStatus}
        >
          {{
            body: this.renderPanelBody,
            fbar: () => $slots.footbar?.({ buttons, opts }) ?? this.renderFooter(),
          }}
        </Panel>
      )
    },
  },
  // The label falls back to the message, so that the dialog still has a name when the question has
  // no title.
  render() {
    return this.renderFrame({
      rootClass: 'v-message-box-window',
      bodyClass: ['message-box-wrapper', this.bodyCls],
      body: this.renderBox,
      role: 'alertdialog',
      label: this.currentTitle || this.opts.msg,
      focusLast: true,
      onKey: this.onArrowKeydown,
    })
  },
})
