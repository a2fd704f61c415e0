/*
 * Checks that `joinCircle` ends on a ring of remembered circles and leaves a waiting formula
 * unmarked.
 */
import { expect, it } from 'vitest'
import { FormulaItemBase } from '../depend/formula-item-base.ts'
import { CircularFootprint } from './circular-footprint.ts'

it('comes to an end where formulas were evaluated in another order each time', () => {
  const footprint = new CircularFootprint()
  const [outer, a, b, c] = [1, 2, 3, 4].map(() => new FormulaItemBase())
  footprint.push(outer!)
  for (const order of [
    [a!, b!],
    [c!, a!],
    [a!, b!, c!],
  ]) {
    for (const item of order) footprint.push(item)
    footprint.markCircularReferences(order.at(-2)!)
    for (const _ of order) footprint.pop()
  }
  // By now a leads to c, c to b and b to a, and none of them waits.
  footprint.joinCircle(a!)
  expect(outer!.circularRef).toBe(false)
})
