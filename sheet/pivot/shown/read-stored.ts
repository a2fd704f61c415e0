import type { FeatureJson } from '../../model/workbook/snapshot.ts'

/** Stored caches or tables by their ids. Of several with one id the first counts. */
export function readStored<Json extends { readonly id: string }>(
  list: readonly FeatureJson[],
): Map<string, Json> {
  const known = new Map<string, Json>()
  // Damaged files have null among them.
  for (const one of list as readonly unknown[] as readonly (Json | null)[]) {
    if (one && !known.has(one.id)) known.set(one.id, one)
  }
  return known
}
