import type { ManagedWindow } from '../manager/managed-window.ts'

/** A page that may hold changes which aren't saved. Each answer of false refuses. */
export interface GuardedModule {
  canLeave?(): unknown
  confirmSave?(): unknown
  confirmDontSave?(): unknown
  /** Asks in place of the usual question when the window closes. */
  readonly customLeaveLostChangeDialog?: () => unknown
}

interface LostChangeBox extends ManagedWindow {
  /** "save", "dont_save" or "cancel" */
  confirmLostChange?(): Promise<unknown>
}

/** Asks whether to save first. True: the person may go on. */
export async function askLostChange(
  box: LostChangeBox | undefined,
  module: GuardedModule | undefined,
): Promise<boolean> {
  const answer = await box?.confirmLostChange?.()
  if (answer === 'save') return (await module?.confirmSave?.()) !== false
  if (answer === 'dont_save') return (await module?.confirmDontSave?.()) !== false
  return false
}
