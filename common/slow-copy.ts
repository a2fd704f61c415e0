import { Deferred } from './deferred.ts'
import { runFor, runInSlices } from './run-in-slices.ts'

type Steps<Content> = Iterator<unknown, Content>

/** ms after which a person who has left the page may have copied something elsewhere. */
const timeToCopyElsewhere = 5000

/** ms that a copy may hold the page. What takes longer is finished in slices. */
const longestPause = 300

/** The content, or its steps from where they take too long for the event of a copy. */
export function beginCopy<Content>(steps: Steps<Content>): Content | Steps<Content> {
  return runFor(steps, longestPause) ?? steps
}

/** Has the browser let the promise go. */
class NotWantedError extends Error {
  override readonly name = 'NotWantedError'
  override readonly message = 'The clipboard has got something by now.'
}

/**
 * Finishes a copy that takes longer than the page may be held. Browsers take one only while its event lasts, or
 * as a promise, which is for the text alone. So the page asks for another event when all is there, and lets the
 * promise go where it gets one.
 */
export class SlowCopy<Content extends { readonly text: string }> {
  /** Resolved when the copy that runs isn't wanted any more. */
  #running: Deferred<null> | null = null
  #finished: Content | null = null

  /** Whether an event is wanted for what is finished. */
  isFinished(): boolean {
    return this.#finished !== null
  }

  /** Gives what is finished, once. */
  take(): Content | null {
    const finished = this.#finished
    this.#finished = null
    return finished
  }

  /** Something else is copied, or nobody is there any more who could. */
  cancel(): void {
    this.#running?.resolve(null)
    this.#running = null
  }

  /** The steps may still have to wait for what is copied. */
  async finish(steps: Steps<Content> | Promise<Steps<Content>>): Promise<void> {
    const text = this.#finish(steps)
    try {
      await navigator.clipboard.write([new ClipboardItem({ 'text/plain': text })])
    } catch (error) {
      // The page may have no clipboard but by events, and the promise is mostly let go.
      const reason = await text.then(
        () => error,
        failure => failure,
      )
      if (!(reason instanceof NotWantedError)) console.warn('The copy failed.', reason)
    }
  }

  /** Fails where the text isn't wanted any more. */
  async #finish(steps: Steps<Content> | Promise<Steps<Content>>): Promise<Blob> {
    const running = new Deferred<null>()
    this.#running = running
    // No page is told what is copied elsewhere, and that must not be lost.
    const leave = () =>
      setTimeout(() => this.#running === running && this.cancel(), timeToCopyElsewhere)
    addEventListener('blur', leave)
    const content = await this.#run(steps, running).finally(() =>
      removeEventListener('blur', leave),
    )
    if (!content) throw new NotWantedError()
    this.#running = null
    this.#finished = content
    document.execCommand('copy')
    if (this.take() === null) throw new NotWantedError()
    return new Blob([content.text], { type: 'text/plain' })
  }

  /** Null where it is cancelled. */
  async #run(
    steps: Steps<Content> | Promise<Steps<Content>>,
    running: Deferred<null>,
  ): Promise<Content | null | undefined> {
    const begun = await Promise.race([steps, running.promise])
    return begun && (await runInSlices(begun, () => this.#running === running))
  }
}
