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
