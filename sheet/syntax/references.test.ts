/*
 * Checks how labels, sheet names and plain values are converted, and how placed references follow
 * changes of the sheet. Indexes count from 0 and labels from 1, so rows 2 to 6 read as 3:7.
 * Comparing labels tests a reference's span and its text together.
 */
import { expect, it } from 'vitest'
import { createMoveSections } from '../range/move-sections.ts'
import { coordToLabel, coordToR1C1, labelToCoord } from './coord-labels.ts'
import {
  columnIndexToLabel,
  columnLabelToIndex,
  escapeSheetName,
  extractSheetName,
  rowLabelToIndex,
} from './labels.ts'
import { toNumber } from './plain-values.ts'
import { CellRangeRef, RowRangeRef } from './references.ts'

it('names columns', () => {
  // One or two letters name 26 + 26 * 26 = 702 columns, so ZZ is 701 and AAA follows.
  const labels = [-1, 0, 25, 26, 27, 701, 702].map(columnIndexToLabel)
  expect(labels).toEqual(['', 'A', 'Z', 'AA', 'AB', 'ZZ', 'AAA'])
  expect(['', 'ab', 'XFD'].map(columnLabelToIndex)).toEqual([-1, 27, 16383])
  expect(['0', '', '7'].map(rowLabelToIndex)).toEqual([-1, -1, 6])
})

it('reads and writes labels', () => {
  expect(labelToCoord('$B$3')).toEqual({ row: 2, col: 1, isRowAbs: true, isColAbs: true })
  expect(labelToCoord('B')).toEqual({ col: 1, isColAbs: false })
  expect(labelToCoord('3B')).toEqual({})
  expect(['$B3', 'B$3', '$B', '3'].map(label => coordToLabel(labelToCoord(label)))).toEqual([
    '$B3',
    'B$3',
    '$B',
    '3',
  ])
  expect(coordToR1C1({ row: 0, col: 3, isColAbs: true })).toBe('R[1]C4')
})

it.each([
  ['Sheet_1', 'Sheet_1'],
  ['Übersicht', "'Übersicht'"],
  ["a'b'c", "'a''b''c'"],
])('quotes the sheet name %s', (name, escaped) => {
  expect(escapeSheetName(name)).toBe(escaped)
  expect(extractSheetName(`${escaped}!`)).toBe(name)
})

it('reads numbers from whole texts', () => {
  expect([' 12 ', '', '12abc', '0x1F', true, null, {}].map(toNumber)).toEqual([
    12,
    0,
    Number.NaN,
    31,
    1,
    0,
    Number.NaN,
  ])
})

it('follows inserted and removed rows', () => {
  const cells = new CellRangeRef({ row: 2, col: 1 }, { row: 6, col: 3 }, 'My Sheet')
  expect(cells.remove('row', 3, 2)?.toLabel()).toBe("'My Sheet'!B3:D5")
  expect(cells.remove('row', 2, 5)).toBeNull()

  const rows = new RowRangeRef(2, 6)
  // Rows inserted inside stretch the range and those at its first row push it down. Those right
  // behind its last row join it here, as template row 6 belongs to it.
  const grown = [rows.insert('row', 4, 2), rows.insert('row', 2, 2), rows.insert('row', 7, 2, 6)]
  expect(grown.map(ref => ref.toLabel())).toEqual(['3:9', '5:9', '3:9'])
  expect(rows.insert('col', 0, 2).toLabel()).toBe('3:7')
})

it.each([
  [false, 0, 1, '4:5'],
  [false, 0, 3, '1:2'],
  [false, 2, 4, '1:3'],
  [true, 1, 3, '5:5'],
  [true, 2, 4, '1:3'],
])('follows moved rows, backward %s: %i to %i', (isBackward, from, to, label) => {
  // Rows 0 and 1 land on 3 and 4, and rows 2 to 4 on 0 to 2, in either direction. A range across
  // the border keeps one part: forward, 0 to 3 follows rows 2 and 3 to 1:2; backward, 1 to 3
  // follows row 1 to 5:5.
  const sections = createMoveSections(0, 2, 3, isBackward)
  expect(new RowRangeRef(from, to).move('row', sections).toLabel()).toBe(label)
})
