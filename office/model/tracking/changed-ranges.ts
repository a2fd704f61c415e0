import type { Mappable } from '../maps/mappable.ts'
import { ReplacePosMap } from '../maps/replace-pos-map.ts'
import { emptyArray } from '../values/empty.ts'
import type { TrackingRanges } from './tracking-ranges.ts'

interface ChangedRanges {
  readonly deleted: TrackingRanges
  readonly inserted: TrackingRanges
}

const noChange: ChangedRanges = { deleted: emptyArray, inserted: emptyArray }
const changesByMap = new WeakMap<ReplacePosMap, ChangedRanges>()

/** Only replacements take content out or put some in: other maps are of nodes that move, and of lists in attributes. */
function changesOf(map: Mappable): ChangedRanges {
  if (!(map instanceof ReplacePosMap)) return noChange
  const known = changesByMap.get(map)
  if (known) return known

  const deleted: number[] = []
  const inserted: number[] = []
  map.forEach((start, size, newStart, newSize) => {
    if (size !== 0) deleted.push(start, start + size)
    if (newSize !== 0) inserted.push(newStart, newStart + newSize)
  })
  const changes = { deleted, inserted }
  changesByMap.set(map, changes)
  return changes
}

/** What a step takes out, in the document before it. */
export function deletedRangesOf(map: Mappable): TrackingRanges {
  return changesOf(map).deleted
}

/** What a step puts in, in the document after it. */
export function insertedRangesOf(map: Mappable): TrackingRanges {
  return changesOf(map).inserted
}
