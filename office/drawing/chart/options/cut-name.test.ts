/*
 * Checks the cut inside a surrogate pair.
 */
import { expect, it } from 'vitest'
import { cutName } from './cut-name.ts'

it('leaves no half of an emoji where a long name is cut', () => {
  // The emoji's two units are the 500th and 501st, astride the limit.
  const start = 'a'.repeat(499)
  expect(cutName(`${start}😀`)).toBe(start)
})
