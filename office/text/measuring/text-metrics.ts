import { type TextStyle, toCanvasTextStyle } from '#common/text/measuring/canvas-text-style.ts'
import type { TextContext } from '#common/text/measuring/styled-context.ts'
import { TextMetricsInfo } from '#common/text/measuring/text-metrics-info.ts'
import { TextRuler } from '#common/text/measuring/text-ruler.ts'
import { createCanvasRenderingContext2D } from '#office/model/dom/canvas.ts'
import { onPageFontsChange } from './page-fonts.ts'

let sharedRuler: TextRuler | null | undefined

/** The page's one ruler, null where there are no canvases. Whoever uses it sets its style first. */
export function getSharedTextRuler(): TextRuler | null {
  if (sharedRuler === undefined) {
    const context = createCanvasRenderingContext2D({ preferOffscreen: true })
    // Without the page's language it would measure Chinese quotation marks in a Latin font. Older browsers, which can't be
    // told, take it over by themselves.
    if (context) context.lang = document.documentElement.lang || 'inherit'
    sharedRuler = context && new TextRuler(context)
    onPageFontsChange(dropSharedRuler)
  }
  return sharedRuler
}

function dropSharedRuler(): void {
  sharedRuler = undefined
}

/** Measures in a style, or with a context as it stands. */
export function measureTextMetrics(
  text: string,
  styleOrContext?: TextStyle | TextContext | null,
): TextMetricsInfo {
  if (styleOrContext && 'measureText' in styleOrContext) {
    return new TextMetricsInfo(styleOrContext.measureText(text))
  }
  const ruler = getSharedTextRuler()
  if (!ruler) return new TextMetricsInfo()
  ruler.setStyle(toCanvasTextStyle(styleOrContext))
  return ruler.measure(text)
}

/**
 * Whether text of this many px is as wide in an element as on a canvas. It isn't where the browser has a smallest font size
 * and draws the element's text larger. That would show in all three families, so one with equal widths is proof enough.
 */
export function isFontSizeHonoured(
  element: HTMLElement,
  context: TextContext,
  px: number,
): boolean {
  // So wide that a size that was raised by a single px shows.
  const text = 'mmmmmmmmmmlli'
  element.textContent = text
  return ['serif', 'sans-serif', 'monospace'].some(family => {
    const font = `${px}px ${family}`
    element.style.font = font
    context.font = font
    const difference = element.getBoundingClientRect().width - context.measureText(text).width
    return Math.abs(difference) < 0.5
  })
}
