import { defineComponent, nextTick, type PropType } from 'vue'
import { isRecord } from '#common/is-record.ts'
import { deprecate } from '#kit/core/console.ts'
import { ModalWindow } from '../modal/modal-window.tsx'
import {
  followLostChange,
  type LostChangeHandlers,
  reportMisuse,
  type ScopedCallback,
} from './lost-change-callbacks.ts'
import {
  buttonsOfKind,
  type MessageButtons,
  type MessageKind,
  type MessageProgress,
  type MessageRecord,
  mergeButtons,
  progressOf,
  usualButtons,
} from './message-record.ts'

/**
 * A window that asks something, says something, or shows how far something is. It holds what to show:
 * `AnsweringWindow` adds what the buttons do, and `MessageBoxWindow` draws it all.
 */
export const AskingWindow = defineComponent({
  extends: ModalWindow,
  props: {
    /** Changes the buttons of all messages, such as their texts. */
    buttons: { type: Object as PropType<MessageButtons>, default: () => ({}) },
  },
  data: () => ({
    opts: {} as MessageRecord,
    innerButtons: {} as MessageButtons,
    currentProgress: {} as MessageProgress,
    /** Answers the question that was asked last. */
    answer: undefined as ((answer: unknown) => void) | undefined,
  }),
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
    showMessage(record: MessageRecord): void {
      if (record.isHtmlContent) deprecate('isHtmlContent', 'useHtml', this)
      this.opts = record
      this.innerButtons = mergeButtons(usualButtons(this.textOf), this.buttons, record.buttons)
      this.currentTitle = record.title
      this.currentProgress = record.progress ?? {}
      if (record.width) this.takeWidth(record.width)
      if (record.height) this.takeHeight(record.height)
    },
    /**
     * Shows the record with the buttons of its kind, which those of the box and then those of the record
     * change. Members of `options` replace those of the record.
     */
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
      // A box that only waits stays where the question before it was.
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
    /** Answers with "save", "dont_save" or "cancel", unless a button's hook gives something else. */
    async confirmLostChange(
      title = '',
      msg = '',
      buttons?: MessageButtons,
      options?: MessageRecord,
    ): Promise<unknown> {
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
      const progress = progressOf({ title, percent, info, percentText })
      return this.ask('progress', { title, type: 'progress', progress, buttons }, options)
    },
    /** Changes the progress that the box shows. The answer still goes to whoever has called `progress`. */
    updateProgress(
      title?: string,
      percent?: number | string,
      info?: string,
      percentText?: string,
      buttons?: MessageButtons,
      options?: MessageRecord,
    ): void {
      const progress = progressOf({ title, percent, info, percentText })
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
  },
})
