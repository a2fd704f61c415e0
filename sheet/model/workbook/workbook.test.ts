/*
 * Checks a workbook from outside: whom it notifies, which sheet it shows, and how it handles
 * names, limits and styles. Each test builds its own workbook with `createWorkbook`, whose sheets
 * get the ids "sh_1", "sh_2" and so on in the order given. The first four tests share `setUp`,
 * which also logs notifications; the steps within a test build on each other.
 */
import { expect, it } from 'vitest'
import { BridgeNotifier } from './bridge-notifier.ts'
import { FLUSH_TYPE } from './flush-type.ts'
import { createWorkbook } from './testing/create-workbook.ts'
import { UIBridge } from './ui-bridge.ts'

/** Sheets A to D with what the grid and the user interface hear of them. */
function setUp() {
  const workbook = createWorkbook({ A: {}, B: {}, C: {}, D: {} })
  // One log for both listeners, so the order between them is checked too: the grid's events are
  // strings, the masks for the user interface numbers.
  const calls: unknown[] = []
  class LoggingBridge extends UIBridge {
    override onFlushUI(mask: number) {
      calls.push(mask)
    }
    override onFilterViewUpdated(sheetId: string) {
      calls.push(`filter of ${sheetId}`)
    }
  }
  const channel = { notify: (event: string) => calls.push(event), getWorkbook: () => workbook }
  const notifier = new BridgeNotifier(channel, new LoggingBridge())
  workbook.setNotifier(notifier)
  return { workbook, notifier, calls }
}

it('tells the grid of the sheet that it shows and of no other', () => {
  const { workbook, notifier, calls } = setUp()
  const listCalls = (change: () => void) => {
    calls.length = 0
    change()
    // A copy, because the next call empties the same array.
    return [...calls]
  }
  expect(listCalls(() => workbook.setCurrent('sh_1'))).toEqual(['flush:current'])
  // `setCurrent` returns early for the sheet that is already shown.
  expect(listCalls(() => workbook.setCurrent('sh_1'))).toEqual([])
  expect(listCalls(() => workbook.getSheetById('sh_2')!.createRow(0, 1))).toEqual([])
  expect(listCalls(() => workbook.getSheetById('sh_1')!.createRow(0, 1))).toEqual([
    'flush:viewport',
    FLUSH_TYPE.VIEWPORT,
  ])
  // 768 is 512 + 256. With another bit beside it, 512 flushes the viewport; alone it flushes only
  // the search.
  expect(listCalls(() => notifier.onFlushUI(768))).toEqual(['flush:viewport', 768])
  expect(listCalls(() => notifier.onFlushUI(512))).toEqual(['flush:search', 512])
  expect(listCalls(() => workbook.setReadonly(true))).toEqual([FLUSH_TYPE.WORKBOOK])
  // The changes of two plugins end in one flush with a joint mask.
  expect(
    listCalls(() => workbook.getCurrentSheet()!.notifyPluginChanges(['filter', 'drawing'])),
  ).toEqual(['filter of sh_1', 'flush:viewport', 352])
})

it('always shows a visible sheet as long as there is one', () => {
  const { workbook } = setUp()
  const getCurrent = () => workbook.getCurrentSheet()?.getName()
  workbook.setCurrent('sh_3')
  workbook.setSheetHidden('sh_2', true)
  // The neighbour is looked up before C goes. B is hidden, so the search backwards reaches A.
  workbook.removeSheet('sh_3')
  expect(getCurrent()).toBe('A')
  // Nothing lies before A, so the search turns forwards, past the hidden B, to D.
  workbook.setSheetHidden('sh_1', true)
  expect(getCurrent()).toBe('D')
  // No visible sheet is left to change to, so D stays current although it is hidden.
  workbook.setSheetHidden('sh_4', true)
  expect(getCurrent()).toBe('D')
  workbook.removeSheet('sh_4')
  expect(getCurrent()).toBeUndefined()
})

it('finds the next visible sheet, around the end where that is asked for', () => {
  const { workbook } = setUp()
  workbook.setSheetHidden('sh_2', true)
  // With wrapping, the sheet itself is the last candidate, so the only visible sheet would find
  // itself.
  expect([
    workbook.getPrevSheet('sh_3'),
    workbook.getPrevSheet('sh_1'),
    workbook.getPrevSheet('sh_1', true),
    workbook.getNextSheet('sh_1'),
    workbook.getNextSheet('sh_4'),
    workbook.getNextSheet('sh_4', true),
  ]).toEqual(['sh_1', undefined, 'sh_4', 'sh_3', undefined, 'sh_1'])
  // The length is right, but "sh_1" stands twice and "sh_2" is missing.
  expect(workbook.setOrder(['sh_1', 'sh_1', 'sh_3', 'sh_4'])).toBe(false)
  expect(workbook.setOrder(['sh_4', 'sh_3', 'sh_2', 'sh_1'])).toBe(true)
  expect(workbook.getPrevSheet('sh_3')).toBe('sh_4')
})

it('finds the other of two sheets with one name when the first that had it goes', () => {
  const { workbook } = setUp()
  // Registers the sheet of "sh_4" a second time, under the title of "sh_1". The name now leads to
  // the later id.
  workbook.addSheet('sh_9', workbook.getSheetById('sh_4')!, 'A', 4)
  expect(workbook.getIdByName('A')).toBe('sh_9')
  workbook.rename('sh_9', 'E')
  // The exact name is found directly, "a" through the lower-case map, which must have been made
  // anew after the renaming.
  expect([workbook.getIdByName('A'), workbook.getIdByName('a')]).toEqual(['sh_1', 'sh_1'])
})

it('lets sheets grow only as far as the workbook has cells left', () => {
  const sheets = { A: { rowCount: 10, colCount: 20 }, B: { rowCount: 10, colCount: 10 } }
  const workbook = createWorkbook(sheets, { maxCellCount: 700 })
  // 700 - (10 × 20 + 10 × 10) = 400. Growing A to 20 × 20 takes 200 of them, to 40 × 20 it would
  // take 600.
  expect(workbook.getRemainingCellCount()).toBe(400)
  expect(workbook.isDimensionAvailable('sh_1', 20, 20)).toBe(true)
  expect(workbook.isDimensionAvailable('sh_1', 40, 20)).toBe(false)
  // A total: (200 + 400) / 20 = 30 rows. The next line counts further columns instead: 400 / 10 =
  // 40.
  expect(workbook.getAvailableMaxRow('sh_1')).toBe(30)
  expect(workbook.getAvailableColCount('sh_2')).toBe(40)
  expect(workbook.isNewSheetAvailable()).toBe(false)
  const full = createWorkbook(sheets)
  // Keeping the present size is allowed even where no cell is left; one more row isn't.
  expect(full.isDimensionAvailable('sh_1', 10, 20)).toBe(true)
  expect(full.isDimensionAvailable('sh_1', 11, 20)).toBe(false)
})

it('knows names whatever their letter case, by sheet and for all', () => {
  const names = createWorkbook().getNameManager()
  names.init({ global: { Total: 'A!$A$1', Empty: '' }, sh_1: { Total: 'A!$B$1' } })
  expect([names.get('TOTAL'), names.get('total', 'sh_1'), names.get('empty')]).toEqual([
    'A!$A$1',
    'A!$B$1',
    undefined,
  ])
  // Returns the formula that was replaced. The new spelling replaces the old one too, as the JSON
  // below shows.
  expect(names.set('TOTAL', 'A!$C$1')).toBe('A!$A$1')
  names.remove('total', 'sh_1')
  expect(names.toJSON()).toEqual({ global: { TOTAL: 'A!$C$1' }, sh_1: {} })
})

it('gives a sheet with the styles that it uses', () => {
  const workbook = createWorkbook({
    A: { cells: { 0: { 0: { s: 1, v: 'x' } } }, rows: { 2: { s: 0 } } },
  })
  const styles = workbook.getStyleManager()
  const font = styles.addFont(styles.createFont({ bold: true }))
  // Gets the id 1, which the cell in the sheet already refers to.
  styles.addCellStyle(styles.createStyle([0, font, 0, 0, 0, 0, 0]))
  const { ws, style } = workbook.generateWorksheetContent('sh_1')!
  expect(JSON.parse(ws)).toMatchObject({ cells: { 0: { 0: { s: 1, v: 'x' } } } })
  // `toMatchObject` compares the length of arrays, so style 0 of row 2 must not be listed.
  expect(JSON.parse(style!)).toMatchObject({
    styles: [[1, [0, 1, 0, 0, 0, 0, 0]]],
    fonts: [[1, { bold: true }]],
  })
})
