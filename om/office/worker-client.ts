import { Deferred } from '#common/deferred.ts'
import type { OfficeWorkerApi } from '#converter/api.ts'
import type { OfficeRequest, OfficeResponse } from '#converter/messages.ts'

/**
 * Calls into a worker that reads office files. The worker starts with the first call. When it fails,
 * or says nothing for too long, all pending calls fail; the next call starts a new one, which knows
 * nothing of earlier files.
 */
export class OfficeWorkerClient implements OfficeWorkerApi {
  readonly #start: () => Worker
  readonly #tick: number
  readonly #pending = new Map<number, Deferred<unknown>>()
  #worker: Worker | null = null
  #lastId = 0
  #watch: ReturnType<typeof setInterval> | undefined
  #silentTicks = 0

  /** `tick` in ms; a worker that is silent for twenty of them has failed. */
  constructor(start: () => Worker, tick = 5000) {
    this.#start = start
    this.#tick = tick
  }

  /** Has the worker load while a file is still on its way. */
  start(): void {
    this.#worker ??= this.#startWorker()
  }

  /** Takes the bytes away from the page. */
  async writeFile(path: string, bytes: Uint8Array): Promise<void> {
    await this.#call('writeFile', [path, bytes], [bytes.buffer])
  }

  async unlinkFile(path: string): Promise<void> {
    // A worker that isn't there has nothing to forget; the same below.
    if (this.#worker) await this.#call('unlinkFile', [path])
  }

  parse(...args: Parameters<OfficeWorkerApi['parse']>): ReturnType<OfficeWorkerApi['parse']> {
    return this.#call('parse', args)
  }

  checkEncrypt(...args: Parameters<OfficeWorkerApi['checkEncrypt']>): Promise<boolean> {
    return this.#call('checkEncrypt', args)
  }

  getImageURL(storage: string, name: string): Promise<string | undefined> {
    return this.#call('getImageURL', [storage, name])
  }

  async cleanImages(storage: string): Promise<void> {
    if (this.#worker) await this.#call('cleanImages', [storage])
  }

  #call<Call extends keyof OfficeWorkerApi>(
    call: Call,
    args: Parameters<OfficeWorkerApi[Call]>,
    transfer: Transferable[] = [],
  ): ReturnType<OfficeWorkerApi[Call]> {
    this.start()
    const id = ++this.#lastId
    const answer = new Deferred<unknown>()
    this.#worker!.postMessage({ id, call, args } satisfies OfficeRequest, transfer)
    this.#pending.set(id, answer)
    this.#watch ??= setInterval(() => this.#countSilence(), this.#tick)
    return answer.promise as ReturnType<OfficeWorkerApi[Call]>
  }

  #startWorker(): Worker {
    const worker = this.#start()
    worker.onmessage = ({ data }: MessageEvent<OfficeResponse>) => this.#settle(data)
    worker.onerror = event => {
      event.preventDefault()
      // An ended worker may still report what it failed at before.
      if (worker !== this.#worker) return
      this.#fail(event.message || 'The reader of office files has failed.')
    }
    worker.onmessageerror = () => this.#fail('An answer about an office file was lost.')
    return worker
  }

  #settle({ id, answer, error }: OfficeResponse): void {
    const pending = this.#pending.get(id)
    this.#pending.delete(id)
    if (error === undefined) pending?.resolve(answer)
    else pending?.reject(new Error(error))
    this.#silentTicks = 0
    if (this.#pending.size === 0) this.#stopWatching()
  }

  /** In ticks, because a phone that sleeps stops the worker, the page's timers, but not the clock. */
  #countSilence(): void {
    this.#silentTicks += 1
    if (this.#silentTicks >= 20) this.#fail('Reading an office file takes too long.')
  }

  #fail(reason: string): void {
    this.#worker?.terminate()
    this.#worker = null
    this.#stopWatching()
    const failed = [...this.#pending.values()]
    this.#pending.clear()
    for (const answer of failed) answer.reject(new Error(reason))
  }

  #stopWatching(): void {
    clearInterval(this.#watch)
    this.#watch = undefined
    this.#silentTicks = 0
  }
}

/** Shared by all office files of the page. */
export const officeWorker = new OfficeWorkerClient(
  () => new Worker(new URL('../../converter/worker.ts', import.meta.url), { type: 'module' }),
)
