import { childElement, childrenNamed, elements, type XmlElement } from '../xml/xml-element.ts'
import { fullTurn } from './box.ts'
import { mixColors, type PaintColor } from './color/paint-color.ts'
import { type ColorSource, readColor } from './color/read-color.ts'
import { mostStops } from './drawing-limits.ts'
import type { DrawingSource } from './drawing-source.ts'
import {
  type BlendedPaint,
  type Box,
  type Fill,
  type Gradient,
  type Hatch,
  isPicture,
  type ShareBox,
} from './figure.ts'
import { localName } from './names.ts'
import { readPictureSource } from './read-picture-source.ts'
import { readDegrees, readFlag, readPx, readShare } from './read-values.ts'

/** The fill among the children of a shape's properties or of a theme's list. */
export function findFill(parent: XmlElement | undefined): XmlElement | undefined {
  return parent && elements(parent).find(child => fillNames.has(localName(child)))
}

const fillNames: ReadonlySet<string> = new Set([
  'noFill',
  'solidFill',
  'gradFill',
  'pattFill',
  'blipFill',
  'grpFill',
])

/** Reads one fill element; `group` is what the shape's group is filled with. */
export function readFill(fill: XmlElement | undefined, source: DrawingSource, group?: Fill): Fill {
  if (!fill) return undefined
  if (localName(fill) === 'blipFill') {
    const picture = readPictureSource(fill, source)
    const isWhole = !picture?.crop && !picture?.tiles
    const isUpright = isWhole && !readFlag(fill.attributes.rotWithShape ?? '1')
    return picture && isUpright ? { ...picture, isUpright } : picture
  }
  return localName(fill) === 'grpFill' ? group : readPaint(fill, source)
}

/** of a paint that hides what is below it: rounding leaves mixed colours a little below 1 */
const leastOpacity = 0.99

/**
 * The fill with the colours that `a:fillOverlay` among a shape's effects lays over it. Under them, little is seen of a
 * texture: they are drawn alone.
 */
export function coverTexture(
  fill: Fill,
  effects: XmlElement | undefined,
  source: ColorSource,
): Fill {
  if (!isPicture(fill) || !fill.tiles) return fill
  const overlay = childElement(effects, 'a:fillOverlay')
  if (!/^(?:over|mult)$/.test(overlay?.attributes.blend ?? '')) return fill
  const paint = readPaint(findFill(overlay), source)
  // The texture shows through transparent colours. Without it, what is behind the shape would.
  return paint && paint.opacity > leastOpacity ? paint : fill
}

/** The colours of a fill. Of several, the paint's own one is the plain colour that comes nearest. */
export function readPaint(
  fill: XmlElement | undefined,
  source: ColorSource,
): PaintColor | BlendedPaint | undefined {
  switch (fill && localName(fill)) {
    case 'solidFill':
      return readColor(fill, source)
    case 'gradFill':
      return readGradient(fill, source)
    case 'pattFill':
      return readPattern(fill!, source)
    default:
      return undefined
  }
}

/** The plain colour is a mixture of all stops, each weighed by the stretch of the gradient around it. */
function readGradient(fill: XmlElement | undefined, source: ColorSource): BlendedPaint | undefined {
  const stops = childrenNamed(childElement(fill, 'a:gsLst'), 'a:gs')
    .slice(0, mostStops)
    .flatMap(stop => {
      const color = readColor(stop, source)
      return color ? [{ ...color, at: readShare(stop.attributes.pos) }] : []
    })
    .sort((a, b) => a.at - b.at)
  if (!stops.length) return undefined
  const borders = stops.map((stop, index) => {
    const next = stops[index + 1]
    return next ? (stop.at + next.at) / 2 : 1
  })
  const weighed = stops.map((stop, index) => ({
    ...stop,
    weight: Math.max(0, borders[index]! - (borders[index - 1] ?? 0)),
  }))
  return { ...mixColors(weighed), blend: { kind: 'gradient', stops, ...readDirection(fill) } }
}

function readDirection(fill: XmlElement | undefined): Omit<Gradient, 'kind' | 'stops'> {
  const path = childElement(fill, 'a:path')
  if (path) {
    const inner = childElement(path, 'a:fillToRect')?.attributes
    const [l, t, r, b] = [inner?.l, inner?.t, inner?.r, inner?.b].map(readShare)
    const focus = { x: (l! + 1 - r!) / 2, y: (t! + 1 - b!) / 2 }
    const form = path.attributes.path
    const isSquare = form === 'rect'
    return {
      deg: 0,
      isScaled: true,
      focus,
      ...(form === 'circle' && {
        ring: readRing(childElement(fill, 'a:tileRect')),
        core: { width: Math.max(0, 1 - l! - r!), height: Math.max(0, 1 - t! - b!) },
      }),
      ...(isSquare && { isSquare }),
    }
  }
  const line = childElement(fill, 'a:lin')?.attributes
  const isUpright = !readFlag(fill?.attributes.rotWithShape ?? '1')
  return { deg: readDegrees(line?.ang), isScaled: readFlag(line?.scaled), isUpright }
}

/** Gradients that spread from a corner fill more than their shape. */
function readRing(tile: XmlElement | undefined): ShareBox {
  const { l, t, r, b } = tile?.attributes ?? {}
  return {
    left: readShare(l),
    top: readShare(t),
    right: 1 - readShare(r),
    bottom: 1 - readShare(b),
  }
}

/** The fill of a style, running as that of the shape says, which names no colours. */
export function turnedLike(fill: Fill, own: XmlElement | undefined): Fill {
  const hasDirection = childElement(own, 'a:lin') ?? childElement(own, 'a:path')
  if (!hasDirection || !fill || isPicture(fill) || !('blend' in fill)) return fill
  const { blend } = fill
  if (blend.kind !== 'gradient') return fill
  return { ...fill, blend: { kind: blend.kind, stops: blend.stops, ...readDirection(own) } }
}

/**
 * The fill for a shape's own box. That is turned and mirrored with all that is in it, so what stays upright has to
 * run the other way there.
 */
export function fillWithin(fill: Fill, { deg, flipH, flipV }: Box): Fill {
  if (isPicture(fill)) {
    const { isUpright, ...picture } = fill
    return isUpright && deg ? { ...picture, turnedBack: { deg, flipH, flipV } } : picture
  }
  if (!fill || !('blend' in fill)) return fill
  const { blend } = fill
  if (blend.kind !== 'gradient' || !blend.isUpright) return fill
  const turned = blend.deg - deg
  const mirrored = flipH ? 180 - turned : turned
  const own = { ...blend, deg: fullTurn(flipV ? -mirrored : mirrored), isUpright: false }
  return { ...fill, blend: own }
}

function readPattern(fill: XmlElement, source: ColorSource): PaintColor | BlendedPaint | undefined {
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

/** The plain colour of a fill, or the one that comes nearest; undefined for none and for a picture. */
export function paintOf(fill: Fill): PaintColor | undefined {
  return isPicture(fill) ? undefined : fill
}
