/*
 * Checks where lines may end by marking each opportunity with a bar and comparing the whole text.
 * Further tests ask from single offsets, resolve white-space rules and join ranges of character
 * classes.
 */
import { expect, it } from 'vitest'
import { resolveWhiteSpaceRule } from '../lines/white-space-rule.ts'
import { allScripts as scripts } from './all-scripts.ts'
import { BreakOpportunityIterator, type BreakSpaceType } from './break-opportunities.ts'
import { getCharClassRanges } from './char-classes.ts'

/** The text with a bar at each opportunity inside. */
function mark(text: string, breakSpaceType?: BreakSpaceType): string {
  const opportunities = new BreakOpportunityIterator(text, { breakSpaceType, scripts })
  const parts: string[] = []
  let from = 0
  // The text's end counts as the last opportunity, and asking from there gives −1, which ends the
  // loop. With `after_space_run`, "ab  cd" gives 4, 6 and −1, so no rest is left to add.
  for (let to = opportunities.next(0); to >= 0; to = opportunities.next(to)) {
    parts.push(text.slice(from, to))
    from = to
  }
  return parts.join('|')
}

it.each<[string, string]>([
  ['ABCD-1234 a-b', 'ABCD-|1234 |a-|b'],
  ['1234-5678', '1234-|5678'],
  ['x -1 (-1)', 'x |-1 |(-1)'],
  ['a!(b f(x) a(b', 'a!|(b |f(x) |a(b'],
  ['what?yes?) a/b/c', 'what?|yes?) |a/b/c'],
  ['a\u00a0b', 'a\u00a0b'],
  ['a\u3000b', 'a\u3000|b'],
  ['文字。「文」', '文|字。|「文」'],
  ['été-là peut-être -été', 'été-|là |peut-|être |-été'],
  ['Санкт-Петербург a--é', 'Санкт-|Петербург |a-|-|é'],
  ['−(1234) −(a) 12,5.€ a.€', '−(1234) |−|(a) |12,5.€ |a.|€'],
  ['a\u200bb', 'a\u200b|b'],
  // No spaces stand between words here: a dictionary knows them.
  ['สวัสดีครับ', 'สวัสดี|ครับ'],
  ['(สวัสดีครับ) ไทย', '(สวัสดี|ครับ) |ไทย'],
])('breaks %j as %j', (text, marked) => {
  expect(mark(text)).toBe(marked)
})

it.each<[BreakSpaceType, string]>([
  ['after_every_spaces', 'ab | |cd'],
  ['after_space_run', 'ab  |cd'],
  ['before_space_run', 'ab|  cd'],
  ['before_every_spaces', 'ab| | cd'],
])('breaks around two spaces: %s', (type, marked) => {
  expect(mark('ab  cd', type)).toBe(marked)
})

it('answers from any offset, in any order', () => {
  const opportunities = new BreakOpportunityIterator('文字 สวัสดีครับ', { scripts })
  // The text has 13 units, and its Thai words begin at 3 and 9: from 4 the next break is 9, from
  // 12 only the end is left.
  expect([9, 4, 0, 1, 12].map(offset => opportunities.next(offset))).toEqual([13, 9, 1, 3, 13])
  expect([-1, 13].map(offset => opportunities.next(offset))).toEqual([-1, -1])
})

it('reads white-space rules', () => {
  const rules = ['pre-wrap', 'break-spaces', { textWrapping: 'nowrap' as const }, undefined]
  // The values are joined in the order of the resolved rule's properties, so that order counts
  // here.
  expect(rules.map(rule => Object.values(resolveWhiteSpaceRule(rule)).join(' '))).toEqual([
    'wrap hang hang',
    'wrap wrap wrap',
    'nowrap wrap wrap',
    'wrap wrap wrap',
  ])
})

it('joins the ranges of several classes, but never across U+10000', () => {
  const ranges = getCharClassRanges('cjk', 'symbolCjk')
  // 2ff0-2fff of one class touches 3000-303f of the other, so both become one range.
  expect(ranges).toContainEqual([0x2ff0, 0x303f])
  expect(getCharClassRanges('surrogate', 'cjk').at(-1)).toEqual([0x2f800, 0x2fa1f])
})
