import type { PartialTransform } from '#office/drawing/math/transform-record.ts'
import { TransformUtil } from '#office/drawing/math/transform-util.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'

/** Where an object lies, px of the slide or of the group around it. */
export function transformAttr(defaults?: PartialTransform): AttrSpec {
  return AttrSpec.create({ deep: TransformUtil.getAttrs(defaults) })
}

/** Of objects that may inherit their place. `emptyValue` is where one lies that inherits none either. */
export function optionalTransformAttr(emptyValue: PartialTransform): AttrSpec {
  return AttrSpec.createOptional({ deep: TransformUtil.getAttrs(emptyValue) })
}
