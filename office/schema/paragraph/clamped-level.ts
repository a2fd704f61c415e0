import { clamp } from 'es-toolkit'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'

const normalizeInteger = AttrSpec.getPresetNormalizer('integer')!

/** A level from 0 to the last. One beyond either end counts as that end, and none as 0. */
export function clampedLevel(last: number): AttrSpec {
  return AttrSpec.createOptional({
    empty_value: 0,
    normalizer: value => {
      const level = normalizeInteger(value)
      return typeof level === 'number' ? clamp(level, 0, last) : undefined
    },
  })
}
