/*
 * Checks how a mapping carries positions through several steps: with mirrored pairs, after joining
 * and slicing, with only some maps in use, and alongside custom maps. The step maps at the top are
 * shared, so changing one shifts the expected numbers of several tests.
 */
import { describe, expect, it, vi } from 'vitest'
import { Mapping } from './mapping.ts'
import { ReplacePosMap } from './replace-pos-map.ts'

/**
 * Each triple holds a start, the old size and the new size: this one removes 5 to 8, the next puts
 * three positions back at 5.
 */
const deletion = new ReplacePosMap([5, 3, 0])
const restoration = new ReplacePosMap([5, 0, 3])
const insertion = new ReplacePosMap([10, 0, 4])

describe('mirrored maps', () => {
  it('give deleted positions back their place', () => {
    const mapping = new Mapping([deletion, restoration])
    expect(mapping.mapResult(6, -1)).toEqual({ pos: 5, deleted: true })
    expect(mapping.mapResult(6, 1)).toEqual({ pos: 8, deleted: true })
    // Once paired, the deletion's key for offset 1 leads straight to the restoration, which
    // answers 5 + 1.
    mapping.setMirror(0, 1)
    expect(mapping.mapResult(6)).toEqual({ pos: 6, deleted: false })
    expect(mapping.map(6)).toBe(6)
  })

  it('put no position of a map with too many ranges into another range', () => {
    // One range more than 16 bits can number, so the last, at index 0x10000, gets no recovery key.
    // Offset 2 in it is lost and bias 1 leads to its end.
    const count = 0x10001
    const ranges = Array.from({ length: count }, (_, index) => [index * 10, 5, 1]).flat()
    const map = new ReplacePosMap(ranges)
    const start = (count - 1) * 10
    expect(new Mapping([map, map.invert()], [], 0, [0, 1]).map(start + 2, 1)).toBe(start + 5)
  })

  it('give back the ends of a deleted range too', () => {
    const mapping = new Mapping([deletion, restoration], [], 0, [0, 1])
    expect([5, 8].map(pos => mapping.map(pos, 1))).toEqual([5, 8])
  })

  it('are kept by slices that hold both, and turned round by the inverse', () => {
    const mapping = new Mapping([insertion, deletion, restoration], [], 0, [0, 2, 1, 2])
    // The pair 0, 2 loses its first map and is dropped; 1, 2 moves down by one.
    expect(mapping.slice(1).mirror).toEqual([0, 1])
    expect(mapping.invert().mirror).toEqual([2, 0, 1, 0])
  })

  it('move along when mappings are joined', () => {
    const pair = new Mapping([deletion, restoration], [], 0, [0, 1])
    expect(new Mapping([insertion]).concat(pair).mirror).toEqual([1, 2])
    const joined = Mapping.from(pair).prepend(new Mapping([insertion]), pair)
    expect(joined.posMaps).toEqual([deletion, restoration, insertion, deletion, restoration])
    expect(joined.mirror).toEqual([3, 4, 0, 1])
    // The 0 means the map that was first before the call, now at index 1.
    joined.unshift(null, null, 0)
    expect(joined.mirror).toEqual([4, 5, 1, 2, 0, 1])
  })
})

it('uses a part of its maps for a time, whatever happens then', () => {
  const mapping = new Mapping([deletion, insertion])
  expect(mapping.withMappingRange(1, null, () => mapping.map(20))).toBe(24)
  expect(() =>
    mapping.withMappingRange(null, 1, () => {
      expect(mapping.map(20)).toBe(17)
      throw new Error('stop')
    }),
  ).toThrow('stop')
  expect([mapping.mapFrom, mapping.mapTo, mapping.map(20)]).toEqual([0, undefined, 21])
})

it('finds the range that holds every change', () => {
  expect(new Mapping().computeChangeRange()).toBeNull()
  // The deleted 5 to 8 shrinks to 5, then the insertion at 10 stretches the end to 14.
  expect(new Mapping([deletion, insertion]).computeChangeRange()).toEqual([5, 14])
})

it('meets a range wherever earlier maps have moved it', () => {
  const mapping = new Mapping([insertion, new ReplacePosMap([24, 1, 0])])
  // The insertion moves 20 to 24, where the second map deletes; 15 to 16 becomes 19 to 20 and
  // misses it.
  expect([mapping.intersect(20, 20), mapping.intersect(15, 16)]).toEqual([true, false])
})

it('shows custom maps the position on both sides of each step', () => {
  const map = vi.fn()
  const custom = { map, invert: () => custom }
  const value = { list: [] }
  new Mapping([insertion, deletion], [null, custom]).mapResult(6, -1, { map_custom: value })
  expect(map.mock.calls).toEqual([
    [value, 6, -1, false, false, false],
    [value, 5, -1, false, true, true],
  ])
})

it('refuses to grow the mapping that everybody shares', () => {
  expect(() => Mapping.empty.append(new Mapping([deletion]))).toThrow(TypeError)
})
