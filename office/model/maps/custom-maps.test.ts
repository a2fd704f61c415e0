/*
 * Checks the maps that carry other values than positions across steps. The first tests follow an
 * index into the list of one node, through maps bound to that node's position. Further ones check
 * the maps built by the two factory functions and the rule that a deleted position leaves its
 * value alone. The last one runs deltas that are kept by position, forwards and inverted.
 */
import { describe, expect, it } from 'vitest'
import type { CustomMap } from './custom-map.ts'
import { KeyedCustomMap } from './keyed-custom-map.ts'
import { makeCustomMap, makePositionedCustomMap } from './make-custom-map.ts'
import { Mapping } from './mapping.ts'
import { PositionedClearMap, PositionedReplaceMap, PositionedShiftMap } from './positioned-maps.ts'
import { ReplacePosMap } from './replace-pos-map.ts'
import { TransformDelta } from './transform-delta.ts'
import { TransformDeltaMap } from './transform-delta-map.ts'

/** Carries an index into the list of the node at `pos` across one step. */
function mapIndex(
  map: PositionedReplaceMap | PositionedShiftMap | PositionedClearMap,
  pos: number,
) {
  // The mapping writes its result into this object, so the item is read back from here and the
  // mapped position is ignored.
  const value = { list: [{ index: 3, bias: 1, sticky: true }] }
  const custom = new KeyedCustomMap({ list: map })
  // The step's own map is empty, so whatever happens to the index comes from the custom map.
  new Mapping([ReplacePosMap.empty], [custom]).mapResult(pos, 1, { map_custom: value })
  return value.list[0]
}

describe('an index into a list', () => {
  it.each([
    ['an entry put in before', new PositionedReplaceMap(7, [1, 0, 1]), { index: 4 }],
    ['the entry taken out', new PositionedReplaceMap(7, [3, 1, 0]), { index: 3, deleted: true }],
    ['the entry put back', new PositionedReplaceMap(7, [1, 1, 0]).invert(), { index: 4 }],
    ['the entry moved', new PositionedShiftMap(7, [3, 1, 0]), { index: 0 }],
    ['the list replaced', new PositionedClearMap(7), { index: 0, deleted: true }],
  ])('follows %s', (_, map, item) => {
    expect(mapIndex(map, 7)).toEqual({ bias: 1, sticky: true, ...item })
    // The map belongs to the node at 7, so the same index at 8 stays as it was.
    expect(mapIndex(map, 8)).toEqual({ bias: 1, sticky: true, index: 3 })
  })
})

it('is made of maps of positions, too', () => {
  class ListMap extends ReplacePosMap {
    constructor(
      readonly pos: number,
      ranges: readonly number[],
      inverted?: boolean,
    ) {
      super(ranges, inverted)
    }
  }
  const map = new (makePositionedCustomMap(ListMap))(7, [1, 0, 1]) as unknown as CustomMap
  const follow = (by: CustomMap, pos: number, after: boolean) =>
    by.map([{ index: 3 }], pos, 1, false, false, after)
  expect(follow(map, 7, true)).toEqual([{ index: 4 }])
  expect(follow(map, 8, true)).toEqual([{ index: 3 }])
  // The inverse acts before the step's map, hence `after` is false; it takes the entry out again,
  // and 3 becomes 2.
  expect(follow(map.invert(), 7, false)).toEqual([{ index: 2 }])

  const Bare = makeCustomMap(
    class {
      readonly inverted = false
    },
  )
  const bare = new Bare() as unknown as CustomMap
  // With `deleted` true the value comes back untouched; the next call, with it false, needs a
  // `_map`, which this class doesn't define.
  expect(bare.map('kept', 0, 1, false, true, true)).toBe('kept')
  expect(() => bare.map('x', 0, 1, false, false, true)).toThrow('Must override me.')
})

it('leaves values alone once their position is deleted', () => {
  const value = { list: [{ index: 3 }] }
  const custom = new KeyedCustomMap({ list: new PositionedReplaceMap(5, [0, 0, 1]) })
  // The first step replaces three positions from 4 on, and 5 is among them. Were the deletion
  // ignored, the second step's map could still move the index.
  const maps = [new ReplacePosMap([4, 3, 1]), ReplacePosMap.empty]
  new Mapping(maps, [null, custom]).mapResult(5, 1, { map_custom: value })
  expect(value).toEqual({ list: [{ index: 3 }] })
})

class Append extends TransformDelta<string> {
  constructor(readonly text: string) {
    super()
  }
  override invert() {
    // Marks the text instead of removing it, so that the result shows which deltas ran and in what
    // order.
    return new Append(`-${this.text}`)
  }
  override applyResult(value: string) {
    return value + this.text
  }
}

it('applies the deltas of one object in order, and their inverses the other way', () => {
  const map = new TransformDeltaMap()
  map.set(4, new Append('a') as TransformDelta)
  // A second delta for the same position joins the first, so the size stays 1.
  map.set(4, new Append('b') as TransformDelta)
  expect(map.size).toBe(1)
  expect(map.map('', 4, 1, true, false, true)).toBe('ab')
  expect(map.map('', 4, 1, true, false, false)).toBe('')
  // The inverse runs on the other side of the step and starts with the last delta, as undoing
  // requires.
  expect(map.invert().map('', 4, 1, true, false, false)).toBe('-b-a')
  expect(map.map('', 5, 1, true, false, true)).toBe('')
})
