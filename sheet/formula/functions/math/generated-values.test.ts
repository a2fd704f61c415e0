/*
 * Checks formulas that make up their own numbers: sequences and errors by exact result, random
 * draws by the set of values they yield.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

describe('generated values', () => {
  it.each([
    [
      'SEQUENCE(2,3)',
      [
        [1, 2, 3],
        [4, 5, 6],
      ],
    ],
    [
      'SEQUENCE(2,2,0,-1)',
      [
        [0, -1],
        [-2, -3],
      ],
    ],
    ['SEQUENCE(,3)', [[1, 2, 3]]],
    ['SEQUENCE(0)', '#NUM!'],
    ['SEQUENCE()', '#N/A'],
    ['SEQUENCE(1E6,1E6)', '#NUM!'],
    ['RANDARRAY(2,2,5,1)', '#VALUE!'],
    ['RANDARRAY(1,1,1.5,3,TRUE)', '#VALUE!'],
    ['RANDARRAY(1E6,1E6)', '#VALUE!'],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })

  it('draws every whole number between two and no other', () => {
    // These 20,000 draws outrun the 16,384 numbers that the source holds at once, so it must
    // refill midway.
    const drawn = calculate('RANDARRAY(200,100,-1,1,TRUE)') as number[][]
    expect(drawn).toHaveLength(200)
    expect(new Set(drawn.flat())).toEqual(new Set([-1, 0, 1]))

    // That 200 draws miss one of three values is next to impossible.
    const single = Array.from({ length: 200 }, () => calculate('RANDBETWEEN(3,5)'))
    expect(new Set(single)).toEqual(new Set([3, 4, 5]))
  })

  it('draws anew for each row of a range, also where all rows are empty', () => {
    // Nine equal draws out of a billion would mean that one was reused.
    const drawn = calculate('RANDBETWEEN(A1:A9,1E9)') as number[][]
    expect(new Set(drawn.flat()).size).toBeGreaterThan(1)
  })
})
