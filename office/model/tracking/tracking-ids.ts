import { emptyArray } from '../values/empty.ts'

/** Ids of comments, in the order in which they were added, without repeats. */
export type TrackingIds = readonly string[]

/** The order doesn't count. */
export function sameTrackingIds(a: unknown, b: unknown): boolean {
  if (a === b) return true
  if (!Array.isArray(a) || !Array.isArray(b) || a.length !== b.length) return false
  return a.every(id => b.includes(id))
}

/** The same list when there is nothing to add. Removing, too, gives the same list when nothing changes. */
export function addTrackingIds(ids: TrackingIds, added: TrackingIds): TrackingIds {
  const missing = [...new Set(added)].filter(id => !ids.includes(id))
  return missing.length > 0 ? [...ids, ...missing] : ids
}

export function removeTrackingIds(ids: TrackingIds, removed: TrackingIds): TrackingIds {
  return filterIds(ids, id => !removed.includes(id))
}

export function commonTrackingIds(ids: TrackingIds, others: TrackingIds): TrackingIds {
  return filterIds(ids, id => others.includes(id))
}

function filterIds(ids: TrackingIds, keep: (id: string) => boolean): TrackingIds {
  const rest = ids.filter(keep)
  return rest.length === ids.length ? ids : rest
}

/** As elements carry them, joined by blanks. */
export function parseTrackingIds(text: string | null): TrackingIds {
  return text?.split(' ').filter(Boolean) ?? emptyArray
}

/** Nothing for an empty list: the attribute is left out. */
export function formatTrackingIds(ids: TrackingIds): string | undefined {
  return ids.join(' ') || undefined
}
