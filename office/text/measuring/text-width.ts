import { BoundedCache } from '#common/bounded-cache.ts'
import { createCanvasRenderingContext2D } from '#office/model/dom/canvas.ts'
import { onPageFontsChange } from './page-fonts.ts'
import type { TextContext } from './text-ruler.ts'

/** A canvas needs longer to change its font than to measure a short text, so each font has its own. */
const contexts = new BoundedCache<string, TextContext>(32)
let followsFonts = false

/** The width in px of a text that runs from left to right, 0 where there are no canvases. */
export function measureTextWidth(text: string, font: string): number {
  return findContext(font)?.measureText(text).width ?? 0
}

function findContext(font: string): TextContext | null {
  const known = contexts.get(font)
  if (known) return known
  const context = createCanvasRenderingContext2D({ preferOffscreen: true })
  if (!context) return null
  // As the line breaker measures.
  context.fontKerning = 'normal'
  context.font = font
  contexts.set(font, context)
  if (!followsFonts) onPageFontsChange(() => contexts.clear())
  followsFonts = true
  return context
}
