import { shallowRef, type VNode, watch } from 'vue'
import { loadPatiently } from '#common/waiting/load-patiently.ts'
import type { PasswordDialogConfig, PasswordDialogStore } from './password-store.ts'
import { type PasswordDialogInstance, usePasswordDialog } from './use-password-dialog.ts'

type PasswordDialog = typeof import('./password-dialog.tsx')['OMPasswordDialog']

/** Gives what draws the question for a file's password, as long as one is needed. */
export function usePasswordQuestion(store: PasswordDialogStore): () => VNode | null {
  const Dialog = shallowRef<PasswordDialog>()
  const dialog = shallowRef<PasswordDialogInstance | null>(null)
  const password = usePasswordDialog(store, dialog)

  // Few files ask for a password, and the dialog brings the kit's forms along.
  const loadDialog = async (config: PasswordDialogConfig | null): Promise<void> => {
    if (!config || Dialog.value) return
    try {
      const { OMPasswordDialog } = await loadPatiently(() => import('./password-dialog.tsx'))
      Dialog.value = OMPasswordDialog
    } catch (error) {
      console.error("The file stays locked: the question for its password can't be loaded.", error)
      config.onClose()
    }
  }
  watch(() => store.config, loadDialog, { immediate: true })

  return () =>
    password.show && Dialog.value ? (
      <Dialog.value
        ref={dialog}
        showClose={password.showClose}
        labelText={password.labelText}
        loading={password.loading}
        onClose={password.handleClose}
        onSubmit={password.handleValidate}
      />
    ) : null
}
