import { childElement, type XmlElement } from '../xml/xml-element.ts'
import { mixColors, type PaintColor } from './color/paint-color.ts'
import { type ColorSource, readColor } from './color/read-color.ts'
import type { BlendedPaint, Hatch } from './figure.ts'
import { readDegrees, readPx } from './read-values.ts'

/** Reads `a:pattFill`. One with a single colour is that colour. */
export function readPattern(
  fill: XmlElement,
  source: ColorSource,
): PaintColor | BlendedPaint | undefined {
  const ink = readColor(childElement(fill, 'a:fgClr'), source)
  const ground = readColor(childElement(fill, 'a:bgClr'), source)
  if (!ink || !ground) return ink ?? ground
  const name = fill.attributes.prst ?? ''
  const hatch = name === 'hatch' ? readHatch(fill.attributes) : undefined
  const weight = hatch ? Math.min(1, hatch.directions / hatch.distance) : inkShare(name)
  const mixed = mixColors([
    { ...ink, weight },
    { ...ground, weight: 1 - weight },
  ])
  return { ...mixed, blend: { kind: 'pattern', name, ink, ground, ...(hatch && { hatch }) } }
}

/** px. Closer lines can't be told apart. */
const leastDistance = 2

/** Patterns that came from OpenDocument files say how far their lines are apart, and where they run. */
const readHatch = ({ dist, ang, lines }: XmlElement['attributes']): Hatch => ({
  distance: Math.max(leastDistance, readPx(dist)),
  deg: readDegrees(ang),
  directions: Number(lines) || 1,
})

/**
 * About how much of a pattern is drawn in its foreground colour: names begin with "dk" for dark, "lt" for light ones.
 */
function inkShare(pattern: string): number {
  const percent = /^pct(\d+)$/.exec(pattern)
  if (percent) return Math.min(1, Number(percent[1]) / 100)
  if (pattern.startsWith('dk')) return 0.5
  return /^(?:lt|sm|dot|dash)/.test(pattern) ? 0.25 : 0.4
}
