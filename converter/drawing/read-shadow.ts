import { childElement, type XmlElement } from '../xml/xml-element.ts'
import { type ColorSource, readColor } from './color/read-color.ts'
import type { Shadow } from './figure.ts'
import { readDegrees, readFlag, readPx, readShare } from './read-values.ts'

/** px. Browsers take seconds for edges that fade over thousands. */
const mostBlur = 200
/** by how much a shadow may be larger than its figure, as a share of the figure's size */
const mostGrowth = 0.2
/** of the figure's height; lower shadows lie on the ground */
const leastUpright = 0.5

/** How many px inside its outline a figure with soft edges is half transparent. */
export function readSoftEdge(effects: XmlElement | undefined): number | undefined {
  const reach = readPx(childElement(effects, 'a:softEdge')?.attributes.rad)
  return reach > 0 ? Math.min(mostBlur, reach) : undefined
}

/** Reads the shadow that a figure's edge throws on the figure itself. Its direction leads to the edge that is dark. */
export function readInnerShadow(
  effects: XmlElement | undefined,
  source: ColorSource,
): Shadow | undefined {
  const shadow = childElement(effects, 'a:innerShdw')
  const color = readColor(shadow, source)
  if (!shadow || !color?.opacity) return undefined
  const { dist, dir, blurRad } = shadow.attributes
  return {
    ...color,
    distance: readPx(dist),
    deg: readDegrees(dir),
    blur: Math.min(mostBlur, readPx(blurRad)),
    turns: true,
  }
}

/** Older files name shadows by number. These fall beside their figure; the others lie on the ground or are boxes. */
const fallingPreset = /^shdw(?:[12569]|1[034])$/

/** Reads `a:effectLst`. Drawings show shadows, and a glow as one that falls to all sides. */
export function readShadow(
  effects: XmlElement | undefined,
  source: ColorSource,
): Shadow | undefined {
  const preset = childElement(effects, 'a:prstShdw')
  const isFalling = fallingPreset.test(preset?.attributes.prst ?? '')
  const glow = childElement(effects, 'a:glow')
  const fallen = childElement(effects, 'a:outerShdw') ?? (isFalling ? preset : undefined)
  // Where a figure has both, the one that reaches further counts.
  const cast = reachOf(fallen) < reachOf(glow) ? undefined : fallen
  const shadow = cast ?? glow
  const color = readColor(shadow, source)
  if (!shadow || !color?.opacity || (cast && liesOnGround(cast))) return undefined
  const { dist, dir, rad, blurRad = rad, rotWithShape } = shadow.attributes
  return {
    ...color,
    // A glow begins to fade at the outline, where only half is left of a blurred shadow.
    opacity: cast ? color.opacity : Math.min(1, 2 * color.opacity),
    distance: readPx(dist),
    deg: readDegrees(dir),
    blur: Math.min(mostBlur, readPx(blurRad)),
    growth: growthOf(shadow),
    turns: readFlag(rotWithShape ?? '1'),
  }
}

/**
 * By how much a shadow is larger than its figure where it grows from the middle, and so is seen on all sides. Most of the
 * others grow from a corner: what is seen of them follows from their distance.
 */
function growthOf({ attributes: { algn, sx = '100000' } }: XmlElement): number | undefined {
  const growth = algn === 'ctr' ? Math.min(mostGrowth, readShare(sx) - 1) : 0
  return growth > 0 ? growth : undefined
}

/** px */
function reachOf(shadow: XmlElement | undefined): number {
  const { dist, rad, blurRad = rad } = shadow?.attributes ?? {}
  return readPx(dist) + readPx(blurRad)
}

/** Whether a shadow lies on the ground before or behind its figure, much flatter: one as high would cover what is there. */
function liesOnGround({ attributes: { sy = '100000' } }: XmlElement): boolean {
  return Math.abs(readShare(sy)) < leastUpright
}
