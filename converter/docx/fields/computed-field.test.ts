/*
 * Calls `computedPageField` directly, and checks the text of the first pages, the special text of
 * a last or only page, and which codes are refused.
 */
import { expect, it } from 'vitest'
import { computedPageField } from './computed-field.ts'

// In the last row, page 2 of 2 reads as usual, so there is no `lastSign`; only page 1 of 1 fails
// the condition and gives an empty `onlySign`.
it.each([
  ['= {PAGE} - 1 \\* MERGEFORMAT', 'page', '0,1,2', undefined, undefined],
  ['= 2*{NUMPAGES} + 1', 'pages', '3,5,7', undefined, undefined],
  ['IF {PAGE} = 1 "" "Page {PAGE}"', 'page', ',Page 2,Page 3', undefined, undefined],
  ['IF {PAGE} < {NUMPAGES} "turn over"', 'page', 'turn over,turn over,turn over', '', undefined],
  ['IF {NUMPAGES} > 1 "Page {PAGE}"', 'page', 'Page 1,Page 2,Page 3', undefined, ''],
])('works out what pages show of %s', (code, value, first, last, only) => {
  const field = computedPageField(code)!
  // `join` puts commas between pages, so a leading comma means that page 1 shows nothing.
  const shown = field.signs!.split('\n').slice(0, 3).join()
  expect([field.value, shown, field.lastSign, field.onlySign]).toEqual([value, first, last, only])
})

it('writes sums in the format that the code asks for', () => {
  expect(computedPageField('= {PAGE} + 1 \\* roman', 'lowerRoman')!.signs).toMatch(/^ii\niii\n/)
})

it.each([
  '= SUM(ABOVE)',
  'IF "a" = "b" "c"',
  '= {PAGE} / 0',
  'IF {PAGE} = (1 "a"',
  'IF {PAGE} > 1 "Page {PAGE} of {NUMPAGES}"',
  '= {NUMPAGES} - {PAGE}',
  'IF {PAGE} = {NUMPAGES} "The last of {PAGE}"',
])('leaves %s to its stored result', code => expect(computedPageField(code)).toBeUndefined())
