import { isNear } from '#office/model/values/numbers.ts'
import { ensureDeg } from './angles.ts'
import type { PartialTransform } from './transform-record.ts'

export const compareCoords = (a: PartialTransform, b: PartialTransform): boolean =>
  a === b || (isNear(a.left, b.left) && isNear(a.top, b.top))

const sameSize = (a: PartialTransform, b: PartialTransform) =>
  isNear(a.width, b.width) && isNear(a.height, b.height)

const mirroredSize = (a: PartialTransform, b: PartialTransform) =>
  isNear(-(a.width ?? NaN), b.width) && isNear(-(a.height ?? NaN), b.height)

export function compareSize(a: PartialTransform, b: PartialTransform, strict = false): boolean {
  return a === b || sameSize(a, b) || (!strict && mirroredSize(a, b))
}

/** Unless strict, a half turn with both axes mirrored is the same shape. */
export function compareShape(a: PartialTransform, b: PartialTransform, strict = false): boolean {
  if (a === b) return true
  if (!isNear(a.skewY, b.skewY)) return false
  if (isNear(a.deg, b.deg) && sameSize(a, b)) return true
  return !strict && isNear(ensureDeg((a.deg ?? NaN) + 180), b.deg) && mirroredSize(a, b)
}

/** The rotation as it is seen: an object upside down is turned by a further 180 degrees, and so is one without height. */
export function getTrueDeg({ deg = 0, height = 0 }: PartialTransform): number {
  return height > 0 ? deg : ensureDeg(deg + 180)
}
