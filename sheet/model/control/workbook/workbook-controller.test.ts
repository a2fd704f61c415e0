/*
 * Runs changes of whole sheets on a small workbook and then reads back cells, titles and places of
 * links. Each test makes its own workbook with `setUp`, since the changes stay in it. Formulas
 * that name other sheets show whether a change reached everything that depends on it: they follow
 * a rename, and give #REF! while no sheet has the name.
 */
import { expect, it } from 'vitest'
import { createFormulaWorkbook } from '../../../formula/depend/testing/formula-workbook.ts'
import type { CrossRestoreData } from '../../plugin/restore-data.ts'

/**
 * Sheet1 is "sh_1" and Data is "sh_2". Data!A2 gives 5 + 1 = 6, while A3 waits for a sheet "Later"
 * that a test may add.
 */
function setUp() {
  const book = createFormulaWorkbook(
    { A1: 1, A2: '=Data!A1', A3: '=Later!A1' },
    { Data: { A1: 5, A2: '=Data!A1+Sheet1!A1' } },
  )
  const controller = book.workbook.getController()
  controller.recalcUnknownRefs(book.sheet)
  const getTitles = () => book.workbook.listSheets().map(sheet => sheet.getName())
  return { ...book, controller, getTitles }
}

// "DATA" passes because the only sheet of that name in any letter case is the renamed one itself.
// The fourth title is empty once cleaned, so it is refused. The last keeps its tab, U+0085 and the
// whole surrogate pair, and loses only U+0007.
it.each([
  ['Data', false, 'Data'],
  ['DATA', true, 'DATA'],
  ['Sheet1', false, 'Data'],
  ['\u0001\ud800\ufffe', false, 'Data'],
  ['a\tb\u0085\u{1f600}\u0007', true, 'a\tb\u0085\u{1f600}'],
])('renames a sheet to %j: %s', (title, isDone, name) => {
  const { workbook, controller, read } = setUp()
  expect(controller.renameWorksheet('sh_2', title)).toBe(isDone)
  expect(workbook.getNameById('sh_2')).toBe(name)
  expect(read('A2')).toEqual([5])
})

it('refuses a title or an id in use, and the removal of the last sheet', () => {
  const { controller, getTitles } = setUp()
  expect(controller.createWorksheet('sh_3', 1, { title: 'DATA' })).toBe(false)
  expect(controller.createWorksheet('sh_2', 1, { title: 'New' })).toBe(false)
  expect(controller.createWorksheet('sh_3', 1, { title: 'New' }, { ws: '{' })).toBe(false)
  // Succeeds with the same id and title as before, so the refused calls have left nothing behind.
  expect(controller.createWorksheet('sh_3', 1, { title: 'New' })).toBe(true)
  expect(getTitles()).toEqual(['Sheet1', 'New', 'Data'])
  expect(controller.reorderWorksheet(['sh_1', 'sh_2'])).toBe(false)
  expect(controller.reorderWorksheet(['sh_1', 'sh_2', 'sh_2'])).toBe(false)
  // The ids are deleted in turn, so "sh_3" is the last sheet by the time it is tried.
  expect(['sh_1', 'sh_2', 'sh_3'].map(id => controller.deleteWorksheet(id))).toEqual([
    true,
    true,
    false,
  ])
})

it('has formulas find a sheet as soon as there is one of its name', () => {
  const { controller, read, write } = setUp()
  expect(read('A3')).toEqual(['#REF!'])
  controller.createWorksheet('sh_3', 2, { title: 'Later' })
  write('Later!A1', 7)
  expect(read('A3')).toEqual([7])
  controller.deleteWorksheet('sh_3')
  expect(read('A3')).toEqual(['#REF!'])
  // A2 follows the rename from Data to Later, and A3 finds the name it waited for. Both then read
  // the same cell, which holds 5.
  controller.renameWorksheet('sh_2', 'Later')
  expect(read('A2', 'A3')).toEqual([5, 5])
})

it('copies a sheet with formulas that read the copy', () => {
  const { controller, read, write, workbook } = setUp()
  expect(controller.dupWorksheet('sh_9', 0, 'Copy', 'sh_3')).toBe(null)
  expect(controller.dupWorksheet('sh_2', 0, 'My copy', 'sh_3')).toBe('sh_3')
  write('My copy!A1', 100)
  expect(read('My copy!A2', 'Data!A2')).toEqual([101, 6])
  // Only the reference to the original sheet is rewritten, with quotes because of the space in the
  // new title. The one to Sheet1 stays.
  expect(workbook.getSheetById('sh_3')!.getDataAtCell(1, 0)).toBe("='My copy'!A1+Sheet1!A1")
})

it('copies the names that only the sheet itself knows', () => {
  const { controller, read, write } = setUp()
  controller.nameController.create('own', 'Data!$A$1', 'sh_2')
  write('Data!A3', '=own*2')
  controller.dupWorksheet('sh_2', 0, 'Copy', 'sh_3')
  write('Copy!A1', 100)
  // The copy's own name points to Copy!$A$1, so it gives 100 * 2, while the original still gives 5
  // * 2.
  expect(read('Copy!A3', 'Data!A3')).toEqual([200, 10])
})

it('brings a deleted sheet back, under another title where its own is taken', () => {
  const { workbook, controller, read } = setUp()
  const saved: Parameters<typeof controller.undeleteWorksheet>[] = []
  // The event's arguments come in the order that `undeleteWorksheet` takes them. Position and info
  // are there because the sheet is deleted without `includeSnapshotData`.
  controller.on('deleteWorksheet', (id, pos, info, content) =>
    saved.push([id, pos!, info!, content]),
  )
  workbook.getSheetById('sh_2')!.controller.setFont([[0, 0, { bold: true }]])
  controller.setWorksheetHidden('sh_2', true)
  controller.deleteWorksheet('sh_2')
  controller.createWorksheet('sh_3', 2, { title: 'Data' })
  expect(controller.undeleteWorksheet(...saved[0]!)).toBe(true)
  const title = workbook.getNameById('sh_2')!
  expect(title).toMatch(/^Data_conflict_\d+$/)
  // The sheet's own formula must name the new title. If it still named Data, it would read the
  // empty sheet that took the title.
  expect(read(`${title}!A2`)).toEqual([6])
  expect(workbook.getSheetById('sh_2')!.getComputedCellStyle(0, 0).getFont().bold).toBe(true)
  expect(workbook.isSheetHidden('sh_2')).toBe(true)
})

it('takes in a sheet of another workbook with its own look', () => {
  const { workbook, controller } = setUp()
  workbook.getSheetById('sh_1')!.controller.setFont([[0, 0, { italic: true }]])
  const other = setUp().workbook
  other.getSheetById('sh_2')!.controller.setFont([[0, 0, { bold: true }]])
  controller.createWorksheet('sh_3', 2, { title: 'New' }, other.generateWorksheetContent('sh_2'))
  const style = workbook.getSheetById('sh_3')!.getComputedCellStyle(0, 0)
  // Compares the whole font, so italic from this workbook's A1 would fail as well.
  expect(style.getFont().toJSON()).toEqual({ bold: true })
})

it('leaves a link alone that others changed since a renamed sheet had taken it over', () => {
  const { workbook, controller, sheet } = setUp()
  const links = sheet.getHyperlinkModel()
  const listPlaces = () => links.toJSON().map(({ location }) => location)
  for (const [row, id] of ['kept', 'changed'].entries()) {
    links.addInternalLink({ id, row, col: 3, display: '', location: 'Later!A1' })
  }
  let waiting: CrossRestoreData | undefined
  controller.on('renameWorksheet', (_id, _old, _now, texts) => {
    waiting = texts?.waiting
  })
  controller.renameWorksheet('sh_2', 'Later')
  links.updateInternalLink({ id: 'changed', display: '', location: 'Sheet1!B2' })
  // "kept" went from Later!A1 to Data!A1 through the two renames alone, so it gets its old text
  // back. "changed" holds another place by now and keeps it.
  controller.renameWorksheet('sh_2', 'Data', waiting)
  expect(workbook.getNameById('sh_2')).toBe('Data')
  expect(listPlaces()).toEqual(['Later!A1', 'Sheet1!B2'])
})
