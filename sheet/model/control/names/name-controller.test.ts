/*
 * Checks that changes of defined names reach the formulas that use them, and that the formulas of
 * names follow the sheet. The controller under test works on a real formula workbook, while its
 * owner is a stub that collects the announced events in a list.
 */
import { expect, it } from 'vitest'
import {
  type CellsByLabel,
  createFormulaWorkbook,
} from '../../../formula/depend/testing/formula-workbook.ts'
import { NameController } from './name-controller.ts'

function setUp(cells: CellsByLabel, others?: Record<string, CellsByLabel>) {
  const book = createFormulaWorkbook(cells, others)
  const events: unknown[] = []
  const names = new NameController({
    workbook: book.workbook,
    // The update event carries no details and follows the others, so it is kept out of the list.
    emit: (name, ...args) => {
      if (name !== 'afterUpdateDefinedName') events.push([name, ...args])
    },
  })
  names.init()
  return { ...book, names, events }
}

it('brings every change of a name to its users, also by other names', () => {
  const { names, read, write, events } = setUp({ A1: 1, A2: 2, B1: '=SUM(total)', B2: '=twice' })
  expect(read('B1', 'B2')).toEqual(['#NAME?', '#NAME?'])
  names.create('Total', 'Sheet1!$A$1:$A$2')
  names.create('twice', 'SUM(Sheet1!total)*2')
  // Letter case doesn't count, so the name is taken: this changes nothing and emits nothing.
  names.create('TOTAL', '5')
  expect(read('B1', 'B2')).toEqual([3, 6])
  write('A1', 5)
  expect(read('B1', 'B2')).toEqual([7, 14])
  // The new spelling finds the name itself and counts as taken. The next call keeps the spelling,
  // so its value gets through.
  names.modify('Total', { name: 'TOTAL', value: '1' })
  names.modify('Total', { name: 'Total', value: 'Gone!A1' })
  expect(read('B1', 'B2')).toEqual(['#REF!', '#REF!'])
  // A name of the sheet goes before the global one, for B1 directly and for B2 by way of twice: 4
  // and 4*2.
  names.create('total', '4', 'sh_1')
  expect(read('B1', 'B2')).toEqual([4, 8])
  expect(names.remove('total', 'sh_1')).toBe('4')
  expect(names.remove('missing')).toBeUndefined()
  expect(events).toEqual([
    ['afterCreateDefinedName', 'Total', 'Sheet1!$A$1:$A$2', 'global'],
    ['afterCreateDefinedName', 'twice', 'SUM(Sheet1!total)*2', 'global'],
    [
      'afterModifyDefinedName',
      { name: ['Total', 'Total'], value: ['Sheet1!$A$1:$A$2', 'Gone!A1'], scope: 'global' },
    ],
    ['afterCreateDefinedName', 'total', '4', 'sh_1'],
    ['afterRemoveDefinedName', 'total', '4', 'sh_1'],
  ])
})

it('keeps names right when lines come and go, and can undo that', () => {
  const { workbook, sheet, names } = setUp({ A1: 1 })
  names.create('cell', 'Sheet1!$A$6')
  names.create('above', 'Sheet1!$A$1')
  names.create('column', 'Sheet1!$B:$B')
  // A name that uses itself must not keep the search for users going forever.
  names.create('loop', 'loop+1')
  // Rows 4 to 6 counted from zero include $A$6, which is row 5. A whole column crosses all rows,
  // so it is listed too.
  const lost = names.collectRemovedInfo('row', 4, 3)
  expect(lost.map(({ name }) => name)).toEqual(['cell', 'column'])
  names.afterAlterGrid(sheet, 'row', 2, 2)
  expect(workbook.getNameManager().get('cell')).toBe('Sheet1!$A$8')
  // After the insertion the name points at $A$8, which is row 7 counted from zero, the one removed
  // here.
  names.afterAlterGrid(sheet, 'row', 7, -1)
  expect(workbook.getNameManager().get('cell')).toBe('#REF!')
  names.repair(lost)
  expect(workbook.getNameManager().get('CELL')).toBe('Sheet1!$A$6')
  names.onRenameSheet('Sheet1', 'My data')
  expect(workbook.getNameManager().get('column')).toBe("'My data'!$B:$B")
})
