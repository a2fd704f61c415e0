import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { emptyArray } from '#office/model/values/empty.ts'

const sectionAttrs: AttrMap = {
  id: AttrSpec.id,
  /** the slide that the section begins with */
  slideId: AttrSpec.optional,
  title: AttrSpec.optional,
}

/** The sections of a presentation, an attribute of its settings. */
export const sections = AttrSpec.createOptional({
  empty_value: emptyArray,
  normalizer: AttrSpec.createArrayNormalizer(AttrSpec.create({ deep: sectionAttrs })),
})
