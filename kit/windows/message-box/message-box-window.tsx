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
import { getORLI } from '#kit/services/host/host-desktop.ts'
import { requestWebAPI, WebApiError } from '#kit/services/host/web-api.ts'
import { ModalWindow } from '../modal/modal-window.tsx'
import { AskingWindow } from './asking-window.ts'
import type { ButtonSlot } from './message-record.ts'
import './message-box-window.css'

type Length = number | string
type ByBreakpoint<Value> = Readonly<Record<string, Value>>

/**
 * Called before a button does what it does by itself. False refuses that. Any other value that the hook
 * gives answers the question instead, and the box stays open.
 */
const buttonHook = { type: Function as PropType<() => unknown>, default: undefined }

/** The box of an `AskingWindow`: its text or progress, its buttons, and the field for a password. */
export const MessageBoxWindow = defineComponent({
  name: 'MessageBoxWindow',
  extends: AskingWindow,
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
    doConfirm: buttonHook,
    doCancel: buttonHook,
    doLeftCustom: buttonHook,
  },
  data: () => ({
    /** Those whose press is still being handled */
    askingButtons: new Set<ButtonSlot>(),
    inputPassword: '',
    showStatusBar: false,
    statusBarState: 'loading',
    loading: false,
    errorText: undefined as string | undefined,
  }),
  computed: {
    innerWidth(): Length {
      return this.getMessageBoxConfigValue('width')
    },
    innerMinHeight(): number | undefined {
      const height: Length | undefined = this.getMessageBoxConfigValue('minHeight')
      return height === undefined ? undefined : Number(height)
    },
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
      return getAppProperties(this).$breakpointManager?.getSuitableValue(padding) ?? 0
    },

    /** True when the button may do what it does by itself. */
    async hookAllows(hook: (() => unknown) | undefined): Promise<boolean> {
      const result = await hook?.()
      if (result === undefined || result === null) return true
      if (result !== false) this.answer?.(result)
      return false
    },
    /** Ignores a second press while the first is still being handled. */
    async press(slot: ButtonSlot, act: () => Promise<void>): Promise<void> {
      if (this.askingButtons.has(slot)) return
      this.askingButtons.add(slot)
      try {
        await act()
      } finally {
        this.askingButtons.delete(slot)
      }
    },
    onConfirmButton(): Promise<void> {
      return this.press('confirm', async () => {
        if (!(await this.hookAllows(this.doConfirm))) return
        if (this.opts.type === 'password' && !(await this.checkPassword())) return
        await this.onClose()
        this.answer?.('confirm')
      })
    },
    onCancelButton(): Promise<void> {
      return this.press('cancel', async () => {
        if (!(await this.hookAllows(this.doCancel))) return
        await this.onClose()
        this.answer?.('cancel')
      })
    },
    /** Unlike the other two, it leaves the box open: whoever has asked closes it. */
    onLeftCustomButton(): Promise<void> {
      return this.press('leftCustom', async () => {
        if (await this.hookAllows(this.doLeftCustom)) this.answer?.('leftCustom')
      })
    },
    onEsc(event: KeyboardEvent): false | undefined {
      if (!this.closeByEscKey) return false
      event.stopPropagation()
      event.preventDefault()
      void this.onCancelButton()
      return undefined
    },
    async checkPassword(): Promise<boolean> {
      this.setStatus('loading')
      try {
        await requestWebAPI({
          api: 'ORLI.Core.User.PasswordConfirm',
          method: 'auth',
          version: 1,
          encryption: ['password'],
          params: { password: this.inputPassword },
        })
        this.setStatus('clear')
        return true
      } catch (error) {
        const code = error instanceof WebApiError ? error.code : undefined
        const texts = new Map(Object.entries(getORLI()?.API?.Errors?.core ?? {}))
        this.setStatus('error', texts.get(String(code)))
        return false
      }
    },
    /**
     * Takes "loading", "error" with its text, or "clear". Other windows take an opacity in its place, which
     * changes nothing here.
     */
    setStatus(state: string | number = 'loading', text?: string): void {
      if (state !== 'loading' && state !== 'error' && state !== 'clear') return
      this.loading = state === 'loading'
      this.showStatusBar = state !== 'clear'
      this.statusBarState = this.loading ? 'loading' : 'error'
      this.errorText = text
    },
    clearStatus(): void {
      this.setStatus('clear')
    },
    setStatusBusy(): void {
      this.setStatus('loading')
    },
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
      if (event.target instanceof Element && event.target.matches(fields)) return
      const buttons = [...root.querySelectorAll<HTMLElement>('.button-region > .v-btn')]
      const current = buttons.indexOf(document.activeElement as HTMLElement)
      const next = current < 0 ? 0 : current + arrowStep(event, root)
      buttons[next]?.focus()
    },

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
      const content = isMarkup ? { innerHTML: sanitizeMarkup(msg) } : { textContent: msg }
      return msg && <div class="dialog-content" tabindex={0} {...content} />
    },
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
