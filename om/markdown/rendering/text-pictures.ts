import { dataUrl, readDataUrl } from '#common/data-address.ts'
import { drawTooLarge, PictureBudget } from '#common/picture-budget.ts'
import { redrawSvg } from '#common/svg/redraw-svg.ts'
import { offsetAttribute } from './offset-segment.ts'

/** Each takes a moment to find out. A text with as many drawings beyond measure gets no more of them. */
const mostRefused = 5

/** Pictures that a text brings along, as addresses that are safe to show. */
export class TextPictures {
  readonly #budget = new PictureBudget()
  #count = 0
  #refusedCount = 0

  /** Of a picture in a `data:` address, if it can be shown. */
  addressOf(address: string): string | undefined {
    const data = readDataUrl(address)
    if (!data) return undefined
    if (data.type.startsWith('image/svg')) return this.#redraw(data.bytes)
    const tooLarge = this.#budget.refuse(this.#nextName(), data.bytes)
    return tooLarge ? addressOfSvg(drawTooLarge(tooLarge)) : address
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

  /** Everything is on one page, so one that comes again is drawn again. */
  #redraw(source: Uint8Array): string | undefined {
    if (this.#refusedCount >= mostRefused) return undefined
    const drawing = redrawSvg(source)
    if (drawing && this.#budget.spend(this.#nextName(), drawing.pointCount, source.length)) {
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

function addressOfSvg(text: string): string {
  return dataUrl(new TextEncoder().encode(text), 'image/svg+xml')
}
