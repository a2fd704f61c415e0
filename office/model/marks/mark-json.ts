import { isEqual } from 'es-toolkit'
import { emptyArray } from '../values/empty.ts'

/** A mark as documents store it: the name of its type and its attributes. */
export interface MarkJson {
  readonly _: string
  readonly [attr: string]: unknown
}

export type MarkJsonSet = readonly MarkJson[]

const byType = (marks: MarkJsonSet): ReadonlyMap<string, MarkJson> =>
  new Map(marks.map(mark => [mark._, mark]))

/** The order doesn't count. */
export function sameSetJSON(a: MarkJsonSet, b: MarkJsonSet): boolean {
  if (a === b) return true
  return a.length === b.length && isEqual(byType(a), byType(b))
}

/**
 * The last list as it is, then what earlier lists hold of other types. The order of ranks is lost:
 * reading the list as marks restores it.
 */
export function mergeSetJSON(...lists: readonly (MarkJsonSet | null | undefined)[]): MarkJsonSet {
  let merged: MarkJsonSet = emptyArray
  for (const list of [...lists].reverse()) {
    if (!list?.length) continue
    if (merged.length === 0) {
      merged = list
      continue
    }
    const types = new Set(merged.map(mark => mark._))
    const added: MarkJson[] = []
    for (const mark of [...list].reverse()) {
      if (types.has(mark._)) continue
      types.add(mark._)
      added.push(mark)
    }
    if (added.length > 0) merged = [...merged, ...added]
  }
  return merged
}

/** The marks without those that `removed` repeats; null when nothing goes. */
export function trimSetJSON(
  marks: MarkJsonSet | null | undefined,
  removed: MarkJsonSet | null | undefined,
): MarkJsonSet | null {
  if (!marks?.length || !removed?.length) return null
  const repeated = byType(removed)
  const rest = marks.filter(mark => !isEqual(mark, repeated.get(mark._)))
  return rest.length < marks.length ? rest : null
}
