import type { Point } from '#common/point.ts'
import { positiveModulo } from '#common/positive-modulo.ts'
import type { Size } from '#common/size.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import type { Box } from './figure.ts'
import { readDegrees, readFlag, readPx } from './read-values.ts'

/** The box that an `a:xfrm` describes. */
export function readBox(transform: XmlElement | undefined): Box | undefined {
  const size = childElement(transform, 'a:ext')
  if (!transform || !size) return undefined
  const corner = childElement(transform, 'a:off')
  return {
    left: readPx(corner?.attributes.x),
    top: readPx(corner?.attributes.y),
    width: Math.abs(readPx(size.attributes.cx)),
    height: Math.abs(readPx(size.attributes.cy)),
    deg: readDegrees(transform.attributes.rot),
    flipH: readFlag(transform.attributes.flipH),
    flipV: readFlag(transform.attributes.flipV),
  }
}

export const uprightBox = (width: number, height: number): Box => ({
  left: 0,
  top: 0,
  width,
  height,
  deg: 0,
  flipH: false,
  flipV: false,
})

/** The part of a group's own coordinates that fills the group's box. */
export interface GroupSpace {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** Takes a box out of its group: the result stands where the member is seen. */
export function placeMember(member: Box, space: GroupSpace, group: Box): Box {
  const scaleX = space.width ? group.width / space.width : 1
  const scaleY = space.height ? group.height / space.height : 1
  // Sizes are those before the member is turned: on its side, its width runs along the height of the group.
  const isOnItsSide = isLying(member.deg)
  const width = member.width * (isOnItsSide ? scaleY : scaleX)
  const height = member.height * (isOnItsSide ? scaleX : scaleY)

  // from the group's centre to the member's
  let x = (member.left + member.width / 2 - space.left) * scaleX - group.width / 2
  let y = (member.top + member.height / 2 - space.top) * scaleY - group.height / 2
  if (group.flipH) x = -x
  if (group.flipV) y = -y
  const center = turnedAbout(centerOf(group), { x, y }, group.deg)

  const turn = group.flipH === group.flipV ? member.deg : -member.deg
  return {
    left: center.x - width / 2,
    top: center.y - height / 2,
    width,
    height,
    deg: fullTurn(turn + group.deg),
    flipH: member.flipH !== group.flipH,
    flipV: member.flipV !== group.flipV,
  }
}

const centerOf = ({ left, top, width, height }: Box): Point => ({
  x: left + width / 2,
  y: top + height / 2,
})

/** Where a point lies that is turned clockwise about `center`, from which it is `distance` away. */
export function turnedAbout(center: Point, distance: Point, deg: number): Point {
  const angle = (deg * Math.PI) / 180
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
  return {
    x: center.x + distance.x * cos - distance.y * sin,
    y: center.y + distance.x * sin + distance.y * cos,
  }
}

/**
 * Whether a turned box is rather wide where it was high. At exactly 135° and 315° it isn't: watermarks that run up to the
 * right are turned by 315°.
 */
export function isLying(deg: number): boolean {
  return (deg >= 45 && deg < 135) || (deg >= 225 && deg < 315)
}

/**
 * The box for a text or picture that is turned by `turn` degrees within its shape, which it fills as it lies then. Texts
 * aren't mirrored with their shapes, as nobody could read them.
 */
export function turnedBox(box: Box, turn: number): Box {
  const size = isLying(turn) ? { width: box.height, height: box.width } : box
  return { ...sizedBox(box, size), deg: fullTurn(box.deg + turn), flipH: false, flipV: false }
}

/** A box of another size with the same middle. */
export const sizedBox = (box: Box, { width, height }: Size): Box => ({
  ...box,
  left: box.left - (width - box.width) / 2,
  top: box.top - (height - box.height) / 2,
  width,
  height,
})

/** The same angle between 0 and 360 degrees. */
export const fullTurn = (deg: number): number => positiveModulo(deg, 360)

/** The size of the upright frame around a turned box. */
export function frameSize({ width, height, deg }: Box): Size {
  const sin = Math.abs(Math.sin((deg * Math.PI) / 180))
  const cos = Math.abs(Math.cos((deg * Math.PI) / 180))
  return { width: width * cos + height * sin, height: width * sin + height * cos }
}
