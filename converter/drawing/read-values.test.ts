import { expect, it } from 'vitest'
import { readPx } from './read-values.ts'

it('bounds lengths, whatever their unit', () => {
  expect(readPx('999999999999cm')).toBe(readPx('999999999999'))
})
