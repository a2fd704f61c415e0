import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { AttrNormalizer } from '#office/model/attrs/preset-normalizers.ts'
import type { MarkJsonSet } from '#office/model/marks/mark-json.ts'
import { mixinGetterValue } from '#office/model/mixins/mixin.ts'
import type { AnyClass } from '#office/model/mixins/self-property-name.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { defaultBulletFormat } from './formats/list-formats.ts'
import { maxStart } from './formats/max-start.ts'

/** How the items of a list look at one level. */
export interface ListLevel {
  /** the first item's number */
  readonly start: number
  /** the name of a number format, or "bullet_" and the bullet */
  readonly format: string
  /** the marker, with "%1" for the number at level 0 and so on */
  readonly text: string
  /** of the marker in its box. With "left", Roman numbers still stand to the right; with "start" they don't. */
  readonly align: 'left' | 'right' | 'start'
  readonly marks: MarkJsonSet
}

/** A level as lists store it: what is left out is inherited. */
export type ListLevelJson = Partial<ListLevel>

const normalizeInteger = AttrSpec.getPresetNormalizer('integer')!

const normalizeStart: AttrNormalizer = value => {
  const start = normalizeInteger(value)
  return typeof start === 'number' && start >= 0 && start <= maxStart ? start : undefined
}

/** Marks that a marker never takes on. */
const refusedMarks: readonly unknown[] = ['underline', 'link', 'tracking']

/** The style of the markers of a level, or of the marker of one paragraph */
export const listMarksSpec = AttrSpec.createOptional({
  empty_value: emptyArray,
  normalizer: AttrSpec.createMarksNormalizer(mark => !refusedMarks.includes(mark._)),
  clearable: true,
})

export const listConfigAttrs: Readonly<Record<keyof ListLevel, AttrSpec>> = {
  start: AttrSpec.createOptional({ empty_value: 1, normalizer: normalizeStart }),
  format: AttrSpec.createOptional({ empty_value: defaultBulletFormat, normalizer: 'string' }),
  text: AttrSpec.createOptional({ empty_value: '%1', normalizer: 'string' }),
  align: AttrSpec.createOptional({ empty_value: 'left', normalizer: ['left', 'right', 'start'] }),
  marks: listMarksSpec,
}

export const listConfigAttrsList = Object.keys(listConfigAttrs) as readonly (keyof ListLevel)[]

const rightAlignedListConfigAttrs: AttrMap = AttrSpec.mergeTypeAttrs(listConfigAttrs, {
  align: { empty_value: 'right' },
})

/** Makes lists of the type, and of those derived from it, align their markers to the right. */
export function setRightAlignedListConfigAttrs(
  type: AnyClass<{ readonly listConfigAttrs: AttrMap }>,
): void {
  mixinGetterValue(type, 'listConfigAttrs', rightAlignedListConfigAttrs)
}

/** The level with its five attributes alone. */
export function toListLevelJson(level: ListLevel): ListLevel {
  const { start, format, text, align, marks } = level
  return { start, format, text, align, marks }
}

/** The values of a level that stores none. `attrs` are `listConfigAttrs`, or what a type has made of them. */
export function emptyListLevel(attrs: AttrMap): ListLevel {
  return AttrSpec.emptyAttrs(attrs) as unknown as ListLevel
}
