/*
 * Opens small documents in a paginated view and compares, page by page, which lines stand in the
 * text and which at the foot. Every line carries a numbered label such as `a5;`, so a page can be
 * summed up by its first and last labels. The two tables of cases give the expected pages, and
 * their tests fill one page again to see that nothing moves. The last test joins the first table
 * into one document and compares drawing in slices with drawing at once.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson, documentOf, loadDocument } from '#office/schema/testing/document-of.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { openView } from '#office/view/testing/test-view.ts'
import { openPages, pagePlugins, paginatorOf, paragraph, table } from '../testing/paginated-view.ts'

/** Each line is 20 px high, and the text of a page 930 px. */
const lines = (text: string, count: number) =>
  Array.from({ length: count }, (_, index) => `${text}${index};`).join('\n')

/** A paragraph that refers to a footnote in its line at `line`. */
const referring = (text: string, count: number, line: number, id = '1'): NodeJson => {
  const before = line === 0 ? '' : `${lines(text, line)}\n`
  return paragraph(lines(text, count), { footnotes: [{ at: before.length, id }] })
}

const spaced = (json: NodeJson): NodeJson => ({
  ...json,
  attrs: { ...json.attrs, paddingBottom: 24 },
})

const note = (text: string, count: number, id = '1') =>
  paragraph(lines(text, count), { footnote: id })

/** A row for each letter, five of which fill a page. These refer to the footnotes 1, 2 and so on. */
function rowsReferringFrom(letters: string, referring: string): NodeJson {
  const rows = table(
    [...letters].map(letter => [`${letter};`]),
    170,
  )
  // Works on the JSON as a string, as the paragraphs lie deep in the cells. Ids follow the order
  // of `referring`: with `an`, row a gets 1 and row n gets 2.
  return [...referring].reduce((json, letter, index) => {
    const text = `"content":[{"type":"text","text":"${letter};"`
    // Offset 2 is the end of a text like `a;`. It still counts as in that line, as the last line
    // of a paragraph has no upper bound.
    const footnotes = `"footnotes":[{"at":2,"id":"${index + 1}"}]`
    return JSON.parse(
      JSON.stringify(json).replace(`"attrs":{},${text}`, `"attrs":{${footnotes}},${text}`),
    )
  }, rows)
}

function rowOf(text: NodeJson): NodeJson {
  // One cell with an empty paragraph, whose JSON is then swapped for that of the given text.
  const row = JSON.stringify(table([['']], 0))
  return JSON.parse(row.replace(JSON.stringify(paragraph()), JSON.stringify(text)))
}

/** By page, the first and the last line of the text and of its foot. */
function pagesOf({ content }: EditorView): string[] {
  const endsOf = (element: Element | null) => {
    // Each label ends with a semicolon, so the split leaves one empty part at the end, which is
    // dropped.
    const parts = element?.textContent.split(';').slice(0, -1) ?? []
    return parts.length > 0 ? `${parts[0]}-${parts.at(-1)}` : ''
  }
  return [...content.querySelectorAll('.orli-o-doc-pm-page')].map(page => {
    const text = page.querySelector('.orli-o-doc-pm-page-content-container')
    const foot = page.querySelector('.orli-o-doc-pm-page-footnotes')
    return `${endsOf(text)} ${endsOf(foot)}`.trim()
  })
}

/**
 * In the first case the notes take 10 × 20 + 18 = 218 px. The 712 px left hold 35 lines: 30 of a
 * and 5 of b. In the last case, page two has 930 - 798 - 60 = 72 px left, too little for the
 * heading and the three lines kept together (80 px), so the heading leaves and takes its footnote
 * along.
 */
const cases: readonly [name: string, body: readonly NodeJson[], pages: readonly string[]][] = [
  [
    'at the foot of the page that refers to it',
    [referring('a', 30, 5), note('n', 10), paragraph(lines('b', 20))],
    ['a0-b4 n0-n9', 'b5-b19'],
  ],
  [
    'on the next page with the line that refers to it, if it has no room below that',
    [paragraph(lines('a', 40)), referring('b', 10, 5), note('n', 1)],
    ['a0-b4', 'b5-b9 n0-n0'],
  ],
  [
    'from page to page, where it is long',
    [referring('a', 20, 9), note('n', 80), paragraph(lines('b', 40))],
    ['a0-a9 n0-n34', 'a10-a15 n35-n73', 'a16-b34 n74-n79', 'b35-b39'],
  ],
  [
    'also below the end of the text',
    [referring('a', 10, 9), note('n', 50)],
    ['a0-a9 n0-n34', 'n35-n49'],
  ],
  [
    'below the row of a table that refers to it',
    [rowsReferringFrom('abcdef', 'd'), note('n', 9)],
    ['a-d n0-n8', 'e-f'],
  ],
  [
    'on each page of a table that refers to one, also where pages between them have none',
    [rowsReferringFrom('abcdefghijklmnopqrstuvwxyz', 'an'), note('n', 1), note('m', 1, '2')],
    ['a-e n0-n0', 'f-j', 'k-o m0-m0', 'p-t', 'u-y', 'z-z'],
  ],
  [
    'below the line that refers to it, where a row goes on on the next page',
    [rowOf(referring('a', 60, 30)), note('n', 9)],
    ['a0-a35 n0-n8', 'a36-a59'],
  ],
  [
    'whole, where a heading that refers to the next one leaves the page',
    [
      referring('a', 10, 9),
      note('n', 80),
      paragraph(lines('b', 3)),
      paragraph('h0;', { keepWithNext: true, footnotes: [{ at: 2, id: '2' }] }),
      note('m', 1, '2'),
      paragraph(lines('c', 3), { linesTogether: 3 }),
    ],
    ['a0-a9 n0-n34', 'b0-b2 n35-n73', 'h0-c2 n74-m0'],
  ],
]

it.each(cases)('shows a footnote %s', (_name, body, pages) => {
  const view = openPages(...body)
  view.flush()
  expect(pagesOf(view)).toEqual(pages)
  const context = paginatorOf(view).createPaginateContext(view.doc)
  // The index of the last page. Filling it again has to begin with the same rest of a footnote
  // from the page before, or the foot would change.
  context.addDirtyPages(pages.length - 1)
  paginatorOf(view).getPaginator().paginate(context)
  expect(pagesOf(view)).toEqual(pages)
})

/**
 * The 24 px below a paragraph may be covered by footnotes. In the first case, 43 lines (860 px)
 * and the foot (58 px) make 918 of 930 px, which fits only because the foot reaches 12 px into
 * that space. In a row the space counts in full: 46 px are left, enough for the separator and one
 * line.
 */
const spacedCases: typeof cases = [
  [
    'in the space below a paragraph that goes on on the next one',
    [spaced(referring('a', 60, 0)), note('n', 2)],
    ['a0-a42 n0-n1', 'a43-a59'],
  ],
  [
    'in the space below a paragraph that is whole',
    [spaced(referring('a', 43, 0)), note('n', 2), paragraph(lines('b', 5))],
    ['a0-a42 n0-n1', 'b0-b4'],
  ],
  [
    'in that space as far as they fit, and on the next page',
    [paragraph(lines('b', 38)), spaced(referring('a', 5, 4)), note('n', 9), paragraph('c0;')],
    ['b0-a4 n0-n1', 'c0-c0 n2-n8'],
  ],
  [
    'below the frame of a row, which stands below that space',
    [rowOf(spaced(referring('a', 60, 0))), note('n', 2)],
    ['a0-a42 n0-n0', 'a43-a59 n1-n1'],
  ],
]

it.each(spacedCases)('ends a page with footnotes %s', (_name, body, pages) => {
  const json = documentJson(body)
  // Only the edit area gets the attribute, in place of the attributes it had; other parts of the
  // document stay as they are.
  const content = json.content!.map(part =>
    part.type === 'edit_area' ? { ...part, attrs: { spaceEndsWithPage: true } } : part,
  )
  const view = openView({ doc: loadDocument({ ...json, content }), plugins: pagePlugins })
  view.flush()
  expect(pagesOf(view)).toEqual(pages)
  const context = paginatorOf(view).createPaginateContext(view.doc)
  // The first page is the one that ends in the free space, and in the third case also the one
  // whose footnote goes on.
  context.addDirtyPages(0)
  paginatorOf(view).getPaginator().paginate(context)
  expect(pagesOf(view)).toEqual(pages)
})

it('places the same ones when the text is drawn in many slices', () => {
  // The page breaks keep the cases from sharing a page. Ids recur from case to case, which works
  // because notes are kept by the node that refers to them.
  const body = cases.flatMap(([, blocks]) => [...blocks, { type: 'page_break' }])
  const whole = openPages(...body)
  whole.flush()
  for (const value of [1, 2, 5]) {
    const plugins = pagePlugins.map(spec =>
      spec.getName() === 'draw'
        ? spec.config({ progressiveStopThreshold: { preset: 'size', value } })
        : spec,
    )
    const view = openView({ doc: documentOf(...body), plugins })
    // Set before the first flush, so that the loop below draws this operation in slices until
    // nothing is pending.
    view.ensureOperation().progressiveFlush = true
    while (view.hasOperation() || view.isFlushing()) view.flushProgressive()
    // The threshold is the message, to tell which of the three runs failed.
    expect(pagesOf(view), `${value}`).toEqual(pagesOf(whole))
  }
})
