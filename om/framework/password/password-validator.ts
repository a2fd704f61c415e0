import { uuid } from '#kit/core/fresh-id.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { i18nText } from '#om/strings/lookup.ts'
import type { PasswordDialogConfig, PasswordDialogStore } from './password-store.ts'

/** Tries a password. Gives whether it opens the file. */
export type PasswordAttempt = (password: string) => Promise<boolean>

/** An item whose file may be locked. */
export interface LockableItem {
  /** Null when the file is open, or can't be read at all. Every attempt renews the answer. */
  needPassword(): Promise<PasswordAttempt | null>
}

/** Keeps a type's handler waiting until the file is open, and asks for its password if need be. */
export class PasswordValidator {
  protected readonly _usePasswordDialogStore: () => PasswordDialogStore
  protected _passwordValidator: PasswordAttempt | null = null

  /** Names the latest call of `_updateValidator`. An earlier one that is still waiting has lost its meaning. */
  protected _id: string | null = null

  constructor(usePasswordDialogStore: () => PasswordDialogStore) {
    this._usePasswordDialogStore = usePasswordDialogStore
  }

  /**
   * Gives whether the file is open: false when the user closes the dialog. True also when another file was opened
   * meanwhile, so callers check whether theirs is still shown.
   */
  async validatePassword(item: LockableItem): Promise<boolean> {
    if (!(await this._updateValidator(item))) return true
    const dialog = this._usePasswordDialogStore()
    const view = useViewStore()
    view.hideLoadingSpinner()
    return new Promise(resolve => {
      const finish = (isOpen: boolean): void => {
        // By now the view may belong to another file.
        if (dialog.config === config) {
          dialog.hidePasswordDialog()
          view.showLoadingSpinner()
        }
        resolve(isOpen)
      }
      const config: PasswordDialogConfig = {
        labelText: i18nText('password', 'message_view'),
        validator: async password => {
          const isOpen = await this._validatePassword(item, password)
          if (isOpen) finish(true)
          return isOpen
        },
        onClose: () => finish(false),
      }
      dialog.showPasswordDialog(config)
    })
  }

  /** The file has been left. If its question was still open, `validatePassword` may never answer. */
  switchStateIdle(): void {
    this._usePasswordDialogStore().hidePasswordDialog()
    this._passwordValidator = null
    this._id = null
  }

  /** Tries one password of those that people type into the dialog. Gives whether that may close. */
  protected async _validatePassword(item: LockableItem, password: string): Promise<boolean> {
    const { _passwordValidator: attempt, _id: id } = this
    // The file was left, or there is nothing to try any more.
    if (!attempt || !id) return true
    const isOpen = await attempt(password)
    // The user may have gone on to another file, whose own update must not be overtaken.
    if (id === this._id) await this._updateValidator(item)
    return isOpen
  }

  /** Asks the item anew how to try a password. Null if it needs none, and if a later call has overtaken this one. */
  protected async _updateValidator(item: LockableItem): Promise<PasswordAttempt | null> {
    const id = uuid()
    this._id = id
    const attempt = await item.needPassword()
    if (id !== this._id) return null
    this._passwordValidator = attempt
    return attempt
  }
}
