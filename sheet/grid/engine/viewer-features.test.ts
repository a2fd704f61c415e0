/*
 * Loads small workbooks with the viewer's features, without a grid, and compares what the first
 * row shows at two moments: when the first sheet stands, and when the rest has been loaded and
 * worked out. `open` builds the workbook around the given cells, takes the early readings in
 * `onActiveInit`, awaits `processDelayInfo` and returns both sets. The tests vary the stored
 * results, the rules and the features, and show when formulas are needed at all, which stored
 * values give way to computed ones, and what remains if a feature can't be had.
 */
import { expect, it, vi } from 'vitest'
import { layoutPlugins } from '../../features/layout-plugins.ts'
import { Sheet } from '../../model/cells/sheet.ts'
import { findUsedEnd } from '../../model/cells/used-cells.ts'
import { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import type { LaterFeatures } from '../../model/workbook/features.ts'
import { loadWorkbookAsync } from '../../model/workbook/load-snapshot.ts'
import type { CellJson, SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { Workbook } from '../../model/workbook/workbook.ts'
import type { Coord } from '../../range/coord.ts'
import { writeCell } from '../clipboard/cell-markup.ts'
import { PrintLayout } from '../print/print-layout.ts'
import { PartLoader } from './part-loader.ts'
import { createViewerFeatures } from './viewer-features.ts'

/**
 * Shared by the tests. One that needs a different loader spreads this into a new object and leaves
 * the original as it is.
 */
const viewerFeatures = createViewerFeatures(new PartLoader(), { rules: undefined })

/** What the first row shows as soon as the sheet stands, and at the end. */
async function open(
  cells: readonly CellJson[],
  more: SheetSnapshot = {},
  { features = viewerFeatures, needsFormulas = true } = {},
) {
  // The surroundings are the same for each test: `Main` is shown and holds the cells, `Data` has 7
  // in A1, and the name `rate` stands for A1 of `Main`. Expected values below rest on these.
  const constants = { MAX_CELL_COUNT: 0, PIVOT_TABLE_ENABLED: false }
  const workbook = new Workbook(
    new LocaleHelper(),
    Sheet,
    layoutPlugins,
    constants,
    false,
    features,
  )
  // A function, because the workbook has no current sheet until loading has set one.
  const sheet = () => workbook.getCurrentSheet()!
  // Only the positions of `cells` matter here: the text is read from the sheet, one column for
  // each cell passed in, so cells beyond them are not seen.
  const read = () => cells.map((_, col) => sheet().getCellTextDesc(0, col)!.v)
  const readFills = () => cells.map((_, col) => sheet().getCfStyle(0, col)?.bgColor)
  let first: string[] = []
  let firstEnd: Coord | undefined
  let firstFills: unknown[] = []
  let hadFormulas = false
  let hidesSecondRow: boolean | undefined
  // `more` is spread after `cells`, so a test that passes its own `cells` there replaces the first
  // row and has to repeat it.
  const loading = loadWorkbookAsync(
    workbook,
    {
      index: {
        needsFormulas,
        order: ['sh_1', 'sh_2'],
        sheets: { sh_1: { title: 'Main' }, sh_2: { title: 'Data' } },
      },
      style: { styles: [], fonts: [], fills: [], alignments: [], borders: [], numberFormats: [] },
      define: { global: { rate: 'Main!$A$1' } },
      sh_1: { cells: { 0: Object.fromEntries(cells.entries()) }, ...more },
      sh_2: { cells: { 0: { 0: { v: 7 } } } },
    },
    {
      // The readings must be taken and kept here. After `processDelayInfo` the same calls give the
      // final state.
      onActiveInit() {
        first = read()
        firstEnd = findUsedEnd(sheet())
        firstFills = readFills()
        hadFormulas = workbook.canCompute()
        hidesSecondRow = sheet().getFilterPlugin()?.isFilteredRow(1, false)
      },
    },
  )
  // Brings in what the first sheet was shown without. The result tells whether cells changed,
  // which decides in the viewer whether the grid is drawn anew.
  const isChanged = await loading.processDelayInfo()
  const fills = { first: firstFills, last: readFills() }
  const ofFirst = { first, firstEnd, hadFormulas, hidesSecondRow }
  return { sheet: sheet(), ...ofFirst, last: read(), fills, isChanged }
}

it('shows the results that the file stores, and then its own', async () => {
  const cells = [{ v: 3 }, { v: '=A1*2', r: 4 }, { v: '=SUM(rate,1)', r: 5 }, { v: '=#N/A' }]
  const { first, firstEnd, last, isChanged } = await open(cells)
  // The stored 4 and 5 are shown although they don't fit the formulas. `=#N/A` has no stored
  // result and yet shows at once.
  expect(first).toEqual(['3', '4', '5', '#N/A'])
  // The cell with the error counts as used, so the end is in column 3.
  expect(firstEnd).toEqual({ row: 0, col: 3 })
  // A1 is 3, so B1 becomes 3*2 = 6, and C1 becomes 3+1 = 4 by way of `rate`.
  expect([last, isChanged]).toEqual([['3', '6', '4', '#N/A'], true])
})

it('keeps results unless something that their formulas read has changed', async () => {
  // As if the file were from another day, and its program knew better what the formulas give.
  const cells = [
    { v: '=IF(TODAY()>0,3,0)', r: 2 },
    { v: '=A1*2', r: 4, k: true },
    { v: '=SUM(B1:B1)', r: 99, k: true },
    { v: '=Data!A1+1', r: 98, k: true },
    { v: '=SUM(OFFSET(A1,0,0))', r: 97, k: true },
    { v: '=SUM(OFFSET(D1,0,0))', r: 96, k: true },
    { v: '=INT(A1/9)', r: 0, k: true },
    { v: '=G1+1', r: 95, k: true },
  ]
  const { first, last } = await open(cells)
  expect(first).toEqual(['2', '4', '99', '98', '97', '96', '0', '95'])
  // A1 goes from 2 to 3, so B1 becomes 6, and C1, which reads B1, follows. D1 keeps 98, though 7+1
  // is 8, because `Data` hasn't changed. E1 reaches A1 through OFFSET and becomes 3, while F1
  // reaches the unchanged D1 and keeps 96. G1 reads A1 but gives 0 for 2 as for 3, so H1 has no
  // reason to change and keeps 95.
  expect(last).toEqual(['3', '6', '6', '98', '3', '96', '0', '95'])
})

it('lets a formula fill more or fewer cells than when the file was stored', async () => {
  const b = { height: 1, width: 2, isOpen: true }
  const expectAll = async (formula: string, results: readonly string[]) => {
    // The stored area is two cells wide, with 8 and 9. The empty cells after it give a wider
    // result room.
    const { first, sheet } = await open([{ v: formula, r: 8, b }, { v: 9 }, {}, {}])
    expect(first).toEqual(['8', '9', '', ''])
    // Polled, as the test doesn't rely on the cells being filled when `open` returns.
    await expect
      .poll(() => [0, 1, 2, 3].map(col => sheet.getCellTextDesc(0, col)!.v))
      .toEqual(results)
  }
  await expectAll('=IF(TODAY()>0,SEQUENCE(1,3))', ['1', '2', '3', ''])
  // The result is a single value, so the 9 in B1, which belonged to the former area, has to go.
  await expectAll('=IF(TODAY()>0,5)', ['5', '', '', ''])
})

it('keeps what the file stores where only the engine finds an error', async () => {
  const cells = [
    { v: '=DAY(TODAY())-"1. Mai"', r: 7 },
    { v: '=1/INT(0/TODAY())', r: 8 },
  ]
  // Not every error is held back. The subtraction of a text fails in the engine, and the stored 7
  // stays; the division by 0 gives its error in place of the stored 8.
  expect((await open(cells)).last).toEqual(['7', '#DIV/0!'])
})

it('keeps an array formula to the cells that it was entered for, which show their results all the time', async () => {
  // These values land in D1:G1, right behind the block A1:C1, so a result that ran over its block
  // would overwrite them. H1 sums B1 and shows whether readers of the block follow it.
  const input = [5, 6, 7, 8].map(v => ({ v }))
  const block = { b: { height: 1, width: 3 } }
  const readAll = async (formula: string) => {
    const cells = [{ v: formula, r: 1, ...block }, { v: 2 }, { v: '=#N/A' }, ...input]
    const { first, last } = await open([...cells, { v: '=SUM(B1:B1)', r: 2, k: true }])
    expect([first.slice(0, 3), last.slice(3, 7)]).toEqual([
      ['1', '2', '#N/A'],
      ['5', '6', '7', '8'],
    ])
    return [...last.slice(0, 3), last[7]]
  }
  // Four values meet three cells: the fourth is dropped, and D1 keeps its 5.
  expect(await readAll('=IF(TODAY()>0,D1:G1,D1:E1)')).toEqual(['5', '6', '7', '6'])
  // Two values leave the third cell without one, which gives #N/A there.
  expect(await readAll('=IF(TODAY()>0,D1:E1)')).toEqual(['5', '6', '#N/A', '6'])
  // A single result, be it an error or a number, fills the whole block. H1 takes it over from B1,
  // so all four are equal.
  expect(await readAll('=IF(TODAY()>0,1/0)')).toEqual(Array(4).fill('#DIV/0!'))
  expect(await readAll('=IF(TODAY()>0,3)')).toEqual(Array(4).fill('3'))
})

it('shows errors and empty texts without formulas', async () => {
  const cells = [{ v: 3 }, { v: '=#N/A' }, { v: '=""', r: '' }]
  const { sheet, last } = await open(cells, {}, { needsFormulas: false })
  // `canCompute` stays false to the end, so these texts come from loading alone.
  expect([last, sheet.getWorkbook().canCompute()]).toEqual([['3', '#N/A', ''], false])
})

const red = { style: { bgColor: 'ff0000' }, ranges: ['A1:C1'] }
const onCells = { ranges: ['A1:C1'] }
const chart = { type: 'chart', pos: { type: 'TwoAnchor' }, chartObj: { displayRange: 'A1:C1' } }

// Says for each kind of content whether it brings in formulas by itself. Constants don't, nor do
// lists that are a plain range or a name for one. A comparison with a cell, a list made by OFFSET
// and a custom rule do.
it.each<[what: string, SheetSnapshot, needed: boolean]>([
  ['a drawing', { drawing: [{ id: 'a', ...chart }] }, false],
  [
    'a link into the workbook',
    { hyperlinks: [{ id: 'a', row: 0, col: 0, display: '', location: 'Data!A1' }] },
    false,
  ],
  [
    'a comparison with a constant',
    { cfs: [{ cfId: 'a', type: 'cellIs', op: 'greaterThan', f1: 3, ...red }] },
    false,
  ],
  [
    'a comparison with a cell',
    { cfs: [{ cfId: 'a', type: 'cellIs', op: 'greaterThan', f1: 'Data!A1', ...red }] },
    true,
  ],
  ['a list', { validation: { a: { type: 'list', list: '3,7', ...onCells } } }, false],
  [
    'a list in cells',
    {
      validation: { a: { type: 'list', operator: 'listRange', f1: 'Data!$A$1:$A$9', ...onCells } },
    },
    false,
  ],
  [
    'a list in cells with a name',
    { validation: { a: { type: 'list', operator: 'listRange', f1: 'rate', ...onCells } } },
    false,
  ],
  [
    'a list that is worked out',
    {
      validation: {
        a: { type: 'list', operator: 'listRange', f1: 'OFFSET(Data!A1,0,0)', ...onCells },
      },
    },
    true,
  ],
  [
    'a bound for values',
    { validation: { a: { type: 'decimal', operator: 'lessThan', f1: 5, ...onCells } } },
    false,
  ],
  ['a formula for values', { validation: { a: { type: 'custom', f1: 'A1<5', ...onCells } } }, true],
])('knows whether %s takes formulas', async (_, more, needed) => {
  // The cells are plain numbers and the index asks for no formulas, so a `true` can only stem from
  // `more`.
  const { sheet } = await open([{ v: 3 }, { v: 7 }], more, { needsFormulas: false })
  expect(sheet.getWorkbook().canCompute()).toBe(needed)
})

it('shows the same of rules with formulas and without', async () => {
  const cells = [{ v: 3 }, { v: 7 }, { v: 9 }]
  // The list for B1 is the single cell A2, which holds 7.
  const list = { type: 'list', operator: 'listRange', f1: 'A2', ranges: ['B1:B1'] }
  const more: SheetSnapshot = {
    cells: { 0: Object.fromEntries(cells.entries()), 1: { 0: { v: 7 } } },
    cfs: [{ cfId: 'a', type: 'cellIs', op: 'greaterThan', f1: 8, ...red }],
    validation: {
      inCells: { type: 'list', operator: 'listRange', f1: 'Data!$A:$A', ranges: ['A1:A1'] },
      relative: list,
      named: { ...list, f1: 'rate', ranges: ['C1:C1'] },
    },
  }
  const openWith = async (needsFormulas: boolean) => {
    // Cloned, because loading takes content out of the snapshot, and the second round needs the
    // rules whole.
    const { sheet, fills } = await open(cells, structuredClone(more), { needsFormulas })
    const rules = sheet.getValidationPlugin()!
    return { fills, isInvalid: cells.map((_, col) => rules.getCellInvalid(0, col)) }
  }
  const fills = [undefined, undefined, 'ff0000']
  // Above 8 there is only the 9 in C1. A1 is invalid, as 3 isn't among the values of `Data`; B1 is
  // valid, as its 7 stands in A2; C1 is invalid, as `rate` leads to 3.
  const expected = { fills: { first: fills, last: fills }, isInvalid: [true, false, true] }
  expect([await openWith(true), await openWith(false)]).toEqual([expected, expected])
})

it('finds the values of a list in the largest range there is', async () => {
  // Counted from 0: the last column is XFD, so `$B:$XFD` spans some 17 thousand million cells. The
  // search has to go by the cells that exist instead of walking the range.
  const [lastRow, lastCol] = [1_048_575, 16_383]
  const more: SheetSnapshot = {
    rowCount: lastRow + 1,
    colCount: lastCol + 1,
    cells: { 0: { 0: { v: 3 } }, 1: { 0: { v: 4 } }, [lastRow]: { [lastCol]: { v: 3 } } },
    validation: {
      a: { type: 'list', operator: 'listRange', f1: '$B:$XFD', ranges: ['A1:A2'] },
    },
  }
  const { sheet } = await open([{ v: 3 }], more, { needsFormulas: false })
  const rules = sheet.getValidationPlugin()!
  // The 3 is found in the very last cell. The 4 stands only in column A, which the range leaves
  // out, so A2 is invalid.
  expect([0, 1].map(row => rules.getCellInvalid(row, 0))).toEqual([false, true])
})

it('leaves cells without colour while a sheet is missing that a rule looks at', async () => {
  // Without the other sheet no value would be found and both cells would turn red for a moment. At
  // the end 7 is found in `Data` and 9 isn't, so only B1 is red.
  const f1 = 'ISNA(MATCH(A1,Data!$A:$A,0))'
  const rule = { cfId: 'a', type: 'expression', f1, style: { bgColor: 'ff0000' } }
  const { fills } = await open([{ v: 7 }, { v: 9 }], { cfs: [{ ...rule, ranges: ['A1:B1'] }] })
  expect(fills).toEqual({ first: [undefined, undefined], last: [undefined, 'ff0000'] })
})

it('works out what the file has no results of before anybody sees the sheet', async () => {
  const cells = [{ v: 3 }, { v: '=SUM(A1,2)' }, { v: '=Data!A1' }, { v: '=Gone!A1' }]
  // No results are stored, so the first sheet waits for the engine: 3+2 is 5, and 7 comes from
  // `Data` although that isn't the current sheet. A sheet that doesn't exist gives #REF!.
  expect((await open(cells)).first).toEqual(['3', '5', '7', '#REF!'])
})

it('colours what rules compare with constants before there are formulas, and the same afterwards', async () => {
  const rule = { type: 'cellIs', op: 'greaterThan', f1: 8, style: { bgColor: 'ff0000' } }
  const cells = [{ v: 7 }, { v: '=A1+2', r: 9 }, { v: '=1/0', r: '#DIV/0!' }]
  const { fills, hadFormulas } = await open(cells, { cfs: [{ ...rule, ranges: ['1:1'] }] })
  // B1 passes with its stored 9, and again with 7+2 = 9. An error is not greater than 8, so C1 has
  // no colour.
  const expected = [undefined, 'ff0000', undefined]
  expect([hadFormulas, fills]).toEqual([false, { first: expected, last: expected }])
})

it('knows what a filter for a text hides before there are formulas', async () => {
  const filters = [{ type: 'text', operator: ['beginsWith'], value: ['a'] }]
  const { hadFormulas, hidesSecondRow } = await open([{ v: 'head' }], {
    cells: { 0: { 0: { v: 'head' } }, 1: { 0: { v: 'b' } } },
    filter: { id: 'f', range: [0, 0, 1, 0], enabled: true, filters },
  })
  // The text `b` doesn't begin with `a`, so the row below the head is hidden in the first reading
  // already.
  expect([hadFormulas, hidesSecondRow]).toEqual([false, true])
})

it('shows the colours of rules from the beginning, and those that read other sheets with them', async () => {
  const rule = (cfId: string, f1: unknown, bgColor: string) => ({
    ...{ cfId, type: 'cellIs', op: 'greaterThan', f1, style: { bgColor }, ranges: ['A1:B1'] },
  })
  const cfs = [rule('a', 8, 'ff0000'), rule('b', 'Data!A1-1', '00ff00')]
  const { sheet, fills } = await open([{ v: 7 }, { v: 9 }], { cfs })
  // The second rule compares with 7-1 = 6 and needs `Data`, so A1 turns green only at the end. B1
  // meets both rules and stays red, as the first one wins.
  expect(fills).toEqual({ first: [undefined, 'ff0000'], last: ['00ff00', 'ff0000'] })
  // The snapshot has neither a filter nor drawings, so nothing is created for them.
  expect([sheet.getFilterPlugin(), sheet.getDrawingPlugin()]).toEqual([undefined, undefined])
})

it('goes on with what the file stores where formulas and their functions cannot be had', async () => {
  const later = viewerFeatures.later!
  // What a loader gives for a part that can't be had: undefined, not a rejection.
  const missing = async () => undefined
  const cells = [{ v: 3 }, { v: '=SUM(A1,2)', r: 9 }, { v: '=1/0', r: '#DIV/0!' }, { v: '=#N/A' }]
  const rule = { type: 'cellIs', op: 'greaterThan', f1: 8, style: { bgColor: 'ff0000' } }
  const looking = {
    ...{ type: 'containsText', text: '3', f1: 'NOT(ISERROR(SEARCH("3",A1)))' },
    ...{ style: { bgColor: '00ff00' }, ranges: ['1:1'] },
  }
  const validation = {
    a: { type: 'text', operator: 'containsText', text: 'x', ranges: ['A1:A1'] },
    b: { type: 'list', operator: 'listRange', f1: 'OFFSET(Data!A1,0,0)', ranges: ['B1:B1'] },
  }
  // The stored 9 remains, though 3+2 would be 5.
  const shown = ['3', '9', '#DIV/0!', '#N/A']
  // Both rules still work on what is shown: A1 contains a 3, and 9 is above 8.
  const colors = ['00ff00', 'ff0000', undefined, undefined]
  // Either part is useless without the other, so losing one must end in the same state as losing
  // the other.
  for (const part of ['loadFormulas', 'loadFunctions'] as const) {
    const features = { ...viewerFeatures, later: { ...later, [part]: missing } }
    const { last, fills, sheet } = await open(
      cells,
      { cfs: [{ ...rule, ranges: ['1:1'] }, looking], validation },
      { features },
    )
    expect([part, last, fills.last]).toEqual([part, shown, colors])
    const isInvalid = [0, 1].map(col => sheet.getValidationPlugin()!.getCellInvalid(0, col))
    // A check that can't be worked out marks nothing as invalid: 3 has no `x` in it, and 9 isn't
    // the 7 of `Data`, yet both are false.
    expect([part, isInvalid]).toEqual([part, [false, false]])
    expect(sheet.getWorkbook().listSheets()).toHaveLength(2)
    // Printing must not wait for results that will never come.
    const printedEnd = await new PrintLayout(sheet).measure(new AbortController().signal)
    expect(printedEnd).toEqual({ row: 0, col: 3 })
  }
})

it('shows a sheet without the one feature that fails to start', async () => {
  class Failing extends SheetPlugin {
    static readonly pluginName = 'orliValidation'

    constructor(sheet: Sheet) {
      super(sheet, Failing.pluginName)
    }

    initData(): boolean {
      throw new Error('It fails.')
    }
  }
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { later } = viewerFeatures
  // Only the section `validation` gets the failing class. The others go to the real loader, so the
  // drawing shows that one failure doesn't stop the rest.
  const loadPlugin: LaterFeatures<Workbook>['loadPlugin'] = async section =>
    section === 'validation' ? Failing : later!.loadPlugin(section)
  const { sheet, last } = await open(
    [{ v: 3 }],
    {
      validation: { a: { type: 'list', list: '3,7', ...onCells } },
      drawing: [{ id: 'a', ...chart }],
    },
    { features: { ...viewerFeatures, later: { ...later!, loadPlugin } }, needsFormulas: false },
  )
  expect([last, sheet.getValidationPlugin()]).toEqual([['3'], undefined])
  expect(sheet.getDrawingPlugin()?.getStateJSON()).toMatchObject({ charts: [{ id: 'a' }] })
  // Once, so the failure is reported and the drawing caused no report of its own.
  expect(report).toHaveBeenCalledOnce()
  report.mockRestore()
})

it.each([true, false])('copies links into the workbook, with formulas or not: %s', async needed => {
  // The location names the sheet by its title, but the copied link must carry its id. Both runs
  // must find it, with or without formulas.
  const link = { id: 'a', row: 0, col: 0, display: 'there', location: 'Main!B1' }
  const { sheet } = await open([{ v: 'there' }], { hyperlinks: [link] }, { needsFormulas: needed })
  const place = { row: 0, col: 0 }
  const cell = { source: place, rowPlace: 0, colPlace: 0, rowSpan: 1, colSpan: 1 }
  const copy = writeCell(sheet, cell, { place, value: 'there', css: new Map(), baseUrl: undefined })
  // The ampersand is escaped, as the link stands in an attribute of the markup.
  expect(copy).toContain(`#tid=${sheet.id}&amp;range=B1`)
})
