import { defineComponent, type PropType } from 'vue'
import { getORLI } from '#kit/services/host/host-desktop.ts'
import { requestWebAPI, WebApiError } from '#kit/services/host/web-api.ts'
import { AskingWindow } from './asking-window.ts'
import type { ButtonSlot } from './message-record.ts'

/**
 * Called before a button does what it does by itself. False refuses that. Any other value that the hook
 * gives answers the question instead, and the box stays open.
 */
const buttonHook = { type: Function as PropType<() => unknown>, default: undefined }

/** An `AskingWindow` whose buttons answer the question. */
export const AnsweringWindow = defineComponent({
  extends: AskingWindow,
  props: {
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
  methods: {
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
        const { answer } = this
        if (this.opts.type === 'password' && !(await this.checkPassword())) return
        // The box may ask something else by now, which the password doesn't answer.
        if (answer !== this.answer) return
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
  },
})
