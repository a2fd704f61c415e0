/*
 * Checks which group signs each drawn header gets, and how group levels are read from a sheet.
 * Most cases go through `describeHeaders`, which feeds plain arrays to `buildGroupRenderInfo` and
 * turns the result into short strings, so no sheet is needed. The last two build a real sheet with
 * `GroupPlugin`.
 */
import { expect, it } from 'vitest'
import { GroupPlugin } from '../features/layout/line-groups.ts'
import { createSheet } from '../model/workbook/testing/create-workbook.ts'
import { buildGroupRenderInfo, outlineHeaderWidth, rowGroupRenderInfo } from './outline-levels.ts'

/** A line for each header: per level "[" and "]" where a group begins and ends, "-" and "+" for buttons. */
function describeHeaders(levels: readonly number[], hidden: readonly number[], indices: number[]) {
  const lines = {
    count: levels.length,
    // Lines outside the list, such as -1 and the one after the last, must count as level 0.
    levelOf: (index: number) => levels[index] ?? 0,
    isHidden: (index: number) => hidden.includes(index),
  }
  return buildGroupRenderInfo(indices, lines).map(list =>
    list
      .map(({ isFirst, isLast, icon }) => {
        // A level with a button lies deeper than the line itself, so it never has a bracket to
        // show as well.
        if (icon) return icon.isCollapse ? '+' : '-'
        return `${isFirst ? '[' : ''}${isLast ? ']' : ''}` || '|'
      })
      .join(' '),
  )
}

it('shows where groups begin and end', () => {
  expect(describeHeaders([0, 0, 1, 1, 1, 0], [], [0, 1, 2, 3, 4, 5])).toEqual([
    '',
    '-',
    '[',
    '|',
    ']',
    '',
  ])
  expect(describeHeaders([1, 0], [], [-1])).toEqual(['-'])
})

it('offers to unfold exactly the groups that are hidden whole', () => {
  const levels = [0, 0, 1, 2, 2, 2, 2, 1, 1, 0]
  // Row 6 is hidden and row 7 falls back to level 1, so level 2 is hidden whole, but level 1
  // isn't.
  expect(describeHeaders(levels, [3, 4, 5, 6], [1, 2, 7])).toEqual(['-', '[ +', '|'])
  expect(describeHeaders(levels, [2, 3, 4, 5, 6, 7, 8], [0, 1, 9])).toEqual(['', '+', ''])
})

it('is as wide as its levels need', () => {
  expect([0, 1, 2].map(outlineHeaderWidth)).toEqual([0, 31, 54])
})

it('finds the group around a row', () => {
  const levels = [0, 0, 1, 2, 2, 2, 2, 1, 1]
  const rows = Object.fromEntries(levels.map((outlineLevel, row) => [row, { outlineLevel }]))
  const groups = createSheet({ rows }, [GroupPlugin]).getPlugin('orliGroup') as GroupPlugin
  expect(groups.getGroupRange('row', 4)).toEqual({ start: 3, end: 6, level: 2 })
  expect(groups.getGroupRangeWithLevel('row', 4, 1)).toEqual({ start: 2, end: 8 })
})

// Each header gets an array as long as its level, so an uncapped 1e9 would exhaust memory.
it('has no deeper levels than there can be, whatever a file says', () => {
  const sheet = createSheet({ rows: { 1: { outlineLevel: 1e9 } } }, [GroupPlugin])
  expect(rowGroupRenderInfo(sheet, [1])[0]).toHaveLength(8)
})
