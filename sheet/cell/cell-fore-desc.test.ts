/*
 * Checks that an indent of 2 takes 18 px on the aligned side, and none for centred text.
 */
import { expect, it } from 'vitest'
import { CellForeDesc } from './cell-fore-desc.ts'

it.each([
  ['left', 18, 0],
  ['right', 0, 18],
  ['center', 0, 0],
] as const)('moves a text in from its side: %s', (halign, left, right) => {
  const fore = new CellForeDesc()
  fore.setAlignmentStyle({ halign, valign: null, indent: 2 })
  expect([fore.textIndent, fore.rightPadding]).toEqual([left, right])
})
