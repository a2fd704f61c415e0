import { defineComponent, nextTick, type PropType, type VNode } from 'vue'
import { isRecord } from '#common/is-record.ts'
import { Panel } from '#kit/controls/panel/panel.tsx'
import { Input } from '#kit/controls/text-field/text-field.tsx'
import { Button } from '#kit/core/button/button.tsx'
import { useConfigConsumer } from '#kit/core/config.ts'
import { deprecate } from '#kit/core/console.ts'
import { partId } from '#kit/core/directives/orli-id.ts'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { isLeftArrow, isRightArrow } from '#kit/core/dom/keys.ts'
import { getAppProperties } from '#kit/core/plugin.ts'
import { sanitizeMarkup } from '#kit/core/text/sanitize-markup.ts'
import { Form } from '#kit/forms/form/form.tsx'
import { FormItem } from '#kit/forms/form/form-item.tsx'
import { ProgressBar } from '#kit/panels/progress-bar/progress-bar.tsx'
import { findBreakpointManager } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { getORLI } from '#kit/services/host/host-desktop.ts'
import { requestWebAPI, WebApiError } from '#kit/services/host/web-api.ts'
import { ModalWindow } from '../modal/modal-window.tsx'
import type { LostChangeAnswer } from '../pages/leave-guard.ts'
import {
  followLostChange,
  type LostChangeHandlers,
  reportMisuse,
  type ScopedCallback,
} from './lost-change-callbacks.ts'
import {
  type ButtonSlot,
  buttonsOfKind,
  type MessageButtons,
  type MessageKind,
  type MessageProgress,
  type MessageRecord,
  mergeButtons,
  progressOf,
  usualButtons,
} from './message-record.ts'
import './message-box-window.css'

type Length = number | string
type ByBreakpoint<Value> = Readonly<Record<string, Value>>

/** False: nothing more happens. Another value answers the question, and the box stays. */
const buttonHook = { type: Function as PropType<() => unknown>, default: undefined }

/** Asks something, says something, or shows how far something is. */
export const MessageBoxWindow = defineComponent({
  name: 'MessageBoxWindow',
  extends: ModalWindow,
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
    /** Over those of every kind */
    buttons: { type: Object as PropType<MessageButtons>, default: () => ({}) },
  },
  data: () => ({
    opts: {} as MessageRecord,
    innerButtons: {} as MessageButtons,
    /** Whose hook is still to say what happens */
    askingButtons: new Set<ButtonSlot>(),
    currentProgress: {} as MessageProgress,
    inputPassword: '',
    showStatusBar: false,
    statusBarState: 'loading',
    loading: false,
    errorText: undefined as string | undefined,
    /** Answers the question that was asked last. */
    answer: undefined as ((answer: unknown) => void) | undefined,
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
  watch: {
    buttons: {
      deep: true,
      handler(buttons: MessageButtons) {
        this.innerButtons = mergeButtons(this.innerButtons, buttons)
      },
    },
  },
  created() {
    this.innerButtons = mergeButtons(usualButtons(this.textOf), this.buttons)
  },
  methods: {
    textOf(key: string): string {
      return this._i18n('common', key)
    },
    getSidePadding(): number {
      const padding: number | ByBreakpoint<number> = this.getMessageBoxConfigValue('densePadding')
      if (typeof padding === 'number') return padding
      return getAppProperties(this).$breakpointManager?.getSuitableValue(padding) ?? 0
    },

    showMessage(record: MessageRecord): void {
      if (record.isHtmlContent) deprecate('isHtmlContent', 'useHtml', this)
      this.opts = record
      this.innerButtons = mergeButtons(usualButtons(this.textOf), this.buttons, record.buttons)
      this.currentTitle = record.title
      this.currentProgress = record.progress ?? {}
      if (record.width) this.takeWidth(record.width)
      if (record.height) this.takeHeight(record.height)
    },
    /** A kind's own buttons, with those of the box and of the call over them */
    showKind(kind: MessageKind, record: MessageRecord, options: MessageRecord = {}): void {
      const ofKind = buttonsOfKind(kind, this.textOf)
      const buttons = mergeButtons(ofKind, this.buttons, record.buttons)
      this.showMessage({ ...record, buttons, ...options })
      void nextTick().then(this.regainFocus)
    },
    /** The button that had the focus may have gone with the last question. */
    regainFocus(): void {
      if (document.activeElement === document.body) this.focus()
    },
    /** Shows the message and gives the answer, unless another question comes first. */
    ask(kind: MessageKind, record: MessageRecord, options?: MessageRecord): Promise<unknown> {
      this.showKind(kind, record, options)
      if (kind !== 'wait') void nextTick().then(this.alignCenterToOwner)
      return new Promise(resolve => {
        this.answer = resolve
      })
    },
    alert(title?: string, msg?: string, buttons?: MessageButtons, options?: MessageRecord) {
      return this.ask('alert', { title, msg, buttons }, options)
    },
    confirm(title?: string, msg?: string, buttons?: MessageButtons, options?: MessageRecord) {
      return this.ask('confirm', { title, msg, buttons }, options)
    },
    confirmDelete(title?: string, msg?: string, buttons?: MessageButtons, options?: MessageRecord) {
      return this.ask('confirmDelete', { title, msg, buttons }, options)
    },
    async confirmLostChange(
      title = '',
      msg = '',
      buttons?: MessageButtons,
      options?: MessageRecord,
    ): Promise<LostChangeAnswer | unknown> {
      const text = msg || this.textOf('confirm_lostchange_without_save')
      const answer = await this.ask('confirmLostChange', { title, msg: text, buttons }, options)
      if (answer === 'confirm') return 'save'
      if (answer !== 'leftCustom') return answer
      await this.onClose()
      return 'dont_save'
    },
    /** `confirmLostChange` for callers that pass callbacks: one for every answer, or one each */
    async confirmLostChangePromise(
      handlers: ScopedCallback | LostChangeHandlers,
      scope?: unknown,
      before?: ScopedCallback,
      after?: ScopedCallback,
      afterCancel?: ScopedCallback,
    ): Promise<void> {
      if (typeof handlers !== 'function' && !isRecord(handlers as unknown)) {
        reportMisuse('func should be object(for promise) or function(for callback)')
        return
      }
      const own = typeof handlers === 'function' ? undefined : handlers.confirmText
      const msg = own || this.textOf('confirm_lostchange_without_save')
      const answer = await this.ask('confirmLostChange', { title: '', msg })
      if (answer === 'leftCustom') void this.onClose()
      if (typeof handlers === 'function') handlers.call(scope)
      else followLostChange(answer, handlers, { scope, before, after, afterCancel })
    },
    progress(
      title?: string,
      percent?: number | string,
      info?: string,
      percentText?: string,
      buttons?: MessageButtons,
      options?: MessageRecord,
    ) {
      const progress = progressOf(title, percent, info, percentText)
      return this.ask('progress', { title, type: 'progress', progress, buttons }, options)
    },
    /** As `progress`, in the box that shows; who has asked before gets the answer. */
    updateProgress(
      title?: string,
      percent?: number | string,
      info?: string,
      percentText?: string,
      buttons?: MessageButtons,
      options?: MessageRecord,
    ): void {
      const progress = progressOf(title, percent, info, percentText)
      this.showKind('progress', { title, type: 'progress', progress, buttons }, options)
    },
    wait(title?: string, info?: string, buttons?: MessageButtons, options?: MessageRecord) {
      const progress = { title, info, wait: true }
      return this.ask('wait', { title, type: 'progress', progress, buttons }, options)
    },
    password(title?: string, msg?: string, buttons?: MessageButtons, options?: MessageRecord) {
      const record: MessageRecord = {
        title: title ?? this.textOf('enter_password_to_continue'),
        msg: msg ?? this.textOf('enter_user_password'),
        type: 'password',
        buttons,
      }
      return this.ask('password', record, options)
    },

    /** True when the button may do what it does by itself. */
    async asksHook(hook: (() => unknown) | undefined): Promise<boolean> {
      const result = await hook?.()
      if (result === undefined || result === null) return true
      if (result !== false) this.answer?.(result)
      return false
    },
    /** A second press while the first is thought over changes nothing. */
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
        if (!(await this.asksHook(this.doConfirm))) return
        if (this.opts.type === 'password' && !(await this.checkPassword())) return
        await this.onClose()
        this.answer?.('confirm')
      })
    },
    onCancelButton(): Promise<void> {
      return this.press('cancel', async () => {
        if (!(await this.asksHook(this.doCancel))) return
        await this.onClose()
        this.answer?.('cancel')
      })
    },
    onLeftCustomButton(): Promise<void> {
      return this.press('leftCustom', async () => {
        if (await this.asksHook(this.doLeftCustom)) this.answer?.('leftCustom')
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
    /** "loading", "error" with its text, or "clear" */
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
      const isField = 'input, textarea, [contenteditable]'
      if (event.target instanceof Element && event.target.matches(isField)) return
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
      return msg && <div class="dialog-content" {...{ tabindex: 0 }} {...content} />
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
              <div class="dialog-title" {...{ tabindex: 0 }}>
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
