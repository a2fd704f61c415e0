import { Deferred } from '#common/waiting/deferred.ts'
import type { OfficeParseResult, PagesInView, ShowTop } from '#converter/api.ts'
import type { PasswordAttempt } from '#om/framework/password/password-validator.ts'
import { officeWorker } from './worker-client.ts'

/** What the worker needs to read the file. */
export interface ParseInfo {
  /** where the worker holds the file */
  readonly path: string
  /** "" for a file that opens without one */
  readonly password: string
}

/** What becomes of an office file until it can be read. None of the promises rejects. */
export interface OfficePreviewPromises {
  /** Null once the file needs no further password. Each password tried renews the promise. */
  readonly needPassword: Promise<PasswordAttempt | null>
  /** Null for a file that can't be had. */
  readonly parseInfo: Promise<ParseInfo | null>
}

interface Settings {
  readonly extension: string
  /** Hands the file to the worker, or has it fetched there. Gives its path there, or null. */
  readonly write: () => Promise<string | null>
}

/** Brings one office file to the worker, finds out how it opens, and has it read. */
export class OpeningFile implements OfficePreviewPromises {
  readonly #extension: string
  readonly #info = new Deferred<ParseInfo | null>()
  #password = new Deferred<PasswordAttempt | null>()
  /** null once the worker has the file no longer */
  #path: string | null = null
  readonly #written: Promise<string | null>
  #isClosed = false

  readonly parseInfo = this.#info.promise

  constructor({ extension, write }: Settings) {
    this.#extension = extension
    this.#written = write()
    void this.#open()
  }

  get needPassword(): Promise<PasswordAttempt | null> {
    return this.#password.promise
  }

  /** Waits until the file opens. Null for a file that can't be read, or is closed by then. */
  async parse(showTop: ShowTop): Promise<OfficeParseResult | null> {
    const path = await this.#written.catch(() => null)
    if (path === null) return null
    // Most files need no password: the worker goes on with them while the page is too busy to hear of it.
    const result = await this.#read({ path, password: '' }, showTop)
    if (result) return result
    const info = await this.parseInfo
    // Without a password the file has been tried already.
    const unlocked = info?.password ? await this.#read(info, showTop) : null
    if (!unlocked) this.#removeFile()
    return unlocked
  }

  async #read({ path, password }: ParseInfo, showTop: ShowTop): Promise<OfficeParseResult | null> {
    if (this.#isClosed) return null
    try {
      const result = await officeWorker.parse(this.#extension, path, password, showTop)
      if (!result) return null
      // Reading has deleted the file.
      this.#path = null
      if (!this.#isClosed) return result
      if (result.storage !== undefined) await officeWorker.cleanImages(result.storage)
    } catch (error) {
      // Closing ends a worker that is still busy.
      if (!this.#isClosed) console.warn("The office file can't be read.", error)
    }
    return null
  }

  /** Has what somebody looks at read before the rest, if that is still to be read. */
  readNext(inView: PagesInView): void {
    if (this.#path === null) return
    officeWorker.readNext(this.#path, inView).catch(() => {
      // The worker has ended, and whoever waits for the file hears of that.
    })
  }

  /** Whoever still waits gets null, and the worker forgets the file. */
  close(): void {
    this.#isClosed = true
    this.#settle(null)
    this.#removeFile()
  }

  async #open(): Promise<void> {
    try {
      const path = await this.#written
      this.#path = path
      if (this.#isClosed) return this.#removeFile()
      if (path === null) return this.#settle(null)
      const opens = await officeWorker.checkEncrypt(this.#extension, path, '')
      if (opens) this.#settle({ path, password: '' })
      else this.#password.resolve(this.#attempt)
    } catch (error) {
      if (!this.#isClosed) console.warn("The office file can't be opened.", error)
      this.#settle(null)
    }
  }

  readonly #attempt: PasswordAttempt = async password => {
    const path = this.#path
    if (this.#isClosed || path === null) return false
    const next = new Deferred<PasswordAttempt | null>()
    this.#password = next
    const opens = await this.#opensWith(path, password)
    if (opens) this.#info.resolve({ path, password })
    next.resolve(opens || this.#isClosed ? null : this.#attempt)
    return opens
  }

  async #opensWith(path: string, password: string): Promise<boolean> {
    try {
      return await officeWorker.checkEncrypt(this.#extension, path, password)
    } catch (error) {
      console.warn("The password can't be tried.", error)
      return false
    }
  }

  /** No password is needed any more. Promises that have their answer keep it. */
  #settle(info: ParseInfo | null): void {
    this.#info.resolve(info)
    this.#password.resolve(null)
  }

  #removeFile(): void {
    if (this.#path === null) return
    officeWorker.unlinkFile(this.#path).catch(() => {
      // The worker has failed, and its files went with it.
    })
    this.#path = null
  }
}
