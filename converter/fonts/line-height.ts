import { BoundedCache } from '#common/bounded-cache.ts'
import { pxFromPt } from '#common/css-units.ts'
import { cssFamilies } from '#common/fonts/css-families.ts'
import { type FontBox, fontBoxOf } from '#common/text/measuring/canvas-measures.ts'
import { round } from '../round.ts'

/** The engine draws a line this many times its factor times the font size high. */
const singleLine = 1.2

/** Besides a text's own font, each line holds the engine's: in its usual size, and in the text's. */
const engineFont = 'Arial'
/** pt */
export const engineSize = 11

const fittedLines = new BoundedCache<string, FittedLine>(2000)

/** How the engine draws a line that should have a certain height. */
export interface FittedLine {
  /** what it is told */
  readonly factor: number
  /** whole px */
  readonly height: number
  /** px from its top to its baseline */
  readonly ascent: number
}

/**
 * Has the engine draw lines of `font` (`size` in pt) `height` px high. All fonts of a line share its
 * baseline, so one that reaches further down than the others makes it higher than its factor says, by as
 * much as this device's fonts differ.
 */
export function fitLine(
  height: number,
  size: number,
  font: string,
  leastSize = engineSize,
): FittedLine {
  const key = `${height} ${size} ${font} ${leastSize}`
  let line = fittedLines.get(key)
  if (!line) {
    const fonts = fontsIn(size, font, leastSize)
    const factor = findFactor(height, pxFromPt(Math.max(size, leastSize)), fonts)
    const { ascent, descent } = drawnLine(fonts, factor)
    line = { factor, height: Math.round(ascent + descent), ascent }
    fittedLines.set(key, line)
  }
  return line
}

export function lineHeightFactor(
  height: number,
  size: number,
  font: string,
  leastSize?: number,
): number {
  return fitLine(height, size, font, leastSize).factor
}

/** px that lines of this font (`size` in pt) are high, which is more than the factor says where it reaches further down */
export function drawnHeightIn(font: string, factor: number, size: number): number {
  const { ascent, descent } = drawnLine(fontsIn(size, font), factor)
  return Math.round(ascent + descent)
}

/**
 * Browsers place text on whole pixels, so the drawn height grows with the factor in small jumps, some of
 * them downwards. The engine then rounds it: a line that is 0.6 px too high costs a line on each page.
 */
function findFactor(height: number, px: number, fonts: readonly SizedFont[]): number {
  const drawnHeight = (factor: number) => {
    const { ascent, descent } = drawnLine(fonts, factor)
    return Math.round(ascent + descent)
  }
  const plain = height / (singleLine * px)
  const errorAt = (factor: number) => Math.abs(drawnHeight(factor) - height)
  let best = plain
  let lowestCost = Number.POSITIVE_INFINITY
  // Drawn lines are whole px high.
  const leastError = Math.abs(Math.round(height) - height)
  // The nearest come first. From some distance on, none can cost less than the best one found.
  for (let away = 0; away < 0.7 && leastError + away < lowestCost; away += 0.001) {
    for (const factor of [plain * (1 - away), plain * (1 + away)]) {
      // Beside a jump the smallest difference between devices would count.
      const error = Math.max(errorAt(factor - 0.002), errorAt(factor), errorAt(factor + 0.002))
      if (error + away >= lowestCost) continue
      lowestCost = error + away
      best = factor
    }
  }
  return Math.max(0.05, Math.round(best * 1000) / 1000)
}

type SizedFont = FontBox & { readonly px: number }

/** The fonts of a line whose text has this one. */
const fontsIn = (size: number, font: string, leastSize = engineSize): readonly SizedFont[] => [
  sizedFont(size, font),
  sizedFont(size, engineFont),
  sizedFont(leastSize, engineFont),
]

/** Nobody sees a smaller part of a point, and marks have none (`sizeMark`). */
const sizedFont = (size: number, font: string): SizedFont => ({
  px: pxFromPt(size),
  ...fontBoxOf(cssFamilies(font), `${round(size)}pt`),
})

/**
 * Looks up the fonts that most texts have, in their usual size. The first look takes a browser up to 40 ms,
 * which is better spent before a file is there.
 */
export function meetUsualFonts(): void {
  for (const font of ['Calibri', 'Times New Roman']) {
    fontsIn(engineSize, font)
  }
}

function drawnLine(fonts: readonly SizedFont[], factor: number): FontBox {
  let above = Number.NEGATIVE_INFINITY
  let below = Number.NEGATIVE_INFINITY
  for (const { px, ascent, descent } of fonts) {
    const height = singleLine * factor * px
    const top = ascent + Math.floor((height - ascent - descent) / 2)
    above = Math.max(above, top)
    below = Math.max(below, height - top)
  }
  return { ascent: above, descent: below }
}
