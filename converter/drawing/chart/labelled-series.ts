import type { CachedValue } from './read-cache.ts'

/** What labels tell of the points of a series */
export interface LabelledSeries {
  readonly name: string
  readonly categories: readonly CachedValue[]
  readonly values: readonly (number | null)[]
  /** how the cells show the values */
  readonly format: string | undefined
  /** the formats of single cells that show their values in another way, by point */
  readonly ownFormats?: readonly (string | null)[] | undefined
  /** of bubbles, by point; empty for other series */
  readonly sizes: readonly (number | null)[]
}
