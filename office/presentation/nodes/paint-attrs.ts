import { fillKeys, strokeKeys } from '#office/drawing/geometry/path-config.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'

const optionalKeys = (keys: readonly string[]) =>
  AttrSpec.createOptional({
    deep: Object.fromEntries(keys.map(key => [key, AttrSpec.optional])),
  })

/** Whether the outline is drawn, and how. */
export function strokeAttrs(isStroked: boolean) {
  return {
    stroke: AttrSpec.createOptional({ empty_value: isStroked }),
    stroke_config: optionalKeys(strokeKeys),
  } satisfies AttrMap
}

/** Whether the inside is filled, and how: a fill without "#" is the id of a picture. */
export function fillAttrs(isFilled: boolean) {
  return {
    fill: AttrSpec.createOptional({ empty_value: isFilled }),
    fill_config: optionalKeys(fillKeys),
  } satisfies AttrMap
}
