import { inheritFittedFonts } from './measurement-frame.ts'
import { onPageFontsChange } from './page-fonts.ts'

interface MeasuringFrame {
  readonly iframe: HTMLIFrameElement
}

/** What a frame of its own is asked about fonts: once for each CSS font, as long as the page's fonts stay. */
export class KnownFonts<F extends MeasuringFrame, M> {
  readonly #createFrame: () => F
  readonly #known = new Map<string, M>()
  #frame: F | undefined

  constructor(createFrame: () => F) {
    this.#createFrame = createFrame
  }

  get(font: string, measure: (font: string) => M): M {
    let measured = this.#known.get(font)
    if (!measured) {
      measured = measure(font)
      this.#known.set(font, measured)
    }
    return measured
  }

  ensureFrame(): F {
    // A page that empties its body takes the frame along.
    if (this.#frame?.iframe.isConnected) {
      inheritFittedFonts(this.#frame.iframe.contentDocument!)
      return this.#frame
    }
    const frame = this.#createFrame()
    // The frame loads its faces for itself: until then another font is measured in their place.
    frame.iframe.contentDocument?.fonts?.addEventListener('loadingdone', () => this.#known.clear())
    onPageFontsChange(this.#forget)
    this.#frame = frame
    return frame
  }

  readonly #forget = () => {
    this.#known.clear()
    this.#frame?.iframe.remove()
    this.#frame = undefined
  }
}
