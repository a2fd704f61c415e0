import type { Point } from '#common/point.ts'
import type { Size } from '#common/size.ts'
import { fullTurn } from '../../../drawing/box.ts'
import { toShare } from '../../../drawing/color/paint-color.ts'
import { makeColor } from '../../../drawing/color/solid-fill.ts'
import { angleFromDegrees, unitsFromShare } from '../../../drawing/units.ts'
import { makeElement } from '../../../xml/make-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import { readShare } from '../../lengths.ts'
import { mixedAt, type Opacity, readPart, readStops, type Stop, spread } from './gradient-stops.ts'

/** For shapes of unknown size. Only the proportions count. */
const usualSize: Size = { width: 4, height: 3 }

interface FilledShape {
  /** EMU */
  readonly size: Size | undefined
  readonly opacity: Opacity
  /** "rrggbb", where only the opacity changes */
  readonly color?: string
}

export function makeGradient(
  gradient: XmlElement | undefined,
  { size = usualSize, opacity, color }: FilledShape,
): XmlElement {
  const stops = readStops(gradient, opacity, color)
  const { name = '', attributes = {} } = gradient ?? {}
  if (name === 'svg:linearGradient') return lineBetweenPoints(attributes, stops, size)
  if (name === 'svg:radialGradient') return aroundPoint(attributes, stops)
  const border = toShare(readShare(attributes['draw:border']) ?? 0)
  const centerAt = (side: string) => readShare(attributes[side]) ?? 0.5
  // 0° runs down from the top, and angles count counter-clockwise. Modern ones start at the left and count clockwise.
  const angle = 90 - readAngle(attributes['draw:angle'])
  switch (attributes['draw:style']) {
    case 'radial':
    case 'ellipsoid':
    case 'square':
    case 'rectangular': {
      const center = { x: centerAt('draw:cx'), y: centerAt('draw:cy') }
      const [path, reach] = pathAround(attributes['draw:style'], center, size)
      return gradientAround(center, path, spread(stops, reach * (1 - border), 0))
    }
    case 'axial':
      return along(angle, [
        ...spread(stops, 0.5, border / 2),
        ...spread(stops, 0.5, 1 - border / 2),
      ])
    default:
      return along(angle, spread(stops, border, 1))
  }
}

type GradientPath = 'circle' | 'shape' | 'rect'

/**
 * How colours lie around a point. They end in a circle or oval as large as that around the whole shape, wherever
 * the point is; modern ones end at the corner or side that is furthest from it.
 */
function pathAround(
  style: string,
  center: Point,
  { width, height }: Size,
): readonly [path: GradientPath, reach: number] {
  if (style === 'ellipsoid') return ['shape', Math.SQRT1_2 / reachFrom(center)]
  if (style !== 'radial') return ['rect', 1]
  const [across, down] = [Math.max(center.x, 1 - center.x), Math.max(center.y, 1 - center.y)]
  const furthest = Math.hypot(across * width, down * height) || 1
  return ['circle', Math.hypot(width, height) / 2 / furthest]
}

/** To the furthest side, in shares of the shape */
const reachFrom = ({ x, y }: Point) => Math.max(x, 1 - x, y, 1 - y)

/** `svg:linearGradient`, which some programs write: it names the two points between which the colours run. */
function lineBetweenPoints(
  attributes: XmlElement['attributes'],
  stops: readonly Stop[],
  { width, height }: Size,
): XmlElement {
  const point = (at: 1 | 2): Point => ({
    x: (readPart(attributes[`svg:x${at}`], at - 1) - 0.5) * width,
    y: (readPart(attributes[`svg:y${at}`], 0) - 0.5) * height,
  })
  const [start, end] = [point(1), point(2)]
  const angle = Math.atan2(end.y - start.y, end.x - start.x)
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  const whole = Math.abs(cos) * width + Math.abs(sin) * height || 1
  const shareOf = ({ x, y }: Point) => (x * cos + y * sin) / whole + 0.5
  return along((angle * 180) / Math.PI, spread(stops, shareOf(start), shareOf(end)))
}

function aroundPoint(attributes: XmlElement['attributes'], stops: readonly Stop[]): XmlElement {
  const center = { x: readPart(attributes['svg:cx'], 0.5), y: readPart(attributes['svg:cy'], 0.5) }
  const reach = readPart(attributes['svg:r'], 0.5)
  return gradientAround(center, 'shape', spread(stops, 0, reach / reachFrom(center)))
}

function along(degrees: number, stops: readonly Stop[]): XmlElement {
  const ang = angleFromDegrees(fullTurn(degrees))
  return makeElement('a:gradFill', {}, [stopList(stops), makeElement('a:lin', { ang, scaled: 0 })])
}

function gradientAround({ x, y }: Point, path: GradientPath, stops: readonly Stop[]): XmlElement {
  const center = {
    l: unitsFromShare(x),
    t: unitsFromShare(y),
    r: unitsFromShare(1 - x),
    b: unitsFromShare(1 - y),
  }
  // The circles are around their focus, and reach the corner that is furthest from it.
  const [across, down] = [Math.max(x, 1 - x), Math.max(y, 1 - y)]
  const whole = {
    l: unitsFromShare(x - across),
    t: unitsFromShare(y - down),
    r: unitsFromShare(1 - x - across),
    b: unitsFromShare(1 - y - down),
  }
  return makeElement('a:gradFill', {}, [
    stopList(stops),
    makeElement('a:path', { path }, [makeElement('a:fillToRect', center)]),
    path === 'circle' ? makeElement('a:tileRect', whole) : undefined,
  ])
}

/** Modern gradients end where the shape does: what lies beyond is cut off. The stops have to be in order. */
function stopList(stops: readonly Stop[]): XmlElement {
  const inside = stops.filter(({ at }) => at >= 0 && at <= 1)
  const shown = [
    ...(stops[0]!.at < 0 ? [mixedAt(stops, 0)] : []),
    ...inside,
    ...(stops.at(-1)!.at > 1 ? [mixedAt(stops, 1)] : []),
  ]
  return makeElement(
    'a:gsLst',
    {},
    shown.map(({ at, color, opacity }) =>
      makeElement('a:gs', { pos: unitsFromShare(at) }, [makeColor(color, opacity)]),
    ),
  )
}

/** Degrees of "45deg", or of the plain tenths of degrees of older files. */
export function readAngle(text = '0'): number {
  const value = Number.parseFloat(text) || 0
  if (text.endsWith('deg')) return value
  if (text.endsWith('grad')) return value * 0.9
  return text.endsWith('rad') ? (value * 180) / Math.PI : value / 10
}
