import { type GroupPlace, placeMember } from '../../art/place-element.ts'
import type { ArtBox, Shape } from '../../art/shape.ts'
import type { BinaryView } from '../../container/binary-view.ts'
import { emuOf } from '../deck-lengths.ts'

export function boxOf({ place, box }: Shape, group: GroupPlace | undefined): ArtBox | undefined {
  if (!group) return place && readPlace(place)
  return box && placeMember(box, group)
}

/**
 * Places are stored in 576ths of an inch. The sides of the longer form begin with the left one, those of the shorter with
 * the upper one.
 */
function readPlace(place: BinaryView): ArtBox | undefined {
  if (place.length < 8) return undefined
  const isLong = place.length >= 16
  const sideAt = (index: number) => emuOf(isLong ? place.i32(index * 4) : place.i16(index * 2))
  const [left, top] = isLong ? [sideAt(0), sideAt(1)] : [sideAt(1), sideAt(0)]
  const [right, bottom] = [sideAt(2), sideAt(3)]
  return { left, top, width: right - left, height: bottom - top }
}
