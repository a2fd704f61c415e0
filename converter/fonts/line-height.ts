import { cssFont, measuringContext } from '#common/measuring-context.ts'

/** px from the baseline up and down */
interface FontBox {
  readonly ascent: number
  readonly descent: number
}

/** The engine draws a line this many times its factor times the font size high. */
const singleLine = 1.2

/** Besides a text's own font, each line holds the engine's: in its usual size, and in the text's. */
const engineFont = 'Arial'
const engineSize = 11 / 0.75

const fontBoxes = new Map<string, FontBox>()
const factors = new Map<string, number>()

/**
 * The factor with which the engine draws lines of `font` (`size` in pt) `height` px high. All fonts
 * of a line share its baseline, so one that reaches further down than the others makes it higher than
 * its factor says, by as much as this device's fonts differ.
 */
export function lineHeightFactor(height: number, size: number, font: string): number {
  const key = `${height} ${size} ${font}`
  let factor = factors.get(key)
  if (factor === undefined) {
    factor = findFactor(height, size / 0.75, font)
    factors.set(key, factor)
  }
  return factor
}

/**
 * px that text in a line of this height stands lower in office programs than in browsers: those leave all
 * of a line's spare room above the letters, browsers share it out.
 */
export function baselineShift(
  height: number,
  size: number,
  font: string,
  /** how far the file's own font reaches below its line, as a share of the size */
  share?: number,
): number {
  const px = size / 0.75
  const { ascent, descent } = fontBox(px, font)
  return height / 2 - (share === undefined ? descent : share * px) - (ascent - descent) / 2
}

/** px that lines with this factor are high, roughly */
export function drawnLineHeight(factor: number, size: number): number {
  return singleLine * factor * (size / 0.75)
}

/**
 * Browsers place text on whole pixels, so the drawn height grows with the factor in small jumps, some of
 * them downwards. The engine then rounds it: a line that is 0.6 px too high costs a line on each page.
 */
function findFactor(height: number, px: number, font: string): number {
  const fonts = [
    { px, ...fontBox(px, font) },
    { px, ...fontBox(px, engineFont) },
    { px: engineSize, ...fontBox(engineSize, engineFont) },
  ]
  const plain = height / (singleLine * Math.max(px, engineSize))
  const errorAt = (factor: number) => Math.abs(Math.round(drawnHeight(fonts, factor)) - height)
  let best = plain
  let lowestCost = Number.POSITIVE_INFINITY
  for (let share = 0.6; share < 1.3; share += 0.005) {
    const factor = plain * share
    // Beside a jump the smallest difference between devices would count.
    const error = Math.max(errorAt(factor - 0.004), errorAt(factor), errorAt(factor + 0.004))
    const cost = error + Math.abs(1 - share)
    if (cost >= lowestCost) continue
    lowestCost = cost
    best = factor
  }
  return Math.max(0.05, Math.round(best * 1000) / 1000)
}

function drawnHeight(fonts: readonly (FontBox & { px: number })[], factor: number): number {
  let above = Number.NEGATIVE_INFINITY
  let below = Number.NEGATIVE_INFINITY
  for (const { px, ascent, descent } of fonts) {
    const height = singleLine * factor * px
    const top = ascent + Math.floor((height - ascent - descent) / 2)
    above = Math.max(above, top)
    below = Math.max(below, height - top)
  }
  return above + below
}

function fontBox(px: number, font: string): FontBox {
  const css = cssFont(px, font)
  let box = fontBoxes.get(css)
  if (!box) {
    box = measure(css) ?? { ascent: Math.round(px * 0.9), descent: Math.round(px * 0.2) }
    fontBoxes.set(css, box)
  }
  return box
}

function measure(css: string): FontBox | undefined {
  const context = measuringContext()
  if (!context) return undefined
  context.font = css
  const metrics = context.measureText('x')
  const { fontBoundingBoxAscent: ascent, fontBoundingBoxDescent: descent } = metrics
  return ascent >= 0 && descent >= 0 ? { ascent, descent } : undefined
}
