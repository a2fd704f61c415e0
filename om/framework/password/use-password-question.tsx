import { defineAsyncComponent, shallowRef, type VNode } from 'vue'
import type { PasswordDialogStore } from './password-store.ts'
import { type PasswordDialogInstance, usePasswordDialog } from './use-password-dialog.ts'

// Few files ask for a password, and the dialog brings the kit's forms along.
const OMPasswordDialog = defineAsyncComponent(
  async () => (await import('./password-dialog.tsx')).OMPasswordDialog,
)

/** Gives what draws the question for a file's password, as long as one is needed. */
export function usePasswordQuestion(store: PasswordDialogStore): () => VNode | null {
  const dialog = shallowRef<PasswordDialogInstance | null>(null)
  const password = usePasswordDialog(store, dialog)
  return () =>
    password.show ? (
      <OMPasswordDialog
        ref={dialog}
        showClose={password.showClose}
        labelText={password.labelText}
        loading={password.loading}
        onClose={password.handleClose}
        onSubmit={password.handleValidate}
      />
    ) : null
}
