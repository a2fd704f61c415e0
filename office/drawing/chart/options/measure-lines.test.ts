import { expect, it } from 'vitest'
import { breakLines } from './measure-lines.ts'

it('breaks a word that is too long between letters, not between a letter and its signs', () => {
  const style = {
    fontFamily: 'Arial',
    fontSize: 20,
    fontStyle: 'normal',
    fontWeight: 'normal',
    color: '#000000',
  } as const
  expect(breakLines('किकि', style, 1)).toEqual(['कि', 'कि'])
})
