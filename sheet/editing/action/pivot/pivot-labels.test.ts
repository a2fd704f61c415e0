/*
 * Types text into the labels of a pivot table and checks whether that renames something, moves
 * something else into its place, filters, or is refused. One record pairs each edit with its
 * outcome, and a single test tells success from refusal by the kind of that outcome. Two further
 * tests read the field itself, because the placeholder in a subtotal's caption and the suffix of a
 * date field don't show in the lines of the table.
 */
import { expect, it, vi } from 'vitest'
import { Message } from '../../../model/workbook/message.ts'
import { VALUES_FIELD_ID } from '../../../pivot/pivot-json.ts'
import {
  addMax,
  type Edit,
  editPivotTable,
  inTurn,
  text,
  toColumns,
} from './testing/edit-pivot-table.ts'

/**
 * The data field gets a fixed id, so that cases can name it as "sum".
 */
const table = { row: ['Region'], data: [{ of: 'Sales', id: 'sum' }] }

/**
 * A page field stands above the table with its chosen item beside it, and that cell is where the
 * filter cases type.
 */
const toPages: Edit = ({ action }) =>
  action.movePivotAxisFieldCommand('table', 'Product', 'page', 0)

/** Each label, what is typed there, and how the table begins then or why it doesn't change. */
const typed: Record<string, readonly [edit: Edit, result: readonly string[] | object]> = {
  'an item’s new name': [
    ({ action }) => action.setPivotCellAsItemName('table', 'Region', text('East'), 'Ost'),
    ['Row Labels Sum of Sales', 'Ost 17'],
  ],
  'an item’s name in other letters': [
    ({ action }) => action.setPivotCellAsItemName('table', 'Region', text('East'), 'EAST'),
    ['Row Labels Sum of Sales', 'EAST 17'],
  ],
  'the name of another item': [
    ({ action }) => action.setPivotCellAsItemName('table', 'Region', text('East'), 'west'),
    ['Row Labels Sum of Sales', 'West 47', 'East 17', 'North 20'],
  ],
  'no name for an item': [
    ({ action }) => action.setPivotCellAsItemName('table', 'Region', text('East'), ''),
    { message: Message.PIVOT_TABLE_NULL_NAME },
  ],
  'the name of a data field for a field': [
    ({ action }) => action.setPivotCellAsFieldName('table', 'Region', 'row', 'sum of sales'),
    { message: Message.PIVOT_TABLE_FIELD_NAME_EXIST },
  ],
  'the name of another field': [
    ({ action }) => action.setPivotCellAsFieldName('table', 'Region', 'row', 'product'),
    ['Row Labels Sum of Sales', 'a 50', 'East 3', 'West 47'],
  ],
  'a data field’s new name': [
    ({ action }) => action.setPivotCellAsDataFieldName('table', 'sum', null, 'Sold'),
    ['Row Labels Sold', 'East 17'],
  ],
  'the name of a field for a data field': [
    ({ action }) => action.setPivotCellAsDataFieldName('table', 'sum', null, 'Sales'),
    { message: Message.PIVOT_TABLE_FIELD_NAME_EXIST },
  ],
  'the name of another data field': [
    inTurn(addMax, ({ action }) =>
      action.setPivotCellAsDataFieldName(
        'table',
        VALUES_FIELD_ID,
        text('Sum of Sales'),
        'Max of Sales',
      ),
    ),
    ['Row Labels Max of Sales Sum of Sales'],
  ],
  'the item to let through': [
    inTurn(toPages, ({ action }) =>
      action.setPivotCellAsFilterItem('table', 'Product', undefined, 'A'),
    ),
    ['Product a', 'Row Labels Sum of Sales', 'East 3', 'West 47'],
  ],
  'the shown item’s new name': [
    inTurn(
      toPages,
      ({ action }) => action.setPivotCellAsFilterItem('table', 'Product', undefined, 'a'),
      ({ action }) => action.setPivotCellAsFilterItem('table', 'Product', text('a'), 'Apples'),
    ),
    ['Product Apples', 'Row Labels Sum of Sales'],
  ],
  'an item that there isn’t': [
    inTurn(toPages, ({ action }) =>
      action.setPivotCellAsFilterItem('table', 'Product', undefined, 'c'),
    ),
    {},
  ],
  'a name for the grand total': [
    ({ action }) => action.setPivotCellAsGrandTotalCaption('table', 'All'),
    ['Row Labels Sum of Sales', 'East 17', 'North 20', 'West 47', 'All 84'],
  ],
  'no name for the grand total': [
    ({ action }) => action.setPivotCellAsGrandTotalCaption('table', ''),
    { message: Message.PIVOT_TABLE_NULL_NAME },
  ],
  'no header for the rows': [
    ({ action }) => action.setPivotCellAsRowHeaderCaption('table', ''),
    ['Sum of Sales', 'East 17'],
  ],
  'a header for the columns': [
    inTurn(toColumns, ({ action }) => action.setPivotCellAsColumnHeaderCaption('table', 'What')),
    ['Sum of Sales What', 'Row Labels a b Grand Total'],
  ],
}

it.each(Object.entries(typed))(
  'understands what is typed into a label: %s',
  async (_, [edit, result]) => {
    const opened = await editPivotTable({ table })
    // A list holds the lines after a success, an object what the edit rejects with. An empty
    // object means a rejection that carries no message.
    if (!Array.isArray(result)) {
      await expect(edit(opened)).rejects.toEqual(result)
      // The lock must be released after a refusal too, not only after a change.
      expect(opened.uiBridge.onReleaseUI).toHaveBeenCalledAfter(vi.mocked(opened.uiBridge.onLockUI))
      return
    }
    await edit(opened)
    // Only as many lines as the case lists are compared, so it can stop once the effect shows.
    expect(opened.show().slice(0, result.length)).toEqual(result)
  },
)

// Only whole words count as the item's name: in "Eastern East" the first word stays, which gives
// "Eastern {0}". In "C++ (a)" the signs must be escaped for the pattern, and no word boundary may
// be asked for after the closing bracket, as there is none at the end of the text.
it.each([
  ['East', 'East Total', '{0} Total'],
  ['East', 'Eastern East', 'Eastern {0}'],
  ['C++ (a)', 'all of C++ (a)', 'all of {0}'],
])(
  'takes a subtotal’s label for %s as that of every item: %s',
  async (name, typedText, caption) => {
    const rows = [['Region'], [name], ['West']]
    const { action, manager } = await editPivotTable({ table: { row: ['Region'] }, rows })
    await action.setPivotCellAsSubtotalCaption('table', 'Region', text(name), typedText)
    // The caption is read from the field, not from the item whose label was typed.
    const field = manager.getTableById('table')?.getPivotFieldById('Region')
    expect(field?.subtotalCaption).toBe(caption)
  },
)

// The suffix is found in any case and cut off: "Spent - MONTHS" has 14 characters, the suffix " -
// Months" has 9, so the first 5 are the name. The shown name then has the suffix in its own
// spelling. "Spent" alone is shorter than the suffix, so it is the whole name and the suffix is
// switched off.
it.each([
  ['Spent - MONTHS', 'Spent - Months', true],
  ['Spent', 'Spent', false],
])('knows the level of dates in a field’s new name: %s', async (typedName, shown, useSuffix) => {
  const { action, manager } = await editPivotTable()
  // The new name is typed only after this move, since the field needs its date suffix by then.
  await action.movePivotAxisFieldCommand('table', 'Day', 'row', 1)
  await action.setPivotCellAsFieldName('table', 'Day', 'row', typedName)
  const field = manager.getTableById('table')?.getPivotFieldById('Day')
  expect(field).toMatchObject({ name: 'Spent', useSuffix })
  expect(field?.getName()).toBe(shown)
})
