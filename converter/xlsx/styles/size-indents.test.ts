import { expect, it } from 'vitest'
import { sizeIndents } from './size-indents.ts'

it('has indents as wide as three spaces of the usual font', () => {
  const format = { font: {}, alignment: { i: 3 }, numberFormat: '' }
  const levelsIn = (n: string) => sizeIndents([format], { n, sz: 11 })[0]!.alignment.i
  expect([levelsIn('Calibri'), levelsIn('Century Gothic')]).toEqual([3, 4])
})
