/*
 * Checks that three levels of an indent grow with the width of a space in the named font, here at
 * size 11.
 */
import { expect } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { sizeIndents } from './size-indents.ts'

itInTestFonts('has indents as wide as three spaces of the usual font', () => {
  const format = { font: {}, alignment: { i: 3 }, numberFormat: '' }
  const levelsIn = (n: string) => sizeIndents([format], { n, sz: 11 })[0]!.alignment.i
  expect([levelsIn('Calibri'), levelsIn('Century Gothic')]).toEqual([3, 4])
})
