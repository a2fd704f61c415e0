import { getConditionKey } from './conditions/criterion.ts'
import { getLookupKey } from './lookup/search.ts'
import { ValueIndex } from './value-index.ts'

/**
 * What look-ups and conditions remember of a large range, whose values are numbered row by row. Whoever
 * keeps the values keeps this beside them, and drops it when one of them changes.
 */
export class VectorIndexes {
  readonly lookups = new ValueIndex(getLookupKey)
  /** Of all cells or, where `heldPlaces` are set, of those alone. */
  readonly conditions = new ValueIndex(getConditionKey)
  /** Where most of the range is empty: the places of the cells that may hold something. Else null, and undefined until a condition asks. */
  heldPlaces: readonly number[] | null | undefined
}
