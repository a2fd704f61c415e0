import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'

/** How lines come to be as wide as their room, and no wider. */
export const lineSpaceAttrs = {
  /** The spaces of its lines, which are as wide as their room, become narrower for a word that nearly fits. */
  narrowsSpaces: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** Such lines have wider gaps between all letters, not only between words: Thai has few spaces. */
  spreadsLetters: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** Lines that its author ended are as wide as their room, too. */
  stretchesBreaks: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** So is the last one. */
  stretchesEnd: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** No East Asian point or comma stands behind the end of a line. */
  keepsPointsInside: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
} satisfies AttrMap
