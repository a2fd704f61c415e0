/*
 * Checks how texts are cut into code points and graphemes, and how ranges of code points are
 * joined and searched. Offsets are in code units throughout, so the smile takes two.
 */
import { describe, expect, it } from 'vitest'
import {
  inCodePointRanges,
  iterateCodePoints,
  normalizeCodePointRanges,
  sanitizeText,
  startOfText,
} from './code-points.ts'
import { GraphemeBreakCache, iterateGraphemeBoundaries } from './graphemes.ts'

const smile = '\u{1f600}'

describe('code points', () => {
  const read = (text: string, options?: Parameters<typeof iterateCodePoints>[1]) =>
    Array.from(iterateCodePoints(text, options), ({ value, index, length }) => [
      value,
      index,
      length,
    ])

  it('join surrogates in both directions', () => {
    const [a, pair] = [
      [97, 0, 1],
      [0x1f600, 1, 2],
    ]
    expect(read(`a${smile}`)).toEqual([a, pair])
    expect(read(`a${smile}`, { reversed: true })).toEqual([pair, a])
  })

  it('come as halves where the range parts a pair', () => {
    const halves = [
      [97, 0, 1],
      [0xd83d, 1, 1],
    ]
    // The smile fills offsets 1 and 2, so a range that ends at 2 holds only its first half.
    expect(read(`a${smile}`, { to: 2 })).toEqual(halves)
    expect(read(`a${smile}`, { to: 2, reversed: true })).toEqual([...halves].reverse())
    expect(read(smile, { from: 1, reversed: true })).toEqual([[0xde00, 1, 1]])
    // An end beyond the text yields nothing; it isn't cut down to the text's length.
    expect(read('ab', { to: 3 })).toEqual([])
  })
})

it('keeps control characters and lone surrogates out of stored text', () => {
  expect(sanitizeText(`a\tb\x7f${smile}\ud83d`, ' ')).toBe(`a b ${smile} `)
  expect(sanitizeText('a\nb')).toBe('ab')
})

it('joins code point ranges, but not across the end of the basic plane', () => {
  expect(normalizeCodePointRanges([5, [1, 3], 4])).toEqual([[1, 5]])
  // U+FFFF and U+10000 touch, yet stay in two ranges.
  const ranges = normalizeCodePointRanges([
    [0x10000, 0x10005],
    [0xff00, 0xffff],
  ])
  expect(ranges).toEqual([
    [0xff00, 0xffff],
    [0x10000, 0x10005],
  ])
  // A string is judged by its first code unit: the smile's is 0xd83d, below both ranges.
  expect(
    [0xfeff, 0x10001, '\uff01b', smile].map(value => inCodePointRanges(ranges, value)),
  ).toEqual([false, true, true, false])
})

it('breaks text between what readers take for characters', () => {
  const family = '\u{1f469}\u200d\u{1f467}'
  const text = `e\u0301${family}x`
  // The accented e ends at 2, the family of five code units at 7, the x at 8.
  expect([...iterateGraphemeBoundaries(text)]).toEqual([2, 7, 8])
  expect([...iterateGraphemeBoundaries(text, { reversed: true })]).toEqual([8, 7, 2])
  const cache = new GraphemeBreakCache(text)
  // Offset 4 lies inside the family and gives its end. The smaller offsets after it are answered
  // from what is cached by then.
  expect([-1, 4, 0, 1, 2, 8].map(offset => cache.next(offset))).toEqual([0, 7, 2, 2, 7, 8])
})

it('begins texts without half a pair at their end', () => {
  // Length 2 would part the smile, so one unit less is kept.
  expect([-1, 0, 1, 2, 3, 9].map(length => startOfText('a😀b', length))).toEqual([
    '',
    '',
    'a',
    'a',
    'a😀',
    'a😀b',
  ])
})
