import { dataUrl } from '#common/pictures/data-address.ts'
import type { Point } from '#common/point.ts'
import type { Size } from '#common/size.ts'
import type { BrowserImage } from '../browser-image.ts'
import type { Box } from './coordinates.ts'
import { everywhere, exact, short } from './outline.ts'

/** characters; a drawing that grows beyond it would only stop the browser */
const maximalLength = 48 * 1024 * 1024

/** Colours that change along a line. */
export interface ColorCourse {
  readonly from: Point
  readonly to: Point
  readonly colors: readonly [first: string, last: string]
}

/** Points of a bitmap that fits a drawing: each has four bytes, which take a third more in a text. */
export const mostBitmapPoints = (maximalLength / 4) * 0.75

/** Browsers draw every clip inside another one in a layer of its own, by recursion. */
const maximalClipDepth = 20

/** `width` and `height` are the picture's own px. */
export interface EmbeddedPicture {
  readonly width: number
  readonly height: number
  readonly file: BrowserImage
}

/**
 * A bitmap of more bytes stays out of the text, which has its name instead. It comes unpacked, and each of its points
 * would go through several texts on the way to the page.
 */
const longBitmap = 300_000

export interface FinishedDrawing {
  readonly svg: string
  /** px */
  readonly size: Size
  /** Characters of the drawings inside it, each as often as it is shown. */
  readonly repeatedLength: number
  /** the long bitmaps that its text only names */
  readonly bitmaps: ReadonlyMap<string, BrowserImage>
}

interface KeptDrawing {
  readonly id: string
  /** characters, with those of the drawings inside it */
  readonly length: number
}

interface Clip {
  /** its paths as elements */
  readonly shapes: string
  /** how many clips lie around it */
  readonly depth: number
}

/** Characters. Joining an area to a clip writes all that are joined already once more. */
const mostJoined = 20_000

/** Drawings may show others, and these others again. */
const maximalNesting = 5

/** Collects the elements of an SVG picture. */
export class SvgDrawing {
  /** the drawing that shows this one */
  readonly #outer: SvgDrawing | undefined
  /** What its ids begin with: all drawings inside each other share one picture. */
  readonly #prefix: string
  readonly #nesting: number
  readonly #elements: string[] = []
  /** The last path, if it may go on: the quote and bracket that end it are an element of their own, with the index `end`. */
  #area: { readonly look: string; readonly end: number } | undefined
  /** by the definition without its id */
  readonly #ids = new Map<string, string>()
  /** by reference */
  readonly #clips = new Map<string, Clip>()
  /** by picture: its id */
  readonly #pictures = new Map<EmbeddedPicture, string>()
  /** The drawings that it shows; undefined for those of which nothing is seen. */
  readonly #inner = new Map<object, KeptDrawing | undefined>()
  #repeatedLength = 0
  readonly #addresses = new Map<BrowserImage, string>()
  readonly #bitmaps = new Map<string, BrowserImage>()
  #definitions = ''
  #length = 0

  constructor({ outer, prefix = '' }: { outer?: SvgDrawing; prefix?: string } = {}) {
    this.#outer = outer
    this.#prefix = prefix
    this.#nesting = outer ? outer.#nesting + 1 : 0
  }

  get isEmpty(): boolean {
    return this.#elements.length === 0
  }

  /** Gives the element's number, from 1 on. */
  add(element: string, clip: string | undefined): number {
    this.count(element)
    return this.#elements.push(clip ? `<g clip-path="${clip}">${element}</g>` : element)
  }

  /** Adds a path, which goes on with the one before it where that looks the same. */
  addToArea(path: string, attributes: string, clip: string | undefined): void {
    const look = clip ? `${attributes} clip-path="${clip}"` : attributes
    const last = this.#elements.length - 1
    if (this.#area?.look === look && this.#area.end === last) {
      this.count(path)
      this.#elements[last - 1] += path
      return
    }
    this.add(`<path ${look} d="${path}`, undefined)
    this.#area = { look, end: this.#elements.push('"/>') - 1 }
  }

  /** Removes the element unless others were drawn since. */
  takeBack(element: number): boolean {
    if (element !== this.#elements.length) return false
    this.#elements.pop()
    return true
  }

  /** Removes the element and all that were drawn since, and gives them. */
  takeSince(element: number): readonly string[] {
    this.#area = undefined
    return this.#elements.splice(element - 1)
  }

  /** `scale` is the length of one unit of `content`, in px. */
  definePattern({ width, height }: Size, scale: number, content: string): string {
    const transform = scale === 1 ? '' : ` patternTransform="scale(${exact(scale)})"`
    return this.#define(
      'pattern',
      ` width="${width}" height="${height}" patternUnits="userSpaceOnUse"${transform}`,
      content,
    )
  }

  /**
   * The area of the path, as far as it lies inside an earlier one. Drawings that clip over and over
   * in the end have the last area alone.
   */
  defineClip(path: string, rule: string, inside: string | undefined): string {
    const around = inside === undefined ? undefined : this.#clips.get(inside)
    const shapes = `<path d="${path}" clip-rule="${rule}"/>`
    if (around?.shapes === shapes) return inside!
    const depth = around && around.depth < maximalClipDepth ? around.depth + 1 : 0
    const outer = depth > 0 ? ` clip-path="${inside}"` : ''
    const clip = this.#define('clipPath', outer, shapes)
    this.#clips.set(clip, { shapes, depth })
    return clip
  }

  /** The areas of both clips. Undefined for everything: of too many it is better to see too much than too little. */
  joinClips(...references: readonly [string, string]): string | undefined {
    const clips = references.map(reference => this.#clips.get(reference)!)
    const depth = Math.max(...clips.map(clip => clip.depth)) + 1
    const joined = clips.map(({ shapes }) => shapes).join('')
    const isPlain = depth === 1 && joined.length < mostJoined
    if (depth > maximalClipDepth) return undefined
    const shapes = isPlain
      ? joined
      : references.map(one => `<path d="${everywhere}" clip-path="${one}"/>`).join('')
    const clip = this.#define('clipPath', '', shapes)
    this.#clips.set(clip, { shapes, depth: isPlain ? 0 : depth })
    return clip
  }

  /** Shows what lies where `content` is white. With `isInverted`, that is what lies where it is black. */
  defineMask(content: string, isInverted: boolean): string {
    if (!isInverted) return this.#define('mask', '', content)
    const swap = ['R', 'G', 'B'].map(name => `<feFunc${name} type="table" tableValues="1 0"/>`)
    const filter = this.#define(
      'filter',
      ' x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB"',
      `<feComponentTransfer>${swap.join('')}</feComponentTransfer>`,
    )
    return this.#define('mask', '', `<g filter="${filter}">${content}</g>`)
  }

  defineGradient(isVertical: boolean, from: string, to: string): string {
    return this.#define(
      'linearGradient',
      isVertical ? ' x2="0" y2="1"' : '',
      `<stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/>`,
    )
  }

  /** A gradient from one point of the drawing to another; a plain colour where it doesn't change. */
  defineCourse({ from, to, colors: [first, last] }: ColorCourse): string {
    if (first === last) return first
    const [x1, y1, x2, y2] = [from.x, from.y, to.x, to.y].map(short)
    return this.#define(
      'linearGradient',
      ` gradientUnits="userSpaceOnUse" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}"`,
      `<stop stop-color="${first}"/><stop offset="1" stop-color="${last}"/>`,
    )
  }

  /** `size` in px; the picture fills whatever box it is shown in. */
  finish({ left, top, right, bottom }: Box, size: Size): FinishedDrawing {
    const viewBox = [left, top, right - left || 1, bottom - top || 1].map(short).join(' ')
    const svg =
      `<svg xmlns="http://www.w3.org/2000/svg" width="${short(size.width)}" height="${short(size.height)}"` +
      ` viewBox="${viewBox}" preserveAspectRatio="none"><defs>${this.#definitions}</defs>` +
      `${this.#elements.join('')}</svg>`
    return { svg, size, repeatedLength: this.#repeatedLength, bitmaps: this.#bitmaps }
  }

  imageElement({ width, height, file }: EmbeddedPicture, attributes = ''): string {
    return `<image${attributes} width="${width}" height="${height}" preserveAspectRatio="none" href="${this.#addressOf(file)}"/>`
  }

  #addressOf(file: BrowserImage): string {
    const known = this.#addresses.get(file)
    if (known !== undefined) return known
    const isLong = file.type === 'image/bmp' && file.bytes.length > longBitmap
    const address = isLong ? this.#putAside(file) : dataUrl(file.bytes, file.type)
    this.#addresses.set(file, address)
    return address
  }

  #putAside(bitmap: BrowserImage): string {
    if (this.#outer) return this.#outer.#putAside(bitmap)
    this.#grow((bitmap.bytes.length * 4) / 3)
    const name = `bitmap${this.#bitmaps.size + 1}`
    this.#bitmaps.set(name, bitmap)
    return name
  }

  /** An element that shows the picture, which is written once however often it is shown. */
  usePicture(picture: EmbeddedPicture): string {
    let id = this.#pictures.get(picture)
    if (id === undefined) {
      id = `${this.#prefix}p${this.#pictures.size}`
      const image = this.imageElement(picture, ` id="${id}"`)
      this.count(image)
      this.#definitions += image
      this.#pictures.set(picture, id)
    }
    return `<use href="#${id}"/>`
  }

  /**
   * An element that shows another drawing, 1 px wide and high. It is made once however often `picture` is shown.
   * Undefined where nothing of it can be drawn, or it lies in too many others.
   */
  useDrawing(
    picture: object,
    draw: (inner: SvgDrawing) => FinishedDrawing | undefined,
  ): string | undefined {
    if (!this.#inner.has(picture)) {
      const prefix = `${this.#prefix}i${this.#inner.size}`
      // One that can't be read isn't tried again.
      this.#inner.set(picture, undefined)
      const isTooDeep = this.#nesting === maximalNesting
      const inner = isTooDeep ? undefined : draw(new SvgDrawing({ outer: this, prefix }))
      this.#inner.set(picture, inner && this.#keep(inner, prefix))
    }
    const inner = this.#inner.get(picture)
    if (!inner) return undefined
    this.#repeatedLength += inner.length
    return `<use href="#${inner.id}"/>`
  }

  #keep({ svg, size, repeatedLength }: FinishedDrawing, id: string): KeptDrawing {
    const [across, down] = [size.width, size.height].map(length => exact(1 / length))
    this.#definitions += `<g id="${id}" transform="scale(${across} ${down})">${svg}</g>`
    return { id, length: svg.length + repeatedLength }
  }

  /** Gives the reference to what `write` makes with its id. The same definition is written once. */
  define(write: (id: string) => string): string {
    const content = write('')
    let id = this.#ids.get(content)
    if (id === undefined) {
      id = `${this.#prefix}d${this.#ids.size}`
      this.#ids.set(content, id)
      this.#definitions += write(id)
      this.count(content)
    }
    return `url(#${id})`
  }

  #define(name: string, attributes: string, content: string): string {
    return this.define(id => `<${name} id="${id}"${attributes}>${content}</${name}>`)
  }

  /** Throws once the drawing has grown too large. */
  count(text: string): void {
    this.#grow(text.length)
  }

  #grow(length: number): void {
    if (this.#outer) this.#outer.#grow(length)
    this.#length += length
    if (this.#length > maximalLength) throw new Error('The drawing is too large.')
  }
}
