/*
 * Compiles single guide formulas and runs them on the data of one box 200 wide and 100 high, down
 * to names that nothing sets.
 */
import { expect, it } from 'vitest'
import { compileGuideFormula, createGuideData } from './guides.ts'

const box = createGuideData({ l: 0, t: 0, r: 200, b: 100, w: 200, h: 100 })

// In `at2 1 -1e-12` y snaps to 0 first; otherwise the angle would wrap round to almost 21600000.
it.each([
  ['*/ w 3 4', 150],
  ['+- r 5 hd4', 180],
  ['+/ r b 3', 100],
  ['?: 0 1 2', 2],
  ['at2 1 -1', 18900000],
  ['at2 -1 -1e-12', 10800000],
  ['at2 1 -1e-12', 0],
  ['at2 0 0', 0],
  ['cat2 7 0 0', 7],
  ['sat2 7 0 0', 0],
  ['sin 10 cd4', 10],
  ['mod 3 4 0', 5],
  ['pin 0 70000 50000', 50000],
  ['pin 10 12 5', 10],
  ['val 21600', 21600],
  ['val ssd8', 12.5],
  ['val nothing', 0],
  ['val constructor', 0],
])('%s is %d', (formula, value) => {
  expect(compileGuideFormula(formula)(box)).toBeCloseTo(value, 6)
})

it('refuses operators that it does not know', () => {
  expect(() => compileGuideFormula('pow 2 3')).toThrow('Unknown operator "pow"')
})
