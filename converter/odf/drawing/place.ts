import type { Matrix } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'
import { fullTurn, isLying } from '../../drawing/box.ts'
import { angleFromDegrees } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readEmu } from '../lengths.ts'
import { readTransforms } from './drawing-transform.ts'

/** Where a shape stands, in 1/12700 pt. The upright box is turned and mirrored about its centre. */
export interface Place {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
  /** radians, clockwise */
  readonly turn: number
  readonly flipH?: boolean
  readonly flipV?: boolean
}

/** The place of anything that is given by its corner and size, and by what is done to it then. */
export function readPlace({ attributes }: XmlElement): Place {
  const length = (name: string) => readEmu(attributes[name])
  const [rx, ry] = [length('svg:rx') ?? length('svg:r'), length('svg:ry') ?? length('svg:r')]
  const width = length('svg:width') ?? (rx === undefined ? 0 : 2 * rx)
  const height = length('svg:height') ?? length('fo:min-height') ?? (ry === undefined ? 0 : 2 * ry)
  const x = length('svg:x') ?? (length('svg:cx') ?? width / 2) - width / 2
  const y = length('svg:y') ?? (length('svg:cy') ?? height / 2) - height / 2
  const upright = { x, y, width, height, turn: 0 }
  const text = attributes['draw:transform']
  return text === undefined ? upright : transformed(upright, readTransforms(text))
}

/** The box around a line, mirrored so that the line always runs from its upper left corner to the lower right one. */
export function placeBetween(from: Point, to: Point): Place {
  return {
    x: Math.min(from.x, to.x),
    y: Math.min(from.y, to.y),
    width: Math.abs(to.x - from.x),
    height: Math.abs(to.y - from.y),
    turn: 0,
    flipH: to.x < from.x,
    flipV: to.y < from.y,
  }
}

/** Whether a turned shape is nearer to lying on its side than to standing. */
export const isOnItsSide = ({ turn }: Place): boolean => isLying(fullTurn((turn * 180) / Math.PI))

/** The upright box that a shape fills when it lies on its side: width and height change places about the same middle. */
export const boxOnItsSide = ({ x, y, width, height }: Place): PlaceBox => ({
  x: x + (width - height) / 2,
  y: y + (height - width) / 2,
  width: height,
  height: width,
})

/** The upright box around all places, as they are seen. */
export function placeAround(places: readonly Place[]): Place {
  if (places.length === 0) return { x: 0, y: 0, width: 0, height: 0, turn: 0 }
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const { x, y, width, height, turn } of places) {
    const [sin, cos] = [Math.abs(Math.sin(turn)), Math.abs(Math.cos(turn))]
    const [across, down] = [width * cos + height * sin, width * sin + height * cos]
    const [centerX, centerY] = [x + width / 2, y + height / 2]
    left = Math.min(left, centerX - across / 2)
    top = Math.min(top, centerY - down / 2)
    right = Math.max(right, centerX + across / 2)
    bottom = Math.max(bottom, centerY + down / 2)
  }
  return { x: left, y: top, width: right - left, height: bottom - top, turn: 0 }
}

/**
 * Writes `a:xfrm`, or the element of that kind that frames have. `inside` is what a group covers in the coordinates of its
 * members.
 */
export function transformElement(place: Place, name = 'a:xfrm', inside?: PlaceBox): XmlElement {
  const degrees = (place.turn * 180) / Math.PI
  return makeElement(
    name,
    {
      rot: Math.abs(degrees) < 0.01 ? undefined : angleFromDegrees(degrees),
      flipH: place.flipH ? 1 : undefined,
      flipV: place.flipV ? 1 : undefined,
    },
    [
      ...boxElements(place, 'a:off', 'a:ext'),
      ...(inside ? boxElements(inside, 'a:chOff', 'a:chExt') : []),
    ],
  )
}

/** The box of a place, without its turn */
export type PlaceBox = Pick<Place, 'x' | 'y' | 'width' | 'height'>

const boxElements = ({ x, y, width, height }: PlaceBox, corner: string, size: string) => [
  makeElement(corner, { x: Math.round(x), y: Math.round(y) }),
  makeElement(size, { cx: Math.round(width), cy: Math.round(height) }),
]

/** Where a place comes to stand. A slanted box is drawn without its slant. */
function transformed({ x, y, width, height }: Place, [a, b, c, d, e, f]: Matrix): Place {
  const [centerX, centerY] = [x + width / 2, y + height / 2]
  const seen = { x: a * centerX + c * centerY + e, y: b * centerX + d * centerY + f }
  const across = Math.hypot(a, b)
  const isMirrored = a * d - b * c < 0
  const down = across === 0 ? Math.hypot(c, d) : Math.abs(a * d - b * c) / across
  const size = { width: width * across, height: height * down }
  return {
    x: seen.x - size.width / 2,
    y: seen.y - size.height / 2,
    ...size,
    turn: Math.atan2(b, a),
    flipV: isMirrored,
  }
}
