import { Deferred } from '#common/waiting/deferred.ts'
import type { OfficeWorkerApi, ShowTop } from '#converter/api.ts'
import type { OfficeMessage, OfficeRequest } from '#converter/messages.ts'

/** Ticks without a message after which a worker counts as failed. At first it may be loading over a slow network. */
const ticksToStart = 20
/** The same once it has sent one: it reports every few seconds that it goes on. */
const ticksOfSilence = 4

interface PendingCall {
  readonly answer: Deferred<unknown>
  readonly showTop: ShowTop | undefined
}

/**
 * One worker that reads office files, and the calls it hasn't answered. Once it fails, is silent for
 * too long, or is ended, all of them fail, and so does every later one.
 */
export class ReaderThread {
  readonly #worker: Worker
  readonly #tick: number
  readonly #pending = new Map<number, PendingCall>()
  #lastId = 0
  #watch: ReturnType<typeof setInterval> | undefined
  #silentTicks = 0
  #hasSpoken = false
  #failure: string | undefined

  /** `tick` in ms */
  constructor(worker: Worker, tick: number) {
    this.#worker = worker
    this.#tick = tick
    worker.onmessage = ({ data }: MessageEvent<OfficeMessage>) => this.#hear(data)
    worker.onerror = event => {
      event.preventDefault()
      this.end(event.message || 'The reader of office files has failed.')
    }
    worker.onmessageerror = () => this.end('An answer about an office file was lost.')
  }

  get hasEnded(): boolean {
    return this.#failure !== undefined
  }

  /** A worker that hasn't started yet hears of nothing while the page is busy. */
  get isAwake(): boolean {
    return this.#hasSpoken && !this.hasEnded
  }

  /** Whether a call waits for its answer. */
  get isBusy(): boolean {
    return this.#pending.size > 0
  }

  call<Call extends keyof OfficeWorkerApi>(
    call: Call,
    args: Parameters<OfficeWorkerApi[Call]>,
    transfer: Transferable[] = [],
    showTop?: ShowTop,
  ): ReturnType<OfficeWorkerApi[Call]> {
    const answer = new Deferred<unknown>()
    if (this.#failure === undefined) {
      const id = ++this.#lastId
      this.#worker.postMessage({ id, call, args } satisfies OfficeRequest, transfer)
      this.#pending.set(id, { answer, showTop })
      this.#watch ??= setInterval(() => this.#countSilence(), this.#tick)
    } else {
      answer.reject(new Error(this.#failure))
    }
    return answer.promise as ReturnType<OfficeWorkerApi[Call]>
  }

  /** Waits until every call has its answer. A worker that needs longer than `limit` ms is ended. */
  async finish(limit: number): Promise<void> {
    const timer = setTimeout(() => this.end('The office file was closed.'), limit)
    await Promise.allSettled([...this.#pending.values()].map(({ answer }) => answer.promise))
    clearTimeout(timer)
  }

  end(reason: string): void {
    if (this.hasEnded) return
    this.#failure = reason
    this.#worker.terminate()
    this.#stopWatching()
    for (const { answer } of this.#pending.values()) answer.reject(new Error(reason))
    this.#pending.clear()
  }

  #hear(message: OfficeMessage): void {
    // An ended worker's last words may still be on their way.
    if (this.hasEnded) return
    this.#hasSpoken = true
    this.#silentTicks = 0
    if (message === 'working') return
    const pending = this.#pending.get(message.id)
    if ('top' in message) {
      pending?.showTop?.(message.top, message.kind, message.storage, message.pictures)
      return
    }
    this.#pending.delete(message.id)
    if (message.error === undefined) pending?.answer.resolve(message.answer)
    else pending?.answer.reject(new Error(message.error))
    if (this.#pending.size === 0) this.#stopWatching()
  }

  /** In ticks, because a phone that sleeps stops the worker, the page's timers, but not the clock. */
  #countSilence(): void {
    this.#silentTicks += 1
    const limit = this.#hasSpoken ? ticksOfSilence : ticksToStart
    if (this.#silentTicks >= limit) this.end('Reading an office file takes too long.')
  }

  #stopWatching(): void {
    clearInterval(this.#watch)
    this.#watch = undefined
    this.#silentTicks = 0
  }
}
