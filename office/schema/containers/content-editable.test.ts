/*
 * Checks when an edit area counts as having something to see: only a single, empty paragraph that
 * is no valid list item counts as nothing.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { type AreaType, areaOf } from '../testing/paragraph-schema.ts'

const empty: NodeJson = { type: 'paragraph' }
/**
 * Only "n1" is defined, so a paragraph with "n2" is treated as a plain one.
 */
const listMap = { n1: { type: 'ol' } }

it.each<[string, readonly NodeJson[], boolean]>([
  ['one empty paragraph', [empty], false],
  ['two of them', [empty, empty], true],
  ['a text', [{ type: 'paragraph', content: [{ type: 'text', text: 'a' }] }], true],
  ['an empty list item', [{ type: 'paragraph', attrs: { listId: 'n1' } }], true],
  ['an item of a list that is missing', [{ type: 'paragraph', attrs: { listId: 'n2' } }], false],
])('tells whether there is anything to see in %s', (_case, blocks, isVisible) => {
  const area = areaOf(blocks, { listMap })
  expect((area.type as AreaType).hasVisibleContent(area)).toBe(isVisible)
})
