/*
 * Checks the maps for content that moves instead of being replaced: nodes by position, list
 * entries by index, and nodes gathered into a group, each also turned back by its inverse.
 */
import { describe, expect, it } from 'vitest'
import { GroupPosMap } from './group-pos-map.ts'
import { ShiftPosMap } from './shift-pos-map.ts'
import { ShiftRangesMap } from './shift-ranges-map.ts'
import { StepMap } from './step-map.ts'

describe('a node moved from 10 to 20', () => {
  // The last number is where the node starts after the move, so old position 22 is the boundary at
  // which it lands.
  const map = new ShiftPosMap([10, 2, 20])

  it('takes its inside along and closes the gap', () => {
    expect([9, 11, 15].map(pos => map.map(pos))).toEqual([9, 21, 13])
    expect([map.map(22, 1), map.map(22, -1)]).toEqual([22, 20])
  })

  it('takes its start along only as a node', () => {
    expect([map.mapNode(10, 1), map.mapNode(10, -1), map.map(10, 1)]).toEqual([20, 10, 10])
  })

  it('moves back', () => {
    expect([21, 13].map(pos => map.invert().map(pos))).toEqual([11, 15])
  })
})

describe('an entry moved from 2 to before 5', () => {
  // Here the target counts in the old list: with the entry taken out, "before 5" becomes index 4.
  const map = new ShiftRangesMap([2, 1, 5])

  it('changes places with the entries between', () => {
    expect([2, 3, 4, 5].map(index => map.mapNode(index, 1))).toEqual([4, 2, 3, 5])
    expect([2, 3].map(index => map.map(index, 1))).toEqual([2, 2])
  })

  it('moves back', () => {
    expect([4, 2, 3, 5].map(index => map.invert().mapNode(index, 1))).toEqual([2, 3, 4, 5])
  })

  it('stays when the target is its own end', () => {
    expect(new ShiftRangesMap([2, 1, 3]).mapNode(2, 1)).toBe(2)
  })
})

describe('two nodes grouped', () => {
  const items = [
    { pos: 10, node: { nodeSize: 3 } },
    { pos: 20, node: { nodeSize: 4 } },
  ]
  // Only the first node lies before 20, so the row starts at 20 − 3 = 17 and ends at 17 + 3 + 4 =
  // 24. The group's opening then pushes the nodes from 17 and 20 to 18 and 21.
  const map = new GroupPosMap(items, 20)

  it('stand in a row behind the opening of the group', () => {
    expect(map.posMap.ranges).toEqual([17, 0, 1, 24, 0, 1])
    expect([10, 20].map(pos => map.mapNode(pos, 1))).toEqual([18, 21])
    expect([11, 21].map(pos => map.map(pos))).toEqual([19, 22])
  })

  it('part again', () => {
    expect([19, 22].map(pos => map.invert().map(pos))).toEqual([11, 21])
  })

  it('survive JSON', () => {
    const json = JSON.parse(JSON.stringify(map.invert()))
    expect(StepMap.deserializeJSON(json, 'pos')).toEqual(map.invert())
  })
})
