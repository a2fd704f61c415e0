import { describe, expect, it } from 'vitest'
import { KeyedCustomMap } from './keyed-custom-map.ts'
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
  const value = { list: [{ index: 3, bias: 1, sticky: true }] }
  const custom = new KeyedCustomMap({ list: map })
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
    expect(mapIndex(map, 8)).toEqual({ bias: 1, sticky: true, index: 3 })
  })
})

it('leaves values alone once their position is deleted', () => {
  const value = { list: [{ index: 3 }] }
  const custom = new KeyedCustomMap({ list: new PositionedReplaceMap(5, [0, 0, 1]) })
  const maps = [new ReplacePosMap([4, 3, 1]), ReplacePosMap.empty]
  new Mapping(maps, [null, custom]).mapResult(5, 1, { map_custom: value })
  expect(value).toEqual({ list: [{ index: 3 }] })
})

class Append extends TransformDelta<string> {
  constructor(readonly text: string) {
    super()
  }
  override invert() {
    return new Append(`-${this.text}`)
  }
  override applyResult(value: string) {
    return value + this.text
  }
}

it('applies the deltas of one object in order, and their inverses the other way', () => {
  const map = new TransformDeltaMap()
  map.set(4, new Append('a') as TransformDelta)
  map.set(4, new Append('b') as TransformDelta)
  expect(map.size).toBe(1)
  expect(map.map('', 4, 1, true, false, true)).toBe('ab')
  expect(map.map('', 4, 1, true, false, false)).toBe('')
  expect(map.invert().map('', 4, 1, true, false, false)).toBe('-b-a')
  expect(map.map('', 5, 1, true, false, true)).toBe('')
})
