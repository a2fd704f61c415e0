import type { Mappable } from '../maps/mappable.ts'
import { emptyArray } from '../values/empty.ts'

/**
 * Ranges of a document in one flat list, [from1, to1, from2, to2, …], sorted by their start. Only in a list in the
 * making may ranges overlap. No operation but `pushRange` changes a list that it is given.
 */
export type TrackingRanges = readonly number[]

export interface TrackingRange {
  readonly from: number
  readonly to: number
  readonly index: number
}

export function* iterateRanges(
  ranges: TrackingRanges,
  { reversed = false }: { readonly reversed?: boolean } = {},
): Generator<TrackingRange, void> {
  const count = Math.floor(ranges.length / 2)
  for (let i = 0; i < count; i++) {
    const index = reversed ? count - 1 - i : i
    yield { from: ranges[2 * index]!, to: ranges[2 * index + 1]!, index }
  }
}

/** A result of true ends the walk. */
export function walkRanges(
  ranges: TrackingRanges,
  visit: (from: number, to: number, index: number) => unknown,
  receiver?: unknown,
): void {
  for (const { from, to, index } of iterateRanges(ranges)) {
    if (visit.call(receiver, from, to, index) === true) return
  }
}

export function rangesEqual(a: TrackingRanges, b: TrackingRanges): boolean {
  return a === b || (a.length === b.length && a.every((pos, i) => pos === b[i]))
}

/** Also true of a list that isn't sorted. */
export function rangesOverlap(ranges: TrackingRanges): boolean {
  for (let i = 2; i < ranges.length; i += 2) if (ranges[i - 1]! > ranges[i]!) return true
  return false
}

export function sortRanges(ranges: TrackingRanges): TrackingRanges {
  return [...iterateRanges(ranges)]
    .sort((a, b) => a.from - b.from)
    .flatMap(({ from, to }) => [from, to])
}

/** Adds a range to a list in the making; it starts at or after the last one. */
export function pushRange(ranges: number[], from: number, to: number): void {
  const lastTo = ranges.at(-1)
  if (lastTo !== undefined && from <= lastTo) ranges[ranges.length - 1] = Math.max(lastTo, to)
  else ranges.push(from, to)
}

export function joinRanges(a: TrackingRanges, b: TrackingRanges): TrackingRanges {
  return joinAllRanges([a, b])
}

/** For many lists: they are sorted once, not again for each. A list that alone has ranges is given back itself. */
export function joinAllRanges(lists: readonly TrackingRanges[]): TrackingRanges {
  const filled = lists.filter(ranges => ranges.length > 0)
  if (filled.length < 2) return filled[0] ?? emptyArray
  const joined: number[] = []
  walkRanges(sortRanges(filled.flat()), (from, to) => pushRange(joined, from, to))
  return joined
}

export function intersectRanges(a: TrackingRanges, b: TrackingRanges): TrackingRanges {
  const common: number[] = []
  let i = 0
  let j = 0
  while (i + 1 < a.length && j + 1 < b.length) {
    const from = Math.max(a[i]!, b[j]!)
    const to = Math.min(a[i + 1]!, b[j + 1]!)
    if (from < to) common.push(from, to)
    if (a[i + 1]! < b[j + 1]!) i += 2
    else j += 2
  }
  return common
}

export function subtractRanges(a: TrackingRanges, b: TrackingRanges): TrackingRanges {
  if (a.length === 0 || b.length === 0) return a
  const rest: number[] = []
  let next = 0
  walkRanges(a, (from, to) => {
    let start = from
    while (next + 1 < b.length && b[next + 1]! <= from) next += 2
    for (let i = next; i + 1 < b.length && b[i]! < to; i += 2) {
      if (start < b[i]!) rest.push(start, b[i]!)
      start = Math.max(start, b[i + 1]!)
    }
    if (start < to) rest.push(start, to)
  })
  return rest
}

/** `sticky`: the ranges are whole nodes, each told by the position before it. */
export function mapTrackingRanges(
  ranges: TrackingRanges,
  sticky: boolean,
  mapping: Mappable,
): TrackingRanges {
  if (ranges.length === 0 || !mapping.isMappable()) return ranges
  const mapped: number[] = []
  walkRanges(ranges, (from, to) => {
    if (sticky) {
      const { pos, deleted } = mapping.mapNodeResult(from, 1)
      if (!deleted) mapped.push(pos, pos + 1)
      return
    }
    const start = mapping.map(from, 1)
    const end = mapping.map(to, -1)
    if (start < end) pushRange(mapped, start, end)
  })
  return sticky ? sortRanges(mapped) : mapped
}
