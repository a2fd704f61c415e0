import { isSafeContentUrl } from '#common/markup/safe-url.ts'
import './iframe-printer.css'

/** An empty page that nobody sees, to print from. */
export function createPrintFrame(parent: HTMLElement): HTMLIFrameElement {
  const frame = document.createElement('iframe')
  frame.className = 'orli-om-printer'
  parent.append(frame)
  const page = frame.contentDocument!
  page.open()
  page.write('<!DOCTYPE html><html><head><meta charset="UTF-8"></head><body style="margin:0">')
  page.close()
  return frame
}

/** Prints PDF files as they are, through one hidden frame that keeps the last file. */
export class IFramePrinter {
  readonly #frame: HTMLIFrameElement
  /** the address whose file the frame holds */
  #loadedUrl: string | null = null
  /** where the frame finds that file */
  #fileUrl = ''
  /** Ends the wait for the file that the frame was last given. */
  #giveUp: (() => void) | undefined

  constructor(parent: HTMLElement) {
    this.#frame = this.createIFrame(parent)
  }

  createIFrame(parent: HTMLElement): HTMLIFrameElement {
    return createPrintFrame(parent)
  }

  getIFrame(): HTMLIFrameElement {
    return this.#frame
  }

  /** Gives whether the print dialog was opened. */
  async print(url: string): Promise<boolean> {
    try {
      if (this.#loadedUrl !== url) await this.#load(url)
      this.#frame.contentWindow!.print()
      return true
    } catch (error) {
      console.warn("The file can't be printed.", error)
      return false
    }
  }

  /**
   * The frame gets the fetched bytes instead of the address: a frame reports an error page as
   * loaded, and a page of another site can't be asked to print.
   */
  async #load(url: string): Promise<void> {
    if (!isSafeContentUrl(url)) throw new Error(`Can't print from "${url}".`)
    const response = await fetch(url)
    if (!response.ok) throw new Error(`Nothing to print at "${url}": status ${response.status}.`)
    this.#loadedUrl = null
    URL.revokeObjectURL(this.#fileUrl)
    // Named a PDF whatever the server says, so that no markup runs with the rights of this page.
    const file = new Blob([await response.arrayBuffer()], { type: 'application/pdf' })
    this.#fileUrl = URL.createObjectURL(file)
    await this.#showFile()
    this.#loadedUrl = url
  }

  #showFile(): Promise<void> {
    // The frame never tells of a file that another one has replaced while it was loading.
    this.#giveUp?.()
    return new Promise((resolve, reject) => {
      const fail = () => reject(new Error('The print frame could not load the file.'))
      this.#giveUp = fail
      this.#frame.onload = () => resolve()
      this.#frame.onerror = fail
      this.#frame.src = this.#fileUrl
    })
  }
}
