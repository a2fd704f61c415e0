/*
 * Checks the cache that lets searches in large ranges share the values they read: which ranges it
 * holds, that changes reach it, and that it keeps far apart cells distinct. Formulas are written
 * or loaded and then read, and `isShared` looks into the cache for a range.
 */
import { expect, it } from 'vitest'
import { rangeToBound } from '../../syntax/coord-labels.ts'
import { CellRangeRef } from '../../syntax/references.ts'
import { dependenciesOf } from '../computing.ts'
import { createFormulaWorkbook } from './testing/formula-workbook.ts'

function setUp(cells: Record<string, string | number> = {}) {
  const book = createFormulaWorkbook(cells, {}, { rowCount: 3000 })
  const { formula } = book.sheet
  // The cache is asked by range object, so this relies on the container giving the same object for
  // equal bounds.
  const isShared = (label: string) => {
    const { top, left, bottom, right } = rangeToBound(label)
    const ref = new CellRangeRef({ row: top!, col: left! }, { row: bottom!, col: right! })
    const container = dependenciesOf(book.sheet).getContainer()
    return formula!.itemCache.has(container.getOrCreateFormulaRange(ref))
  }
  return { ...book, isShared }
}

it('shares the values of large ranges, of the ten that were searched last', () => {
  const { read, write, isShared } = setUp()
  const search = (row: number, range: string) => {
    write(`Z${row}`, `=MATCH(1,${range},0)`)
    read(`Z${row}`)
  }
  search(1, 'A1:A999')
  search(2, 'A1:A1000')
  expect([isShared('A1:A999'), isShared('A1:A1000')]).toEqual([false, true])
  for (let row = 3; row <= 11; row++) search(row, `A${row}:A2000`)
  // Ten ranges are held by now. Searching the oldest again renews it, so the eleventh, B1:B2000,
  // pushes out A3:A2000 instead.
  search(12, 'A1:A1000')
  search(13, 'B1:B2000')
  expect([isShared('A1:A1000'), isShared('A3:A2000'), isShared('A4:A2000')]).toEqual([
    true,
    false,
    true,
  ])
})

it('forgets values that changed, also those that come from a formula elsewhere', async () => {
  const { read, write, settle } = setUp({
    A5: '=SEQUENCE(1,2,C1)',
    C1: 10,
    D1: '=MATCH(21,B1:B2000,0)',
    D2: '=COUNTIF(B1:B2000,"x")',
  })
  await settle()
  expect(read('D1', 'D2')).toEqual(['#N/A', 0])
  // B5 shows the second number of the list in A5. It goes from 11 to 21 without being written
  // itself, and is the fifth cell searched.
  write('C1', 20)
  write('B9', 'x')
  expect(read('D1', 'D2')).toEqual([5, 1])
})

it('tells all cells of the largest sheets apart', () => {
  const size = { rowCount: 300_000, colCount: 16_384 }
  const search = { A1: '=COUNTIF(Sheet1!A:XFD,"a")', A2: '=COUNTIF(Sheet1!A:XFD,"b")' }
  // 2 ** 32 cells lie between the two.
  const { read } = createFormulaWorkbook({ A1: 'a', A262145: 'b' }, { Other: search }, size)
  // A cell number cut to 32 bits would be the same for A1 and A262145, and the two counts couldn't
  // both be 1.
  expect(read('Other!A1', 'Other!A2')).toEqual([1, 1])
})
