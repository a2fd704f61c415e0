/*
 * Runs `nestLists` over 120,000 alternating numbered and bulleted lists, built by hand without the
 * parser, and expects a single list back.
 */
import type { Tokens } from 'marked'
import { expect, it } from 'vitest'
import { nestLists } from './list-levels.ts'

const list = (ordered: boolean, raw: string): Tokens.List => {
  const item: Tokens.ListItem = {
    type: 'list_item',
    raw,
    task: false,
    loose: false,
    text: '',
    tokens: [],
  }
  return { type: 'list', raw, ordered, start: 1, loose: false, items: [item] }
}

it('joins a hundred thousand lists in no time', () => {
  // Two spaces in are just enough to put the remark below the numbered item, and only behind such
  // an inner list does the next numbered one go on in the first.
  const pair = [list(true, `1. ${'Item'.repeat(20)}\n`), list(false, '  - a remark\n')]
  const nested = nestLists(Array.from({ length: 60_000 }, () => pair).flat())
  expect(nested).toHaveLength(1)
})
