import type { PDFDocumentLoadingTask, PDFDocumentProxy } from 'pdfjs-dist'
import { Deferred } from '#common/waiting/deferred.ts'
import { loadPatiently } from '#common/waiting/load-patiently.ts'
import type { PasswordAttempt } from '#om/framework/password/password-validator.ts'
import type { FoundContent } from '#om/shell/types/item-config.ts'
import type { OpeningDocument } from './open-document.ts'
import { EndlessReadingError, ReadingLimit } from './reading-limit.ts'
import { requestFile } from './request-file.ts'

/** What becomes of a PDF file while it is being opened. None of the promises rejects. */
export interface PdfPreviewPromises {
  /** Null once the document needs no further password. Each password tried renews the promise. */
  readonly needPassword: Promise<PasswordAttempt | null>
  /** the whole file */
  readonly fetchPreview: Promise<Blob | null>
  readonly handlePreview: Promise<PDFDocumentProxy | null>
  /** Of a file that has turned out to be no PDF. There before `handlePreview` is fulfilled. */
  readonly found: FoundContent | undefined
  readonly isEncrypted: Promise<boolean>
  /** Fulfilled when the file is closed, be it because the rest of it can't be had. */
  readonly closed: Promise<void>
  /** whether `fetchPreview` has all that it needs */
  readonly isFileLoaded: boolean
  /** what opened the document; "" while nothing had to */
  readonly knownPassword: string
  /** null before loading starts */
  readonly loadingTask: PDFDocumentLoadingTask | null
}

interface Settings {
  /** Gives the address of the file or the file itself, null when it can't be had. */
  readonly requestSource: () => Promise<string | Blob | null>
  readonly disableRange: boolean
}

/** Opens one PDF file, from the request for it to the document. */
export class PdfPreview implements PdfPreviewPromises {
  readonly #source: Promise<string | Blob | null>
  #file: Promise<Blob | null> | null = null
  readonly #document = new Deferred<PDFDocumentProxy | null>()
  readonly #encryption = new Deferred<boolean>()
  #password = new Deferred<PasswordAttempt | null>()
  readonly #requests = new AbortController()
  readonly #closing = new Deferred()
  #opening: OpeningDocument | null = null

  readonly handlePreview = this.#document.promise
  readonly isEncrypted = this.#encryption.promise
  readonly closed = this.#closing.promise
  found: FoundContent | undefined
  isFileLoaded = false
  knownPassword = ''

  constructor({ requestSource, disableRange }: Settings) {
    this.#source = requestSource().catch(() => null)
    this.#requests.signal.addEventListener('abort', () => this.#close())
    void this.#open(disableRange)
  }

  get needPassword(): Promise<PasswordAttempt | null> {
    return this.#password.promise
  }

  get loadingTask(): PDFDocumentLoadingTask | null {
    return this.#opening?.loadingTask ?? null
  }

  /** Copied out of the worker only for those who ask: few do, and every file would be held twice. */
  get fetchPreview(): Promise<Blob | null> {
    this.#file ??= this.#fetchFile().catch(error => {
      if (!this.#isClosed) console.warn("The bytes of the PDF file can't be had.", error)
      return null
    })
    return this.#file
  }

  destroy(): void {
    this.#requests.abort()
  }

  get #isClosed(): boolean {
    return this.#requests.signal.aborted
  }

  /** Whoever still waits gets null. */
  #close(): void {
    this.#settle(null)
    this.#closing.resolve()
    this.#letGo()
  }

  async #open(disableRange: boolean): Promise<void> {
    try {
      const source = await this.#source
      if (source === null || this.#isClosed) return this.#settle(null)
      this.isFileLoaded = source instanceof Blob
      // The file is on its way while the library still loads.
      const [file, { openDocument }] = await Promise.all([
        requestFile(source, disableRange, this.#requests),
        loadPatiently(() => import('./open-document.ts')),
      ])
      if (this.#isClosed) return
      if ('extension' in file) {
        this.found = file
        return this.#settle(null)
      }
      const { signal } = this.#requests
      this.#opening = await openDocument(file, disableRange, signal, () => this.destroy())
      if (!this.#opening) return
      if (this.#isClosed) return this.#opening.destroy()
      const { loadingTask, arrival } = this.#opening
      const limit = new ReadingLimit(arrival)
      loadingTask.onPassword = (submit: (password: string) => void) => {
        limit.pause()
        this.#askPassword(password => {
          limit.start()
          submit(password)
        })
      }
      const document = await limit.hold(loadingTask.promise)
      this.#settle(document)
      await document.getDownloadInfo()
      this.isFileLoaded = true
    } catch (error) {
      if (!this.#isClosed) console.warn('The PDF file could not be opened.', error)
      this.#settle(null)
      if (error instanceof EndlessReadingError) this.#letGo()
    }
  }

  /** Its worker may be busy for ever. */
  #letGo(): void {
    this.#opening?.destroy()
    this.#opening = null
  }

  #askPassword(submit: (password: string) => void): void {
    this.#encryption.resolve(true)
    this.#password.resolve(async password => {
      const next = new Deferred<PasswordAttempt | null>()
      this.#password = next
      submit(password)
      const isOpen = (await next.promise) === null
      if (isOpen) this.knownPassword = password
      return isOpen
    })
  }

  /** Nothing more is to come. Promises that have their answer keep it. */
  #settle(document: PDFDocumentProxy | null): void {
    this.#encryption.resolve(false)
    this.#password.resolve(null)
    this.#document.resolve(document)
  }

  async #fetchFile(): Promise<Blob | null> {
    const source = await this.#source
    if (typeof source !== 'string') return source
    if (!(await this.handlePreview) || !this.loadingTask) return null
    // The type leaves open what kind of memory the bytes are in; they come from the worker.
    const bytes = (await this.loadingTask.getData()) as Uint8Array<ArrayBuffer>
    return new Blob([bytes], { type: 'application/pdf' })
  }
}
