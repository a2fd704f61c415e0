import { dataUrl } from '#common/pictures/data-address.ts'
import { PictureBudget } from '#common/pictures/picture-budget.ts'
import { type PictureSize, pictureSize } from '#common/pictures/picture-size.ts'
import { isLarge } from '#common/pictures/surplus-points.ts'
import { sleep } from '#common/waiting/sleep.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { partKey } from '../container/part-name.ts'
import { asStored } from './as-stored.ts'
import { type BrowserImage, toBlob } from './browser-image.ts'
import { readClearedName, withoutColor } from './cleared-picture.ts'
import { cutPictures } from './cut-mark.ts'
import type { DrawnImages } from './image-names.ts'
import { imageTypeOf } from './image-type.ts'
import { type PictureHead, PicturesInDrawings } from './pictures-in-drawings.ts'
import { shownImage, svgImage } from './shown-image.ts'

interface PicturePart {
  readonly file: OfficePackage
  readonly part: string
  /** rules that a drawing gets beside its own */
  readonly styles?: string
}

interface StoredPicture {
  readonly bytes: Uint8Array
  /** in the file */
  readonly byteCount: number
  /** Undefined for a kind that has none. */
  readonly size: PictureSize | undefined
}

type Picture = PicturePart | { readonly svg: string }

const usualPictures = /\.(?:png|jpe?g|gif)$/i
const metafiles = /\.(?:emf|emz|wmf|wmz|pict|pct|pcz)$/i

/** ms that somebody who opens a file waits for its first pictures, at most. Others are read ahead for as long. */
const soon = 300
/** ms that nobody notices */
const atOnce = 15
/** Unpacking them takes some 5 ms. */
const fewBytes = 1024 * 1024
/** characters of data URLs */
const muchData = 8_000_000

/** Splitting a drawing at it gives other text and names of pictures in turns. */
const nameInDrawing = /(?<=href=")(image\d+(?:-without-\w{6})*)(?=")/

/** The pictures of one file, read from it when they are asked for. */
export class FileImages implements DrawnImages {
  readonly #file: OfficePackage
  /** of stored pictures, by their part */
  readonly #names = new Map<OfficePackage, Map<string, string>>()
  /** by the drawing's text */
  readonly #drawingNames = new Map<string, string>()
  readonly #pictures = new Map<string, Picture>()
  readonly #budget = new PictureBudget()
  /** Of those that were read. */
  readonly #heads = new Map<string, PictureHead>()
  readonly #inDrawings = new PicturesInDrawings(
    {
      urlOf: name => this.urlOf(name),
      headOf: name => this.#heads.get(readClearedName(name)[0]),
      readStored: name => this.#readStored(name),
    },
    this.#budget,
  )
  /**
   * The metafile that was asked for last. Each is drawn when the one before is ready: side by side they would all be ready at
   * the end, also the first, which is in view.
   */
  #metafile: Promise<unknown> = Promise.resolve()
  /** Read before anybody asks, and kept until then. */
  readonly #begun = new Map<string, Promise<BrowserImage | undefined>>()
  /** Names that were asked for: there is no use in reading these ahead. */
  readonly #given = new Set<string>()
  /** Also remembers which names have no picture. */
  readonly #urls = new Map<string, Promise<string | undefined>>()

  /**
   * `top` has the names that the first pages, which are read ahead as a package of their own, gave pictures of the same file.
   */
  constructor(file: OfficePackage, top?: FileImages) {
    this.#file = file
    if (!top) return
    this.#names.set(file, new Map(top.#names.get(top.#file)))
    for (const [svg, name] of top.#drawingNames) this.#drawingNames.set(svg, name)
    for (const [name, picture] of top.#pictures) {
      const isOwn = 'file' in picture && picture.file === top.#file
      this.#pictures.set(name, isOwn ? { ...picture, file } : picture)
    }
  }

  get isEmpty(): boolean {
    return this.#pictures.size === 0
  }

  /** Data URLs by name, of as many pictures as are had soon. */
  async readFirst(): Promise<Record<string, string>> {
    const urls: Record<string, string> = {}
    const end = performance.now() + soon
    let length = 0
    for (const name of this.#pictures.keys()) {
      if (performance.now() > end || length > muchData) break
      const url = await this.urlOf(name)
      if (url !== undefined) urls[name] = url
      length += url?.length ?? 0
    }
    return urls
  }

  /** The first pictures that take next to no time: those that browsers take as they are, and drawings with few bytes. */
  async readReady(): Promise<Map<string, Blob>> {
    const ready = new Map<string, Blob>()
    const end = performance.now() + atOnce
    let byteCount = 0
    for (const [name, picture] of this.#pictures) {
      if (performance.now() > end) break
      const parts = this.#partsOf(picture)
      const size = parts.reduce((sum, { file, part }) => sum + file.sizeOf(part), 0)
      if (byteCount + size > fewBytes || !parts.every(({ part }) => usualPictures.test(part)))
        continue
      byteCount += size
      const image = await ('svg' in picture
        ? Promise.race([this.#begin(name), sleep(end - performance.now())])
        : this.#readPlain(picture, name))
      if (!image) continue
      ready.set(name, toBlob(image))
      this.#begun.delete(name)
      this.#given.add(name)
    }
    return ready
  }

  /** For some time, reads pictures that are named but weren't asked for yet, so that they are ready by then. */
  async readAhead(): Promise<void> {
    const end = performance.now() + soon
    const names = [...this.#pictures.keys()]
    // Drawings read theirs by themselves.
    const inner = new Set([...this.#pictures.values()].flatMap(innerNames))
    for (const name of names) {
      if (performance.now() > end) return
      if (!this.#given.has(name) && !inner.has(name)) await this.#begin(name)
    }
  }

  nameOf(part: string, file = this.#file, styles?: string): string {
    const key = partKey(part) + (styles ?? '')
    const names = this.#names.get(file) ?? new Map<string, string>()
    this.#names.set(file, names)
    let name = names.get(key)
    if (name === undefined) {
      name = this.#add({ file, part, ...(styles && { styles }) })
      names.set(key, name)
    }
    return name
  }

  nameOfDrawing(svg: string): string {
    let name = this.#drawingNames.get(svg)
    if (name === undefined) {
      name = this.#add({ svg })
      this.#drawingNames.set(svg, name)
    }
    return name
  }

  urlOf(name: string): Promise<string | undefined> {
    let url = this.#urls.get(name)
    if (!url) {
      url = this.read(name).then(image => image && dataUrl(image.bytes, image.type))
      this.#urls.set(name, url)
    }
    return url
  }

  #add(picture: Picture): string {
    const name = `image${this.#pictures.size + 1}`
    this.#pictures.set(name, picture)
    return name
  }

  /** Unlike `urlOf`, it keeps nothing: whoever asks again has the picture read anew. */
  async read(name: string): Promise<BrowserImage | undefined> {
    const image = this.#begin(name)
    this.#begun.delete(name)
    this.#given.add(name)
    return image
  }

  #begin(name: string): Promise<BrowserImage | undefined> {
    let image = this.#begun.get(name)
    if (!image) {
      image = this.#readAnew(name)
      this.#begun.set(name, image)
    }
    return image
  }

  async #readAnew(name: string): Promise<BrowserImage | undefined> {
    const [origin, color] = readClearedName(name)
    if (color !== undefined) return this.#readWithout(origin, color)
    const picture = this.#pictures.get(name)
    if (!picture) return undefined
    const title = 'svg' in picture ? name : picture.part
    try {
      if ('svg' in picture) return await this.#fillDrawing(picture.svg)
      if (!metafiles.test(picture.part)) return await this.#readPart(picture, name)
      const image = this.#metafile.then(() => this.#readPart(picture, name))
      this.#metafile = image.catch(() => {})
      return await image
    } catch (error) {
      console.warn(`The picture "${title}" can't be shown.`, error)
      return undefined
    }
  }

  /** Undefined for one that is to be made smaller first, and for one that fails: whoever asks for it hears of that. */
  async #readPlain(picture: PicturePart, name: string): Promise<BrowserImage | undefined> {
    try {
      const stored = this.#readStoredPart(picture, name)
      if (!stored?.size || isLarge(stored.size, stored.byteCount)) return undefined
      return await this.#show(stored, picture.part)
    } catch {
      return undefined
    }
  }

  #partsOf(picture: Picture): PicturePart[] {
    const pictures =
      'file' in picture
        ? [picture]
        : innerNames(picture).map(name => this.#pictures.get(readClearedName(name)[0]))
    return pictures.filter(part => part !== undefined && 'file' in part)
  }

  async #readPart(picture: PicturePart, name: string): Promise<BrowserImage | undefined> {
    const stored = this.#readStoredPart(picture, name)
    return stored && this.#show(stored, picture.part)
  }

  #readStoredPart({ file, part, styles }: PicturePart, name: string): StoredPicture | undefined {
    const stored = asStored(file.readBytes(part))
    if (!stored) return undefined
    const bytes = styles ? withStyles(stored, styles) : stored
    const byteCount = file.packedSizeOf(part)
    const size = pictureSize(bytes)
    if (size) this.#heads.set(name, { size, byteCount })
    return { bytes, byteCount, size }
  }

  #show({ bytes, byteCount }: StoredPicture, part: string): Promise<BrowserImage | undefined> {
    return shownImage(bytes, part, { budget: this.#budget, byteCount })
  }

  async #readWithout(name: string, color: string): Promise<BrowserImage | undefined> {
    const image = await this.read(name)
    try {
      return image && (await withoutColor(image, color))
    } catch (error) {
      console.warn(`The colour ${color} stays in a picture.`, error)
      return image
    }
  }

  /** Browsers show the pictures inside an SVG picture only when they are part of its text. */
  async #fillDrawing(drawing: string): Promise<BrowserImage | undefined> {
    const svg = await cutPictures(drawing, (...shown) => this.#inDrawings.urlOfPart(...shown))
    const parts = svg.split(nameInDrawing)
    const filled = await Promise.all(
      parts.map(async (part, at) => (at % 2 ? ((await this.urlOf(part)) ?? '') : part)),
    )
    return svgImage(filled.join(''))
  }

  /** As it is in the file: `read` gives a large picture with fewer points. */
  async #readStored(name: string): Promise<BrowserImage | undefined> {
    const picture = this.#pictures.get(name)
    if (!picture || !('file' in picture)) return this.read(name)
    const bytes = asStored(picture.file.readBytes(picture.part))
    return bytes && { bytes, type: imageTypeOf(picture.part) }
  }
}

/** The rules stand last in the drawing, so they override its own. */
function withStyles(drawing: Uint8Array, styles: string): Uint8Array {
  const svg = new TextDecoder().decode(drawing)
  const end = svg.lastIndexOf('</')
  return new TextEncoder().encode(`${svg.slice(0, end)}<style>${styles}</style>${svg.slice(end)}`)
}

function innerNames(picture: Picture): string[] {
  return 'svg' in picture ? picture.svg.split(nameInDrawing).filter((_, at) => at % 2) : []
}
