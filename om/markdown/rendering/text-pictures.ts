import { dataUrl, readDataUrl } from '#common/pictures/data-address.ts'
import { drawTooLarge } from '#common/pictures/draw-too-large.ts'
import { PictureBudget } from '#common/pictures/picture-budget.ts'
import { type PictureSize, pictureSize } from '#common/pictures/picture-size.ts'
import { isLarge, isPhoto } from '#common/pictures/surplus-points.ts'
import { type RedrawnSvg, redrawSvg } from '#common/svg/redraw-svg.ts'
import type { BrowserImage } from '#converter/images/browser-image.ts'
import { offsetAttribute } from './offset-segment.ts'
import { fitInWorker } from './worker-requests.ts'

/** Drawings that turn out to be too costly. Each takes a moment to find out, so a text with as many gets no further ones. */
const mostRefused = 5

/** Pictures that a text brings along, as addresses that are safe to show. */
export class TextPictures {
  readonly #budget = new PictureBudget()
  /** by address, under which a text can name them over and over */
  readonly #drawings = new Map<string, RedrawnSvg>()
  /** Pictures that are made smaller, by address. One at a time, as each takes much memory. */
  readonly #fitted = new Map<string, Promise<string>>()
  #lastFitted: Promise<unknown> = Promise.resolve()
  #count = 0
  #refusedCount = 0

  /** `signal` says that the text has been left: no further pictures are made smaller. */
  constructor(private readonly signal: AbortSignal) {}

  /**
   * The address under which to show a picture that has a `data:` address, undefined if it can't be shown. `element` may
   * get a better one later.
   */
  addressOf(address: string, element: HTMLImageElement): string | undefined {
    const data = readDataUrl(address)
    if (!data) return undefined
    if (data.type.startsWith('image/svg')) return this.#redraw(data.bytes, address)
    const tooLarge = this.#budget.refuse(this.#nextName(), data.bytes)
    if (tooLarge) return addressOfSvg(drawTooLarge(tooLarge))
    const size = pictureSize(data.bytes)
    // Browsers show a photo sooner by themselves.
    if (!size || !isLarge(size, data.bytes.length) || isPhoto(size, data.bytes.length)) {
      return address
    }
    void this.#fit(address, data, size).then(fitted => {
      if (!this.signal.aborted) element.src = fitted
    })
    return addressOfSvg(drawInSize(size))
  }

  #fit(address: string, picture: BrowserImage, size: PictureSize): Promise<string> {
    let fitted = this.#fitted.get(address)
    if (!fitted) {
      fitted = this.#lastFitted.then(async () => {
        try {
          const { bytes, type } = await fitInWorker(picture, this.signal)
          const content = `<image width="100%" height="100%" href="${dataUrl(bytes, type)}"/>`
          return addressOfSvg(drawInSize(size, content))
        } catch {
          // The browser can show the picture as it is, if more slowly.
          return address
        }
      })
      this.#fitted.set(address, fitted)
      this.#lastFitted = fitted
    }
    return fitted
  }

  /** A drawing that stands in the markup, as a picture that looks the same. */
  pictureOf(drawing: SVGSVGElement): HTMLImageElement | undefined {
    const markup = new XMLSerializer().serializeToString(drawing)
    const address = this.#redraw(new TextEncoder().encode(markup))
    if (address === undefined) return undefined
    const picture = document.createElement('img')
    for (const name of ['class', 'style', offsetAttribute]) {
      const value = drawing.getAttribute(name)
      if (value !== null) picture.setAttribute(name, value)
    }
    // Its own size comes with it, but what depends on the line doesn't.
    const width = drawing.getAttribute('width') ?? '100%'
    if (width.endsWith('%')) picture.setAttribute('width', width)
    picture.alt =
      drawing.getAttribute('aria-label') ?? drawing.querySelector('title')?.textContent ?? ''
    picture.src = address
    return picture
  }

  /**
   * The drawing as a picture, undefined where it can't be read or costs too much. One that comes again under the same
   * `address` is drawn again, so its points count each time, but its bytes only once. Drawings in the markup have none.
   */
  #redraw(source: Uint8Array, address?: string): string | undefined {
    if (this.#refusedCount >= mostRefused) return undefined
    const known = address === undefined ? undefined : this.#drawings.get(address)
    const drawing = known ?? redrawSvg(source)
    const byteCount = known ? 0 : source.length
    if (drawing && this.#budget.spend(this.#nextName(), drawing.pointCount, byteCount)) {
      if (address !== undefined) this.#drawings.set(address, drawing)
      return addressOfSvg(drawing.text)
    }
    this.#refusedCount += 1
    return undefined
  }

  #nextName(): string {
    this.#count += 1
    return `${this.#count}`
  }
}

/** A drawing that takes as much room as a picture. */
function drawInSize({ width, height }: PictureSize, content = ''): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`
}

function addressOfSvg(text: string): string {
  return dataUrl(new TextEncoder().encode(text), 'image/svg+xml')
}
