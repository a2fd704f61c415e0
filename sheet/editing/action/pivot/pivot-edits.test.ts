/*
 * Runs edits through the pivot actions of a test workbook and compares the lines that the table
 * then shows. Most cases stand in one record of steps and expected lines, and a single test plays
 * each of them, then undoes and redoes its last step. Separate tests cover a filter on empty
 * values, edits that change nothing, and the limit on records for a fifth row field. Every test
 * opens a table of its own, so no edit reaches the next case.
 */
import { expect, it, vi } from 'vitest'
import { Message } from '../../../model/workbook/message.ts'
import { dataSheetId } from '../../pivot/testing/open-pivot-table.ts'
import {
  addMax,
  type Edit,
  editPivotTable,
  inTurn,
  text,
  toColumns,
} from './testing/edit-pivot-table.ts'

/**
 * The table before any edit, one string per line with its cells joined by spaces. An empty cell
 * leaves no gap, so lines can have fewer parts than the table has columns. It is also the expected
 * result where a later edit cancels an earlier one.
 */
const regions = ['Row Labels Sum of Sales', 'East 17', 'North 20', 'West 47', 'Grand Total 84']

/**
 * Rows and columns count from 0, and row 0 has the headers, so this overwrites the sales of the
 * first record. With 100 in place of 3, East becomes 100 + 14 = 114.
 */
const typeSales =
  (value: number): Edit =>
  ({ action }) =>
    action.setValues(dataSheetId, [[1, 3, value]])
/**
 * Joins East and West, 17 + 47 = 64, under one group. North isn't named here, yet it gets a group
 * line too. The grouping adds a pivot field, which a later case looks up.
 */
const group: Edit = ({ action }) =>
  action.groupPivotFieldItems('table', [
    ['Region', text('East')],
    ['Region', text('West')],
  ])

/** What comes before the last edit only prepares it. */
const edits: Record<string, readonly [steps: readonly Edit[], lines: readonly string[]]> = {
  'a refreshed source': [
    [typeSales(100), ({ action }) => action.refreshPivotTableData('table')],
    ['Row Labels Sum of Sales', 'East 114', 'North 20', 'West 47', 'Grand Total 181'],
  ],
  'another source': [
    [
      ({ action }) => {
        // Both ends belong to the range: the header row and three records, two of East and one of
        // West. The record of North lies below it, so its line goes and the total falls from 84 to
        // 64.
        const range = { from: { row: 0, col: 0 }, to: { row: 3, col: 3 } }
        return action.changePivotTableSource('table', { sheetId: dataSheetId, range })
      },
    ],
    ['Row Labels Sum of Sales', 'East 17', 'West 47', 'Grand Total 64'],
  ],
  'a field in the columns': [
    [toColumns],
    [
      'Sum of Sales Column Labels',
      'Row Labels a b Grand Total',
      'East 3 14 17',
      'North 20 20',
      'West 47 47',
      'Grand Total 50 34 84',
    ],
  ],
  'a field off its axis': [
    [({ action }) => action.movePivotAxisFieldCommand('table', 'Region', null, 0)],
    ['Sum of Sales', '84'],
  ],
  'a field summarised that stood nowhere': [
    [({ action }) => action.movePivotAxisFieldCommand('table', 'Product', 'data', -1)],
    [
      'Row Labels Sum of Sales Count of Product',
      'East 17 2',
      'North 20 1',
      'West 47 1',
      'Grand Total 84 4',
    ],
  ],
  'a field summarised rather than in the rows': [
    [({ action }) => action.movePivotAxisFieldCommand('table', 'Region', 'data', -1)],
    ['Sum of Sales Count of Region', '84 4'],
  ],
  'a field used nowhere any more': [
    [addMax, ({ action }) => action.unusePivotField('table', 'Sales')],
    ['Row Labels', 'East', 'North', 'West', 'Grand Total'],
  ],
  'data fields below each other': [
    [addMax, ({ action }) => action.setPivotTableValuesFieldAxis('table', 'row')],
    [
      'Row Labels',
      'East',
      'Sum of Sales 17',
      'Max of Sales 14',
      'North',
      'Sum of Sales 20',
      'Max of Sales 20',
      'West',
      'Sum of Sales 47',
      'Max of Sales 47',
      'Total Sum of Sales 84',
      'Total Max of Sales 47',
    ],
  ],
  'data fields in another order': [
    [addMax, ({ action }) => action.movePivotDataFieldCommand('table', 'max', 0)],
    [
      'Row Labels Max of Sales Sum of Sales',
      'East 14 17',
      'North 20 20',
      'West 47 47',
      'Grand Total 47 84',
    ],
  ],
  'a data field dragged out of the table': [
    [addMax, ({ action }) => action.movePivotDataFieldCommand('table', 'max', -1, null)],
    regions,
  ],
  'a data field removed': [
    [addMax, ({ action }) => action.removePivotDataFieldCommand('table', 'max')],
    regions,
  ],
  'another summary': [
    [
      addMax,
      ({ action }) => action.setPivotDataFieldAttr('table', 'max', [['aggregation', 'min']]),
    ],
    [
      'Row Labels Sum of Sales Min of Sales',
      'East 17 3',
      'North 20 20',
      'West 47 47',
      'Grand Total 84 3',
    ],
  ],
  'only the chosen items': [
    [
      ({ action }) => {
        // The second filter has to replace this one. If both applied, no item would be left, as
        // East doesn't begin with "w".
        const filter = { type: 'text', operator: ['beginsWith'], value: ['w'] }
        return action.setPivotFieldFilter('table', 'Region', filter)
      },
      ({ action }) =>
        action.setPivotFieldFilter('table', 'Region', { type: 'value', value: ['East'] }),
    ],
    ['Row Labels Sum of Sales', 'East 17', 'Grand Total 17'],
  ],
  'every item again': [
    [
      ({ action }) =>
        action.setPivotFieldFilter('table', 'Region', { type: 'value', value: ['East'] }),
      ({ action }) => action.setPivotFieldFilter('table', 'Region', null),
    ],
    regions,
  ],
  'sorted items': [
    [
      ({ action }) =>
        action.setPivotFieldAttr('table', 'Region', [['sorting', { type: 'desc', fieldId: null }]]),
    ],
    ['Row Labels Sum of Sales', 'West 47', 'North 20', 'East 17', 'Grand Total 84'],
  ],
  'a folded item': [
    [
      ({ action }) => action.movePivotAxisFieldCommand('table', 'Product', 'row', 1),
      ({ action }) =>
        action.setPivotFieldItemAttr('table', 'Region', 'folded', [[text('East'), true]]),
    ],
    ['Row Labels Sum of Sales', 'East 17', 'North 20', 'b 20', 'West 47', 'a 47', 'Grand Total 84'],
  ],
  'groups by hand': [
    [group],
    [
      'Row Labels Sum of Sales',
      'Group1 64',
      'East 17',
      'West 47',
      'Unnamed group 20',
      'North 20',
      'Grand Total 84',
    ],
  ],
  'no groups any more': [
    [group, ({ action }) => action.ungroupPivotFieldItems('table', [['Region', text('East')]])],
    regions,
  ],
  'no groups where they stood nowhere': [
    [
      group,
      ({ action, manager }) => {
        // The field that the grouping made comes last in the list, and its id is known only after
        // that step has run. Taken off its axis it still exists, so ungrouping must work without
        // it being in the table.
        const groups = manager.getTableById('table')!.pivotFields.at(-1)!
        return action.movePivotAxisFieldCommand('table', groups.id, null, -1)
      },
      ({ action }) => action.ungroupPivotFieldItems('table', [['Region', text('East')]]),
    ],
    regions,
  ],
  'groups of numbers': [
    [
      ({ action }) => action.unusePivotField('table', 'Region'),
      ({ action }) => action.movePivotAxisFieldCommand('table', 'Sales', 'row', 0),
      ({ action }) => action.setPivotFieldNumberGroup('table', 'Sales', { interval: 10 }),
    ],
    ['Row Labels Sum of Sales', '3-12 3', '13-22 34', '43-52 47', 'Grand Total 84'],
  ],
  'dates by year and month': [
    [
      ({ action }) => action.unusePivotField('table', 'Region'),
      ({ action }) => action.movePivotAxisFieldCommand('table', 'Day', 'row', 0),
      ({ action }) => {
        // Without `as const` the axis would widen to a plain string, which is no axis name.
        const places = { default: { axis: 'row', position: 0 } } as const
        return action.setPivotFieldDatetimeGroup('table', 'Day', { quarters: false }, places)
      },
    ],
    ['Row Labels Sum of Sales', '2020 17', '2021 67', 'Grand Total 84'],
  ],
}

it.each(Object.entries(edits))(
  'shows %s, as one step to undo and redo',
  async (_, [steps, lines]) => {
    // A fresh table for each case, checked first, so that a wrong start isn't mistaken for a wrong
    // edit.
    const opened = await editPivotTable()
    const { bridge, doneActions, show, uiBridge } = opened
    expect(show()).toEqual(regions)
    await inTurn(...steps.slice(0, -1))(opened)
    // Emptied in place, because the opened table goes on adding to this same array. What is
    // counted below is then the last edit alone.
    doneActions.length = 0
    // Undo has to lead back to here, which differs from the opening table where earlier steps
    // changed it.
    const before = show()
    await steps.at(-1)!(opened)
    expect(show()).toEqual(lines)
    // An edit may consist of several records, but they must arrive as one action, or a single undo
    // would leave part of them behind.
    expect(doneActions).toHaveLength(1)
    await bridge.execCommand(doneActions[0]!.getUndoCommand())
    expect(show()).toEqual(before)
    await bridge.execCommand(doneActions[0]!.getRedoCommand())
    expect(show()).toEqual(lines)
    // The calls of the preparing steps count as well. A lock without its release would leave the
    // user interface blocked.
    expect(uiBridge.onReleaseUI).toHaveBeenCalledTimes(
      vi.mocked(uiBridge.onLockUI).mock.calls.length,
    )
  },
)

// The null in the source shows as "(Blank)", and the filter must find it by either spelling.
it.each(['', '(Blank)'])('lets empty values through a filter that names them "%s"', async blank => {
  const rows = [['Region'], ['East'], [null]]
  const { action, show } = await editPivotTable({ table: { row: ['Region'] }, rows })
  await action.setPivotFieldFilter('table', 'Region', { type: 'value', value: [blank] })
  expect(show()).toEqual(['Row Labels', '(Blank)', 'Grand Total'])
})

it('changes nothing, and tells nobody, where there is nothing to do', async () => {
  const { action, uiBridge, doneActions } = await editPivotTable()
  // Region is first in the rows already, Product is used nowhere, no filter is set, one data field
  // alone needs no axis for values, and no table has the id "gone".
  const attempts = [
    action.movePivotAxisFieldCommand('table', 'Region', 'row', 0),
    action.unusePivotField('table', 'Product'),
    action.setPivotFieldFilter('table', 'Region', null),
    action.setPivotTableValuesFieldAxis('table', 'row'),
    action.refreshPivotTableData('gone'),
  ]
  // A rejection without a message is how an edit ends quietly. With a message, this comparison
  // would fail.
  for (const attempt of attempts) await expect(attempt).rejects.toEqual({})
  expect([doneActions, vi.mocked(uiBridge.onAlert).mock.calls]).toEqual([[], []])
  // Even an edit that is refused has to release the user interface, once per attempt.
  expect(uiBridge.onReleaseUI).toHaveBeenCalledTimes(attempts.length)
})

// The limit lies between the two counts: 10,000 records still pass, one more is refused with a
// message.
it.each([
  [10_000, undefined],
  [10_001, Message.PIVOT_TABLE_TOO_MANY_FIELD],
])('takes a fifth row field over %i records, or says why not', async (count, message) => {
  const headers = ['a', 'b', 'c', 'd', 'e']
  // The values alternate between 0 and 1, so there are only two different records, 0 1 0 1 0 and 1
  // 0 1 0 1. The table stays small, and it is the number of records that decides.
  const records = Array.from({ length: count }, (_, at) => headers.map((_, col) => (at + col) % 2))
  const table = { row: ['a', 'b', 'c', 'd'] }
  const { action } = await editPivotTable({ table, rows: [headers, ...records] })
  const move = action.movePivotAxisFieldCommand('table', 'e', 'row', 4)
  // Where no message is expected, awaiting the move is the check: a rejection would fail the test.
  await (message ? expect(move).rejects.toEqual({ message }) : move)
})
