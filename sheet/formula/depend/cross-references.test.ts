import { expect, it } from 'vitest'
import { Sheet } from '../../model/cells/sheet.ts'
import { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { loadWorkbookAsync } from '../../model/workbook/load-snapshot.ts'
import { Workbook } from '../../model/workbook/workbook.ts'
import { FormulaPlugin } from './formula-plugin.ts'

it('shows the first sheet once the sheets that it reads are loaded', async () => {
  const constants = { MAX_CELL_COUNT: 0, PIVOT_TABLE_ENABLED: false }
  const workbook = new Workbook(new LocaleHelper(), Sheet, [FormulaPlugin], constants)
  const formulas = ['=Data!A1', '=rate', '=own', '=SUM(list)', '=Gone!A1']
  const readAll = () =>
    formulas.map((_, col) => workbook.getSheetById('sh_1')!.formula!.getCellValue(0, col))
  let shown: unknown[] = []
  const loading = loadWorkbookAsync(
    workbook,
    {
      index: {
        order: ['sh_1', 'sh_2'],
        sheets: { sh_1: { title: 'Main' }, sh_2: { title: 'Data' } },
      },
      style: { styles: [], fonts: [], fills: [], alignments: [], borders: [], numberFormats: [] },
      define: {
        global: { rate: 'Data!$A$1', own: 'Main!$Z$1', list: 'rate*2' },
        sh_1: { own: 'Data!$A$2' },
      },
      sh_1: { cells: { 0: Object.fromEntries(formulas.map((v, col) => [col, { v }])) } },
      sh_2: { cells: { 0: { 0: { v: 5 } }, 1: { 0: { v: '=A1+1' } } } },
    },
    { onActiveInit: () => (shown = readAll()) },
  )
  const lost = expect.objectContaining({ message: '#REF!' })
  await loading.processDelayInfo()
  expect(shown).toEqual([5, 5, 6, 10, lost])
  expect(readAll()).toEqual(shown)
})
