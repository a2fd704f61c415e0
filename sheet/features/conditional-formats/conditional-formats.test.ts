/*
 * Checks which style the conditional formats of a sheet give to a cell, and how rules follow
 * edits, inserted, removed and moved rows, and work done in the background. Most tests open a
 * small workbook from a snapshot, change it through the sheet controller and ask the plugin for
 * styles again. `PlainFormats`, which does without the formula engine, is held against the plugin
 * on the same rules and cells. Where timing matters, styles are asked for in a turn of length 0,
 * so that the asynchronous calculator has to supply the outcomes.
 */
import { describe, expect, it, vi } from 'vitest'
import { asComputing } from '../../formula/computing.ts'
import type { CellValue } from '../../model/cells/cell-model.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { RemovedInfo } from '../../model/plugin/restore-data.ts'
import type { CellsJson, FeatureJson } from '../../model/workbook/snapshot.ts'
import { createSheet, createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { createMoveSections } from '../../range/move-sections.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { SHEET_PLUGINS } from '../sheet-plugins.ts'
import type { ConditionalFormatPlugin } from './conditional-format-plugin.ts'
import { PlainFormats } from './plain-formats.ts'

const red = { color: 'FF0000' }
const greenBold = { color: '00FF00', bold: true }

type Rows = readonly (readonly (number | string | boolean | null)[])[]

function open(cfs: readonly FeatureJson[], rows: Rows = []) {
  // A null leaves its cell out of the snapshot altogether, so rules meet a cell that was never
  // stored.
  const cells: CellsJson = Object.fromEntries(
    rows.map((row, at) => [
      at,
      Object.fromEntries(row.flatMap((v, col) => (v === null ? [] : [[col, { v }]]))),
    ]),
  )
  const workbook = createWorkbook(
    { Sheet1: { cfs, cells, rowCount: 20 } },
    { plugins: SHEET_PLUGINS },
  )
  const sheet = workbook.getSheetById('sh_1')!
  return { workbook, sheet, formats: formatsOf(sheet) }
}

const formatsOf = (sheet: Sheet) => sheet.getCfPlugin() as unknown as ConditionalFormatPlugin

function write(sheet: Sheet, row: number, col: number, value: CellValue) {
  sheet.controller.setDataAtCell([[row, col, value]])
}

/** The rows of the first column that have a style. */
function styledRows(formats: ConditionalFormatPlugin, count = 12): number[] {
  // Rows below the data are asked for too, so a rule that reaches too far shows up in the result.
  return Array.from({ length: count }, (_, row) => row).filter(row =>
    formats.getComputedCfStyle(row, 0),
  )
}

it('lays all rules that hold over a cell, the first one on top', () => {
  const above = (f1: number, style: object) => ({
    cfId: `above ${f1}`,
    type: 'cellIs',
    op: 'greaterThan',
    f1,
    style,
    ranges: ['A1:A3'],
  })
  // 10 passes both rules: the colour comes from the first, and bold, which the first leaves open,
  // from the second. 3 passes only the second, and 0 neither.
  const { formats } = open([above(5, red), above(1, greenBold)], [[10], [3], [0]])
  expect([0, 1, 2].map(row => formats.getComputedCfStyle(row, 0))).toEqual([
    { color: 'FF0000', bold: true },
    greenBold,
    null,
  ])
})

describe('a rule holds for', () => {
  const values: Rows = [[5], ['5'], ['abc'], ['xABCx'], [null], [true], ['=1/0'], ['=2+3']]
  // Row numbers count from 0. The text '5' in row 1 is no number, so it lies outside the bounds 1
  // to 10 but, like other texts and `true`, ranks above 10. The empty row 4 counts as 0 and is
  // below 3. The error in row 6 meets none of these rules, and `=2+3` in row 7 is tested by its
  // result.
  it.each<[string, FeatureJson, number[]]>([
    ['values between bounds in either order', { op: 'between', f1: 10, f2: 1 }, [0, 7]],
    ['values above the first operand alone', { op: 'greaterThan', f1: 10, f2: 0 }, [1, 2, 3, 5]],
    ['equal texts in either case', { op: 'equal', f1: '"ABC"' }, [2]],
    ['empty cells below a number, but no errors', { op: 'lessThan', f1: 3 }, [4]],
    ['what the formula of an operand gives', { op: 'equal', f1: '$A$1' }, [0, 7]],
    [
      'texts with a part',
      { type: 'containsText', f1: 'NOT(ISERROR(SEARCH(("bc"),(A1))))' },
      [2, 3],
    ],
    ['what a formula tests', { type: 'custom', f1: 'ISNUMBER(A1)' }, [0, 7]],
    ['nothing where its formula names a missing sheet', { type: 'custom', f1: 'Gone!A1=0' }, []],
  ])('%s', (_, rule, rows) => {
    // The case is spread after the default type, so those that bring a type of their own replace
    // `cellIs`.
    const { formats } = open([{ type: 'cellIs', ...rule, style: red, ranges: ['A1:A8'] }], values)
    expect(styledRows(formats, 8)).toEqual(rows)
  })
})

describe('without formulas', () => {
  // The operands serve as the id, which keeps the ids within a list distinct as long as no two
  // rules have the same operands.
  const rule = (type: string, json: FeatureJson, style: object, ...ranges: string[]) => ({
    ...{ cfId: JSON.stringify(json), type, ...json, style, ranges },
  })
  // The labels differ in shape on purpose: a block, a whole column with dollar signs, a single
  // cell, whole rows, and a word that covers nothing.
  const comparing = [
    rule('cellIs', { op: 'between', f1: 9, f2: 1 }, red, 'A1:A8'),
    rule('cellIs', { op: 'notEqual', f1: '"ABC"' }, greenBold, '$B:$B', 'A3', 'nowhere'),
    rule('cellIs', { op: 'lessThan', f1: 3 }, { italic: true }, '2:3'),
  ]
  // Each text stands both in `text` and in the formula, and the two have to agree for a rule to be
  // read without the engine. `bC` differs in case from the cells, as the search ignores case.
  const looking = [
    rule('containsText', { text: '2', f1: 'NOT(ISERROR(SEARCH("2",A1)))' }, red, 'A:B'),
    rule('notContainsText', { text: 'bC', f1: 'ISERROR(SEARCH("bC",B1))' }, greenBold, 'B1:B8'),
    rule('beginsWith', { text: 'X', f1: 'LEFT(A1,LEN("X"))="X"' }, { italic: true }, 'A1:C8'),
    rule('endsWith', { text: 'e', f1: 'RIGHT(A1,LEN("e"))="e"' }, { strike: true }, 'A1:C8'),
  ]
  // Each formula names the first cell of its own range, so that every cell is tested for itself.
  // This is why the third says `A2` for a range that starts there.
  const sorting = [
    rule('custom', { f1: 'LEN(TRIM(A1))=0' }, red, 'A1:D8'),
    rule('custom', { f1: 'LEN(TRIM(B1))>0' }, greenBold, 'B1:B8'),
    rule('custom', { f1: 'ISERROR(A2)' }, { italic: true }, 'A2:B8'),
    rule('custom', { f1: 'NOT(ISERROR(A1))' }, { strike: true }, 'A:B'),
  ]
  // The texts of the last row have over 300 letters, beyond the 256 from which `PlainFormats`
  // keeps outcomes by text. What the rules look for stands at their far ends, so a search that
  // stops early would be noticed.
  const rows: Rows = [
    [5, 'abc', 'xyz'],
    ['5', 'x', 2.25],
    [2, 7, 'e'],
    [null, '#N/A'],
    ['=1/0', '=2+3', '=NA()'],
    [true, false, '  '],
    [`${'y'.repeat(300)}2e`, `X${'y'.repeat(300)}bc`],
  ]

  it.each([
    ['compare with constants', comparing],
    ['look for texts', looking],
    ['tell kinds of cells apart', sorting],
  ])('rules that %s say the same as with them', (_, cfs) => {
    const { sheet, formats } = open(cfs, rows)
    const plain = PlainFormats.read({ cfs })!
    // Seven rows of four columns: 13, for instance, becomes row 3 and column 1. The fourth column
    // has no values at all.
    const cells = Array.from({ length: 28 }, (_, at) => [at >> 2, at & 3] as const)
    const styles = cells.map(([row, col]) => formats.getComputedCfStyle(row, col))
    // Two readers that found nothing would agree as well, so the styles must also be varied.
    expect(new Set(styles.map(style => JSON.stringify(style))).size).toBeGreaterThan(4)
    // Both sides see the results of formulas: the cell with `=2+3` is read as 5.
    const read = (row: number, col: number) => sheet.getCellFormulaValue(row, col)
    expect(cells.map(([row, col]) => plain.getStyle(row, col, () => read(row, col)))).toEqual(
      styles,
    )
  })

  // Looks for `X` alone, which doesn't match the text `(X)` of the rule that uses it below.
  const lookForX = 'NOT(ISERROR(SEARCH("X",A1)))'
  it.each([
    ['compare with other cells', rule('cellIs', { op: 'equal', f1: 'B1' }, red, 'A1')],
    ['compare with a test', rule('cellIs', { op: 'equal', f1: 'ISERROR(A1)' }, red, 'A1')],
    ['test more than their kind says', rule('beginsWith', { text: 'X', f1: 'B1="X"' }, red, 'A1')],
    ['look for another text', rule('containsText', { text: '(X)', f1: lookForX }, red, 'A1')],
    ['look for errors in other cells', rule('custom', { f1: 'ISERROR(A1)' }, red, 'C5')],
  ])('rules that %s wait', (_, waiting) => {
    // The comparing rules can be read on their own, so it is the added one that makes the whole
    // sheet wait. One such rule is enough, since showing only some of the styles could give a
    // wrong picture.
    expect(PlainFormats.read({ cfs: [...comparing, waiting] })).toBeUndefined()
  })
})

it('shows the rules of a snapshot beside which others are broken', () => {
  const rule = { cfId: 'a', type: 'cellIs', op: 'equal', f1: 1, style: red, ranges: ['A1:A3'] }
  const { ranges: _, ...placeless } = rule
  // An entry that is null and one without ranges stand before the good rule, so a reader that gave
  // up at the first broken entry would never reach it.
  const cfs = [null, placeless, rule] as unknown as FeatureJson[]
  expect(styledRows(open(cfs, [[0], [1]]).formats)).toEqual([1])
  expect(PlainFormats.read({ cfs })?.getStyle(1, 0, () => 1)).toEqual(red)
})

it('follows the cells that its formula reads', () => {
  const rule = { cfId: 'a', type: 'cellIs', op: 'greaterThan', f1: 'B1', style: red }
  // The operand moves along with the cell: A2 is compared with B2, and A3 with B3, whose formula
  // gives 0 at first. So 1 > 0 holds in rows 0 and 2, while 1 > 2 fails in row 1.
  const { sheet, formats } = open(
    [{ ...rule, ranges: ['A1:A3'] }],
    [
      [1, 0],
      [1, 2],
      [1, '=B2-2'],
    ],
  )
  expect(styledRows(formats)).toEqual([0, 2])
  // B2 changes the outcome for A2 directly. B3 follows it to -2, so A3 keeps its style.
  write(sheet, 1, 1, 0)
  expect(styledRows(formats)).toEqual([0, 1, 2])
  write(sheet, 0, 0, -5)
  expect(styledRows(formats)).toEqual([1, 2])
})

it('tests a rule that reads only the head of a column once for all cells below it', () => {
  // The row is fixed but the column isn't, so each column has one shared outcome. Row 1, which
  // holds the head, is the exception: its cells read themselves and are tested separately.
  const rule = { cfId: 'a', type: 'custom', f1: 'A$2>1', style: red, ranges: ['A1:B12'] }
  const { workbook, sheet, formats } = open(
    [rule],
    [
      [null, null],
      [5, 0],
    ],
  )
  const exec = vi.spyOn(asComputing(workbook).getFormulaParser(), 'exec')
  expect(styledRows(formats)).toHaveLength(12)
  // The head itself counts apart.
  expect(exec).toHaveBeenCalledTimes(2)
  // The two heads swap sides of the limit, so an outcome kept from before, or shared between
  // columns, would give the wrong style here.
  write(sheet, 1, 0, 0)
  write(sheet, 1, 1, 5)
  expect(styledRows(formats)).toEqual([])
  expect(formats.getComputedCfStyle(5, 1)).toEqual(red)
  // The old column B becomes C and takes its head of 5 along. The new B has an empty head, which
  // isn't above 1, so outcomes kept by column number must not survive the insertion.
  sheet.controller.alterGrid('insert_col', 1, 1)
  expect([1, 2].map(col => formats.getComputedCfStyle(5, col))).toEqual([null, red])
})

it('leaves a cell as it is until there is time for the rule', async () => {
  const rule = { cfId: '1', type: 'custom', f1: 'A1>1', style: red, ranges: ['A1:A3'] }
  const { workbook, formats } = open([rule], [[1], [2], [3]])
  const { clock } = asComputing(workbook).getFormulaParser().context
  // With no time in the turn, the rule isn't tested and the cells come back without a style,
  // although two of them meet it. After the calculator has run, the same turn finds the outcomes
  // ready.
  expect(clock.runTurn(0, () => styledRows(formats))).toEqual([])
  await asComputing(workbook).getAsyncCalculator().start()
  expect(clock.runTurn(0, () => styledRows(formats))).toEqual([1, 2])
})

it('holds up no other rule when it fails in the background', async () => {
  const rule = { cfId: '1', type: 'custom', f1: 'A1>1', style: red, ranges: ['A1:A3'] }
  const { workbook, formats } = open([rule], [[2], [2], [3]])
  const { clock } = asComputing(workbook).getFormulaParser().context
  clock.runTurn(0, () => styledRows(formats))
  // Only the first call fails. The later ones reach the real method again.
  vi.spyOn(formats.cfs[0]!, 'getConditionObject').mockImplementationOnce(() => {
    throw new Error('broken')
  })
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  await asComputing(workbook).getAsyncCalculator().start()
  expect(report).toHaveBeenCalledOnce()
  report.mockRestore()
  // Row 0 holds 2 and would meet the rule as well, but its test was the one that failed. The other
  // two cells are still worked out.
  expect(clock.runTurn(0, () => styledRows(formats))).toEqual([1, 2])
})

it('is worked out first for the cells that were drawn last', async () => {
  const rule = { cfId: '1', type: 'custom', f1: 'A1>1', style: red, ranges: ['A1:A4'] }
  const { workbook, formats } = open([rule], [[1], [2], [3], [4]])
  const calculator = asComputing(workbook).getAsyncCalculator()
  const engine = asComputing(workbook).getFormulaParser()
  // Finishes the work that is already waiting, so that the order seen below comes from the two
  // frames alone.
  await calculator.start()
  const draw = (...rows: number[]) =>
    calculator.drawFrame(() =>
      engine.context.clock.runTurn(0, () => rows.map(row => formats.getComputedCfStyle(row, 0))),
    )
  draw(0, 1)
  draw(2, 3)
  const exec = vi.spyOn(engine, 'exec')
  await calculator.start()
  // The offset passed to the engine tells which cell a test was for. The rows of the second frame
  // go first, and within a frame the order of drawing is kept.
  expect(exec.mock.calls.map(([, { offset }]) => offset?.row)).toEqual([2, 3, 0, 1])
})

it('follows what all its cells are compared with', () => {
  const f1 = 'A1>=LARGE($A$1:$A$4,2)'
  const rule = { cfId: 'a', type: 'custom', f1, style: red, ranges: ['A1:A4'] }
  const { sheet, formats } = open([rule], [[1], [2], [3], [4]])
  expect(styledRows(formats)).toEqual([2, 3])
  // The second largest value rises from 3 to 4. Row 2 loses its style though its own cell didn't
  // change, so writing one cell has to renew the outcomes of the whole range.
  write(sheet, 0, 0, 9)
  expect(styledRows(formats)).toEqual([0, 3])
})

it('takes up a formula when the sheet that it names comes', () => {
  const rule = { cfId: 'a', type: 'custom', f1: 'Later!A1=A1', style: red, ranges: ['A1:A2'] }
  const { workbook, formats } = open([rule], [[7], [8]])
  expect(styledRows(formats)).toEqual([])
  const ws = JSON.stringify({ cells: { 0: { 0: { v: 7 } } } })
  // Once the sheet exists, A1 compares 7 with 7 and holds. A2 compares 8 with an empty cell and
  // doesn't.
  workbook.getController().createWorksheet('sh_9', 1, { title: 'Later' }, { ws })
  expect(styledRows(formats)).toEqual([0])
})

it('makes no cell for rules on whole columns, and colours empty ones', () => {
  const rule = { cfId: 'a', type: 'custom', f1: 'MOD(ROW(),2)=0', style: red, ranges: ['A:C'] }
  // The validation and the filter span the same columns as the rule, so none of the three may
  // create cells for what it covers.
  const validation = { v: { type: 'list', list: 'a,b', ranges: ['A:C'] } }
  const filter = { id: 'f', range: [0, 0, 199_999, 2], enabled: true }
  const snapshot = { rowCount: 200_000, cfs: [rule], validation, filter } as const
  const sheet = createSheet(snapshot, SHEET_PLUGINS)
  sheet.calcRenderRanges([new SheetRange(199_990, 0, 199_999, 2)])
  const styleOf = (row: number) => sheet.getCfPlugin()!.getComputedCfStyle(row, 2)
  // Row 199,999 counted from 0 is the one for which `ROW()` gives 200,000, an even number. The row
  // before it is odd and stays plain.
  expect([199_999, 199_998].map(styleOf)).toEqual([red, null])
  const visit = vi.fn()
  sheet.getDataModel().forEachCellModel(visit)
  expect(visit).not.toHaveBeenCalled()
})

it('counts an empty list of rules as rules', () => {
  const { formats } = open([])
  // The result tells a snapshot with a list, even an empty one, from a snapshot that has none.
  expect([{ cfs: [] }, {}].map(snapshot => formats.initData(snapshot))).toEqual([true, false])
})

it('passes by a rule that covers no cell of the sheet', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  // The sheet has 20 rows, so A900 lies outside it. The lost rule has two useless labels but
  // causes a single warning.
  const { formats } = open([
    { cfId: 'lost', type: 'custom', f1: 'TRUE', style: red, ranges: ['A900:A901', 'nowhere'] },
    { cfId: 'kept', type: 'custom', f1: 'TRUE', style: red, ranges: ['A1'] },
  ])
  expect(formats.getCfsJSON().map(({ cfId }) => cfId)).toEqual(['kept'])
  expect(warn).toHaveBeenCalledOnce()
  warn.mockRestore()
})

describe('rows', () => {
  const ownRow = { cfId: 'a0', type: 'cellIs', op: 'equal', f1: 'B1', style: red }
  const describeRules = (formats: ConditionalFormatPlugin) =>
    formats.getCfsJSON().map(({ cfId, ranges, f1 }) => [cfId, ranges.join(), f1])

  it('that are inserted join the rule of the row that they look like', () => {
    const { sheet, formats } = open([{ ...ownRow, f1: 'B3', ranges: ['A3:A5'] }])
    // The new row goes in at index 5, just below the range, and the last argument names row 4, the
    // last one inside it, as the row to resemble. The range grows to A6, and the operand stays
    // `B3` because the first cell is still A3.
    sheet.controller.alterGrid('insert_row', 5, 1, 4)
    expect(describeRules(formats)).toEqual([['a0', 'A3:A6', 'B3']])
  })

  it('that are removed take their part of a rule, and bring it back', () => {
    const rules = [
      { ...ownRow, ranges: ['A1:A5'] },
      { ...ownRow, cfId: 'b', ranges: ['A1:A2'] },
    ]
    const { sheet, formats } = open(rules)
    const before = describeRules(formats)
    const removed: RemovedInfo[] = []
    // The rules have to be collected while the rows are still there: the removal shortens the
    // first rule and drops the second entirely.
    sheet.runHooks('collectRemovedRowInfo', removed, 0, 2)
    sheet.controller.alterGrid('remove_row', 0, 2)
    expect(describeRules(formats)).toEqual([['a0', 'A1:A3', 'B1']])
    const { rowInfo } = removed.find(({ pluginName }) => pluginName === 'orliConditionalFormat')!
    sheet.controller.alterGrid('insert_row', 0, 2)
    // Inserting rows only pushes the remaining A1:A3 down to A3:A5. The collected part then
    // extends it to A1:A5 again and restores rule `b`.
    formats.repairRow(rowInfo as never)
    expect(describeRules(formats)).toEqual(before)
  })

  it('that move away from the others get a rule of their own', () => {
    const absolute = { ...ownRow, f1: 'B1+$C$2', ranges: ['A1:A10'] }
    const { sheet, formats } = open([absolute])
    // Takes the first two rows to the end of the ten, where they become rows 9 and 10, while the
    // other eight move up.
    const move = createMoveSections(0, 2, 8, false)
    const output = {}
    sheet.runHooks('beforeMoveRow', move, null, output)
    sheet.runHooks('afterMoveRow', move, null, output)
    // The relative operand is written for the first cell of each range, hence `B9` for the moved
    // part. `$C$2` was in a moved row, so both rules now point to `$C$10`.
    expect(describeRules(formats)).toEqual([
      ['a1', 'A9:A10', 'B9+$C$10'],
      ['a0', 'A1:A8', 'B1+$C$10'],
    ])
    // The output keeps what is needed to go back: the old ranges of `a0`, and null for `a1`, which
    // didn't exist before the move.
    expect(output).toMatchObject({
      orliConditionalFormat: { a0: { ranges: ['A1:A10'] }, a1: null },
    })
  })
})
