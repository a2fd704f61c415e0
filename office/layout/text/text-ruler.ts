import { BoundedCache } from './bounded-cache.ts'
import { type FontStyle, toCssFont } from './css-font.ts'
import { TextMetricsInfo } from './text-metrics-info.ts'

export type TextContext = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

export interface TextStyle extends FontStyle {
  readonly direction?: CanvasDirection
}

/** What a canvas has to know to measure a text. */
export interface CanvasTextStyle {
  readonly direction: CanvasDirection
  readonly font: string
  readonly fontStretch: CanvasFontStretch
}

export function toCanvasTextStyle(style?: TextStyle | null): CanvasTextStyle {
  return {
    direction: style?.direction ?? 'ltr',
    font: toCssFont(style),
    fontStretch: (style?.fontStretch || 'normal') as CanvasFontStretch,
  }
}

/**
 * Short words come again and again. A longer piece would cost more than itself: engines keep the whole
 * paragraph for it that it was cut from.
 */
const longestKept = 12
const textsPerStyle = 2048
const keptStyles = 16

/** Measures texts on a canvas context that nobody else changes, and remembers short ones. */
export class TextRuler {
  readonly #context: TextContext
  readonly #widths = new BoundedCache<string, BoundedCache<string, TextMetricsInfo>>(keptStyles)
  #known = new BoundedCache<string, TextMetricsInfo>(textsPerStyle)
  #style: CanvasTextStyle

  constructor(context: TextContext) {
    this.#context = context
    // Otherwise words are shaped one by one, and stand further from their spaces than on the page.
    context.fontKerning = 'normal'
    const { direction, font, fontStretch } = context
    this.#style = { direction, font, fontStretch }
  }

  get style(): CanvasTextStyle {
    return this.#style
  }

  setStyle(style: CanvasTextStyle): void {
    const current = this.#style
    if (style === current) return
    const { direction, font, fontStretch } = style
    this.#style = style
    if (
      font === current.font &&
      direction === current.direction &&
      fontStretch === current.fontStretch
    ) {
      return
    }
    this.#context.direction = direction
    // What isn't a font changes nothing: without this, the one before would measure the text.
    this.#context.font = toCssFont()
    this.#context.font = font
    this.#context.fontStretch = fontStretch
    this.#known = this.#findKnown(`${direction} ${fontStretch} ${font}`)
  }

  measure(text: string): TextMetricsInfo {
    if (text.length > longestKept) return new TextMetricsInfo(this.#context.measureText(text))
    let metrics = this.#known.get(text)
    if (!metrics) {
      metrics = new TextMetricsInfo(this.#context.measureText(text))
      this.#known.set(text, metrics)
    }
    return metrics
  }

  /** How much wider two characters are together than each alone: mostly nothing, or less. */
  measureKerning(pair: string): number {
    return this.measure(pair).width - this.measure(pair[0]!).width - this.measure(pair[1]!).width
  }

  #findKnown(key: string): BoundedCache<string, TextMetricsInfo> {
    let known = this.#widths.get(key)
    if (!known) {
      known = new BoundedCache(textsPerStyle)
      this.#widths.set(key, known)
    }
    return known
  }
}
