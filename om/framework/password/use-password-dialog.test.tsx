import { expect, it, vi } from 'vitest'
import { createApp, defineComponent, shallowRef } from 'vue'
import { createEventBus, eventBusKey } from '#om/shell/viewer/event-bus.ts'
import { createPasswordDialogStore } from './password-store.ts'
import { type PasswordDialogInstance, usePasswordDialog } from './use-password-dialog.ts'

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
  await vi.waitFor(() => expect(log).toEqual(['field']))
  dialog.value = null
  await vi.waitFor(() => expect(log).toEqual(['field', 'viewer']))
})
