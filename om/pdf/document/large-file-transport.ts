import { PDFDataRangeTransport } from 'pdfjs-dist/legacy/build/pdf.mjs'
import { sleep } from '#common/sleep.ts'
import { type LargeFile, requestBytes } from './request-file.ts'

/** ms before a part that didn't come is asked for again; every further time takes twice as long */
const firstRetryTime = 1000

/**
 * Gives the library a file as it arrives, and the parts that it wants out of turn. When the connection
 * breaks, the library goes on to ask for the parts that it lacks.
 */
export class LargeFileTransport extends PDFDataRangeTransport {
  constructor(private readonly file: LargeFile) {
    super(file.length, null)
    this.passOn().catch(() => {})
  }

  override async requestDataRange(begin: number, end: number): Promise<void> {
    const { signal } = this.file.closing
    for (let retryTime = firstRetryTime; !signal.aborted; retryTime *= 2) {
      const part = await this.requestPart(begin, end).catch(() => null)
      if (signal.aborted) return
      if (part) return this.onDataRange(begin, part)
      await sleep(retryTime)
    }
  }

  override abort(): void {
    this.file.closing.abort()
  }

  private async passOn(): Promise<void> {
    const reader = this.file.body.getReader()
    for (;;) {
      const { value, done } = await reader.read()
      if (done) return this.onDataProgressiveDone()
      this.onDataProgressiveRead(value)
    }
  }

  private async requestPart(begin: number, end: number): Promise<Uint8Array> {
    const { url, closing } = this.file
    const response = await requestBytes(url, closing.signal, { Range: `bytes=${begin}-${end - 1}` })
    const bytes = new Uint8Array(await response.arrayBuffer())
    // Some servers send the whole file all the same.
    return response.status === 206 ? bytes : bytes.slice(begin, end)
  }
}
