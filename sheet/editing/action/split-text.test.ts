import { expect, it } from 'vitest'
import { splitText } from './split-text.ts'

it('parts fields at tabs, also where a blank one stands before a text in quotes', () => {
  expect(splitText('a\t \t "b\t"', { delimiters: ['\t'] })).toEqual(['a', '', 'b\t'])
})
