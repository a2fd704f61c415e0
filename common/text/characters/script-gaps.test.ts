import { expect, it } from 'vitest'
import { countScriptGaps } from './script-gaps.ts'

it.each([
  ['カナABC漢字', 2],
  ['データ2', 1],
  // Punctuation has its own room.
  ['A・B゠C、D', 0],
])('finds the gaps in %s', (text, count) => {
  expect(countScriptGaps(text)).toBe(count)
})
