/*
 * Runs formulas through the engine's public calls on small workbooks held in memory, and checks
 * values, errors, array sizes, ranges and number formats. Most cases share one workbook and so one
 * evaluation context, which each call must leave with no evaluation open. Cases that need a huge
 * sheet, circles, long chains or filtered rows build their own.
 */
import { describe, expect, it } from 'vitest'
import {
  createCalculator,
  TestWorkbook,
  type TestWorkbookOptions,
} from '../functions/testing/test-workbook.ts'
import { getNumberFormatByHint } from './number-format-hint.ts'

const cells = { A1: 1, A2: 2, A3: 3, B1: 'text', B2: true }
/**
 * `total` exists three times to test precedence: on Sheet1 the sheet's own name wins, giving A3*10
 * = 30 rather than A1+A2 = 3. Each `double` name reads the next one twice, so `double0` would take
 * about 2^40 readings.
 */
const options: TestWorkbookOptions = {
  locale: ['en_US', { currency_format: '[$$]#,##0.00' }],
  sheets: { "It's ok's": { A1: 'quoted', B1: 7 }, Long: { A1: 1, A3: 1, A150: 1 } },
  names: {
    total: 'A1+A2',
    area: 'A1:A3',
    'Sheet1!total': 'A3*10',
    "It's ok's!total": "'It''s ok''s'!B1",
    self: 'self+1',
    ping: 'pong',
    pong: 'ping',
    ...Object.fromEntries(
      Array.from({ length: 40 }, (_, at) => [`double${at}`, `double${at + 1}+double${at + 1}`]),
    ),
  },
}
const workbook = new TestWorkbook(cells, options)
const calculate = (formula: string) => workbook.calculate(formula).value
const sheetId = 'Sheet1'

describe('exec', () => {
  // In the case with `Long`, rows 1, 3 and 150 hold a 1, so the sum is A1 + A3 plus an empty cell:
  // 1 + 3 = 4.
  it.each([
    ['D9', ''],
    [
      'A1:B3:C2',
      [
        [1, 'text', ''],
        [2, true, ''],
        [3, '', ''],
      ],
    ],
    ['(A1+1):B2', '#ERROR!'],
    ["'It''s ok''s'!A1", 'quoted'],
    ["'It''s ok''s'!total", 7],
    ['total', 30],
    ['TOTAL+1', 31],
    ['area*2', [[2], [4], [6]]],
    ['missing', '#NAME?'],
    ['Gone!total', '#NAME?'],
    ['Gone!A1', '#REF!'],
    ['1+', '#ERROR!'],
    ['nosuch(1)', '#NAME?'],
    ['ISERROR(1,2)', '#N/A'],
    ['1/3', 0.333333333333333],
    ['SUM(IF(A1:A200>1,A1:A200,""))', 5],
    ['SUM(IF(Long!A1:A200=1,A1:A200,""))', 4],
    ['#N/A', '#N/A'],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })

  it.each([
    'self',
    'ping',
    'double0',
    'A:Z&1:100&"x"',
    'SUM(BINOM.INV(1E9,0.5,RANDARRAY(1000000)))',
    'SUM(LEN(UPPER(REPT("ab",16000+0*SEQUENCE(1000000)))))',
  ])('ends %s with an error that is not tried again', formula => {
    const big = new TestWorkbook(cells, { ...options, rowCount: 1_048_576, colCount: 16_384 })
    const { error, delayCalc } = big.engine.exec(formula, { sheetId })
    expect(['#REF!', '#CALC!']).toContain(error?.message)
    // A set `delayCalc` would ask the caller to try again, and these formulas would fail each
    // time.
    expect(delayCalc).toBeFalsy()
    expect(big.engine.context.depth).toBe(0)
  })
})

it('gives every formula on a circle #REF!, and passes that on to its readers', () => {
  const circle = createCalculator({ A1: '=B1', B1: '=A1+1', C1: '=A1+1', D1: 5 })
  expect(circle('A1')).toBe('#REF!')
  expect(circle('B1')).toBe('#REF!')
  // C1 is not on the circle itself; it only reads A1 and takes over its error.
  expect(circle('C1')).toBe('#REF!')
  expect(circle('D1')).toBe(5)
})

it('works out a chain of formulas that is deeper than the stack', () => {
  const chain = Object.fromEntries(
    Array.from({ length: 5000 }, (_, at) => [`A${at + 2}`, `=A${at + 1}+1`]),
  )
  // Each cell adds 1 to the one above, so row n holds n.
  const deep = new TestWorkbook({ A1: 1, ...chain }, { rowCount: 6000 })
  expect(deep.calculate('A5001').value).toBe(5001)
  expect(deep.engine.context.depth).toBe(0)
  // The footprint is a stack apart from the evaluations, so it must be empty too.
  expect(deep.engine.context.item).toBeUndefined()
  expect(deep.calculate('A50').value).toBe(50)
})

// Height comes before width. A condition picks the branch that is measured: A1 is 1, so `A1>5`
// leads to the single cell C1 and 0 x 0.
it.each([
  ['A1:B3', 3, 2],
  ['A1', 0, 0],
  ['ISERROR(A1:A3,1)', 0, 0],
  ['AND(A1:A3)', 0, 0],
  ['A1:A3*2', 3, 1],
  ['A1:A3*{1,2}', 3, 2],
  ['IF(A1>0,B1:B4,C1)', 4, 1],
  ['IF(A1>5,B1:B4,C1)', 0, 0],
  ['IF(A1:A3>1,1,2)', 3, 1],
  ['IFS(A1>5,1,A2=2,A1:C1)', 1, 3],
  ['2:2', 1, 26],
  ['Gone!A1:A3', 1, 1],
  ['area', 3, 1],
  ['1+', 0, 0],
])('%s is %i x %i', (formula, height, width) => {
  expect(workbook.engine.execArrayDimension(formula, { sheetId })).toEqual({ height, width })
})

it('finds the range that a formula stands for', () => {
  const parse = (formula: string) => workbook.engine.parseRange(formula, { sheetId })?.toLabel()
  expect(parse('A1:B3')).toBe('A1:B3')
  expect(parse('area')).toBe('A1:A3')
  // The chosen branch stays a reference, as A1 is 1.
  expect(parse('IF(A1=1,B2,C3)')).toBe('B2')
  expect(parse('1+1')).toBeUndefined()
  expect(parse('1+')).toBeUndefined()
})

it('reads what a range shows', () => {
  const range = { from: { row: 0, col: 0 }, to: { row: 2, col: 0 } }
  // Filtered rows count from 0, so this hides A2.
  const filtered = new TestWorkbook(cells, { filteredRows: [1] })
  expect(filtered.engine.getRangeValues(range, { sheetId }, { skipFiltered: true })).toEqual([
    [1],
    [3],
  ])
})

it.each([
  [-5, '0.00%'],
  [-2, 'M/d/YYYY'],
  [-4, '[$$]#,##0.00'],
  [0, ''],
  [-7, ''],
])('shows a result with the hint %i as %j', (hint, code) => {
  expect(getNumberFormatByHint(workbook.workbook, hint)).toBe(code)
})
