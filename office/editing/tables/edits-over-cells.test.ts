/*
 * Checks what edits across cell borders do to a table: deleting, typing, pasting, and accepting a
 * column deletion. `begin` sets up a transform over a small document, `placeIn` finds positions by
 * text, and `show` turns the result into one line that can be compared. The texts differ from each
 * other so that a position can be named by the paragraph it lies in. Deletions are run directly,
 * undone through JSON, and run once more as accepted suggestions.
 */
import { expect, it } from 'vitest'
import { TrackingCommentStore } from '#office/model/comments/tracking-comment-store.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { documentOf } from '#office/schema/testing/document-of.ts'
import { Step } from '../steps/step.ts'
import { RevisionTransform } from '../transforms/revision-transform.ts'
import '../operations.ts'

const paragraph = (text: string): NodeJson => ({
  type: 'paragraph',
  content: text ? [{ type: 'text', text }] : [],
})
const cell = (block: NodeJson | readonly NodeJson[], attrs = {}): NodeJson => ({
  type: 'table_cell',
  attrs,
  content: [block].flat(),
})
const table = (...rows: readonly (readonly NodeJson[])[]): NodeJson => ({
  type: 'table',
  attrs: { colgroup: rows[0]!.map(() => ({ width: 50 })) },
  content: rows.map(content => ({ type: 'table_row', content })),
})
const cells = (texts: string) => texts.split(' ').map(text => cell(paragraph(text)))

/**
 * Rows are divided by ` | ` and cells by a space. An empty paragraph shows as `-`, so a cell that
 * was emptied can be told from one that is gone.
 */
function show(node: Node): string {
  const children = node.getContent().map(show)
  if (node.is('Table')) return `[${children.join(' | ')}]`
  return node.isTextblock ? node.textDescendants() || '-' : children.join(' ')
}

function begin(blocks: readonly NodeJson[]) {
  const doc = documentOf(...blocks)
  const tr = new RevisionTransform(doc, TrackingCommentStore.fromJSON([], doc))
  tr.setUserInfo({ id: 1 })
  tr.setTracking(true)
  // The search runs over the starting document, not over `tr.doc`, so positions do not follow
  // later steps. A paragraph's own position plus 2 is behind its first character, which is why
  // deleting from `aa` to `cc` leaves `a` and `c`. If a text occurs twice, the last one counts.
  const placeIn = (text: string) => {
    let place = -1
    doc.descendants((node, pos) => {
      if (node.isTextblock && node.textDescendants() === text) place = pos + 2
    })
    return place
  }
  const area = () => show(tr.doc.queryChildNode('EditArea')!)
  return { tr, placeIn, area }
}

const rows = [cells('aa bb cc'), cells('dd ee ff'), cells('gg hh ii')]
/**
 * `bb` spans two rows, and `xx` is the cell that stands in the second row at the place it covers.
 */
const tall = [
  [cell(paragraph('aa')), cell(paragraph('bb'), { rowspan: 2 })],
  cells('cc xx'),
  cells('dd ee'),
]
const around = [paragraph('above'), table(...rows), paragraph('below')]

// Each case gives its name, the blocks, the texts where the deletion starts and ends, and the
// result. From `bb` to `gg` the middle row lies wholly inside and goes, while the outer rows keep
// three cells. In the case with the merged cell, the middle row lies inside too, but stays with
// empty cells because `bb` reaches into it.
it.each<[string, readonly NodeJson[], string, string, string]>([
  ['cells of a row', around, 'aa', 'cc', 'above [a - c | dd ee ff | gg hh ii] below'],
  ['two rows', around, 'bb', 'dd', 'above [aa b - | d ee ff | gg hh ii] below'],
  ['a row between others', around, 'bb', 'gg', 'above [aa b - | g hh ii] below'],
  ['the text above and a cell', around, 'above', 'ee', 'a [- e ff | gg hh ii] below'],
  ['a cell and the text below', around, 'hh', 'below', 'above [aa bb cc | dd ee ff | gg h -] elow'],
  ['a whole table', around, 'above', 'below', 'aelow'],
  [
    'a row that a merged cell needs',
    [paragraph('-'), table(...tall)],
    'aa',
    'dd',
    '- [a - | - - | d ee]',
  ],
  [
    'cells of a table in a cell',
    [paragraph('-'), table([cell([paragraph('-'), table(...rows)]), cell(paragraph('jj'))])],
    'hh',
    'jj',
    '- [- [aa bb cc | dd ee ff | gg h -] j]',
  ],
])('deleting text over %s leaves each row all of its cells', (_, blocks, from, to, expected) => {
  const direct = begin(blocks)
  const before = direct.tr.doc.toJSON()
  const remove = ({ tr, placeIn }: typeof direct) => {
    tr.step(tr.getReplaceStep(placeIn(from), placeIn(to))!)
  }
  remove(direct)
  expect(direct.area()).toBe(expected)
  const { lastStep, lastDoc, commentStore } = direct.tr
  // The inverse is built from the document before the step and passed through JSON, so whatever
  // undo needs must survive being stored.
  const inverse = JSON.parse(JSON.stringify(lastStep!.invert(lastDoc!, commentStore)))
  direct.tr.step(Step.fromJSON(direct.tr.schema, inverse))
  expect(direct.tr.doc.toJSON()).toEqual(before)

  // The same deletion, made as a suggestion and then accepted, must end in the same table.
  const suggested = begin(blocks)
  suggested.tr.setRevising(true)
  remove(suggested)
  suggested.tr.acceptAllSuggestions()
  expect(suggested.area()).toBe(expected)
})

it('typing over cells puts the text where they began', () => {
  const { tr, placeIn, area } = begin(around)
  const typed = Slice.from(tr.schema.text('X'))
  tr.step(tr.getReplaceStep(placeIn('bb'), placeIn('ff'), typed)!)
  // The `X` joins the `b` left in the first cell. The cells between are emptied, and `ff` keeps
  // its second letter.
  expect(area()).toBe('above [aa bX - | - - f | gg hh ii] below')
})

/**
 * The page break shows as an empty string between two spaces, hence the double space before `end`.
 */
const rest = '[aa bb cc | dd ee ff | gg hh ii] below  end'

// Pasting splits the target after its first letter. In the last case `elow` and `e` go into `ee`,
// giving `eelow` and `ee` with a single space between: the page break is not taken into the cell.
it.each<[string, string, string, string, string]>([
  ['cells of two rows', 'ff', 'hh', 'above', `a [- - f | gg h -] bove ${rest}`],
  ['a cell and the text below', 'ii', 'below', 'above', `a [- - i] bbove ${rest}`],
  ['a page break', 'below', 'end', 'ee', `above ${rest.replace('ee', 'eelow ee')}`],
])('pasting %s gives whole tables, and leaves others whole', (_, from, to, place, expected) => {
  const { tr, placeIn, area } = begin([...around, { type: 'page_break' }, paragraph('end')])
  const copied = tr.doc.slice(placeIn(from), placeIn(to))
  tr.step(tr.getReplaceStep(placeIn(place), placeIn(place), copied)!)
  expect(area()).toBe(expected)
})

it('a column whose deletion is accepted stays where somebody has written in it, and so do its cells', () => {
  const { tr, placeIn, area } = begin(around)
  tr.setRevising(true)
  // The table starts 5 before the place in `aa`: one each for the table, row, cell and paragraph
  // openings, and one for the letter.
  tr.removeTableCol(placeIn('aa') - 5, 1, 1)
  tr.setUserInfo({ id: 2 })
  tr.setRevising(false)
  // The starting position of `ee` still fits, since the suggested deletion has left the cells
  // where they were.
  tr.insertNode(placeIn('ee'), tr.schema.text('NEW'))
  tr.acceptAllSuggestions()
  expect(area()).toBe('above [aa - cc | dd NEW ff | gg - ii] below')
})
