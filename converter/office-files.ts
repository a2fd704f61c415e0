import { fetchWhole } from '#common/files/fetch-whole.ts'
import { isPageInstead } from '#common/files/is-page-instead.ts'
import { writeJsonLines } from '#common/files/json-lines.ts'
import { formatOfEnding, type OfficeKind } from '#common/files/office-endings.ts'
import { meetStandIns, provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { shortDateOf } from '#common/short-date.ts'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import type { OfficeParseResult, OfficeWorkerApi, PagesInView, ShowTop } from './api.ts'
import { meetUsualFonts } from './fonts/line-box.ts'
import { InputFile } from './input-file.ts'
import { cutLongParagraphs } from './long-paragraphs.ts'
import { loadOwnScripts } from './measuring/measured-scripts.ts'
import { loadOpener } from './open-office-file.ts'
import { loadReader } from './package-readers.ts'
import { PicturesOfFiles } from './pictures-of-files.ts'
import { openPlainTables } from './plain-tables.ts'
import { readOfficeFile } from './read-office-file.ts'
import type { OfficePayload, Reading } from './reading.ts'

/** A file on its way. */
interface Arrival {
  readonly file: Promise<Blob | null>
  readonly stop: AbortController
}

/** The files that the page has given to the worker, and the pictures of those that were read. */
export class OfficeFiles implements OfficeWorkerApi {
  readonly #inputs = new Map<string, InputFile>()
  readonly #arrivals = new Map<string, Arrival>()
  readonly #pictures = new PicturesOfFiles()
  readonly #reportWork: () => void

  /** `reportWork` is called now and then while a file is read. */
  constructor(reportWork: () => void = () => {}) {
    this.#reportWork = reportWork
  }

  /** Nobody waits for a file. */
  get #isIdle(): boolean {
    return !this.#inputs.size && !this.#arrivals.size
  }

  async prepare(extension: string): Promise<void> {
    if (extension === 'csv') {
      await import('./csv/convert-csv.ts')
      return
    }
    const modules = [loadOpener(extension), loadReader(extension), provideFittedFonts()]
    if (formatOfEnding(extension)?.kind !== 'xlsx') modules.push(loadOwnScripts())
    // Sheets show dates as the reader writes them. Finding out how takes a few frames, but only once: best before there is a file.
    if (!extension || formatOfEnding(extension)?.kind === 'xlsx') shortDateOf()
    await Promise.all(modules)
    meetUsualFonts()
    if (!extension) await runInSlices(meetStandIns(), () => this.#isIdle)
  }

  async rehearse(kind: OfficeKind): Promise<Blob | null> {
    const { readUsualFile } = await import('./rehearsal.ts')
    const payload = await readUsualFile(kind, () => this.#isIdle)
    return payload && cutAndWrite(payload)
  }

  async writeFile(path: string, bytes: Uint8Array): Promise<void> {
    this.#inputs.set(path, new InputFile(bytes))
  }

  async fetchFile(path: string, url: string, cache: RequestCache): Promise<Blob | null> {
    const stop = new AbortController()
    const file = this.#fetch(path, url, { cache, signal: stop.signal })
    this.#arrivals.set(path, { file, stop })
    return file
  }

  async unlinkFile(path: string): Promise<void> {
    this.#arrivals.get(path)?.stop.abort()
    this.#inputs.delete(path)
    this.#pictures.remove(storageOf(path))
  }

  /** A file whose encryption can't be understood counts as open: reading it then fails. */
  async checkEncrypt(extension: string, path: string, password: string): Promise<boolean> {
    const input = await this.#inputAt(path)
    if (!input) throw new Error(`There is no file at ${path}.`)
    try {
      return !(await input.isLocked(extension, password))
    } catch (error) {
      console.warn("The file's encryption can't be read.", error)
      return true
    }
  }

  async parse(
    extension: string,
    path: string,
    password: string,
    showTop?: ShowTop,
  ): Promise<OfficeParseResult | null> {
    let isLocked = false
    try {
      const input = await this.#inputAt(path)
      if (!input || (input.sent && (await isPageInstead(input.sent, extension)))) return null
      const watcher = showTop && { findInView: () => input.inView }
      const tables = await openPlainTables(input.bytes, extension, this.#reportWork, watcher)
      if (tables) return await this.#follow(tables, path, showTop)
      isLocked = await input.isLocked(extension, password)
      if (isLocked) return null
      const content = await input.decrypt(extension, password)
      const reading = readOfficeFile(content, extension, this.#reportWork, watcher)
      return await this.#follow(reading, path, showTop)
    } catch (error) {
      console.warn("The file can't be read.", error)
      return null
    } finally {
      if (!isLocked) this.#inputs.delete(path)
    }
  }

  async readNext(path: string, inView: PagesInView): Promise<void> {
    const input = this.#inputs.get(path)
    if (input) input.inView = inView
  }

  async getImageURL(storage: string, name: string): Promise<string | undefined> {
    return this.#pictures.urlOf(storage, name)
  }

  async getImage(storage: string, name: string): Promise<Blob | undefined> {
    return this.#pictures.read(storage, name)
  }

  async cleanImages(storage: string): Promise<void> {
    this.#pictures.remove(storage)
  }

  /** Shows what there is by now, and gives the whole: null when the file is closed meanwhile. */
  async #follow(
    reading: Reading,
    path: string,
    showTop: ShowTop | undefined,
  ): Promise<OfficeParseResult | null> {
    const storage = storageOf(path)
    const isWanted = () => this.#inputs.has(path)
    const whole = await runInSlices(this.#pictures.beforeRest(reading), isWanted, top => {
      if (!top) return
      // What is read in one go comes with its pictures: the worker answers nothing meanwhile.
      const images = 'pictures' in top.payload ? undefined : top.images
      if (images) this.#pictures.add(storage, images)
      showTop?.(cutAndWrite(top.payload), top.kind, images && storage, top.pictures)
    })
    if (!whole) return null
    const { kind, images } = whole
    if (images && !images.isEmpty) this.#pictures.add(storage, images)
    const payload = cutAndWrite(whole.payload)
    return { kind, payload, ...(images && { storage }) }
  }

  /** Of a file that can't be had, or is closed meanwhile, nothing is kept. */
  async #fetch(path: string, url: string, options: RequestInit): Promise<Blob | null> {
    const sent = await fetchWhole(url, options, async response => {
      const bytes = new Uint8Array(await response.arrayBuffer())
      return { bytes, type: response.headers.get('content-type') ?? '' }
    })
    this.#arrivals.delete(path)
    if (!sent || options.signal?.aborted) return null
    const file = new Blob([sent.bytes], { type: sent.type })
    this.#inputs.set(path, new InputFile(sent.bytes, file))
    return file
  }

  async #inputAt(path: string): Promise<InputFile | undefined> {
    await this.#arrivals.get(path)?.file
    return this.#inputs.get(path)
  }
}

/** The name under which the page asks for the pictures of the file at `path`. */
function storageOf(path: string): string {
  return `${path}.unarchive`
}

/** What the engine is given. Cuts the paragraphs that are too long for it, in the payload itself. */
function cutAndWrite(payload: OfficePayload): Blob {
  if (payload.content?.data) cutLongParagraphs(payload.content.data)
  return new Blob([...writeJsonLines(payload)])
}
