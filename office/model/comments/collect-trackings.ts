import type { Fragment } from '../nodes/fragment.ts'
import { walkTrackedItems } from '../tracking/tracked-items.ts'
import { pushRange, type TrackingRanges } from '../tracking/tracking-ranges.ts'

export interface TrackedContent {
  readonly fragment: Fragment
  readonly from?: number
  readonly to?: number
  /** added to every position */
  readonly start?: number
}

/** The content that a comment or suggestion is about: all that carries its id. */
export interface Tracking {
  readonly ranges: TrackingRanges
  /** all ranges are whole nodes, commented on as objects */
  readonly sticky: boolean
}

/** By the ids of comments and suggestions, in the order in which these are met. */
export function buildTrackingRangesMap(
  items: readonly TrackedContent[],
): ReadonlyMap<string, Tracking> {
  const found = new Map<string, { readonly ranges: number[]; sticky: boolean }>()
  for (const { fragment, from = 0, to = fragment.size, start = 0 } of items) {
    walkTrackedItems(fragment, from, to, item => {
      const { ids, sticky } = item
      for (const id of ids) {
        let tracking = found.get(id)
        if (!tracking) {
          tracking = { ranges: [], sticky }
          found.set(id, tracking)
        }
        if (!sticky) tracking.sticky = false
        pushRange(tracking.ranges, start + item.from, start + item.to)
      }
    })
  }
  return found
}
