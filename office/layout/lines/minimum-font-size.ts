import { isChrome, isSafari } from '#common/browser.ts'
import { fontSizeInPx } from '#common/fonts/css-font.ts'
import type { DrawingStyle } from '#common/text/lines/drawing-style.ts'
import { createCanvasRenderingContext2D } from '#office/model/dom/canvas.ts'
import { isFontSizeHonoured } from '../../text/measuring/font-size-honoured.ts'
import { createHTMLIFrame } from '../../text/measuring/measurement-frame.ts'

// Web views may refuse to draw text below a certain size, Android's for one. Canvases know nothing of
// that, so text is measured in the size in which it will stand on the page.

/** in px; null when every size is drawn as asked */
export type MinimumFontSize = number | null

/** Found once for the page. */
let pageMinimum: MinimumFontSize | undefined

/** The style with a font size that the web view really draws. */
export function probeMinimumFontSize<S extends DrawingStyle>(style: S): S {
  if (style.fontSize === undefined) return style
  if (pageMinimum === undefined) pageMinimum = findMinimum()
  return raiseFontSize(style, pageMinimum)
}

export function raiseFontSize<S extends DrawingStyle>(style: S, minimum: MinimumFontSize): S {
  const { fontSize } = style
  if (fontSize === undefined || minimum === null) return style
  return { ...style, fontSize: Math.max(minimum, fontSizeInPx(fontSize)) }
}

function findMinimum(): MinimumFontSize {
  if (isChrome || isSafari) return readMinimum()
  const frame = createHTMLIFrame({ preset: 'metrics', inheritFontFaces: false })
  const inner = frame.contentDocument
  const found = inner && measureMinimum(inner)
  frame.remove()
  return found
}

/** Chrome and Safari say which size they really use. The page itself is asked: a frame would hold up the first page. */
function readMinimum(): MinimumFontSize {
  const span = document.createElement('span')
  span.style.cssText = 'font-size: 1px; display: none; -webkit-text-size-adjust: none'
  document.body.append(span)
  const size = Number.parseFloat(getComputedStyle(span).fontSize)
  span.remove()
  return Math.abs(size - 1) > 0.01 ? size : null
}

function measureMinimum(inner: Document): MinimumFontSize {
  const span = inner.body.appendChild(inner.createElement('span'))
  const context = createCanvasRenderingContext2D({ document: inner })
  return context && searchMinimumFontSize(px => isFontSizeHonoured(span, context, px))
}

/** The smallest size that is drawn as asked, in whole px. Starts at 12, as most minimums are lower, and gives up at 26. */
export function searchMinimumFontSize(isHonoured: (px: number) => boolean): MinimumFontSize {
  if (!isHonoured(12)) {
    let px = 13
    while (px < 26 && !isHonoured(px)) px++
    return px
  }
  for (let px = 11; px >= 1; px--) if (!isHonoured(px)) return px + 1
  return null
}
