/*
 * Checks that a view can go on from the beginning of a document to a longer reading of it. Most
 * tests open a short document, set a state read from the whole one, and let the next tick draw it
 * progressively. Where the known beginning is handed to `read`, its JSON and its node go together.
 * The usual measure is that the resulting HTML equals that of the whole document opened afresh;
 * other checks look at which elements survived, how many pages there were meanwhile, and where the
 * view scrolled.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import { exampleDocument } from '#office/schema/testing/example-document.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { KnownDocument } from './doc-engine.ts'
import { readDocument } from './document-entry.ts'
import { openText } from './testing/open-text.ts'

/**
 * The look of the one list, `a`, that the paragraphs name in `listId`.
 */
const withNumbers = (text: string) => ({
  a: { type: 'ol', configs: [{ start: 1, format: 'decimal', text }] },
})

const paragraph = (text: string, attrs = {}): NodeJson => ({
  type: 'paragraph',
  attrs,
  content: [{ type: 'text', text }],
})

/** Its ids are others whenever a file is read. */
const shape = (id: string): NodeJson => ({
  type: 'shape',
  attrs: { id, config: { type: 'rect', width: 50, height: 20, alignment: 'break', order: 0 } },
  content: [{ type: 'text_box', content: [{ type: 'paragraph' }] }],
})

function documentOf(
  blocks: readonly NodeJson[],
  header: string,
  id: string,
  listMap = withNumbers('%1.'),
): NodeJson {
  const parts: Record<string, Partial<NodeJson>> = {
    invisible: { content: [shape(id)] },
    edit_area: { attrs: { listMap }, content: [...blocks] },
  }
  // The merge is shallow: `attrs` and `content` given above replace those of the example's part as
  // a whole.
  const content = exampleDocument.content!.map(part => ({ ...part, ...parts[part.type] }))
  // Only the first 'Draft' is replaced. The way through a string also gives each document objects
  // of its own, even where the tests use one row or paragraph several times.
  return JSON.parse(JSON.stringify({ ...exampleDocument, content }).replace('Draft', header))
}

/**
 * The reader works in steps and hands over the document as its return value, which a `for...of`
 * loop would drop.
 */
function read(json: NodeJson, top?: KnownDocument): RootNode {
  const steps = readDocument(json, top)
  let step = steps.next()
  while (!step.done) step = steps.next()
  return step.value as RootNode
}

async function open(doc: RootNode): Promise<EditorView> {
  const view = openText({ doc })
  await view.nextTick()
  return view
}

/** Without the names that elements get by chance. */
const htmlOf = (view: EditorView) =>
  view.content.innerHTML.replace(/(orlitable|orligraph|data-image-loader-task)="\w+"/g, '')

const itemsOf = (view: EditorView) =>
  [...view.content.querySelectorAll('.orli-o-doc-pm-paragraph')].filter(({ textContent }) =>
    textContent.includes('Item'),
  )

// The last number says how many of the paragraphs shown first are replaced. Of the 80, a new text
// at index 10 concerns one. A new number format concerns the 40 with odd indexes, which are the
// list's items.
it.each([
  ['leaves its first pages as they are', 'Draft', 'Item 10', '%1.', 0],
  ['brings its first pages up to date', 'Final', 'Other', '%1.', 1],
  ['has a list look as its later items want it', 'Draft', 'Item 10', '(%1)', 40],
])('goes on with a document, and %s', async (_, header, text, numbers, changed) => {
  const blocks = Array.from({ length: 300 }, (_value, index) =>
    paragraph(`Item ${index}`, index % 2 ? { listId: 'a', listLevel: 0 } : {}),
  )
  const row = { type: 'table_row', content: [{ type: 'table_cell', content: [paragraph('a')] }] }
  // Lies beyond the first 80 blocks, so only the whole document has this table.
  blocks[200] = { type: 'table', attrs: { colwidth: [100] }, content: Array(40).fill(row) }
  const json = documentOf(blocks.slice(0, 80), 'Draft', 'one')
  const node = read(json)
  const view = await open(node)
  // Taken before the new state is set, as the test asks later whether these very elements are
  // still in the page.
  const shown = itemsOf(view)

  // Has an even index and so is no list item. With the text 'Item 10' the block is the same as
  // before.
  blocks[10] = paragraph(text)
  const wholeJson = documentOf(blocks, header, 'two', withNumbers(numbers))
  view.setState(read(wholeJson, { json, node }))
  view.ensureOperation().progressiveFlush = true
  await view.nextTick()

  // An element that was drawn anew leaves its predecessor disconnected.
  expect(shown.filter(element => !element.isConnected)).toHaveLength(changed)
  expect(htmlOf(view)).toBe(htmlOf(await open(read(wholeJson))))
})

it('goes on with a table, whose pages stay there meanwhile', async () => {
  const row = (text: string) => ({
    type: 'table_row',
    content: [{ type: 'table_cell', content: [paragraph(text)] }],
  })
  const rows = Array.from({ length: 600 }, (_, index) => row(`Row ${index}`))
  const table = (count: number) => ({
    type: 'table',
    attrs: { colgroup: [{ width: 100 }] },
    content: rows.slice(0, count),
  })
  const json = documentOf([paragraph('Above'), table(150), paragraph('Below')], 'Draft', 'one')
  const node = read(json)
  const view = await open(node)
  const countPages = () => view.content.querySelectorAll('.orli-o-doc-pm-page').length
  const before = countPages()
  // Makes sure that the short table already spans several pages, as otherwise the test would show
  // nothing.
  expect(before).toBeGreaterThan(2)

  const wholeJson = documentOf([paragraph('Above'), table(600), paragraph('Below')], 'Draft', 'one')
  view.setState(read(wholeJson, { json, node }))
  const counts: number[] = []
  // Records the number of pages at each step of the drawing, not just at its end.
  view.addEventListener('drawProgressive', () => counts.push(countPages()))
  view.ensureOperation().progressiveFlush = true
  await view.nextTick()
  // More than one count shows that the drawing really went in steps; the first shows that the
  // pages from before weren't taken away in the meantime.
  expect(counts.length).toBeGreaterThan(1)
  expect(counts[0]).toBeGreaterThanOrEqual(before)
  expect(htmlOf(view)).toBe(htmlOf(await open(read(wholeJson))))
})

it.each(['%1.', '(%1)'])(
  'counts the items of its lists anew, also in tables: %s',
  async numbers => {
    const item = paragraph('Item', { listId: 'a', listLevel: 0 })
    const row = { type: 'table_row', content: [{ type: 'table_cell', content: [item] }] }
    const table = { type: 'table', attrs: { colwidth: [100] }, content: [row, row] }
    const json = documentOf([item, item, table, item, table], 'Draft', 'one')
    const node = read(json)
    const view = await open(node)

    // The second item becomes plain text, so later numbers fall by one: the first table's items go
    // from 3 and 4 to 2 and 3, although the table itself is unchanged.
    const blocks = [item, paragraph('None'), table, item, table, item]
    const wholeJson = documentOf(blocks, 'Draft', 'one', withNumbers(numbers))
    view.setState(read(wholeJson, { json, node }))
    view.ensureOperation().progressiveFlush = true
    await view.nextTick()
    expect(htmlOf(view)).toBe(htmlOf(await open(read(wholeJson))))
  },
)

it.each([
  ['goes where a link leads as soon as that is there', undefined, ['Later']],
  ['stays where the reader went by wheel after a link that led nowhere yet', 'wheel', []],
  ['stays where the reader went by key after a link that led nowhere yet', 'keydown', []],
])('%s', async (_, goesElsewhere, expected) => {
  const link = { type: 'text', text: 'See later', marks: [{ _: 'link', href: '#later' }] }
  const blocks = Array.from({ length: 60 }, (_value, index) => paragraph(`Item ${index}`))
  blocks[0] = { type: 'paragraph', content: [link] }
  // Index 50 is not among the 20 blocks opened first, so the link's target is missing when it is
  // clicked.
  blocks[50] = paragraph('Later', { headingId: 'later', headingLevel: 0 })
  const view = await open(read(documentOf(blocks.slice(0, 20), 'Draft', 'one')))
  const shown: string[] = []
  // Records the text of each element that is scrolled to. It has to be a `function`, as an arrow
  // function wouldn't get the element as `this`.
  vi.spyOn(Element.prototype, 'scrollIntoView').mockImplementation(function (this: Element) {
    shown.push(this.textContent)
  })
  // The prototype is shared with the other tests, so it is restored even if an expectation fails.
  onTestFinished(() => void vi.restoreAllMocks())

  view.content.querySelector<HTMLElement>('a[href="#later"]')!.click()
  // Not on the pages themselves, which may leave much of the view free
  if (goesElsewhere) document.body.dispatchEvent(new Event(goesElsewhere, { bubbles: true }))
  view.setState(read(documentOf(blocks, 'Draft', 'one')))
  view.ensureOperation().progressiveFlush = true
  await view.nextTick()
  expect(shown).toEqual(expected)
})

it('has an empty line below the end of a page only while nothing follows', async () => {
  // Fills the page so far that the empty paragraph after it has room only below the page's end.
  const high = paragraph('a', { paddingTop: 905, paddingBottom: 0 })
  const documentWith = (...blocks: NodeJson[]): NodeJson => {
    const json = documentJson([high, ...blocks])
    const area = json.content!.find(({ type }) => type === 'edit_area')!
    const spaced = { ...area, attrs: { ...area.attrs, spaceEndsWithPage: true } }
    return { ...json, content: json.content!.map(part => (part === area ? spaced : part)) }
  }
  const json = documentWith({ type: 'paragraph' })
  const node = read(json)
  const view = await open(node)
  const blocksOnPages = () =>
    [...view.content.querySelectorAll('.orli-o-doc-pm-page-content-container')].map(
      page => page.childElementCount,
    )
  expect(blocksOnPages()).toEqual([2])
  view.setState(read(documentWith({ type: 'paragraph' }, paragraph('b')), { json, node }))
  await view.nextTick()
  // With 'b' after it, the empty paragraph is no longer the end of the text and moves to the
  // second page.
  expect(blocksOnPages()).toEqual([1, 2])
})
