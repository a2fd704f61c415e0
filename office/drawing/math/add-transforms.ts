import { ensureDeg, ensureSkew } from './angles.ts'
import { copyTransform, type PartialTransform, type TransformRecord } from './transform-record.ts'

export function addTranslate<T extends TransformRecord>(record: T, dx = 0, dy = 0): T {
  record.left += dx
  record.top += dy
  return record
}

/** Sets the size, with the signs that the old one had; what had no size isn't mirrored. */
export function addScale<T extends TransformRecord>(record: T, width?: number, height?: number): T {
  if (width != null) record.width = width * (Math.sign(record.width) || 1)
  if (height != null) record.height = height * (Math.sign(record.height) || 1)
  return record
}

export function addFlip<T extends TransformRecord>(record: T, fx?: number, fy?: number): T {
  if (fx != null) record.width *= Math.sign(fx)
  if (fy != null) record.height *= Math.sign(fy)
  return record
}

export function addRotate<T extends TransformRecord>(record: T, deg = 0): T {
  if (deg) record.deg = ensureDeg(record.deg + deg)
  return record
}

export function addSkewY<T extends TransformRecord>(record: T, deg = 0): T {
  if (deg) record.skewY = ensureSkew(record.skewY + deg)
  return record
}

/** Moved and turned by the delta, but with the size that it names, not one that is larger by so much. */
export function add(
  base: TransformRecord | null | undefined,
  delta: PartialTransform | null | undefined,
): TransformRecord {
  if (!base || !delta) return copyTransform(base ?? delta) as TransformRecord
  const sum = copyTransform(base)
  addTranslate(sum, delta.left, delta.top)
  addScale(sum, delta.width, delta.height)
  addRotate(sum, delta.deg)
  return addSkewY(sum, delta.skewY)
}
