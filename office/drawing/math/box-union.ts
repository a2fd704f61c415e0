/*
 * Takes the outermost value for each side and returns a new box, leaving both given ones
 * unchanged.
 */
import type { BoundingBox } from './bounding-box.ts'

/** The smallest box that holds both. */
export function boxUnion(a: BoundingBox, b: BoundingBox): BoundingBox {
  return {
    left: Math.min(a.left, b.left),
    top: Math.min(a.top, b.top),
    right: Math.max(a.right, b.right),
    bottom: Math.max(a.bottom, b.bottom),
  }
}
