import { pxFromPt } from '#common/css-units.ts'
import { BoundedCache } from '../../bounded-cache.ts'
import { toCssFont } from './css-font.ts'
import type { FontMetrics, TextMeasures } from './text-measures.ts'
import { type TextContext, TextRuler } from './text-ruler.ts'

/** Browsers keep lengths of their layout in parts of a px. */
const partsOfPixel = 64

/** In terms of its size, how far a text of a usual font reaches where nothing can measure it. */
const roughLetterWidth = 0.5
const roughAscent = 0.9
const roughDescent = 0.2

const metricsByFont = new BoundedCache<string, FontMetrics>(1000)
let ruler: TextRuler | undefined

/** Fonts as the pages of this browser lay them out, for whoever has no page. */
export const canvasMeasures: TextMeasures = {
  measureFont(style) {
    const font = toCssFont(style)
    let metrics = metricsByFont.get(font)
    if (!metrics) {
      metrics = layOutFont(font)
      metricsByFont.set(font, metrics)
    }
    return metrics
  },
  getRuler: getCanvasRuler,
}

function getCanvasRuler(): TextRuler {
  ruler ??= new TextRuler(createContext() ?? new RoughContext())
  return ruler
}

function createContext(): TextContext | null {
  return typeof OffscreenCanvas === 'undefined' ? null : new OffscreenCanvas(1, 1).getContext('2d')
}

/** A font has whole px above and below the baseline. What its line adds is halved, the larger half below. */
function layOutFont(font: string): FontMetrics {
  const ruler = getCanvasRuler()
  ruler.setStyle({ direction: 'ltr', font, fontStretch: 'normal', letterSpacing: 0 })
  const { fontBoundingBoxAscent: ascent, fontBoundingBoxDescent: descent } = ruler.measure('x')
  const { px, lineHeight } = readSizes(font)
  const own = lineHeight === undefined ? ascent + descent : toParts(px * lineHeight)
  const above = ascent + Math.floor((own - ascent - descent) / 2)
  // Pages measure with a sign on the baseline, so that no line ends above it.
  const below = Math.max(own - above, 0)
  return {
    height: above + below,
    lineBoundingBoxAscent: above,
    lineBoundingBoxDescent: below,
    superBaselineAscent: toParts(px / 3 + 1),
    subBaselineAscent: -toParts(px / 5 + 1),
  }
}

const toParts = (px: number) => Math.floor(px * partsOfPixel + 1e-6) / partsOfPixel

const sizes = /([\d.]+)(px|pt)(?: \/ ([\d.]+)(?= ))?/

/** The line height is in terms of the size. */
function readSizes(font: string): { readonly px: number; readonly lineHeight?: number } {
  const [, size, unit, lineHeight] = sizes.exec(font) ?? []
  const exact = unit === 'pt' ? pxFromPt(Number(size)) : Number(size ?? 10)
  const px = Math.round(exact * partsOfPixel) / partsOfPixel
  return lineHeight ? { px, lineHeight: Number(lineHeight) } : { px }
}

/** Stands in for a canvas in workers of old browsers. */
class RoughContext implements TextContext {
  direction: CanvasDirection = 'ltr'
  font = '10px sans-serif'
  fontKerning: CanvasFontKerning = 'normal'
  fontStretch: CanvasFontStretch = 'normal'

  measureText(text: string): TextMetrics {
    const { px } = readSizes(this.font)
    return {
      width: text.length * px * roughLetterWidth,
      fontBoundingBoxAscent: Math.round(px * roughAscent),
      fontBoundingBoxDescent: Math.round(px * roughDescent),
    } as TextMetrics
  }
}
