/*
 * Checks the spacing that `halveSpaces` adds to a row of spaces, which depends on the East Asian
 * font.
 */
import { expect } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import type { RunFormats } from '../text/run-formats.ts'
import { SharedMarks } from '../text/shared-marks.ts'
import { halveSpaces } from './half-width-spaces.ts'

itInTestFonts('makes spaces in a row half as wide as the signs of their font are', () => {
  const spacingIn = (eastAsia: string) => {
    const family = { _: 'font_family' as const, value: 'Times New Roman', eastAsia }
    const runs = { marks: new SharedMarks() } as RunFormats
    const [spaces] = halveSpaces([{ type: 'text', text: '    ' }], { size: 10, family }, runs)
    // At 10 pt, Batang's signs are 10 pt wide: half of that is 5, less 2.5 for the space itself.
    return spaces!.marks!.map(({ value }) => value)
  }
  // A space is 2.5 pt wide.
  expect([spacingIn('Batang'), spacingIn('Nanum Gothic')]).toEqual([[2.5], [2.2]])
})
