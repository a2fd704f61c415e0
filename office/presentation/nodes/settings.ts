/*
 * Adds a list of sections to the settings stored with a presentation; a section points to its
 * first slide by id and holds no slides itself.
 */
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { Settings } from '#office/schema/containers/settings.ts'

const sectionAttrs = {
  id: AttrSpec.id,
  /** the slide that the section begins with */
  slideId: AttrSpec.optional,
  title: AttrSpec.optional,
} satisfies AttrMap

/**
 * Without sections the value is `emptyArray`, and the entries of a stored list are normalized by
 * `sectionAttrs`.
 */
export const settingsAttrs = {
  /** the named parts of the list of slides */
  sections: AttrSpec.createOptional({
    empty_value: emptyArray,
    normalizer: AttrSpec.createArrayNormalizer(AttrSpec.create({ deep: sectionAttrs })),
  }),
} satisfies AttrMap

export class PresentationSettings extends Settings {
  static override getSelfPropertyName(): string {
    return 'PresentationSettings'
  }

  override get attrs(): AttrMap {
    return settingsAttrs
  }
}
