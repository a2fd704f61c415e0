import type { Size } from '#common/size.ts'
import { type PicturePlace, writeCutPicture } from '../../images/cut-mark.ts'
import { round } from '../../round.ts'
import type { Tiles } from '../figure.ts'

/** How a picture is repeated along one side of an area, in px. */
interface Repeated {
  /** where the first repetition begins, and how long each is */
  readonly start: number
  readonly length: number
  /** where the pictures in one repetition begin, from its start */
  readonly places: readonly number[]
  readonly isOnce: boolean
}

/**
 * Browsers keep a picture of all that is repeated, also of what lies outside: where a picture is longer than the side
 * that it is repeated along, it is the side itself, with what is seen of one or two pictures.
 */
function repeatAlong(side: number, start: number, length: number): Repeated {
  if (length < side) return { start, length, places: [0], isOnce: false }
  const first = (start % length) - (start > 0 ? length : 0)
  const places = [first, first + length].filter(place => place > -length && place < side)
  return { start: 0, length: side, places, isOnce: true }
}

/** The SVG of an area filled with the picture, and what that refers to. */
export function drawTiles(
  name: string,
  tiles: Tiles,
  size: Size,
  id: string,
): readonly [definitions: string, content: string] {
  const { width, height } = tiles
  const across = repeatAlong(size.width, tiles.left, width)
  const down = repeatAlong(size.height, tiles.top, height)
  const places = down.places.flatMap(top =>
    across.places.map(left => ({ left, top, width, height })),
  )
  if (across.isOnce && down.isOnce) {
    return ['', places.map(place => drawWithin(name, place, size)).join('')]
  }
  const place = `x="${round(across.start)}" y="${round(down.start)}" width="${round(across.length)}" height="${round(down.length)}"`
  const tile = places.map(one => writeCutPicture(name, one)).join('')
  return [
    `<pattern id="${id}" patternUnits="userSpaceOnUse" ${place}>${tile}</pattern>`,
    `<rect width="${size.width}" height="${size.height}" fill="url(#${id})"/>`,
  ]
}

/** The part of a picture that lies in the area. */
function drawWithin(name: string, place: PicturePlace, area: Size): string {
  const { left, top, width, height } = place
  const cut = {
    left: Math.max(0, -left / width),
    top: Math.max(0, -top / height),
    right: Math.max(0, (left + width - area.width) / width),
    bottom: Math.max(0, (top + height - area.height) / height),
  }
  return writeCutPicture(name, place, cut)
}
