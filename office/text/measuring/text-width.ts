import { toCssFont } from '#common/fonts/css-font.ts'
import type { TextContext } from '#common/text/measuring/styled-context.ts'
import { createCanvasRenderingContext2D } from '#office/model/dom/canvas.ts'
import { NumberRuler } from './number-ruler.ts'
import { onPageFontsChange } from './page-fonts.ts'

interface FontMeasures {
  readonly context: TextContext
  readonly numbers: NumberRuler
}

/**
 * A canvas needs longer to change its font than to measure a short text, so each font has its own. With more fonts,
 * the new one takes the canvas of the first: making another takes longer still.
 */
const fonts = new Map<string, FontMeasures>()
const mostCanvases = 32

/** The width in px of a text that runs from left to right, 0 where there are no canvases. */
export function measureTextWidth(text: string, font: string): number {
  const measures = findMeasures(font)
  if (!measures) return 0
  return measures.numbers.measure(text) ?? measures.context.measureText(text).width
}

function findMeasures(font: string): FontMeasures | null {
  const known = fonts.get(font)
  if (known) return known
  const context = takeContext()
  if (!context) return null
  // As the line breaker measures.
  context.fontKerning = 'normal'
  // What isn't a font changes nothing: without this, the one before would measure the text.
  context.font = toCssFont()
  context.font = font
  const measures = { context, numbers: new NumberRuler(context) }
  fonts.set(font, measures)
  onPageFontsChange(forgetFonts)
  return measures
}

function forgetFonts(): void {
  fonts.clear()
}

function takeContext(): TextContext | null {
  const [first] = fonts.size < mostCanvases ? [] : fonts
  if (!first) return createCanvasRenderingContext2D({ preferOffscreen: true })
  const [font, { context }] = first
  fonts.delete(font)
  return context
}
