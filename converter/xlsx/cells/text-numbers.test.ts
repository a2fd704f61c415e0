import { expect, it } from 'vitest'
import { createFormulaWorkbook } from '#sheet/formula/depend/testing/formula-workbook.ts'
import { TextNumbers } from './text-numbers.ts'

const rows = [
  ['25/03/2024', '12', 3],
  ['05/03/2024', 5, 9],
  ['10%', 7, 4],
]

it.each([
  ['A2-DATE(2024,3,1)', 4],
  ['A3*10', 1],
  ['MAX(B1:B3)&MAX(C1:C3)', '79'],
  ['"MAX(B1:B3) "&MAX(B1:B3)', 'MAX(B1:B3) 7'],
  ['LARGE(B1:C3,1)&MEDIAN(B:B)', '96'],
])('computes %s of cells with texts as %s', (formula, expected) => {
  const cells = rows.map(row => ({ ...row.map(v => ({ s: 0, v })) }))
  const named = rows.flatMap((row, y) => row.map((v, x) => [`${'ABC'[x]}${y + 1}`, v] as const))
  const spelled = new TextNumbers(() => ({ ...cells })).spell(formula, 'Sheet1')
  const { read } = createFormulaWorkbook({ ...Object.fromEntries(named), E1: `=${spelled}` })
  expect(read('E1')).toEqual([expected])
})

it.each([
  [12, 'VALUE("2024-03-05")'],
  [-47, 'VALUE("2024-05-03")'],
])(
  'knows by the %d days that had passed when a file was stored which date a text is',
  (days, date) => {
    const numbers = new TextNumbers(() => ({ 0: { 0: { s: 0, v: '05/03/2024' } } }), {
      savedDay: 45_368,
    })
    expect(numbers.spell('TODAY()-A1', 'Sheet1', days)).toBe(`TODAY()-${date}`)
  },
)
