import { childElement, childrenNamed, type XmlElement } from '../xml/xml-element.ts'
import { mixColors } from './color/paint-color.ts'
import { type ColorSource, readColor } from './color/read-color.ts'
import { mostStops } from './drawing-limits.ts'
import { type BlendedPaint, type Fill, type Gradient, isPicture, type ShareBox } from './figure.ts'
import { readDegrees, readFlag, readShare } from './read-values.ts'

/** Reads `a:gradFill`. The plain colour is a mixture of all stops, each weighed by the stretch of the gradient around it. */
export function readGradient(fill: XmlElement, source: ColorSource): BlendedPaint | undefined {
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

function readDirection(fill: XmlElement): Omit<Gradient, 'kind' | 'stops'> {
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
  const isUpright = !readFlag(fill.attributes.rotWithShape ?? '1')
  return { deg: readDegrees(line?.ang), isScaled: readFlag(line?.scaled), isUpright }
}

/**
 * The box through whose corners the last colour goes (`a:tileRect`): the shape's own or, for circles that spread from one
 * of its corners, a larger one.
 */
function readRing(tile: XmlElement | undefined): ShareBox {
  const { l, t, r, b } = tile?.attributes ?? {}
  return {
    left: readShare(l),
    top: readShare(t),
    right: 1 - readShare(r),
    bottom: 1 - readShare(b),
  }
}

/**
 * A shape may have a gradient without colours of its own (`own`), which only says where those of its style run: gives the
 * style's `fill` that direction.
 */
export function turnedLike(fill: Fill, own: XmlElement | undefined): Fill {
  const hasDirection = childElement(own, 'a:lin') ?? childElement(own, 'a:path')
  if (!own || !hasDirection || !fill || isPicture(fill) || !('blend' in fill)) return fill
  const { blend } = fill
  if (blend.kind !== 'gradient') return fill
  return { ...fill, blend: { kind: blend.kind, stops: blend.stops, ...readDirection(own) } }
}
