/*
 * Tests validation rules through whole workbooks that run with `SHEET_PLUGINS`, apart from one
 * table for splitting list texts. `open` puts rules and cells into the snapshot of a single sheet
 * and hands back the workbook, the sheet and its validation plugin. The tests then write cells,
 * move rows or add rules, and read the outcome from `getCellInvalid`, the stored cells or the
 * ranges of the rules. Each test builds its own workbook, so none depends on what another left
 * behind.
 */
import { describe, expect, it } from 'vitest'
import type { Sheet } from '../../model/cells/sheet.ts'
import { LocaleHelper } from '../../model/locale/locale-helper.ts'
import type { RemovedInfo } from '../../model/plugin/restore-data.ts'
import { Message } from '../../model/workbook/message.ts'
import { Notifier } from '../../model/workbook/notifier.ts'
import type { CellsJson, FeatureJson } from '../../model/workbook/snapshot.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { SHEET_PLUGINS } from '../sheet-plugins.ts'
import { splitListText } from './list-text.ts'
import type { ValidationPlugin } from './validation-plugin.ts'

type Rows = readonly (readonly (number | string | boolean | null)[])[]

/**
 * The place in `rows` gives row and column, and a null leaves its cell out of the snapshot: `[[7,
 * 1], [null, 2]]` stores A1, B1 and B2, but no A2.
 */
function open(validation: Record<string, FeatureJson>, rows: Rows = []) {
  const cells: CellsJson = Object.fromEntries(
    rows.map((row, at) => [
      at,
      Object.fromEntries(row.flatMap((v, col) => (v === null ? [] : [[col, { v }]]))),
    ]),
  )
  const workbook = createWorkbook({ Sheet1: { validation, cells } }, { plugins: SHEET_PLUGINS })
  const sheet = workbook.getSheetById('sh_1')!
  return { workbook, sheet, rules: sheet.getValidationPlugin() as unknown as ValidationPlugin }
}

/**
 * The source matters: a rejecting rule stops an `'edit'`, while the same value written as
 * `'remote'` gets in.
 */
const write = (sheet: Sheet, row: number, col: number, value: unknown) =>
  sheet.controller.setDataAtCell([[row, col, value]], 'edit')

// A comma inside quotes belongs to the item, and a doubled quote there gives one quote. A quote
// that is never closed runs to the end, text after a closing quote joins the same item, and spaces
// stay.
it.each([
  ['a,"b,c",d', ['a', 'b,c', 'd']],
  ['"x""y",z', ['x"y', 'z']],
  ['"abc', ['abc']],
  ['"a"b,c', ['ab', 'c']],
  ['a, b', ['a', ' b']],
])('reads the list %s', (list, items) => {
  expect(splitListText(list)).toEqual(items)
})

it('goes with its workbook, also where a rule has a formula', () => {
  const { workbook, rules } = open({ v1: { type: 'custom', f1: 'A1>1', ranges: ['A1'] } }, [[0]])
  // Asked before `destroy`, so that the formula has already been worked out when the workbook
  // goes: 0 > 1 is false, hence invalid.
  expect(rules.getCellInvalid(0, 0)).toBe(true)
  expect(() => workbook.destroy()).not.toThrow()
})

describe('marks', () => {
  // Column A is what gets tested; B and C only serve as list or bounds. A5 is empty and so missing
  // from all expected rows, even where the formula can't be worked out. A8 holds the text 2, which
  // is neither the number 2 of a list nor a decimal.
  const values: Rows = [
    [1, 0, 9],
    [2, 5, 9],
    ['abc', 'x', 1],
    ['ABC', 0, 0],
    [null, 0, 0],
    ['=1/0', 0, 0],
    [11, 11, 11],
    ['2', 0, 0],
  ]
  // The numbers are the rows, from 0, that must be invalid. Bounds may come in either order and
  // belong to the allowed values: with 10 and 1, the 1 in A1 passes. Relative operands move with
  // the cell: A2 is tested against B2 and C2, where 2 is not within 5 to 9, while A7 passes with
  // 11 between 11 and 11.
  it.each<[string, FeatureJson, number[]]>([
    ['what is not in a list', { type: 'list', list: '1, 2,abc' }, [3, 5, 6, 7]],
    [
      'what is not in a range',
      { type: 'list', operator: 'listRange', f1: '$B$1:$B$7' },
      [0, 1, 2, 3, 5, 7],
    ],
    ['texts and numbers out of bounds', { type: 'decimal', f1: 10, f2: 1 }, [2, 3, 5, 6, 7]],
    [
      'numbers up to the first operand alone',
      { type: 'decimal', operator: 'greaterThan', f1: 5, f2: 0 },
      [0, 1, 2, 3, 5, 7],
    ],
    [
      'numbers outside the bounds of their own row',
      { type: 'decimal', f1: 'B1', f2: 'C1' },
      [1, 2, 3, 5, 7],
    ],
    [
      'texts without a part, in either case',
      { type: 'text', operator: 'containsText', text: 'bC' },
      [0, 1, 5, 6, 7],
    ],
    ['what a formula refuses', { type: 'custom', f1: 'A1<>2' }, [1, 5]],
    [
      'all where a formula names a missing sheet',
      { type: 'custom', f1: 'Gone!A1=0' },
      [0, 1, 2, 3, 5, 6, 7],
    ],
  ])('%s', (_, rule, invalid) => {
    const { rules } = open({ v1: { ...rule, ranges: ['A1:A8'] } }, values)
    expect([0, 1, 2, 3, 4, 5, 6, 7].filter(row => rules.getCellInvalid(row, 0))).toEqual(invalid)
  })
})

it('takes the numbers of a list as the file writes them, in any language, and as people type them there', () => {
  const german = new LocaleHelper('de_DE', { dec_sym: ',', group_sym: '.' })
  const workbook = createWorkbook({}, { plugins: SHEET_PLUGINS }).createAlike(german)
  // The German group sign is a point, so `1.000` has to allow 1000, while `1.5` and `0.125` keep
  // their decimal point. D1 holds 15, which `1.5` would become if its point were taken for a group
  // sign, and must stay invalid.
  const cells = { 0: { 0: { v: 1.5 }, 1: { v: 0.125 }, 2: { v: 1000 }, 3: { v: 15 } } }
  const validation = { v1: { type: 'list', list: '1.5,0.125,1.000', ranges: ['A1:D1'] } }
  const snapshot = { cells, validation }
  const sheet = workbook.createSheet({ sheetId: 'sh_1', snapshot }, 0, { title: 'A' })!
  const rules = sheet.getValidationPlugin()!
  expect([0, 1, 2, 3].map(col => rules.getCellInvalid(0, col))).toEqual([false, false, false, true])
})

it('tests a cell again when the list that it reads changes', () => {
  const rule = { type: 'list', operator: 'listRange', f1: '$B$1:$B$2', ranges: ['A1'] }
  const { sheet, rules } = open({ v1: rule }, [
    [7, 1],
    [null, 2],
  ])
  // This look comes before the write on purpose: if its answer were kept, the next one would still
  // say that 7 is not among 1 and 2.
  expect(rules.getCellInvalid(0, 0)).toBe(true)
  write(sheet, 1, 1, 7)
  expect(rules.getCellInvalid(0, 0)).toBe(false)
})

it('waits for the sheet that a list stands on', () => {
  const rule = { type: 'list', operator: 'listRange', f1: 'Later!$A$1:$A$2', ranges: ['A1'] }
  const { workbook, rules } = open({ v1: rule }, [[7]])
  expect(rules.getCellInvalid(0, 0)).toBe(true)
  // Row 1, column 0 is A2, the second cell of the list range, so the value is found as soon as the
  // sheet has its name.
  const ws = JSON.stringify({ cells: { 1: { 0: { v: 7 } } } })
  workbook.getController().createWorksheet('sh_9', 1, { title: 'Later' }, { ws })
  expect(rules.getCellInvalid(0, 0)).toBe(false)
})

it('shows list buttons in cells that are not stored', () => {
  const { sheet, rules } = open({ v1: { type: 'list', list: 'a,b', ranges: ['C:C'] } })
  expect([rules.hasDropdown(50, 2), rules.hasDropdown(50, 3)]).toEqual([true, false])
  // Asking for the button must not create the cell.
  expect(sheet.getCellModel(50, 2)).toBeUndefined()
})

it('refuses what a rejecting rule forbids, and says so', () => {
  const bounds = { type: 'decimal', f1: 1, f2: 10, reject: true, ranges: ['A1:A4'] }
  const { workbook, sheet } = open({ v1: bounds })
  const alerts: Message[] = []
  // Has to be set before the writes, as the alerts are gathered while they happen.
  workbook.setNotifier(
    new (class extends Notifier {
      override onAlert(message: Message) {
        alerts.push(message)
      }
    })(),
  )
  write(sheet, 0, 0, '11')
  // The result counts, not the text of the formula: 10 is just within the bounds, and the cell
  // keeps `=5+5`.
  write(sheet, 1, 0, '=5+5')
  write(sheet, 2, 0, "'=5+50")
  // Beyond the bound of 10 like the first write, yet it is stored and adds no third alert.
  sheet.controller.setDataAtCell([[3, 0, 11]], 'remote')
  expect([0, 1, 2, 3].map(row => sheet.getDataAtCell(row, 0))).toEqual([
    undefined,
    '=5+5',
    undefined,
    11,
  ])
  expect(alerts).toEqual([Message.INVALID_CHANGE, Message.INVALID_CHANGE])
})

describe('a new rule', () => {
  // Gives the ranges as first row, first column, last row, last column, under the stored `f1` or,
  // without one, the rule's id. Two rules with the same `f1` would hide one another here.
  const describeRules = (rules: ValidationPlugin) =>
    Object.fromEntries(
      Object.values(rules.getStateJSON().validations).map(({ validId, f1 }) => [
        f1 ?? validId,
        rules.getValidation(validId!)!.ranges.map(range => range.toArray()),
      ]),
    )

  it('takes its cells from others, and joins an equal one', () => {
    const { rules } = open({
      old: { type: 'decimal', operator: 'equal', f1: 1, ranges: ['A1:A5'] },
    })
    const list = { type: 'list', list: 'a,b' }
    // Takes A1:A3 from the old rule, which keeps A4:A5. The next call brings an equal rule for
    // B1:B3, and the two lie side by side, so one rule with the single range A1:B3 remains.
    rules.createValidation(list, new SheetRange(0, 0, 2, 0))
    rules.createValidation(list, new SheetRange(0, 1, 2, 1))
    expect(Object.values(describeRules(rules))).toEqual([[[3, 0, 4, 0]], [[0, 0, 2, 1]]])
  })

  it('joins one whose formula says the same for its own cells', () => {
    const { rules } = open({ up: { type: 'custom', f1: 'B1>0', ranges: ['A1:A2'] } })
    // Seen from A5, `B5>0` means the cell to the right, as `B1>0` does from A1. The rules join,
    // but their ranges don't touch and stay two.
    rules.createValidation({ type: 'custom', f1: 'B5>0' }, new SheetRange(4, 0, 5, 0))
    expect(Object.values(describeRules(rules))).toEqual([
      [
        [0, 0, 1, 0],
        [4, 0, 5, 0],
      ],
    ])
  })

  it('leaves out cells from where its formula would leave the sheet', () => {
    const { rules } = open({ up: { type: 'custom', f1: 'B1>0', ranges: ['B3:B4'] } })
    // From B3 the formula looks two rows up. B1 and B2 have no such row, so they go to a rule of
    // their own with `#REF!`, and only B3:B10 stay with `up`.
    rules.addValidRange('up', new SheetRange(0, 1, 9, 1))
    expect(describeRules(rules)).toEqual({
      'R[-2]C[0]>0': [[2, 1, 9, 1]],
      '#REF!': [[0, 1, 1, 1]],
    })
  })
})

it('keeps what a rule says of each row when rows above it go', () => {
  const { sheet, rules } = open({ own: { type: 'custom', f1: 'B1>0', ranges: ['A1:A2', 'A5:A9'] } })
  // A1:A2 go and A5:A9 become A2:A6. The first cell of the rule is now A2, so the formula has to
  // be written as seen from there.
  sheet.controller.alterGrid('remove_row', 0, 3)
  expect(rules.getValidation('own')!.cloneConfig()).toMatchObject({
    f1: 'B2>0',
    refCell: { row: 1, col: 0 },
  })
})

it('keeps its formula while all its rows are gone', () => {
  const { sheet, rules } = open({ up: { type: 'custom', f1: 'B1>0', ranges: ['A3:A5'] } })
  const removed: RemovedInfo[] = []
  // Must run before the rows go, since `repairRow` later needs what is collected here.
  sheet.runHooks('collectRemovedRowInfo', removed, 2, 3)
  sheet.controller.alterGrid('remove_row', 2, 3)
  // The rule has no cells at this point. A row that comes and goes above must not shift its
  // formula, which has to read `B1>0` from A3 again after the repair.
  sheet.controller.alterGrid('insert_row', 0, 1)
  sheet.controller.alterGrid('remove_row', 0, 1)
  sheet.controller.alterGrid('insert_row', 2, 3)
  const { rowInfo } = removed.find(({ pluginName }) => pluginName === 'orliValidation')!
  rules.repairRow(rowInfo as never, 2, 3)
  expect(rules.getValidation('up')!.cloneConfig()).toMatchObject({
    f1: 'B1>0',
    refCell: { row: 2, col: 0 },
  })
})

it('counts no rules as none', () => {
  expect(open({}).rules.initData({ validation: {} })).toBe(false)
})
