/*
 * Runs `firstFamily` on CSS font lists with paired, unpaired and missing quotation marks, and on
 * an empty one.
 */
import { expect, it } from 'vitest'
import { firstFamily } from './first-family.ts'

it.each([
  ["'Times New Roman', serif", 'Times New Roman'],
  ['"Signs, Small"', 'Signs, Small'],
  [' Arial,sans-serif', 'Arial'],
  ["Bob's Hand", "Bob's Hand"],
  ["'Arial, serif", 'Arial'],
  ['Arial", serif', 'Arial'],
  ['', ''],
])('finds the first font of %s', (list, first) => {
  expect(firstFamily(list)).toBe(first)
})
