/*
 * Checks line breaking and line counting at their limits: a width below that of one letter, and no
 * height.
 */
import { expect, it } from 'vitest'
import { breakLines, countRows } from './measure-lines.ts'

const style = {
  fontFamily: 'Arial',
  fontSize: 20,
  fontStyle: 'normal',
  fontWeight: 'normal',
  color: '#000000',
} as const

it('breaks a word that is too long between letters, not between a letter and its signs', () => {
  // At 1 px each cluster gets a line, without an empty one first.
  expect(breakLines('किकि', style, 1)).toEqual(['कि', 'कि'])
})

it('has room for a line even where neither the text nor its place has a height', () => {
  expect(countRows(0, { ...style, fontSize: 0 })).toBe(1)
})
