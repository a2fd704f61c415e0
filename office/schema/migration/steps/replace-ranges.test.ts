/*
 * Checks that one pass over the tree gives the same document as single replacements made from the
 * back. The cases share one root of paragraph, table and paragraph, and their ranges are fixed
 * positions in it, so a change to those blocks shifts them all.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { documentSchema } from '../../spec/document.ts'
import { documentOf } from '../../testing/document-of.ts'
import { type Replacement, replaceRanges } from './replace-ranges.ts'

const text = (value: string): NodeJson => ({ type: 'text', text: value })
const paragraph = (value: string): NodeJson => ({ type: 'paragraph', content: [text(value)] })
const cell = { type: 'table_cell', content: [paragraph('cd')] }
const table = { type: 'table', content: [{ type: 'table_row', content: [cell] }] }

// The first paragraph starts at 20, its text at 21; the table at 24, the paragraph inside at 27.
const replacement = (from: number, to: number, ...nodes: readonly NodeJson[]): Replacement => ({
  from,
  to,
  slice: Slice.from(documentSchema.nodesFromJSON(nodes)),
})

it.each<[string, readonly Replacement[]]>([
  [
    'of blocks, also inside others',
    [replacement(20, 24, paragraph('x')), replacement(27, 31, paragraph('y'), paragraph('z'))],
  ],
  [
    'that only insert or remove',
    [
      replacement(20, 20, paragraph('x')),
      replacement(20, 20, paragraph('y')),
      replacement(24, 34),
      replacement(38, 38, paragraph('z')),
    ],
  ],
  ['of several blocks at once', [replacement(20, 34, paragraph('x'))]],
  ['inside texts', [replacement(21, 22, text('x')), replacement(29, 29, text('y'))]],
  ['of whole texts, which join others', [replacement(21, 23, text('x'), text('y'))]],
])('makes replacements %s as they would be one by one', (_case, replacements) => {
  // The blocks end at 24, 34 and 38: two letters and their paragraph take 4 positions, and the row
  // and cell add 2 each, as does the table itself.
  const root = documentOf(paragraph('ab'), table, paragraph('ef'))
  // From the back, because a replacement moves only what follows it: with 24 to 34 removed first,
  // 20 still holds. Of the two insertions at 20, "y" goes in first and "x" then lands before it.
  const oneByOne = replacements.reduceRight(
    (doc, { from, to, slice }) => doc.replaceSimple(from, to, slice),
    root,
  )
  const replaced = replaceRanges(root, replacements)
  expect(replaced.toJSON()).toEqual(oneByOne.toJSON())
  // Without this, a replacement that did nothing in both ways would pass.
  expect(replaced.toJSON()).not.toEqual(root.toJSON())
})

it('refuses content that the place does not allow', () => {
  // The range takes the only block, which would leave the edit area empty.
  const root = documentOf(paragraph('ab'))
  expect(() => replaceRanges(root, [replacement(20, 24)])).toThrow(
    'Invalid content for node edit_area',
  )
})
