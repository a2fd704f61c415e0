import { toCssFont } from '../../fonts/css-font.ts'
import { type CanvasTextStyle, isSameStyle } from './canvas-text-style.ts'
import type { CanvasMetrics } from './text-metrics-info.ts'

/** What a canvas is asked. */
export interface TextContext
  extends Pick<CanvasRenderingContext2D, 'direction' | 'font' | 'fontKerning' | 'fontStretch'> {
  measureText(text: string): CanvasMetrics
}

/** A canvas context that nobody else changes. To set its style takes time, so it keeps one until another is asked for. */
export class StyledContext {
  readonly #context: TextContext
  #style: CanvasTextStyle

  constructor(context: TextContext) {
    this.#context = context
    // Otherwise words are shaped one by one, and stand further from their spaces than on the page.
    context.fontKerning = 'normal'
    const { direction, font, fontStretch } = context
    const spacing = { letterSpacing: 0, scriptGap: 0, letterFit: 'joined' } as const
    this.#style = { direction, font, fontStretch, ...spacing }
  }

  /** The one that was used last. */
  get style(): CanvasTextStyle {
    return this.#style
  }

  measure(text: string, style: CanvasTextStyle): CanvasMetrics {
    const context = this.#context
    if (!isSameStyle(style, this.#style)) {
      context.direction = style.direction
      // Canvases ignore a font that isn't valid, and go on with the one before. So the usual font is set first.
      context.font = toCssFont()
      context.font = style.font
      context.fontStretch = style.fontStretch
    }
    this.#style = style
    return context.measureText(text)
  }
}
