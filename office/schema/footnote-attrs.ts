import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'

/** A reference in a paragraph's text. */
export interface FootnoteReference {
  /** how many characters of the text come before it */
  readonly at: number
  readonly id: string
}

/** An attribute of paragraphs */
export const footnoteReferences = AttrSpec.createOptional({
  array: AttrSpec.create({
    deep: {
      at: AttrSpec.create({ default: 0, normalizer: 'nonNegativeNumber' }),
      // A reference that comes without an id gets an empty one, and so refers to no footnote.
      id: AttrSpec.create({ default: '', normalizer: 'string' }),
    },
  }),
})

export const footnoteAttrs = {
  /**
   * The block is part of the footnote with this id. It follows the block that refers to that, and stands at the foot of
   * its page.
   */
  footnote: AttrSpec.createOptional({ normalizer: 'string' }),
} satisfies AttrMap
