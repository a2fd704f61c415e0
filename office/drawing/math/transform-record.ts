/**
 * Where a floating object lies, on the page or, for a member of a group, in that group. A negative size means that the
 * object is mirrored that way.
 */
export interface TransformRecord {
  /** x of the object's own origin, which is its top left corner before it is turned */
  left: number
  /** y of that origin */
  top: number
  width: number
  height: number
  /** clockwise rotation about the own origin, in degrees */
  deg: number
  /** vertical shear, in degrees */
  skewY: number
}

/** A record as an attribute may hold it. */
export type PartialTransform = Readonly<Partial<TransformRecord>>

export const transformFields = ['left', 'top', 'width', 'height', 'deg', 'skewY'] as const

export const createDefault = (): TransformRecord => ({
  left: 0,
  top: 0,
  width: 100,
  height: 100,
  deg: 0,
  skewY: 0,
})

/** A picture's place in its frame, in fractions of the frame's size: here, all of it. */
export const createImageDefault = (): TransformRecord => ({
  left: 0,
  top: 0,
  width: 1,
  height: 1,
  deg: 0,
  skewY: 0,
})

/** Writes the fields that `source` defines. */
export function assignFields<T extends Partial<TransformRecord>>(
  target: T,
  source: PartialTransform | null | undefined,
): T {
  if (!source) return target
  for (const field of transformFields) {
    const value = source[field]
    if (value !== undefined) target[field] = value
  }
  return target
}

/** Fields that the record lacks stay absent. */
export function copyTransform<T extends PartialTransform | null | undefined>(
  record: T,
  overrides?: PartialTransform,
): T {
  return record && (assignFields(assignFields({}, record), overrides) as T)
}
