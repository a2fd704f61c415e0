import { escapeHtmlText } from '../markup/html-escape.ts'
import { Deferred } from '../waiting/deferred.ts'
import { runFor, runInSlices } from '../waiting/run-in-slices.ts'

type Steps<Content> = Iterator<unknown, Content>
/** Some have to wait for what is copied, before they begin or in between. */
type SlowSteps<Content> = Steps<Content> | AsyncIterator<unknown, Content> | Promise<Steps<Content>>

/** ms after which a person who has left the page may have copied something elsewhere. */
const timeToCopyElsewhere = 5000

/** ms that a copy may hold the page. What takes longer is finished in slices. */
const longestPause = 300

/**
 * The content. Where it takes too long for the event of a copy, the steps that are left, for `SlowCopy.finish`. Only the content
 * has a `text`.
 */
export function beginCopy<Content>(steps: Steps<Content>): Content | Steps<Content> {
  return runFor(steps, longestPause) ?? steps
}

/** Rejects the promise that the browser got, so that it copies nothing. */
class NotWantedError extends Error {
  override readonly name = 'NotWantedError'
  override readonly message = 'The clipboard has got something by now.'
}

interface CopiedText {
  readonly text: string
  readonly html?: string | undefined
}

/**
 * Finishes a copy that takes longer than the page may be held. Browsers let a page write to the clipboard only while the
 * event of a copy lasts, or by a promise, which can hold text and markup alone. So the browser gets a promise at once. When
 * the content is there, the page causes another event (`execCommand`): if the browser allows that, the event takes the
 * content, and the promise is broken.
 */
export class SlowCopy<Content extends CopiedText> {
  /** Resolved when the copy that runs isn't wanted any more. */
  #running: Deferred<null> | null = null
  #finished: Content | null = null

  isRunning(): boolean {
    return this.#running !== null
  }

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

  /**
   * A promise has to say at once whether there will be markup; where there is none in the end, it is made of the text.
   */
  async finish(steps: SlowSteps<Content>, hasMarkup = false): Promise<void> {
    const content = this.#complete(steps)
    const promise = (type: string, write: (content: Content) => string) => {
      const blob = content.then(copied => new Blob([write(copied)], { type }))
      // A browser that refuses the copy never looks at the promise. What has failed is told below.
      blob.catch(() => {})
      return blob
    }
    try {
      await navigator.clipboard.write([
        new ClipboardItem({
          'text/plain': promise('text/plain', ({ text }) => text),
          ...(hasMarkup && { 'text/html': promise('text/html', markupOf) }),
        }),
      ])
    } catch (error) {
      // Mostly an event took the content instead, which ends the promise with a `NotWantedError`. That is no failure.
      const reason = await content.then(
        () => error,
        failure => failure,
      )
      if (!(reason instanceof NotWantedError)) console.warn('The copy failed.', reason)
    }
  }

  /** What the promise gives. Fails where that isn't wanted any more, as an event has taken the content or the copy was cancelled. */
  async #complete(steps: SlowSteps<Content>): Promise<Content> {
    this.cancel()
    const running = new Deferred<null>()
    this.#running = running
    // No page is told what is copied elsewhere, and that must not be lost.
    let leaving: ReturnType<typeof setTimeout> | undefined
    const comeBack = () => clearTimeout(leaving)
    const leave = () => {
      comeBack()
      leaving = setTimeout(() => this.#running === running && this.cancel(), timeToCopyElsewhere)
    }
    addEventListener('blur', leave)
    addEventListener('focus', comeBack)
    const content = await this.#run(steps, running).finally(() => {
      comeBack()
      removeEventListener('blur', leave)
      removeEventListener('focus', comeBack)
      if (this.#running === running) this.#running = null
    })
    if (!content) throw new NotWantedError()
    this.#finished = content
    // The page takes the content in the event that this causes, if the browser allows one by now.
    document.execCommand('copy')
    const isTaken = this.take() === null
    if (isTaken) throw new NotWantedError()
    return content
  }

  /** Null where it is cancelled. */
  async #run(steps: SlowSteps<Content>, running: Deferred<null>): Promise<Content | null> {
    const begun = await Promise.race([steps, running.promise])
    return begun && (await runInSlices(begun, () => this.#running === running))
  }
}

const markupOf = ({ html, text }: CopiedText): string =>
  html ?? `<div style="white-space: pre-wrap">${escapeHtmlText(text)}</div>`
