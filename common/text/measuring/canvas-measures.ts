import { BoundedCache } from '../../bounded-cache.ts'
import { readCssFont, toCssFont } from '../../fonts/css-font.ts'
import { toCanvasTextStyle } from './canvas-text-style.ts'
import type { TextContext } from './styled-context.ts'
import type { FontMetrics, TextMeasures } from './text-measures.ts'
import type { CanvasMetrics } from './text-metrics-info.ts'
import { TextRuler } from './text-ruler.ts'

/** Browsers keep lengths of their layout in parts of a px. */
const partsOfPixel = 64

/** In terms of its size, how far a text of a usual font reaches where nothing can measure it. */
const roughLetterWidth = 0.5
const roughAscent = 0.9
const roughDescent = 0.2

const metricsByFont = new BoundedCache<string, FontMetrics>(1000)
const boxesByFont = new BoundedCache<string, FontBox>(1000)
let canvasRuler: TextRuler | undefined

/** px from the baseline up and down, as the canvas says: whole ones, as a rule */
export interface FontBox {
  readonly ascent: number
  readonly descent: number
}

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
  canvasRuler ??= new TextRuler(createContext() ?? new RoughContext())
  return canvasRuler
}

/** Not the shared one of `measuringContext`: a ruler counts on finding the style that it has set. */
function createContext(): TextContext | null {
  return typeof OffscreenCanvas === 'undefined' ? null : new OffscreenCanvas(1, 1).getContext('2d')
}

/**
 * How high letters in these CSS families are. Browsers take longer for a font that they weren't asked for before than for
 * a hundred words. So nobody asks for bold or italic letters: all of a font are equally high.
 * @param size with its unit
 */
export function fontBoxOf(families: string, size: string): FontBox {
  const font = `${size} ${families}`
  let box = boxesByFont.get(font)
  if (!box) {
    const ruler = getCanvasRuler()
    ruler.setStyle(toCanvasTextStyle({ font }))
    const { fontBoundingBoxAscent: ascent, fontBoundingBoxDescent: descent } = ruler.measure('x')
    box = { ascent, descent }
    boxesByFont.set(font, box)
  }
  return box
}

/** As browsers do it: half of what the line height adds to the font goes above it, in whole px, and the rest below. */
function layOutFont(font: string): FontMetrics {
  const { size, families, px: exact, lineHeight } = readCssFont(font)
  const px = Math.round(exact * partsOfPixel) / partsOfPixel
  const { ascent, descent } = fontBoxOf(families, size)
  const own = lineHeight === undefined ? ascent + descent : toParts(px * lineHeight)
  const above = ascent + Math.floor((own - ascent - descent) / 2)
  return {
    height: own,
    lineBoundingBoxAscent: above,
    lineBoundingBoxDescent: own - above,
    // as far as browsers raise and lower letters by `vertical-align`
    superBaselineAscent: toParts(px / 3 + 1),
    subBaselineAscent: -toParts(px / 5 + 1),
  }
}

/** Parts by which a float may miss the number that it stands for */
const floatError = 1e-6
const toParts = (px: number) => Math.floor(px * partsOfPixel + floatError) / partsOfPixel

/** Stands in for a canvas in workers of old browsers. */
class RoughContext implements TextContext {
  direction: CanvasDirection = 'ltr'
  font = '10px sans-serif'
  fontKerning: CanvasFontKerning = 'normal'
  fontStretch: CanvasFontStretch = 'normal'

  measureText(text: string): CanvasMetrics {
    const { px } = readCssFont(this.font)
    return {
      width: text.length * px * roughLetterWidth,
      fontBoundingBoxAscent: Math.round(px * roughAscent),
      fontBoundingBoxDescent: Math.round(px * roughDescent),
    }
  }
}
