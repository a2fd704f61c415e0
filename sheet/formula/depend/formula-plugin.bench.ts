/*
 * Times how long formulas take to follow a changed cell, each time beside a plain loop that does
 * the bare work. Each group fills one workbook before its benches run, and all rounds share it. A
 * round writes a number not used before and then asks for cell values, since formulas are
 * evaluated only when somebody looks at them.
 */
import { bench, describe } from 'vitest'
import { type CellsByLabel, createFormulaWorkbook } from './testing/formula-workbook.ts'

/** Rows count from 1. */
function createBook(rowCount: number, fillRow: (row: number) => CellsByLabel) {
  const cells: Record<string, CellsByLabel[string]> = {}
  for (let row = 1; row <= rowCount; row++) Object.assign(cells, fillRow(row))
  const book = createFormulaWorkbook(cells, {}, { rowCount })
  const { formula } = book.sheet
  let times = 0
  return {
    /** Puts something new into the cell, then looks at the first rows of the column. */
    change(label: string, col: number, count = rowCount): void {
      // The counter makes each write differ from the one before, as the formula plugin passes over
      // a cell whose value stayed the same.
      book.write(label, ++times)
      // Rows and columns count from 0 here, unlike in labels: column 2 is C.
      for (let row = 0; row < count; row++) formula!.getCellValue(row, col)
    },
    lookAt: (row: number, col: number) => formula!.getCellValue(row, col),
    write: (label: string) => book.write(label, ++times),
  }
}

/** As much arithmetic as the formulas do, with nothing around it. */
function loop(count: number, numbers: Float64Array): void {
  for (let at = 0; at < count; at++) numbers[at] = numbers[at]! * 3 + 1
}

const numbers = new Float64Array(100_000)

describe('100,000 formulas that read a changed cell', () => {
  const book = createBook(100_000, row => ({ [`B${row}`]: row, [`C${row}`]: `=B${row}*$A$1+1` }))
  bench('a plain loop', () => loop(100_000, numbers))
  bench('from the change to the last value', () => book.change('A1', 2))
})

describe('one changed cell at the start of a chain of 10,000', () => {
  const book = createBook(10_000, row => ({ [`A${row}`]: row === 1 ? 1 : `=A${row - 1}+1` }))
  bench('a plain loop', () => loop(10_000, numbers))
  bench('from the change to the last value', () => {
    book.write('A1')
    book.lookAt(9999, 0)
  })
})

describe('10,000 exact searches in 10,000 rows', () => {
  // Row 1 searches for "key 10000" and row 10,000 for "key 1". Once A5 holds a number, the search
  // for "key 5" in D9996 finds nothing.
  const book = createBook(10_000, row => ({
    [`A${row}`]: `key ${row}`,
    [`B${row}`]: row,
    [`D${row}`]: `=VLOOKUP("key ${10_001 - row}",$A$1:$B$10000,2,FALSE)`,
  }))
  const keys = Array.from({ length: 10_000 }, (_, at) => `key ${at + 1}`)
  bench('a plain loop with a map', () => {
    const places = new Map(keys.map((key, at) => [key, at]))
    for (const key of keys) places.get(key)
  })
  bench('VLOOKUP', () => book.change('A5', 3))
})

describe('1,000 sums by a condition over 100,000 rows', () => {
  // Each group has 100 rows. Only the first 1,000 rows have a formula, so the bench looks at no
  // more than those.
  const book = createBook(100_000, row => ({
    [`A${row}`]: `group ${row % 1000}`,
    [`B${row}`]: row,
    ...(row <= 1000 && { [`D${row}`]: `=SUMIFS(B:B,A:A,"group ${row - 1}")` }),
  }))
  bench('a plain loop for one of them', () => {
    let sum = 0
    for (let row = 0; row < 100_000; row++) if (`group ${row % 1000}` === 'group 7') sum += row
    // Stored so that the loop has a use and can't be optimized away.
    numbers[0] = sum
  })
  bench('SUMIFS', () => book.change('A5', 3, 1000))
})
