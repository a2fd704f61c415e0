/*
 * Checks how missing sizes are filled in and known ones scaled; NaN stands for a limit that isn't
 * given.
 */
import { expect, it } from 'vitest'
import { distributeColumnWidths } from './distribute-column-widths.ts'

it.each<[string, (number | undefined)[], number, number, number[]]>([
  ['what is missing gets the rest of the total', [100, undefined], 300, Number.NaN, [100, 200]],
  ['or the rest of the maximum', [100, undefined, Number.NaN], 50, 301, [100, 100, 100]],
  ['or the fallback', [100, undefined], Number.NaN, 90, [72, 17]],
  ['all grow to the total', [100, 100], 300, Number.NaN, [150, 150]],
  ['all shrink to the maximum', [400, 400], Number.NaN, 600, [300, 300]],
  ['nothing can grow from no width', [0, 0], 300, Number.NaN, [0, 0]],
])('distributes widths: %s', (_case, sizes, total, maximum, result) => {
  // In the fallback case 100 + 24 = 124 exceeds 90, so both shrink by 90 / 124 and round down to
  // 72 and 17.
  expect(distributeColumnWidths(sizes, total, maximum, 24)).toEqual(result)
})
