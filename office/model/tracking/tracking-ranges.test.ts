/*
 * Checks the arithmetic of flat range lists, and how ranges follow a change of the document.
 */
import { expect, it } from 'vitest'
import { Mapping } from '../maps/mapping.ts'
import { ReplacePosMap } from '../maps/replace-pos-map.ts'
import {
  intersectRanges,
  joinRanges,
  mapTrackingRanges,
  rangesOverlap,
  subtractRanges,
} from './tracking-ranges.ts'

it.each([
  [joinRanges([0, 3, 10, 12], [3, 5, 11, 14]), [0, 5, 10, 14]],
  [intersectRanges([0, 10, 12, 20], [5, 15, 18, 30]), [5, 10, 12, 15, 18, 20]],
  [subtractRanges([0, 10], [3, 5]), [0, 3, 5, 10]],
  [subtractRanges([0, 4, 6, 9], [2, 7, 8, 9]), [0, 2, 7, 8]],
])('ranges are added up, cut and taken away: %j', (result, expected) => {
  expect(result).toEqual(expected)
  expect(rangesOverlap(result)).toBe(false)
})

it('ranges go with the content that they cover', () => {
  const mapping = new Mapping([ReplacePosMap.create([4, 3, 0, 20, 0, 2])])
  // With 4 to 7 deleted, the first two ranges become [1, 4] and [4, 6], which touch and are
  // joined.
  expect(mapTrackingRanges([1, 5, 6, 9, 20, 21], false, mapping)).toEqual([1, 6, 19, 20])
  // The node at 5 is deleted, so its range goes.
  expect(mapTrackingRanges([5, 6, 20, 21], true, mapping)).toEqual([19, 20])
})
