/** Makes one value of new data and what is pending already, if anything is. */
export type Merger = (data: never, pending: never) => unknown

export type PresetMergerName = 'array' | 'unique_array' | 'set'

/** Shared by all schedulers: whoever names the same preset gets the same function. */
export const presetMergerCache: ReadonlyMap<string, Merger> = new Map<PresetMergerName, Merger>([
  ['array', mergeArray],
  ['unique_array', mergeUniqueArray],
  ['set', mergeSet],
])

export function getPresetMerger(name: string): Merger {
  const merger = presetMergerCache.get(name)
  if (!merger) throw new Error(`Unknown preset merger: ${name}`)
  return merger
}

/** What is pending grows in place: nobody else has it. */
function toPendingArray(pending: unknown): unknown[] {
  if (Array.isArray(pending)) return pending
  return pending == null ? [] : [pending]
}

function mergeArray(data: unknown, pending: unknown): unknown[] {
  const merged = toPendingArray(pending)
  for (const item of listOf(data)) merged.push(item)
  return merged
}

function mergeUniqueArray(data: unknown, pending: unknown): unknown[] {
  const merged = toPendingArray(pending)
  for (const item of listOf(data)) if (!merged.includes(item)) merged.push(item)
  return merged
}

function listOf(data: unknown): readonly unknown[] {
  return Array.isArray(data) ? data : [data]
}

function mergeSet(data: Iterable<unknown>, pending: unknown): Set<unknown> {
  const merged = pending instanceof Set ? pending : new Set(toPendingArray(pending))
  for (const item of data) merged.add(item)
  return merged
}
