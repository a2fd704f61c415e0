import { drawTooLarge, isLarge, PictureBudget, pointCount } from '#common/picture-budget.ts'
import { type PictureSize, pictureSize } from '#common/picture-size.ts'
import type { DrawnImages, OfficePackage } from '../container/office-package.ts'
import { partKey } from '../container/part-name.ts'
import { readClearedName, withoutColor } from './cleared-picture.ts'
import { cutPictures } from './cut-mark.ts'
import { dataUrl, imageTypeOf } from './data-url.ts'
import type { Cut } from './fit-picture.ts'
import { type ShownImage, shownImage, svgImage } from './shown-image.ts'

interface PicturePart {
  readonly file: OfficePackage
  readonly part: string
}

type Picture = PicturePart | { readonly svg: string }

const metafiles = /\.(?:emf|emz|wmf|wmz|pict|pct|pcz)$/i

/** ms */
const soon = 300
/** characters of data URLs */
const muchData = 8_000_000

/**
 * Characters of data URLs: each drawing brings its pictures along, and a browser keeps them all. What is repeated beyond
 * that gets no more of a picture than is seen,
 */
const mostRepeated = 20_000_000
/** and beyond that only its size. */
const mostRepeatedParts = 3 * mostRepeated

const uncut: Cut = { left: 0, top: 0, right: 0, bottom: 0 }

/** The pictures of one file, read from it when they are asked for. */
export class FileImages implements DrawnImages {
  readonly #file: OfficePackage
  readonly #names = new Map<OfficePackage, Map<string, string>>()
  readonly #drawingNames = new Map<string, string>()
  readonly #pictures = new Map<string, Picture>()
  readonly #budget = new PictureBudget()
  /** Of those that were read, as they stand in the file. */
  readonly #heads = new Map<string, { readonly size: PictureSize; readonly byteCount: number }>()
  /** Those that drawings have brought along, and how much of them came more than once. */
  readonly #drawn = new Set<string>()
  #repeated = 0
  /**
   * The last one that was asked for. Each is drawn when the one before is ready: side by side they would all be ready at
   * the end, also the first, which is in view.
   */
  #metafile: Promise<unknown> = Promise.resolve()
  /** Also remembers which names have no picture. */
  readonly #urls = new Map<string, Promise<string | undefined>>()

  /** `top` has named pictures of the same file already, as another package held its top. */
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

  nameOf(part: string, file = this.#file): string {
    const key = partKey(part)
    const names = this.#names.get(file) ?? new Map<string, string>()
    this.#names.set(file, names)
    let name = names.get(key)
    if (name === undefined) {
      name = this.#add({ file, part })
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

  async read(name: string): Promise<ShownImage | undefined> {
    const [origin, color] = readClearedName(name)
    if (color !== undefined) return this.#readWithout(color, origin)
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

  async #readPart({ file, part }: PicturePart, name: string): Promise<ShownImage | undefined> {
    const bytes = file.readBytes(part)
    if (!bytes) return undefined
    const byteCount = file.packedSizeOf(part)
    const size = pictureSize(bytes)
    if (size) this.#heads.set(name, { size, byteCount })
    return shownImage(bytes, part, { budget: this.#budget, byteCount })
  }

  async #readWithout(color: string, name: string): Promise<ShownImage | undefined> {
    const image = await this.read(name)
    try {
      return image && (await withoutColor(image, color))
    } catch (error) {
      console.warn(`The colour #${color} stays in a picture.`, error)
      return image
    }
  }

  /** The part of a picture that a drawing shows. Undefined where it may as well have the whole one. */
  async #urlOfPart(name: string, cut: Cut, isAgain = false): Promise<string | undefined> {
    const whole = await this.urlOf(name)
    const head = this.#heads.get(name)
    const picture = this.#pictures.get(name)
    if (!whole || !head || !picture || !('file' in picture)) return undefined
    // Each drawing has the browser unpack its pictures anew.
    const { size, byteCount } = head
    const sign = () => dataUrl(new TextEncoder().encode(drawTooLarge(size)), 'image/svg+xml')
    if (
      !this.#budget.spend(`${name} ${Object.values(cut).join(' ')}`, pointCount(size), byteCount)
    ) {
      return sign()
    }
    const isMuch = isAgain || this.#isTooMuch(name, whole)
    const bytes =
      isMuch || isLarge(size, byteCount) ? picture.file.readBytes(picture.part) : undefined
    if (!bytes) return undefined
    const { fitPicture } = await import('./fit-picture.ts')
    // A whole one is only smaller with fewer points.
    const fitting = { cut, byteCount: isMuch && cut === uncut ? 0 : byteCount }
    const part = await fitPicture({ bytes, type: imageTypeOf(picture.part) }, fitting)
    if (!part) return undefined
    const url = dataUrl(part.bytes, part.type)
    if (!isMuch) return url
    this.#repeated += url.length
    return this.#repeated > mostRepeatedParts ? sign() : url
  }

  /** Whether one more drawing can't have all of a picture that others have, too. */
  #isTooMuch(name: string, url: string): boolean {
    if (!this.#drawn.has(name)) {
      this.#drawn.add(name)
      return false
    }
    if (this.#repeated + url.length > mostRepeated) return true
    this.#repeated += url.length
    return false
  }

  async #urlInDrawing(name: string): Promise<string> {
    const whole = (await this.urlOf(name)) ?? ''
    return this.#isTooMuch(name, whole) ? ((await this.#urlOfPart(name, uncut)) ?? whole) : whole
  }

  /** A picture inside a picture is shown only when it comes with it. */
  async #fillDrawing(drawing: string): Promise<ShownImage | undefined> {
    // Each comes as a whole once at the most, and has been counted.
    const whole = new Set<string>()
    const svg = await cutPictures(drawing, async (name, cut) => {
      const url = await this.#urlOfPart(name, cut, whole.has(name))
      if (url === undefined) whole.add(name)
      return url
    })
    const parts = svg.split(/(?<=href=")(image\d+(?:-without-\w{6})*)(?=")/)
    const read = async (name: string) =>
      whole.has(name) ? ((await this.urlOf(name)) ?? '') : this.#urlInDrawing(name)
    const filled = await Promise.all(parts.map((part, at) => (at % 2 ? read(part) : part)))
    return svgImage(filled.join(''))
  }
}
