/*
 * Checks what cells show after changes to a workbook. Most tests fill sheets by cell labels, read
 * values, write into a cell and read again; a read evaluates whatever is outdated by then. Results
 * of several cells also need `settle`, because the background works out their size. Tests about
 * stored results or sheets that come later build snapshots by hand, in which `v` is what was
 * entered and `r` the stored result.
 */
import { describe, expect, it, vi } from 'vitest'
import { StyleSetter } from '../../model/style/style-setter.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { asComputing } from '../computing.ts'
import { FormulaItem } from './formula-item.ts'
import { FormulaPlugin } from './formula-plugin.ts'
import { createFormulaWorkbook } from './testing/formula-workbook.ts'

describe('a changed cell', () => {
  // Several ranges name A1 only indirectly: OFFSET(A2,-1,0) is A1 itself, and the corners A2 and
  // B1 span A1:B2. As the other cells are empty, each formula gives just what A1 holds.
  it.each([
    ['a cell', '=A1*2', 20],
    ['a range', '=SUM(A1:B3)', 10],
    ['a whole column', '=SUM(A:A)', 10],
    ['a whole row', '=SUM(1:1)', 10],
    ['a range that only the evaluation finds', '=SUM(OFFSET(A2,-1,0))', 10],
    ['a range with a sheet at each end', '=SUM(Sheet1!A2:Sheet1!B1)', 10],
    ['a range that begins where a function says', '=SUM(INDEX(A2:A3,1):B1)', 10],
    ['a range of more cells than are read one by one', '=VLOOKUP(10,A1:B2000,1,FALSE)', 10],
  ])('reaches the readers of %s', (_, formula, value) => {
    const { read, write } = createFormulaWorkbook(
      { A1: 1, D5: formula, D6: '=D5+1' },
      { Other: { A1: '=Sheet1!D6+1' } },
      { rowCount: 2000 },
    )
    // Evaluates the whole chain through both sheets, so that the write has to outdate values that
    // are already there. It also lets OFFSET and INDEX find their ranges before the change.
    read('Other!A1')
    write('A1', 10)
    expect(read('D5', 'D6', 'Other!A1')).toEqual([value, value + 1, value + 2])
  })
})

it('reaches the readers of an area that ends beyond the last column', () => {
  const { read, write } = createFormulaWorkbook({
    A1: 1,
    B1: 1,
    C5: '=SUM(B1:B9999)',
    D5: '=SUM(A1:XFF3)',
  })
  // Column XFF lies two past XFD, the last one. D5 still adds A1 and B1, while C5 reads only
  // column B and so stays 1 after the write.
  expect(read('C5', 'D5')).toEqual([1, 2])
  write('A1', 5)
  expect(read('C5', 'D5')).toEqual([1, 6])
})

it('finishes a chain of any length when its end is looked at', () => {
  const cells = Object.fromEntries(
    Array.from({ length: 5000 }, (_, at) => [`A${at + 2}`, `=A${at + 1}+1`]),
  )
  const { read, write } = createFormulaWorkbook({ A1: 1, ...cells }, {}, { rowCount: 6000 })
  // Only the end is asked for, so this one call has to work out all 5000 formulas before it: 1 +
  // 5000 = 5001.
  expect(read('A5001')).toEqual([5001])
  write('A1', 2)
  expect(read('A5001', 'A50')).toEqual([5002, 51])
})

it('gives every formula on a long circle #REF!', () => {
  // Each cell reads the next one, and the remainder leads A500 back to A1.
  const cells = Object.fromEntries(
    Array.from({ length: 500 }, (_, at) => [`A${at + 1}`, `=A${((at + 1) % 500) + 1}+1`]),
  )
  const { read, write } = createFormulaWorkbook(cells, {}, { rowCount: 600 })
  expect(read('A1', 'A250', 'A500')).toEqual(['#REF!', '#REF!', '#REF!'])
  // A number in A500 opens the circle. A499 becomes 2, and so on up to A1 with 1 + 499 = 500.
  write('A500', 1)
  expect(read('A1', 'A500')).toEqual([500, 1])
})

it('gives a circle its error once, however long the chain that it reads', () => {
  const circle = Array.from({ length: 500 }, (_, at) => [
    `A${at + 1}`,
    `=A${((at + 1) % 500) + 1}+B1`,
  ])
  const chain = Array.from({ length: 2000 }, (_, at) => [`B${at + 1}`, `=B${at + 2}+1`])
  const cells = Object.fromEntries([...circle, ...chain])
  const { read } = createFormulaWorkbook(cells, {}, { rowCount: 2100 })
  // The spy still calls the real method. It comes before the first read, so that it counts every
  // evaluation.
  const store = vi.spyOn(FormulaItem.prototype, 'setResult')
  expect(read('A1', 'A250', 'B1')).toEqual(['#REF!', '#REF!', 2000])
  // There are 500 formulas on the circle and 2000 in the chain, so one result each makes 2500.
  // Evaluating the circle just once more would reach 3000.
  expect(store.mock.calls.length).toBeLessThan(3000)
  store.mockRestore()
})

it('gives every formula on a circle #REF!, though some of them expect errors', () => {
  const long = Array.from({ length: 2000 }, (_, at) => [
    `A${at + 1}`,
    `=IFERROR(A${((at + 1) % 2000) + 1},0)`,
  ])
  const { read } = createFormulaWorkbook(
    {
      ...Object.fromEntries(long),
      // The second circle closes in B2, which has its value by then.
      B1: '=IFERROR(B2,1)+IFERROR(B3,1)',
      B2: '=IFERROR(B1,2)',
      B3: '=IFERROR(B2,3)',
      B4: '=IFERROR(B1,4)',
    },
    {},
    { rowCount: 2100 },
  )
  expect(read('A1', 'A2', 'A1999')).toEqual(['#REF!', '#REF!', '#REF!'])
  // B4 reads the circle, but nothing on the circle reads B4. So it isn't part of it, and its
  // IFERROR may turn the error into 4.
  expect(read('B1', 'B2', 'B3', 'B4')).toEqual(['#REF!', '#REF!', '#REF!', 4])
})

describe('a result of several cells', () => {
  it('fills empty cells, and none when one of them is taken', async () => {
    const { read, write, settle } = createFormulaWorkbook({
      A1: '=SEQUENCE(B1)',
      B1: 3,
      C1: '=A3*2',
    })
    // Before the background has measured A1, nothing fills A3, so C1 is 0 * 2. After `settle` A3
    // shows 3 and C1 gives 6.
    expect(read('C1')).toEqual([0])
    await settle()
    expect(read('A1', 'A2', 'A3', 'A4', 'C1')).toEqual([1, 2, 3, null, 6])
    // The size stays three rows here and only the room for them changes, which a read notices
    // without `settle`. New values in B1 change the size itself and need it.
    write('A3', 'x')
    expect(read('A1', 'A2', 'A3')).toEqual(['#SPILL!', null, 'x'])
    write('A3', null)
    expect(read('A1', 'A2', 'A3', 'C1')).toEqual([1, 2, 3, 6])
    write('B1', 4)
    await settle()
    expect(read('A1', 'A4')).toEqual([1, 4])
    write('B1', 1)
    await settle()
    expect(read('A1', 'A2', 'C1')).toEqual([1, null, 0])
  })

  it('gets its room though it was measured before the cells changed that tell its size', async () => {
    const { read, write, settle } = createFormulaWorkbook({
      A1: '=SEQUENCE(INDIRECT("B1"))',
      B1: 2,
    })
    await settle()
    write('B1', 3)
    read('A1')
    await settle()
    expect(read('A2', 'A3')).toEqual([2, 3])
  })

  it('may cross another, of which the higher one shows', async () => {
    const { read, write, settle } = createFormulaWorkbook({
      B1: '=SEQUENCE(3)',
      A2: '=SEQUENCE(1,3,10)',
    })
    await settle()
    // The results B1:B3 and A2:C2 meet in B2. It shows 2 from B1, whose formula stands higher, and
    // not the 11 of A2. A value typed into B2 stands in the way of both.
    expect(read('B1', 'B2', 'B3', 'A2', 'C2')).toEqual([1, 2, 3, 10, 12])
    write('B2', 5)
    expect(read('B1', 'B3', 'A2', 'C2')).toEqual(['#SPILL!', null, '#SPILL!', null])
  })

  it('settles though two results decide about the room of each other', async () => {
    const { read, settle } = createFormulaWorkbook({
      A1: '=SEQUENCE(IF(B2="",1,2))',
      B1: '=SEQUENCE(IF(A2="",2,1))',
    })
    await settle()
    read('A1', 'B1')
    await settle()
    // No state suits both formulas: a filled B2 makes A1 fill A2, which makes B1 leave B2 empty,
    // which empties A2, which fills B2 again. So the test asks only that the work comes to an end,
    // not which values remain.
    expect(read('A2', 'B2')).toHaveLength(2)
  })
})

describe('a name', () => {
  it('is looked up in the sheet of the formula first, and brings changes to its users', () => {
    const { workbook, read, write } = createFormulaWorkbook(
      { A1: 1, B1: '=rate*10', B2: '=double', B3: '=SUM(rate:A3)' },
      { Other: { A1: 5, B1: '=rate*10' } },
    )
    const names = workbook.getNameManager()
    names.set('Rate', 'Other!$A$1', 'global')
    names.set('rate', 'Sheet1!$A$1', 'sh_1')
    names.set('double', 'rate*2', 'global')
    // The formulas were there before the names, so new items are made of the texts in B1:B3 of
    // each sheet.
    for (const sheet of workbook.listSheets()) {
      sheet.formula!.generateChangeDep(
        [
          [0, 1],
          [1, 1],
          [2, 1],
        ],
        'renew',
      )
    }
    // On Sheet1 its own `rate` wins over the global `Rate`: 1 * 10, where Other has 5 * 10. The
    // global `double` also takes the `rate` of the sheet whose formula uses it, so B2 gives 2 and
    // not 10.
    expect(read('B1', 'B2', 'B3', 'Other!B1')).toEqual([10, 2, 1, 50])
    write('A2', 3)
    expect(read('B3')).toEqual([4])
    write('A1', 2)
    write('Other!A1', 6)
    expect(read('B1', 'B2', 'Other!B1')).toEqual([20, 4, 60])
  })
})

it('reads of whole columns what they hold, though the sheet has a formatted cell in its last row', async () => {
  const formulas = {
    C1: '=SUM(A:B)',
    C2: '=COUNTA(A:B)',
    C3: '=COUNTBLANK(A:A)',
    C4: '=COUNTIF(A:A,">1")',
    C5: '=COUNTIFS(A:A,"<>2",B:B,"x")',
    C6: '=MATCH(5,A:A)',
    C7: '=SUBTOTAL(9,A:A)',
    C8: '=LARGE(A:A,2)',
    C9: '=SUM(D:D)',
  }
  const { read, settle } = createFormulaWorkbook(
    { A1: 1, A2: 2, A3: 4, B2: 'x', B3: 'x', A1048576: '', D1: '=SEQUENCE(3)', ...formulas },
    {},
    { rowCount: 1_048_576, colCount: 20 },
  )
  // D1 has to fill D1:D3 first, as C9 adds up 1 + 2 + 3 there.
  await settle()
  // COUNTBLANK leaves out just the three numbers: 1,048,576 - 3 = 1,048,573. The formatted last
  // cell counts as blank.
  expect(read(...Object.keys(formulas))).toEqual([7, 5, 1_048_573, 2, 1, 3, 7, 2, 6])
})

it('shows what the file stored while a sheet that the formula names is still read', () => {
  const cells = { 0: { 0: { v: '=Late!A1+1', r: 5 }, 1: { v: '=A1*2', r: 10 } } }
  const workbook = createWorkbook({ Sheet1: { cells } }, { plugins: [FormulaPlugin] })
  const { formula } = workbook.getSheetById('sh_1')!
  const read = () => [formula!.getCellValue(0, 0), formula!.getCellValue(0, 1)]
  // There is no sheet Late yet, so the stored 5 and 10 stand. Once it comes with 6 in A1, the
  // formulas give 6 + 1 and 7 * 2.
  expect(read()).toEqual([5, 10])
  const snapshot = { cells: { 0: { 0: { v: 6 } } } }
  workbook.createSheet({ sheetId: 'sh_9', snapshot }, 1, { title: 'Late' })
  expect(read()).toEqual([7, 14])
})

it('finds a sheet that came later', () => {
  const { workbook, sheet, read } = createFormulaWorkbook({ A1: '=Late!A1+1' })
  // Without a stored result to fall back on, the unknown sheet shows as an error. The formula is
  // kept under the missing name, and follows when a sheet of that name comes.
  expect(read('A1')).toEqual(['#REF!'])
  const snapshot = { cells: { 0: { 0: { v: 4 } } } }
  workbook.createSheet({ sheetId: 'sh_9', snapshot }, 1, { title: 'Late' })
  expect(read('A1')).toEqual([5])
  expect(sheet.getFormulaItem(0, 0)).toBeDefined()
})

it('leaves hidden rows out of subtotals, and counts again when rows are hidden', () => {
  const { sheet, read } = createFormulaWorkbook({
    A1: 1,
    A2: 2,
    A3: '=SUBTOTAL(9,A1:A2)',
    A5: '=SUBTOTAL(109,A1:A3)',
  })
  const hidden = new Set<number>()
  // Stands in for the part of the sheet that knows hidden rows. Changing the set tells nobody, so
  // the hook is run by hand below.
  Object.assign(sheet, { hidden: { isHiddenRow: (row: number) => hidden.has(row) } })
  // SUBTOTAL skips other subtotals in its range, so A3 isn't added and the sum is 3, not 6.
  expect(read('A5')).toEqual([3])
  hidden.add(0)
  sheet.runHooks('afterHideRows', 0, 0)
  // Function 109 leaves out the hidden row 1 and gives 2, while 9 still counts a row hidden by
  // hand and gives 3.
  expect(read('A5', 'A3')).toEqual([2, 3])
})

it('shows a text that a quote prefix marks as such, and takes a style for a change', () => {
  const { sheet, read } = createFormulaWorkbook({ A1: '=1+1', B1: '=A1' })
  expect(read('A1', 'B1')).toEqual([2, 2])
  const styles = sheet.getStyleManager()
  const style = styles.getDefaultStyle().clone()
  style.quotePrefix = true
  sheet.setCellXf(0, 0, styles.addCellStyle(style))
  // The style must be set by now, as the hook makes a new item of the cell at once. The last two
  // entries have to differ, or the change would be passed over.
  sheet.runHooks('afterQuotePrefixChange', [[0, 0, false, true]])
  expect(read('A1', 'B1')).toEqual(['=1+1', '=1+1'])
})

it('takes the number format of the cells that it reads, also when a whole row gets one', () => {
  const { sheet, read } = createFormulaWorkbook({ A1: 5, A2: '=A1' })
  const readFormat = () => {
    // Evaluates A2 first, so that the hint belongs to the present state of A1.
    read('A2')
    const id = sheet.formula!.getNumberFormatHint(1, 0) ?? 0
    return id === 0 ? null : sheet.getStyleManager().getNumberFormat(id).fc
  }
  const before = readFormat()
  new StyleSetter(sheet).setRowStyle('Format', [[0, '0%']])
  expect([before, readFormat()]).toEqual([null, '0%'])
})

it.each([
  ['asks for too much', 'SUM(LEN(C:Z&"x"))'],
  ['calls a function in a way of another program', 'IF(1>0)'],
  ['calls an unknown function', 'FROM.ELSEWHERE(1)'],
  ["can't be read", '1~2'],
])(
  'keeps what the file stored for a formula that %s, until the workbook is changed',
  (_, formula) => {
    const size = { rowCount: 1_048_576, colCount: 100 }
    const read = (isChanged: boolean) => {
      const row = { 0: { v: `=${formula}`, r: 7 }, 1: { v: '=IFERROR(A1,0)+1' } }
      const snapshot = { ...size, cells: { 0: row } }
      const workbook = createWorkbook({ Sheet1: snapshot }, { plugins: [FormulaPlugin] })
      // Takes the place of a real change to the workbook, and comes before the first look at a
      // value.
      if (isChanged) asComputing(workbook).getFormulaParser().results.distrustStoredResults()
      return workbook.getSheetById('sh_1')!.formula!.getCellValue(0, 1)
    }
    // With the stored 7 in A1, B1 gives 7 + 1 = 8. When that no longer counts, A1 has an error,
    // IFERROR makes it 0, and B1 gives 1.
    expect([read(false), read(true)]).toEqual([8, 1])
  },
)

it('goes on with all digits of what other cells have', () => {
  const { read } = createFormulaWorkbook({
    ...{ A1: 9 / 24, A2: 17 / 24, A3: '=A2-A1', A4: '=IF(A3*24>=8,"full","part")' },
    ...{ B1: '=1/3', B2: '=B1*3=1', B3: '=0.1+0.2', B4: '=B3-0.3' },
  })
  // A third cut to 15 digits would give 0.999999999999999 when tripled. In plain floating point
  // 0.1+0.2-0.3 leaves about 5.6e-17, yet B4 has to be exactly 0.
  expect(read('A4', 'B2', 'B4')).toEqual(['full', true, 0])
})

it('notes no new results once the workbook is changed, as nothing relies on stored ones then', () => {
  const { sheet, read, write } = createFormulaWorkbook({ A1: 1, B1: '=A1+1' })
  const engine = asComputing(sheet.getWorkbook()).getFormulaParser()
  // Has to come before the read, whose result for B1 is the one that gets noted.
  engine.results.followNews()
  read('B1')
  expect(sheet.formula!.changedResults.size).toBe(1)
  engine.results.distrustStoredResults()
  write('A1', 2)
  expect(read('B1')).toEqual([3])
  // B1 was evaluated anew and shows 3, yet the count stays at the one result from before.
  expect(sheet.formula!.changedResults.size).toBe(1)
})
