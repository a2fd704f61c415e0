import { getORLI } from '#kit/services/host/host-desktop.ts'

/** A callback of an older app: called with its scope as `this` */
export type ScopedCallback = (this: unknown) => unknown

/** What follows each answer to the question whether to save first */
export interface LostChangeHandlers {
  readonly save?: ScopedCallback
  readonly dontSave?: ScopedCallback
  readonly cancel?: ScopedCallback
  /** The question, in place of the usual one */
  readonly confirmText?: string
}

export interface LostChangeFollowUps {
  readonly scope?: unknown
  readonly before?: ScopedCallback
  /** After `save` or `dontSave` */
  readonly after?: ScopedCallback
  readonly afterCancel?: ScopedCallback
}

/** Calls what belongs to the answer of a lost-change question. */
export function followLostChange(
  answer: unknown,
  handlers: LostChangeHandlers,
  { scope, before, after, afterCancel }: LostChangeFollowUps,
): void {
  before?.call(scope)
  if (answer === 'confirm') void run(handlers.save, after, scope)
  if (answer === 'leftCustom') void run(handlers.dontSave, after, scope)
  if (answer === 'cancel') void run(handlers.cancel, afterCancel, scope)
}

async function run(
  handler: ScopedCallback | undefined,
  followUp: ScopedCallback | undefined,
  scope: unknown,
): Promise<void> {
  if (typeof handler !== 'function') {
    reportMisuse('Callback should be callable')
    return
  }
  // Not caught: only saving that has begun can fail, and what fails before is a mistake in the app.
  const result = handler.call(scope)
  try {
    await result
  } catch {
    // Saving has failed. The app itself has told the person so, and what follows a success is left out.
    return
  }
  followUp?.call(scope)
}

/** The host shows its developers what an app does wrong. */
export function reportMisuse(text: string): void {
  getORLI()?.Debug?.error?.(text)
}
