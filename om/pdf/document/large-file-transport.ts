import { PDFDataRangeTransport } from '#common/pdf-library/library.ts'
import { sleep } from '#common/waiting/sleep.ts'
import { type LargeFile, Refusal, requestBytes } from './request-file.ts'

/** ms before a lost connection is tried again: half a minute in all, as long as a short tunnel */
const retryPauses = [1000, 2000, 4000, 8000, 16_000]

/**
 * Gives the library a file as it arrives, and the parts that it wants out of turn. A part that can't be
 * had in either way gives up the whole file.
 */
export class LargeFileTransport extends PDFDataRangeTransport {
  /** whether all of the file has arrived */
  readonly isWhole: Promise<boolean>

  constructor(private readonly file: LargeFile) {
    super(file.length, null)
    this.isWhole = this.#passOn().then(
      () => true,
      () => false,
    )
  }

  override async requestDataRange(begin: number, end: number): Promise<void> {
    const { closing } = this.file
    for (let attempt = 0; !closing.signal.aborted; attempt++) {
      try {
        const part = await this.#requestPart(begin, end)
        return this.onDataRange(begin, part)
      } catch (error) {
        const pause = retryPauses[attempt]
        if (error instanceof Refusal || !pause) {
          if (await this.isWhole) return
          if (!closing.signal.aborted) console.warn('A part of the PDF file is missing.', error)
          return closing.abort(error)
        }
        await sleep(pause)
        // Only if it is by now: the rest of the file may take minutes.
        if (await Promise.race([this.isWhole, false])) return
      }
    }
  }

  override abort(): void {
    this.file.closing.abort()
  }

  async #passOn(): Promise<void> {
    const { start, rest } = this.file
    this.onDataProgressiveRead(start)
    for (;;) {
      const { value, done } = await rest.read()
      if (done) return this.onDataProgressiveDone()
      this.onDataProgressiveRead(value)
    }
  }

  async #requestPart(begin: number, end: number): Promise<Uint8Array> {
    const { url, closing } = this.file
    const response = await requestBytes(url, closing.signal, { Range: `bytes=${begin}-${end - 1}` })
    const bytes = new Uint8Array(await response.arrayBuffer())
    // Some servers send the whole file all the same.
    return response.status === 206 ? bytes : bytes.slice(begin, end)
  }
}
