import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'

/** How the lines of a justified paragraph fill their room, and what may stand beyond it. */
export const lineSpaceAttrs = {
  /** Spaces in justified lines become narrower for one more word that nearly fits. */
  narrowsSpaces: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** Justified lines have wider gaps between all letters, not only between words: Thai has few spaces. */
  spreadsLetters: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** px: the width of the column that the paragraph is in. Its indents keep it inside that. */
  columnWidth: AttrSpec.createOptional({ normalizer: 'positiveNumber' }),
  /** Lines that end in a manual line break are justified, too. */
  stretchesBreaks: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** The last line of the paragraph is justified, too. */
  stretchesEnd: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** East Asian points and commas stay inside the line: no hanging punctuation. */
  keepsPointsInside: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
} satisfies AttrMap
