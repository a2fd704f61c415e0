/*
 * Holds `findClusterEnd`, asked at every unit, against ends that `iterateGraphemes` finds or that
 * are written out.
 */
import { expect, it } from 'vitest'
import { iterateGraphemes } from '../graphemes.ts'
import { findClusterEnd } from './longest-fit.ts'

it.each([
  ['flags, of which each is a pair', '🇰🇭🇩🇪🇫🇷'],
  ['people who are joined to others', '👩🏽‍🚀👨‍👩‍👧‍👦❤️‍🔥'],
  ['letters with marks', 'क्षित्रที่'],
])('cuts no cluster of a long text of %s', (_, part) => {
  // Long enough that clusters are sought in parts of the text, not in the whole.
  const text = part.repeat(40)
  const ends = Array.from(iterateGraphemes(text), ({ index, length }) =>
    Array<number>(length).fill(index + length),
  ).flat()
  expect(Array.from(ends, (_end, at) => findClusterEnd(text, at))).toEqual(ends)
})

it('keeps the letters together that Arabic draws as one, and marks of direction with what follows', () => {
  // From the mark at 0 it looks on to lam, whose end 2 moves past alef to 3.
  expect([0, 1, 2, 3].map(at => findClusterEnd('\u200fلاب', at))).toEqual([3, 3, 3, 4])
})
