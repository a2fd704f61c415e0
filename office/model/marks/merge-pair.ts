import { type MarkSet, mergeSet } from './mark-set.ts'

const mergedSets = new WeakMap<MarkSet, WeakMap<MarkSet, MarkSet>>()

/**
 * As `mergeSet`, but each two sets are merged once. The texts of a document mostly share a few sets, and
 * so do the results.
 */
export function mergePair(inherited: MarkSet | undefined, own: MarkSet): MarkSet {
  if (!inherited?.length) return own
  if (own.length === 0) return inherited
  let results = mergedSets.get(inherited)
  if (!results) {
    results = new WeakMap()
    mergedSets.set(inherited, results)
  }
  let merged = results.get(own)
  if (!merged) {
    merged = mergeSet(inherited, own)
    results.set(own, merged)
  }
  return merged
}
