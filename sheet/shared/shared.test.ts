/*
 * Checks the small text, id and platform helpers, mostly with input at the edge of what they
 * accept. The cases stand alone and share no state. Where a helper asks its questions in a fixed
 * order, or keeps something between calls, the case is chosen so that a change of that order or
 * state shows.
 */
import { expect, it, vi } from 'vitest'
import { isQuotedString } from '../syntax/string-literal.ts'
import { isPercentFormat } from './format-code.ts'
import { findFreeId, incrementId } from './increment-id.ts'
import { isFormulaInput, removeControlChars } from './input-text.ts'
import { type NestedLists, pushNested } from './nested-lists.ts'
import { findPlatform } from './platform.ts'
import { SelectionSaver } from './text-selection.ts'

it('counts ids up without making them longer', () => {
  // In "1f" the f can't count up, so 1 becomes 2 and the f behind it 0; "ff" has no digit left to
  // raise and starts again at "00".
  const ids = ['a9', '1f', 'ff', '3z', '']
  expect(ids.map(incrementId)).toEqual(['aa', '20', '00', '40', ''])
})

it('finds a free id also where all of the same length are taken', () => {
  const digits = Array.from({ length: 16 }, (_, digit) => digit.toString(16))
  // With all 16 digits taken, counting goes once round from 2 back to 2, and only then is a 0
  // appended.
  const free = [findFreeId('1', new Set(['1', '2'])), findFreeId('1', new Set(digits))]
  expect([...free, findFreeId('', new Set(['']))]).toEqual(['3', '20', '0'])
})

it('knows a formula from text', () => {
  expect(isFormulaInput('=')).toBe(true)
  expect(isFormulaInput('')).toBe(false)
  expect(isFormulaInput('=A1', { getQuotePrefix: () => false })).toBe(true)
  expect(isFormulaInput('=A1', { getQuotePrefix: () => true })).toBe(false)
})

it('knows a literal in quotes', () => {
  // Inside the outer quotes a quote must be doubled, and a single mark can't both open and close.
  const texts = ['"a""b"', '"a"b"', '""', '"', 'a']
  expect(texts.map(isQuotedString)).toEqual([true, false, true, false, false])
})

it('knows a plain percentage format', () => {
  // A grouping comma isn't plain, a point needs a digit behind it, and null is tested as empty
  // text.
  const codes = ['0%', '0.00%', '#0.0%', '#,##0%', '0.%', null]
  expect(codes.map(isPercentFormat)).toEqual([true, true, true, false, false, false])
})

it('keeps line ends when it removes control characters', () => {
  expect(removeControlChars('a\tb\r\nc\u0085')).toBe('ab\r\nc')
})

it('files values under two keys, whatever the keys are', () => {
  const lists: NestedLists<number> = {}
  // Every plain object inherits `constructor`, so a lookup that isn't limited to own keys would
  // find a function instead of no list.
  pushNested(lists, 'constructor', 'links', 1)
  pushNested(lists, 'constructor', 'links', 2)
  expect(lists).toEqual({ constructor: { links: [1, 2] } })
  // Plain assignment to this key would set the prototype and leave no entry to list.
  pushNested(lists, '__proto__', 'links', 3)
  expect(Object.entries(lists).at(-1)).toEqual(['__proto__', { links: [3] }])
})

// The iPad and the Mac differ only in touch points. Android's user agent also contains "Linux", so
// Android has to be asked for first.
it.each([
  ['iPhone', 5, 'Mozilla/5.0 (iPhone; like Mac OS X) Mobile/15E148', 'ios'],
  ['MacIntel', 5, 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)', 'ipad'],
  ['MacIntel', 0, 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)', 'mac'],
  ['Linux armv8l', 5, 'Mozilla/5.0 (Linux; Android 14)', 'android'],
  ['Win32', 0, 'Mozilla/5.0 (Windows NT 10.0; Win64; x64)', 'windows'],
])('tells platforms apart: %s, %d touch points', (platform, maxTouchPoints, userAgent, name) => {
  expect(findPlatform({ platform, maxTouchPoints, userAgent })).toBe(name)
})

it('restores a selection once', () => {
  const input = { setSelection: vi.fn() }
  const saver = new SelectionSaver()
  saver.save({ start: 1, end: 3 }, input)
  expect(saver.hasRange()).toBe(true)
  saver.restore()
  // The first call cleared the range and the input, so this one selects nothing.
  saver.restore()
  expect(input.setSelection.mock.calls).toEqual([[{ start: 1, end: 3 }]])
})
