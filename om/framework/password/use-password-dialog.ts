import { computed, inject, nextTick, type Ref, reactive, shallowRef, watch } from 'vue'
import { eventBusKey } from '#om/shell/viewer/event-bus.ts'
import type { PasswordDialogConfig, PasswordDialogStore } from './password-store.ts'

/** What the password dialog exposes. */
export interface PasswordDialogInstance {
  focus(): void
  setInvalid(): void
}

/** Binds the dialog in an item view to the type's password store. */
export function usePasswordDialog(
  store: PasswordDialogStore,
  dialog: Readonly<Ref<PasswordDialogInstance | null>>,
) {
  const eventBus = inject(eventBusKey, null)
  /** whose password is being tried: a file that is left meanwhile mustn't keep the next one's dialog waiting */
  const tried = shallowRef<PasswordDialogConfig | null>(null)
  // The field takes the focus along when it goes, and the viewer would hear no more keys.
  watch(dialog, shown => (shown ? shown.focus() : eventBus?.emit('focus')), { flush: 'post' })

  const handleValidate = async (password: string): Promise<void> => {
    const { config } = store
    if (!config) return
    tried.value = config
    const isOpen = await config.validator(password).catch(() => false)
    if (tried.value === config) tried.value = null
    await nextTick()
    // By now the store may ask for the password of another file.
    if (config !== store.config) return
    if (isOpen) store.hidePasswordDialog()
    else dialog.value?.setInvalid()
  }

  return reactive({
    show: computed(() => store.config !== null),
    showClose: computed(() => store.config?.showClose ?? false),
    labelText: computed(() => store.config?.labelText ?? ''),
    loading: computed(() => store.config !== null && store.config === tried.value),
    handleValidate,
    handleClose: () => store.config?.onClose(),
  })
}
