/*
 * Checks that page sections and column sections stay with their blocks while the text around them
 * changes. Documents are written as short strings: `open` builds one from a string and `describe`
 * turns it back, so that a case is just a string before, an edit and a string after. Each edit is
 * then undone twice, once with live steps and once with steps and document that went through JSON,
 * and at last done again. Sections refer to blocks by index, which is why an edit of the text has
 * to move them.
 */
import { expect, it } from 'vitest'
import { TrackingCommentStore } from '#office/model/comments/tracking-comment-store.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { DocumentPrependBasicBlockStep } from '#office/schema/migration/steps/prepend-basic-block-step.ts'
import { documentJson, loadDocument } from '#office/schema/testing/document-of.ts'
import { ReplaceStep } from './steps/replace-step.ts'
import { Step } from './steps/step.ts'
import { RevisionTransform } from './transforms/revision-transform.ts'
import './operations.ts'

const paragraph = (text: string): NodeJson => ({
  type: 'paragraph',
  content: [{ type: 'text', text }],
})

const tableOf = (...cells: readonly NodeJson[]): NodeJson => ({
  type: 'table',
  content: [
    { type: 'table_row', content: cells.map(block => ({ type: 'table_cell', content: [block] })) },
  ],
})

/**
 * One row of five cells, each of which holds a table of its own with a single empty paragraph. It
 * has no text, so `describe` shows it as `_`.
 */
const tables = tableOf(...Array.from({ length: 5 }, () => tableOf({ type: 'paragraph' })))

/** A paragraph for each letter, but T is a table of tables; bars begin sections with pages of their own, brackets stand around columns. */
function open(text: string): RootNode {
  // The first page section begins at block 0 without a bar. `ab|cd[ef]g` thus gives page sections
  // at 0 and 2, and columns from block 4 up to, but without, block 6.
  const places: Record<string, number[]> = { '|': [0], '[': [], ']': [] }
  let letters = ''
  for (const sign of text) {
    // Signs aren't counted as blocks: each notes how many letters came before it, which is the
    // index of the block that follows.
    if (places[sign]) places[sign].push(letters.length)
    else letters += sign
  }
  const json = documentJson(
    [...letters].map(letter => (letter === 'T' ? tables : paragraph(letter))),
  )
  // The nth opening bracket belongs to the nth closing one, so brackets can't be nested.
  const columnSections = places['[']!.map((block, index) => ({
    block,
    end: places[']']![index],
    left: 0,
    columns: [{ left: 0, width: 100 }],
  }))
  const sections = places['|']!.map(block => ({ block, header: {}, footer: {} }))
  // Columns are kept on the edit area itself, page sections on the node beside it.
  const content = json.content!.map(part => {
    if (part.type === 'edit_area') return { ...part, attrs: { ...part.attrs, columnSections } }
    if (part.type === 'page_decorate') return { ...part, attrs: { ...part.attrs, sections } }
    return part
  })
  return loadDocument({ ...json, content })
}

interface Section {
  readonly block: number
  readonly end: number
}

/**
 * Parentheses show that several letters have ended up in one block, as `(ab)` after a join. An
 * empty block is `_`.
 */
const nameOf = (text: string) => (text.length > 1 ? `(${text})` : text || '_')

/** The same way round */
function describe(doc: RootNode): string {
  const area = doc.queryChildNode('EditArea')!
  const pages = doc.queryChildNode('PageDecorate')!.attrs.sections as readonly Section[]
  const columns = (area.attrs.columnSections ?? []) as readonly Section[]
  const texts = area.getContent().map((block, index) => {
    // Where signs meet at one block, the order is `]`, `|`, `[`. Strings in the cases must keep to
    // it, or they won't come back the same.
    const ends = columns.some(({ end }) => end === index) ? ']' : ''
    const page = index > 0 && pages.some(section => section.block === index) ? '|' : ''
    const begins = columns.some(section => section.block === index) ? '[' : ''
    return ends + page + begins + nameOf(block.textDescendants())
  })
  // Borders at or past the end have no block to stand before. They are shown all the same, so that
  // a section left without blocks fails the comparison.
  const ends = columns.some(({ end }) => end >= texts.length) ? ']' : ''
  return texts.join('') + ends + (pages.some(({ block }) => block >= texts.length) ? '|' : '')
}

function begin(doc: RootNode, comments = TrackingCommentStore.fromJSON([], doc)) {
  const tr = new RevisionTransform(doc, comments)
  tr.setUserInfo({ id: 1 })
  return tr
}

/** As somebody does who only has what is stored. */
function takeBackStored({ doc, commentStore, docs, commentStores, steps }: RevisionTransform) {
  const root = loadDocument(doc.toJSON())
  const tr = begin(root, TrackingCommentStore.fromJSON(commentStore.toJSON(), root))
  // Each step is inverted against the document and comments it was applied to, not the final ones.
  // The inverses then run from last to first.
  const inverses = steps.map((step, at) => step.invert(docs[at]!, commentStores[at]!))
  const stored = JSON.parse(JSON.stringify(inverses.reverse()))
  for (const inverse of stored) tr.step(Step.fromJSON(tr.schema, inverse))
  return tr
}

function takeBack({ doc, commentStore, docs, commentStores, steps }: RevisionTransform) {
  const tr = begin(doc, commentStore)
  const inverses = steps.map((step, at) => step.invert(docs[at]!, commentStores[at]!)!)
  for (const inverse of inverses.reverse()) tr.step(inverse)
  return tr
}

/** Where the paragraph with the text begins */
function find(doc: RootNode, text: string): number {
  // Gives -1 when no paragraph has the text. With equal texts the last one wins, so the letters of
  // a case should differ.
  let found = -1
  doc.descendants((node, pos) => {
    if (node.is('Paragraph') && node.textDescendants() === text) found = pos
  })
  return found
}

type Edit = (tr: RevisionTransform, at: (text: string) => number) => unknown

/**
 * The new paragraph goes right before the one named, so at a border it falls to the section that
 * this one is in.
 */
const insert =
  (before: string): Edit =>
  (tr, at) =>
    tr.insertNode(at(before), tr.schema.nodeFromJSON(paragraph('x')))
/**
 * Offsets count from where a paragraph begins: 0 is before it, 1 before its letter and 2 after it.
 * From `b` 0 to `d` 0 takes whole blocks, from `a` 1 to `e` 2 leaves one empty paragraph.
 */
const erase =
  (from: string, fromOffset: number, to: string, toOffset: number): Edit =>
  (tr, at) =>
    tr.step(new ReplaceStep(at(from) + fromOffset, at(to) + toOffset))

it.each<[what: string, before: string, edit: Edit, after: string]>([
  ['a paragraph above', 'ab|cd[ef]g', insert('b'), 'axb|cd[ef]g'],
  ['a paragraph within', 'ab|cd[ef]g', insert('f'), 'ab|cd[exf]g'],
  ['a paragraph at the end of a section', 'ab|c[de]f', insert('c'), 'abx|c[de]f'],
  ['a paragraph at the end of columns', 'ab|c[de]f', insert('f'), 'ab|c[dex]f'],
  ['a paragraph above all', '[ab]c|d', insert('a'), '[xab]c|d'],
  ['a paragraph gone above', 'ab|cd[ef]g', (tr, at) => tr.deleteNode(at('a')), 'b|cd[ef]g'],
  ['the first of a section gone', 'ab|c[de]f', (tr, at) => tr.deleteNode(at('c')), 'ab|[de]f'],
  ['the last of columns gone', 'ab|c[de]f', (tr, at) => tr.deleteNode(at('e')), 'ab|c[d]f'],
  ['a whole section gone', 'a|b[c]|de', erase('b', 0, 'd', 0), 'a|de'],
  ['the last section gone', 'ab|c', (tr, at) => tr.deleteNode(at('c')), 'ab'],
  ['all text gone', 'ab|c[de]', erase('a', 1, 'e', 2), '_'],
  ['a split', 'ab|c[de]f', (tr, at) => tr.split(at('b') + 2), 'ab_|c[de]f'],
  ['a split of the first one', 'ab|c[de]f', (tr, at) => tr.split(at('c') + 1), 'ab|_c[de]f'],
  ['blocks joined above', 'abh|c[de]f', (tr, at) => tr.join(at('b')), '(ab)h|c[de]f'],
  ['blocks joined at a border', 'ab|cg[de]f', (tr, at) => tr.join(at('c')), 'a(bc)|g[de]f'],
  ['a line deleted above a section', 'ab|cg[de]f', erase('b', 1, 'c', 1), 'a|cg[de]f'],
  [
    'text pasted over a border',
    'ab|c[de]f',
    (tr, at) => {
      // The slice is open by 1 at its start, so `x` joins the text of `b`, while `y` and `z` stay
      // paragraphs of their own.
      const pasted = Slice.from(
        [...'xyz'].map(text => tr.schema.nodeFromJSON(paragraph(text))),
        1,
      )
      tr.step(tr.getReplaceStep(at('b') + 2, at('d') + 1, pasted)!)
    },
    'a(bx)yz|[de]f',
  ],
  ['a block moved over a border', 'ab|cd[ef]g', (tr, at) => tr.orderNode(at('a'), 3), 'b|cda[ef]g'],
  ['the first one moved up', 'ab|cd[ef]g', (tr, at) => tr.orderNode(at('c'), 0), 'cab|d[ef]g'],
  [
    'suggested deletions accepted',
    'ab|c[de]f',
    (tr, at) => {
      // Both deletions are made as suggestions and then accepted together. Columns that were at
      // blocks 3 to 5 must end up at 1 to 3.
      tr.setTracking(true)
      tr.setRevising(true)
      tr.deleteNode(at('a'))
      tr.deleteNode(at('c'))
      tr.setRevising(false)
      tr.acceptAllSuggestions()
    },
    'b|[de]f',
  ],
  [
    'marks over borders',
    'ab|cd[ef]g',
    (tr, at) => tr.addMarks(at('a') + 1, at('g') + 1, tr.schema.mark('strong')),
    'ab|cd[ef]g',
  ],
])('keeps sections to their blocks: %s', (_what, text, edit, expected) => {
  const doc = open(text)
  // Makes sure that the notation itself survives before anything is edited.
  expect(describe(doc)).toBe(text)
  const tr = begin(doc)
  edit(tr, letter => find(doc, letter))
  expect(describe(tr.doc)).toBe(expected)
  expect(describe(takeBackStored(tr).doc)).toBe(text)
  const undo = takeBack(tr)
  expect(describe(undo.doc)).toBe(text)
  // Nodes keep their parent as state. After undoing, it must be the very node that now holds them,
  // not one from an earlier document.
  undo.doc.descendants((node, _pos, _index, parent) => {
    expect(node.getState('parent')).toBe(parent)
  })
  // The undoing is a transform too, so taking it back does the edit again.
  expect(describe(takeBack(undo).doc)).toBe(expected)
})

it('has the first section go on from what others wrote above its text before that came back', () => {
  const doc = open('ab|c')
  const tr = begin(doc)
  erase('a', 1, 'c', 2)(tr, letter => find(doc, letter))
  // Has to be taken before the next insertion, which would become the last step.
  const inverse = tr.lastStep!.invert(tr.lastDoc!, tr.commentStore)!
  // No letter is left to look for, so the position is worked out: the first one inside the edit
  // area.
  tr.insertNode(tr.doc.queryChildOffset('EditArea') + 1, tr.schema.nodeFromJSON(paragraph('x')))
  // The inverse already starts from the result of step 0, so it is mapped only through what came
  // after. The second section then begins at block 3 instead of 2.
  tr.step(inverse.map(tr.toMapping(1))!)
  expect(describe(tr.doc)).toBe('xab|c')
})

it('moves them when a text that begins with a table gets a paragraph above it', () => {
  const doc = open('T|b')
  const { version } = doc.schema
  expect(describe(doc)).toBe('_|b')
  // The block put on top moves the border from index 1 to 2.
  expect(describe(new DocumentPrependBasicBlockStep(version).applyMigration(doc))).toBe('__|b')
})
