import { getConditionKey } from './conditions/criterion.ts'
import { getLookupKey } from './lookup/search.ts'
import { ValueIndex } from './value-index.ts'

/**
 * What look-ups and conditions remember of a large range, whose values are numbered row by row. Whoever
 * keeps the values keeps this beside them, and drops it when one of them changes.
 */
export class VectorIndexes {
  readonly lookups = new ValueIndex(getLookupKey)
  readonly conditions = new ValueIndex(getConditionKey)
}
