/*
 * Loads a workbook whose first sheet reads the second directly, through INDIRECT and through
 * defined names, and reads the same row of formulas twice. The first reading happens in
 * onActiveInit, the second once processDelayInfo has finished, so the two lists show when stored
 * results give way to computed ones.
 */
import { expect, it } from 'vitest'
import { Sheet } from '../../model/cells/sheet.ts'
import { editableFeatures } from '../../model/control/editable-features.ts'
import { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { loadWorkbookAsync } from '../../model/workbook/load-snapshot.ts'
import { Workbook } from '../../model/workbook/workbook.ts'
import { FormulaPlugin } from './formula-plugin.ts'

it('shows stored results until the sheets that the first one reads are loaded', async () => {
  const constants = { MAX_CELL_COUNT: 0, PIVOT_TABLE_ENABLED: false }
  const workbook = new Workbook(
    new LocaleHelper(),
    Sheet,
    [FormulaPlugin],
    constants,
    false,
    editableFeatures,
  )
  const formulas = [
    '=Data!A1',
    '=INDIRECT("data!A1")',
    '=ISNUMBER(A1)',
    '=1/A1',
    '=rate',
    '=own',
    '=SUM(list)',
  ]
  // These fit a Data!A1 of 4, whereas the sheet will hold 5, so evaluating too early or not at all
  // would show: 1/A1 is 0.25 before and 0.2 after.
  const stored = [4, 4, true, 0.25, 4, 5, 8]
  const cells = formulas.map((v, at) => ({ v, r: stored[at] }))
  const readAll = () =>
    formulas.map((_, col) => workbook.getSheetById('sh_1')!.formula!.getCellValue(0, col))
  let before: unknown[] = []
  const loading = loadWorkbookAsync(
    workbook,
    {
      index: {
        order: ['sh_1', 'sh_2'],
        sheets: { sh_1: { title: 'Main' }, sh_2: { title: 'Data' } },
      },
      style: { styles: [], fonts: [], fills: [], alignments: [], borders: [], numberFormats: [] },
      define: {
        global: { rate: 'DATA!$A$1', own: 'Main!$Z$1', list: 'rate*2' },
        sh_1: { own: 'Data!$A$2' },
      },
      sh_1: { cells: { 0: Object.fromEntries(cells.entries()) } },
      sh_2: { cells: { 0: { 0: { v: 5 } }, 1: { 0: { v: '=A1+1' } } } },
    },
    { onActiveInit: () => (before = readAll()) },
  )
  expect(await loading.processDelayInfo()).toBe(true)
  expect(before).toEqual(stored)
  // The sheet's own definition of "own" wins over the global one and leads to Data!A2, which is
  // 5+1.
  expect(readAll()).toEqual([5, 5, true, 0.2, 5, 6, 10])
})
