import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'

/** px */
export interface TextColumn {
  /** from the left side of the section's text */
  readonly left: number
  readonly width: number
}

/** Blocks that run in columns: down the first one, then down the next. Their lines are as long as the columns are wide. */
export interface ColumnSection {
  /** the place of its first block in the edit area */
  readonly block: number
  /** the place behind its last one */
  readonly end: number
  /** px from the left side of the pages' text to that of the section's */
  readonly left: number
  readonly columns: readonly TextColumn[]
  /** Its columns are about equally high, and what follows stands below them. */
  readonly isBalanced?: boolean
  /** px from the left of the text to the lines between the columns */
  readonly lines?: readonly number[]
}

const place = AttrSpec.create({ default: 0, normalizer: 'integer' })
const length = AttrSpec.create({ default: 0, normalizer: 'nonNegativeNumber' })

const sectionAttrs = {
  block: place,
  end: place,
  left: AttrSpec.create({ default: 0, normalizer: 'number' }),
  columns: AttrSpec.create({
    array: AttrSpec.create({ deep: { left: length, width: length } satisfies AttrMap }),
  }),
  isBalanced: AttrSpec.createOptional({ normalizer: 'boolean' }),
  lines: AttrSpec.createOptional({ array: length }),
} satisfies AttrMap

/** In the order of the text. Only pagination reads them, so the text isn't drawn anew when they change (`hidden`). */
export const columnSections = AttrSpec.createOptional({
  hidden: true,
  array: AttrSpec.create({ deep: sectionAttrs }),
})
