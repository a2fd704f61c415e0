/*
 * Tests IMPORTRANGE in two settings. In a workbook that can change, values come from an external
 * manager and a missing one is requested through the notifier; once it is there, its readers are
 * renewed, and cutting the link writes it into the formula text. In a workbook that can't change,
 * only values from the snapshot count.
 */
import { expect, it, vi } from 'vitest'
import type { ExternalManager } from '../../model/control/links/external-manager.ts'
import type { ExternalValue } from '../../model/workbook/features.ts'
import { initWorkbookData } from '../../model/workbook/init-workbook-data.ts'
import { Notifier } from '../../model/workbook/notifier.ts'
import type { WorkbookSnapshot } from '../../model/workbook/snapshot.ts'
import * as errors from '../../syntax/error-values.ts'
import type { FormulaItem } from './formula-item.ts'
import { createFormulaWorkbook } from './testing/formula-workbook.ts'

/**
 * Plays a linked range whose value the test sets by hand. Until then it counts as loading, and its
 * readers tell which formulas to renew afterwards.
 */
class LinkedCells implements ExternalValue {
  readonly readers = new Set<FormulaItem>()
  value: unknown = errors.loading

  isLoading(): boolean {
    return this.value === errors.loading
  }

  getValue(): unknown {
    return this.value
  }

  addFormulaItem(item: FormulaItem): void {
    this.readers.add(item)
  }

  deleteFormulaItem(item: FormulaItem): void {
    this.readers.delete(item)
  }
}

it('asks the host for linked workbooks, and can cut the link', () => {
  const { workbook, sheet, read } = createFormulaWorkbook({
    A1: '=IMPORTRANGE("book","Sheet1!$A$1")+1',
    A2: '=LEN(ImportRange("book","Sheet1!A1"))&"(x"',
    A3: '=IMPORTRANGE("other","A1")',
  })
  const cells = new LinkedCells()
  const links: Partial<ExternalManager> = {
    hasExternalValue: () => true,
    getExternalValue: id => (id === 'book' ? cells : new LinkedCells()),
  }
  const requests: unknown[] = []
  const notifier = new Notifier()
  notifier.onExternalRequest = id => requests.push(id)
  Object.assign(workbook.control, { externalManager: links })
  workbook.setNotifier(notifier)

  expect(read('A1')).toEqual(['#LOADING!'])
  expect(requests).toEqual(['book'])
  cells.value = 5
  // Copied first, because renewing a formula may change the set during the loop.
  for (const item of [...cells.readers])
    sheet.formula!.generateChangeDep([[item.row, item.col]], 'renew')
  expect(read('A1')).toEqual([6])
  // Only the call itself is replaced, in whatever case it is written, and the parenthesis inside
  // the string "(x" doesn't count as an open one. A3 reads another workbook and isn't listed.
  expect(sheet.formula!.getUnlinkChanges(['book'])).toEqual([
    [1, 0, '=LEN(5)&"(x"'],
    [0, 0, '=5+1'],
  ])
  cells.value = 'say "x"'
  expect(sheet.formula!.getUnlinkChanges(['book'])[0]).toEqual([1, 0, '=LEN("say ""x""")&"(x"'])
})

it('shows what a workbook that is only read was saved with', () => {
  const { workbook, read } = createFormulaWorkbook({
    A1: '=IMPORTRANGE("book","Sheet1!$A$1")+1',
    A2: '=SUM(IMPORTRANGE("book","Sheet1!B1:B2"))',
    A3: '=IMPORTRANGE("book","Sheet1!C1")',
  })
  // This sends reads to the stored links instead of the external manager. A1 finds the entry
  // Sheet1!A1 despite its dollar signs; nothing is stored for C1, so A3 stays loading.
  vi.spyOn(workbook, 'canChange').mockReturnValue(false)
  const entry = [
    ['Sheet1!A1', { value: 5 }],
    ['Sheet1!B1:B2', { value: [[1], [2]] }],
  ] as const
  const externals = { entry: [['book', { entry }]] } as const
  const style = { fonts: [], alignments: [] }
  const snapshot = { index: { order: [] }, style, externals } as unknown as WorkbookSnapshot
  initWorkbookData(workbook, snapshot)
  expect(read('A1', 'A2', 'A3')).toEqual([6, 3, '#LOADING!'])
})
