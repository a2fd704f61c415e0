import type { ManagedWindow } from '../manager/managed-window.ts'
import type { MessageButtons, MessageRecord } from './message-record.ts'

type Question = (
  title?: string,
  msg?: string,
  buttons?: MessageButtons,
  options?: MessageRecord,
) => Promise<unknown>

/**
 * The message box of a window or of the window manager. Answers are "confirm", "cancel" and "leftCustom",
 * or what a button's hook gives.
 */
export interface MessageBox extends ManagedWindow {
  readonly alert: Question
  readonly confirm: Question
  readonly confirmDelete: Question
  /** "save", "dont_save" or "cancel" */
  readonly confirmLostChange: Question
}
