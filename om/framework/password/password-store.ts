import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import '#om/shell/stores/pinia.ts'

export interface PasswordDialogConfig {
  /** stands above the field */
  readonly labelText: string
  /** Gives whether the password opens the file. */
  readonly validator: (password: string) => Promise<boolean>
  readonly onClose: () => void
  /** whether there is a close button; none by default */
  readonly showClose?: boolean
}

/** Where a type's handler asks for a password, and its item view finds what to ask. */
export interface PasswordDialogStore {
  /** null while no dialog is shown */
  readonly config: PasswordDialogConfig | null
  showPasswordDialog(config: PasswordDialogConfig): void
  hidePasswordDialog(): void
}

export function createPasswordDialogStore(name: string): () => PasswordDialogStore {
  return defineStore(name, () => {
    const config = shallowRef<PasswordDialogConfig | null>(null)

    const showPasswordDialog = (newConfig: PasswordDialogConfig): void => {
      config.value = newConfig
    }
    const hidePasswordDialog = (): void => {
      config.value = null
    }
    return { config, showPasswordDialog, hidePasswordDialog }
  })
}
