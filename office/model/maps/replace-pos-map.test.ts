/*
 * Checks replaced-range maps against two small fixtures, one removing three positions and one
 * adding two, then sends maps through JSON and the class registry. Importing the map modules
 * registers their classes, which reading by name depends on. The fixtures are shared safely
 * because inverting gives a new map.
 */
import { describe, expect, it } from 'vitest'
import { ReplacePosMap } from './replace-pos-map.ts'
import { ShiftPosMap } from './shift-pos-map.ts'
import { StepMap } from './step-map.ts'

const deletion = new ReplacePosMap([5, 3, 0])
const insertion = new ReplacePosMap([5, 0, 2])

describe('a map of replaced ranges', () => {
  it('moves what follows a deletion and tells what was in it', () => {
    expect([deletion.map(4), deletion.map(9)]).toEqual([4, 6])
    expect(deletion.mapResult(5, 1)).toMatchObject({ pos: 5, deleted: false })
    // Position 6 lies 1 into range 0, so its key is 0 + 1 * 65536; the ends at 5 and 8 don't count
    // as deleted.
    expect(deletion.mapResult(6, -1)).toEqual({ pos: 5, deleted: true, recover: 65536 })
    expect(deletion.mapResult(8, -1)).toMatchObject({ pos: 5, deleted: false })
  })

  it('deletes the node that starts where the deletion does', () => {
    // At a boundary the bias decides for a node: 1 puts it inside the range, -1 before it.
    expect(deletion.mapNodeResult(5, 1)).toMatchObject({ pos: 5, deleted: true })
    expect(deletion.mapNodeResult(5, -1)).toMatchObject({ pos: 5, deleted: false })
  })

  it('puts a position before or after an insertion by its bias', () => {
    const ends = [-1, 1, undefined].map(bias => insertion.map(5, bias))
    expect(ends).toEqual([5, 7, 7])
    expect([insertion.mapNode(5, -1), insertion.mapNode(5, 1)]).toEqual([5, 7])
  })

  it('maps back, and recovers a place in restored content', () => {
    expect(deletion.invert().map(5, 1)).toBe(8)
    expect(new ReplacePosMap([5, 0, 3]).recover(65536)).toBe(6)
    // Key index 1 picks the range at 10; offset 2 and the first range's growth of 3 give 15.
    expect(new ReplacePosMap([2, 1, 4, 10, 0, 3]).recover(1 + 2 * 65536)).toBe(15)
    expect(deletion.recover(7)).toBeNaN()
  })

  it('meets ranges that it touches', () => {
    const meets = [
      [3, 4],
      [3, 5],
      [9, 9],
      [8, 9],
    ].map(([from, to]) => deletion.intersect(from!, to!))
    expect(meets).toEqual([false, true, false, true])
    // Starts ignore earlier growth: 20 to 23 holds 21, while 23 to 26 wouldn't.
    expect(new ReplacePosMap([10, 2, 5, 20, 3, 0]).intersect(21, 21)).toBe(true)
  })

  it('is built range by range', () => {
    const ranges: number[] = []
    ReplacePosMap.appendRange(ranges, 2, 3, 1)
    // 2 + 3 meets 5, so this joins the first triple; 9 starts another.
    ReplacePosMap.appendRange(ranges, 5, 0, 4)
    ReplacePosMap.appendRange(ranges, 9, 1, 0)
    expect(ranges).toEqual([2, 3, 5, 9, 1, 0])
    expect(new ReplacePosMap([...ranges, 7]).ranges).toEqual(ranges)
    expect(ReplacePosMap.create([])).toBe(ReplacePosMap.empty)
  })
})

describe('the JSON of a map', () => {
  it('names its class and reads back', () => {
    const json = deletion.invert().toJSON()
    expect(JSON.stringify(json)).toBe('{"id":"replacePos","ranges":[5,3,0],"inverted":true}')
    expect(StepMap.deserializeJSON(json)).toEqual(deletion.invert())
  })

  it('is refused under an unknown name or as another type', () => {
    const json = new ShiftPosMap([10, 2, 20]).toJSON()
    expect(StepMap.deserializeJSON(json, 'pos')).toEqual(new ShiftPosMap([10, 2, 20]))
    expect(() => StepMap.deserializeJSON(json, 'custom')).toThrow(
      new RangeError('No custom map is named `shiftPos`.'),
    )
    // The registry is a `Map`, so names that plain objects inherit aren't found.
    expect(() => StepMap.deserializeJSON({ id: 'constructor' })).toThrow(
      new RangeError('No step map is named `constructor`.'),
    )
    expect(() => StepMap.register(ReplacePosMap)).toThrow(
      'Duplicate use of step map id `replacePos`.',
    )
  })
})
