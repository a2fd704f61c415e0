import { expect, it } from 'vitest'
import { layoutPlugins } from '../../features/layout-plugins.ts'
import { Sheet } from '../../model/cells/sheet.ts'
import { findUsedEnd } from '../../model/cells/used-cells.ts'
import { LocaleHelper } from '../../model/locale/locale-helper.ts'
import type { Coord } from '../../model/range/coord.ts'
import { loadWorkbookAsync } from '../../model/workbook/load-snapshot.ts'
import type { CellJson, SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { Workbook } from '../../model/workbook/workbook.ts'
import { viewerFeatures } from './viewer-features.ts'

/** What the first row shows as soon as the sheet stands, and at the end. */
async function open(cells: readonly CellJson[], more: SheetSnapshot = {}) {
  const constants = { MAX_CELL_COUNT: 0, PIVOT_TABLE_ENABLED: false }
  const workbook = new Workbook(
    new LocaleHelper(),
    Sheet,
    layoutPlugins,
    constants,
    false,
    viewerFeatures,
  )
  const sheet = () => workbook.getCurrentSheet()!
  const read = () => cells.map((_, col) => sheet().getCellTextDesc(0, col)!.v)
  let first: string[] = []
  let firstEnd: Coord | undefined
  const loading = loadWorkbookAsync(
    workbook,
    {
      index: { order: ['sh_1'], sheets: { sh_1: { title: 'Main' } } },
      style: { styles: [], fonts: [], fills: [], alignments: [], borders: [], numberFormats: [] },
      define: { global: { rate: 'Main!$A$1' } },
      sh_1: { cells: { 0: Object.fromEntries(cells.entries()) }, ...more },
    },
    {
      onActiveInit() {
        first = read()
        firstEnd = findUsedEnd(sheet())
      },
    },
  )
  const isChanged = await loading.processDelayInfo()
  return { sheet: sheet(), first, firstEnd, last: read(), isChanged }
}

it('shows the results that the file stores, and then its own', async () => {
  const cells = [{ v: 3 }, { v: '=A1*2', r: 4 }, { v: '=SUM(rate,1)', r: 5 }, { v: '=#N/A' }]
  const { first, firstEnd, last, isChanged } = await open(cells)
  expect(first).toEqual(['3', '4', '5', '#N/A'])
  expect(firstEnd).toEqual({ row: 0, col: 3 })
  expect([last, isChanged]).toEqual([['3', '6', '4', '#N/A'], true])
})

it('works out what the file has no results of before anybody sees the sheet', async () => {
  expect((await open([{ v: 3 }, { v: '=SUM(A1,2)' }])).first).toEqual(['3', '5'])
})

it('gives a sheet the plugins for what it has, and no others', async () => {
  const rule = { cfId: 'a', type: 'cellIs', op: 'greaterThan', f1: 1, style: {}, ranges: ['A1:B1'] }
  const { sheet } = await open([{ v: 1 }, { v: 2 }], { cfs: [rule] })
  expect(sheet.getCfPlugin()!.cfs).toHaveLength(1)
  expect([sheet.getFilterPlugin(), sheet.getDrawingPlugin()]).toEqual([undefined, undefined])
})

it('has links into the workbook lead to their cells', async () => {
  const link = { id: 'a', row: 0, col: 0, display: 'there', location: 'Main!B1' }
  const { sheet } = await open([{ v: 'there' }], { hyperlinks: [link] })
  expect(sheet.getCellHyperlinkState(0, 0)).toMatchObject({ href: `#tid=${sheet.id}&range=B1` })
})
