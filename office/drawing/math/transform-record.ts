/** Where a floating object lies. A negative size means that the object is mirrored that way. */
export interface TransformRecord {
  /** x of the object's own origin on the page */
  left: number
  /** y of the object's own origin on the page */
  top: number
  width: number
  height: number
  /** clockwise rotation about the own origin, in degrees */
  deg: number
  /** vertical shear, in degrees */
  skewY: number
}
