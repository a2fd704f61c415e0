/*
 * Exercises the binding between a password store and its dialog where timing matters: a second
 * request during a pending check, and a dialog that comes and goes. One test reads the returned
 * state, the other logs who gets the focus.
 */
import { expect, it, vi } from 'vitest'
import { createApp, defineComponent, shallowRef } from 'vue'
import { createEventBus, eventBusKey } from '#om/shell/viewer/event-bus.ts'
import { createPasswordDialogStore } from './password-store.ts'
import { type PasswordDialogInstance, usePasswordDialog } from './use-password-dialog.ts'

it('asks for the password of the next file while that of the last one is still being tried', async () => {
  const store = createPasswordDialogStore('test-password-left')()
  const bound = createApp({}).runWithContext(() => usePasswordDialog(store, shallowRef(null)))
  const config = { labelText: '', onClose() {}, validator: () => new Promise<boolean>(() => {}) }
  store.showPasswordDialog(config)
  void bound.handleValidate('a')
  expect(bound.loading).toBe(true)
  // The spread makes a new object. `loading` compares configs by identity, so equal fields don't
  // count as the one being tried.
  store.showPasswordDialog({ ...config })
  expect(bound.loading).toBe(false)
})

it('gives the keys back to the viewer when the dialog goes', async () => {
  const useStore = createPasswordDialogStore('test-password-focus')
  const dialog = shallowRef<PasswordDialogInstance | null>(null)
  const bus = createEventBus()
  const log: string[] = []
  bus.on('focus', () => log.push('viewer'))
  const View = defineComponent({
    setup() {
      usePasswordDialog(useStore(), dialog)
      return () => null
    },
  })
  createApp(View).provide(eventBusKey, bus).mount(document.createElement('div'))

  dialog.value = { focus: () => log.push('field'), setInvalid() {} }
  // The watcher runs after a flush. Without this wait, setting null again would leave it no change
  // to see.
  await vi.waitFor(() => expect(log).toEqual(['field']))
  dialog.value = null
  await vi.waitFor(() => expect(log).toEqual(['field', 'viewer']))
})
