import type { OfficeKind } from '#common/files/office-endings.ts'
import type { OfficeParseResult, OfficeWorkerApi, PagesInView, ShowTop } from '#converter/api.ts'
import { ReaderThread } from './reader-thread.ts'

/** ms that a worker may go on with a file that was closed */
const closingTime = 1000

/**
 * Calls into the workers that read office files. Every open file has a worker to itself, so that one
 * that hangs or fails costs no other file anything. The worker of a closed file serves the next one,
 * unless it is still busy.
 */
export class OfficeWorkerClient implements Omit<OfficeWorkerApi, 'prepare'> {
  readonly #createWorker: (extension: string) => Worker
  readonly #tick: number
  /** by the path of the file in it, and by the storage of its pictures */
  readonly #threads = new Map<string, ReaderThread>()
  /** has no file */
  #spare: ReaderThread | null = null

  /**
   * `createWorker` is told the ending of the worker's first file, "" where it isn't known. `tick` is the time in ms by
   * which a worker's silence is counted.
   */
  constructor(createWorker: (extension: string) => Worker, tick = 5000) {
    this.#createWorker = createWorker
    this.#tick = tick
  }

  /** Has a worker load, with what reads files of that ending, while the file is still on its way. */
  start(extension: string): void {
    // A new worker begins before this call reaches it; one that had another file needs it.
    this.#spareThread(extension)
      .call('prepare', [extension])
      .catch(() => {
        // Reading the file asks for the same, and tells of a failure.
      })
  }

  /** Has the worker that waits for the next file read a small one, so that reading that file goes faster. */
  rehearse(kind: OfficeKind): Promise<Blob | null> {
    return this.#spareThread().call('rehearse', [kind])
  }

  /** Opens the file: takes its bytes away from the page. */
  async writeFile(path: string, bytes: Uint8Array): Promise<void> {
    await this.#threadOf(path).call('writeFile', [path, bytes], [bytes.buffer])
  }

  /** Whether the worker of the next file has started, and can fetch it as soon as the page itself. */
  get canFetch(): boolean {
    return this.#spare?.isAwake ?? false
  }

  /** Opens a file that never passes through the page, which may be busy. */
  fetchFile(...args: Parameters<OfficeWorkerApi['fetchFile']>): Promise<Blob | null> {
    return this.#threadOf(args[0]).call('fetchFile', args)
  }

  /** Closes the file. */
  async unlinkFile(path: string): Promise<void> {
    await this.#close(path, thread => thread.call('unlinkFile', [path]))
  }

  /** A file that gives nothing stays open: it may need a password. */
  async parse(
    extension: string,
    path: string,
    password: string,
    showTop?: ShowTop,
  ): Promise<OfficeParseResult | null> {
    const thread = this.#threadOf(path)
    const result = await thread.call(
      'parse',
      [extension, path, password],
      [],
      (top, kind, storage, pictures) => {
        if (storage !== undefined && this.#threads.get(path) === thread) {
          this.#threads.set(storage, thread)
        }
        showTop?.(top, kind, storage, pictures)
      },
    )
    // It may have been closed meanwhile.
    if (!result || this.#threads.get(path) !== thread) return result
    if (result.storage !== undefined) this.#threads.set(result.storage, thread)
    else await this.unlinkFile(path)
    return result
  }

  async readNext(path: string, inView: PagesInView): Promise<void> {
    await this.#threads.get(path)?.call('readNext', [path, inView])
  }

  checkEncrypt(...args: Parameters<OfficeWorkerApi['checkEncrypt']>): Promise<boolean> {
    return this.#threadOf(args[1]).call('checkEncrypt', args)
  }

  async getImageURL(storage: string, name: string): Promise<string | undefined> {
    return this.#threads.get(storage)?.call('getImageURL', [storage, name])
  }

  async getImage(storage: string, name: string): Promise<Blob | undefined> {
    return this.#threads.get(storage)?.call('getImage', [storage, name])
  }

  /** Closes the file that the pictures belong to. */
  async cleanImages(storage: string): Promise<void> {
    await this.#close(storage, thread => thread.call('cleanImages', [storage]))
  }

  #threadOf(path: string): ReaderThread {
    let thread = this.#threads.get(path)
    if (!thread) {
      thread = this.#spareThread()
      this.#spare = null
      this.#threads.set(path, thread)
    }
    return thread
  }

  #spareThread(extension = ''): ReaderThread {
    if (!this.#spare || this.#spare.hasEnded) {
      this.#spare = new ReaderThread(this.#createWorker(extension), this.#tick)
    }
    return this.#spare
  }

  async #close(key: string, forget: (thread: ReaderThread) => Promise<void>): Promise<void> {
    const thread = this.#threads.get(key)
    if (!thread) return
    for (const [other, owner] of this.#threads) if (owner === thread) this.#threads.delete(other)
    const { isBusy } = thread
    forget(thread).catch(() => {
      // The worker has ended, and the file went with it.
    })
    // One that is free serves the next file at once: that may come right after this one.
    if (isBusy) await thread.finish(closingTime)
    if (this.#spare && !this.#spare.hasEnded)
      thread.end('Another worker is ready for the next file.')
    else if (!thread.hasEnded) this.#spare = thread
  }
}

export const officeWorker = new OfficeWorkerClient(
  extension =>
    new Worker(new URL('../../converter/worker.ts', import.meta.url), {
      type: 'module',
      // By its name the worker knows what to load before the first message reaches it.
      name: extension,
    }),
)
