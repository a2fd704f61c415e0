/*
 * Lays out small documents in a real view and compares the text that ends up on each page with the
 * pages their notes ask for. Helpers build the body as JSON, from blocks of known height up to
 * tables with a note written into one cell, and the result is loaded, drawn and read back page by
 * page. Heights are chosen against a page with room for 930 px of text, so the expected strings
 * follow from sums. Pages are also filled again, extended or drawn in slices, as the ends must not
 * depend on how the text got there.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { documentJson, loadDocument } from '#office/schema/testing/document-of.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { openView } from '#office/view/testing/test-view.ts'
import { readDocument } from '../../viewer/document-entry.ts'
import { pagePlugins, paginatorOf, paragraph, table, textsOf } from '../testing/paginated-view.ts'

/** 100 px high. Nine fit on a page, and the tenth but for the space below it. */
const block = (text: string, ...pageStarts: readonly number[]) =>
  paragraph(text, { paddingBottom: 80, ...(pageStarts.length > 0 && { pageStarts }) })
/**
 * One block for each letter, so a page's text shows at once which blocks stand on it.
 */
const blocks = (text: string) => [...text].map(letter => block(letter))

/**
 * A line without padding is 20 px high, so 46 of them (920 px) fill a page.
 */
const rows = (text: string, count: number) => Array(count).fill(paragraph(text))
const emptyLines = Array(3).fill(paragraph('', { paddingBottom: 30 }))

/**
 * The spread keeps the paragraph's attributes; only its content is replaced, as the text needs a
 * mark.
 */
const link = (text: string): NodeJson => ({
  ...paragraph(text),
  content: [{ type: 'text', text, marks: [{ _: 'link', href: 'https://example.org/' }] }],
})

/**
 * The semicolon keeps numbers apart once a page's lines are joined: `1;2;` can't be taken for
 * `12;`.
 */
const lines = (count: number) => Array.from({ length: count }, (_, index) => `${index};`)

/** Ten rows, of which the one begins a page. */
const notedRows = (noted: string, height = 100): NodeJson => {
  const { content, ...rest } = table(
    [...'abcdefghij'].map(text => [text, '']),
    height,
  )
  // The note is put in by replacing text in the JSON. That needs a paragraph with empty
  // attributes, written right before its content; otherwise nothing matches and the table stays
  // without a note. Only the first match is replaced, so the text has to be unique in the table.
  const json = JSON.stringify(content)
  const before = `"attrs":{},"content":[{"type":"text","text":"${noted}"`
  return {
    ...rest,
    content: JSON.parse(json.replace(before, before.replace('{}', '{"pageStarts":[0]}'))),
  }
}

/**
 * `start` is an offset in the cell's text: 8 in `one-two-three` lies behind `one-two-`.
 */
const notedCell = (text: string, start: number): NodeJson => {
  const json = JSON.stringify(table([[text]], 1))
  const before = `"attrs":{},"content":[{"type":"text","text":"${text}"`
  return JSON.parse(json.replace(before, before.replace('{}', `{"pageStarts":[${start}]}`)))
}

/**
 * Puts a whole paragraph into a table's only cell, so that its own attributes, such as padding or
 * notes, are kept. `height` is that of the row.
 */
function inCell(text: NodeJson, height = 1): NodeJson {
  const empty = table([['']], height)
  const row = empty.content![0]!
  const cell = row.content![0]!
  return { ...empty, content: [{ ...row, content: [{ ...cell, content: [text] }] }] }
}

function jsonFromWord(body: readonly NodeJson[]): NodeJson {
  const { content, ...rest } = documentJson(body)
  const attrs = { spaceEndsWithPage: true, linesTogether: 2 }
  // These attributes take the place of any the edit area had; they aren't merged with them.
  const parts = content!.map(part => (part.type === 'edit_area' ? { ...part, attrs } : part))
  return { ...rest, content: parts }
}

const asFromWord = (body: readonly NodeJson[]): RootNode => loadDocument(jsonFromWord(body))

/**
 * Fills pages again from the given one without any change to the document, so a different result
 * can only come from the pagination itself.
 */
function fillAgain(view: EditorView, page: number): void {
  const context = paginatorOf(view).createPaginateContext(view.doc)
  context.addDirtyPages(page)
  paginatorOf(view).getPaginator().paginate(context)
}

// Each case has a name, the body and the text expected on each page. Capital letters mostly mark
// the block that is noted or matters. In the first case, `I` would still fit at 800 px, so only
// its note moves it. With `L` noted, the letters of `k` end at 1020 px, 90 too low, but the ten
// gaps of 80 px above may lose up to half, 400 px in all. In `one-two-three`, 8 of 13 letters
// precede the note, more than the fifth that a line needs to end there.
it.each<[string, readonly NodeJson[], readonly string[]]>([
  [
    'before a paragraph',
    [...blocks('abcdefgh'), block('I', 0), ...blocks('jkl')],
    ['abcdefgh', 'Ijkl'],
  ],
  [
    'before a heading, where it is noted below that',
    [
      ...blocks('abcdefg'),
      paragraph('H', { paddingBottom: 80, keepWithNext: true }),
      block('i', 0),
    ],
    ['abcdefg', 'Hi'],
  ],
  [
    'a little later than it is full',
    [...blocks('abcdefghij'), block('k'), block('L', 0)],
    ['abcdefghijk', 'L'],
  ],
  [
    'within a paragraph, though few of its lines are left',
    [block(lines(46).join('\n'), lines(40).join('\n').length + 1)],
    [lines(40).join(''), lines(46).slice(40).join('')],
  ],
  [
    'within a line',
    [...blocks('abcdefgh'), block('one-two-three', 8), block('z')],
    ['abcdefghone-two-', 'threez'],
  ],
  ['before a row of a table', [notedRows('i')], ['abcdefgh', 'ij']],
  [
    'below a row whose text alone has room',
    // The page's text has 930 px.
    [notedRows('j', 105)],
    ['abcdefghi', 'j'],
  ],
  [
    'within a line of a cell',
    [...blocks('abcdefgh'), notedCell('one-two-three', 8), block('z')],
    ['abcdefghone-two-', 'threez'],
  ],
  [
    'below the first line of a cell, though its row is to be higher than that',
    [...blocks('abcdefgh'), inCell(paragraph('i\nj\nk', { pageStarts: [2] }), 30)],
    ['abcdefghi', 'jk'],
  ],
  [
    'within the text of a cell, whatever space is below that',
    [inCell(block(lines(46).join('\n'), lines(40).join('\n').length + 1))],
    [lines(40).join(''), lines(46).slice(40).join('')],
  ],
  [
    'above its footnotes',
    [
      paragraph('a', { paddingBottom: 80, footnotes: [{ at: 1, id: '1' }] }),
      paragraph(lines(15).join('\n'), { footnote: '1' }),
      ...blocks('bcde'),
      block('F', 0),
    ],
    ['abcde', 'F'],
  ],
  [
    'though empty lines have to come closer for it',
    [...Array.from({ length: 24 }, () => [paragraph('a'), paragraph('')]).flat(), block('B', 0)],
    ['a'.repeat(24), 'B'],
  ],
  [
    'with empty lines over its end',
    [...rows('a', 46), ...emptyLines, paragraph('B', { pageStarts: [0] }), ...rows('c', 45)],
    ['a'.repeat(46), `B${'c'.repeat(45)}`],
  ],
  [
    'at a break, though the text above it is a little too high',
    [...blocks('abcdefghijk'), { type: 'page_break' }, block('L', 0)],
    ['abcdefghijk', 'L'],
  ],
  [
    'above a break where links may have begun a page',
    [...blocks('abcdefghij'), link('k'), link('l'), { type: 'page_break' }, block('M', 0)],
    ['abcdefghij', 'kl', 'M'],
  ],
  [
    'above two blocks before a break, which may have had a page of their own',
    [...rows('a', 48), { type: 'page_break' }, block('B', 0)],
    ['a'.repeat(46), 'aa', 'B'],
  ],
  [
    'nowhere near a break that no noted page follows',
    [...blocks('abcdefghijk'), { type: 'page_break' }, block('l')],
    ['abcdefghij', 'k', 'l'],
  ],
  [
    'at the end of the text, though that is a little too high',
    [...blocks('abcdefgh'), block('I', 0), ...blocks('jklmnopqrs')],
    ['abcdefgh', 'Ijklmnopqrs'],
  ],
  [
    'not below a heading and an empty line, where the text that follows them began no page',
    [
      ...blocks('abcdefgh'),
      paragraph('H', { paddingBottom: 80, keepWithNext: true }),
      ...[
        paragraph(''),
        block('i'),
        { type: 'page_break' },
        ...blocks('jklmnopqrs'),
        block('T', 0),
      ],
    ],
    ['abcdefgh', 'Hi', 'jklmnopqrs', 'T'],
  ],
  [
    'below such a heading behind the last note, where later pages may have come since',
    [
      ...[...blocks('abcdefgh'), block('I', 0), ...blocks('jklmnop')],
      paragraph('H', { paddingBottom: 80, keepWithNext: true }),
      ...[paragraph(''), ...blocks('qrstuvw')],
    ],
    ['abcdefgh', 'IjklmnopH', 'qrstuvw'],
  ],
  [
    'nowhere near an old note',
    [...blocks('abc'), block('D', 0), ...blocks('efghijkl')],
    ['abcDefghij', 'kl'],
  ],
])('ends a page where its author saw it end: %s', (_case, body, pages) => {
  const view = openView({ doc: asFromWord(body), plugins: pagePlugins })
  view.flush()
  expect(textsOf(view)).toEqual(pages)
  // Filling a page again forgets the line ends noted on it and on later ones, so they have to be
  // found anew and come out the same.
  fillAgain(view, 1)
  expect(textsOf(view)).toEqual(pages)
})

it('ends it at the same line when it is filled again, though the last line of the text is higher', () => {
  // No page is noted here. The lines are so high that the text needs more than one page, and the
  // larger letters make the last line higher still.
  const { content = [], ...rest } = paragraph(lines(40).join('\n'), { lineHeight: 2.5 })
  const large = { type: 'text', text: 'end', marks: [{ _: 'font_size', value: 30 }] }
  const view = openView({
    doc: asFromWord([{ ...rest, content: [...content, { type: 'hard_break' }, large] }]),
    plugins: pagePlugins,
  })
  view.flush()
  // The first layout is the measure: it matters that the line stays the same, not which one it is.
  const pages = textsOf(view)
  fillAgain(view, 0)
  expect(textsOf(view)).toEqual(pages)
})

it('has the end of the text on its page only while nothing follows', () => {
  const text = [...blocks('abcdefgh'), block('I', 0), ...blocks('jklmnopqrstuvwxyz')]
  // The first 19 blocks end with `s`. From `I` on there are eleven, whose letters reach down to
  // 1020 px: they share a page only because the text ends there.
  const json = jsonFromWord(text.slice(0, 19))
  const doc = loadDocument(json)
  const view = openView({ doc, plugins: pagePlugins })
  view.flush()
  expect(textsOf(view)).toEqual(['abcdefgh', 'Ijklmnopqrs'])
  // Reads the longer text on the basis of the shorter one. The steps in between are passed over;
  // the view gets the value that the generator returns at its end.
  const steps = readDocument(jsonFromWord(text), { json, node: doc })
  let step = steps.next()
  while (!step.done) step = steps.next()
  view.setState(step.value)
  // Has to be set before the loop, which then draws slice by slice until no operation is left and
  // nothing is being flushed.
  view.ensureOperation().progressiveFlush = true
  while (view.hasOperation() || view.isFlushing()) view.flushProgressive()
  expect(textsOf(view)).toEqual(['abcdefgh', 'Ijklmnopqr', 'stuvwxyz'])
  // Its blocks are no closer together than others.
  const lines = [...view.content.querySelectorAll('.orli-o-doc-pm-line')]
  // Looks for a line with exactly this text, which works because each letter has a block of its
  // own.
  const topOf = (text: string) =>
    lines.find(({ textContent }) => textContent === text)!.getBoundingClientRect().top
  // `r` is the ninth block below `I`, so 9 × 100 px. If the gaps were still narrowed to make room
  // for `s`, it would be less.
  expect(topOf('r') - topOf('I')).toBe(900)
})

it('finds the same ends when the text is drawn in many slices', () => {
  // With 30 px a row, the 29 rows from one note to the next take 870 px, so the notes end these
  // pages before they are full.
  const rows = Array.from({ length: 90 }, (_, index) => [`${index};`, ''])
  let json = JSON.stringify(table(rows, 30))
  // Each page could hold a row or two more.
  for (const start of [26, 55, 84]) {
    // The quotes and the semicolon belong to the match, so `5;` can't be found within `55;`.
    const before = `"attrs":{},"content":[{"type":"text","text":"${start};"`
    json = json.replace(before, before.replace('{}', '{"pageStarts":[0]}'))
  }
  // Brings together notes before blocks and rows, empty lines, and breaks below text that is too
  // high. A slice may end close to each of them, where the search can't tell yet and has to wait
  // for more blocks.
  const body = [
    ...[...blocks('abcdefgh'), block('I', 0), ...blocks('j')],
    ...[paragraph('k'), JSON.parse(json), ...blocks('lmnop'), block(''), ...blocks('qrstuvw')],
    ...[block('X', 0), ...blocks('yz'), { type: 'page_break' }],
    ...[block('A', 0), ...blocks('bcdefghijk'), { type: 'page_break' }, block('L', 0)],
    ...[...blocks('mnopqrs'), block(''), notedRows('h'), { type: 'page_break' }],
    ...[block('B', 0), ...blocks('cdefghijkl')],
  ]
  // Drawn in one go, this view sets the pages that all sliced ones have to match.
  const whole = openView({ doc: asFromWord(body), plugins: pagePlugins })
  whole.flush()
  // Different sizes let the slices end at different blocks. The size is also the message of the
  // assertion, so a failure names it.
  for (const value of [3, 5, 8, 13, 21, 34]) {
    const plugins = pagePlugins.map(spec =>
      spec.getName() === 'draw'
        ? spec.config({ progressiveStopThreshold: { preset: 'size', value } })
        : spec,
    )
    const view = openView({ doc: asFromWord(body), plugins })
    view.ensureOperation().progressiveFlush = true
    while (view.hasOperation() || view.isFlushing()) view.flushProgressive()
    expect(textsOf(view), `${value}`).toEqual(textsOf(whole))
  }
})

it('ends it above a drawing that would lie on the footer, if a page began there', () => {
  const pagesWith = (text: NodeJson, obstacle?: object) => {
    const place = { alignment: 'over', left: 0, top: 0, width: 300, height: 700 }
    const config = { type: 'rect', ...place, obstacle }
    const drawing = { type: 'shape', attrs: { config }, content: [{ type: 'text_box' }] }
    // The drawing stands in the paragraph itself, ahead of its text, and so moves to the next page
    // with it.
    const withDrawing = { ...text, content: [drawing, ...text.content!] }
    const { content, ...rest } = documentJson([...blocks('abc'), withDrawing, ...blocks('e')])
    // Gives the footers some text and has them shown, so that there is something for the drawing
    // to lie on.
    const parts = content!.map(part => {
      if (part.type !== 'page_decorate') return part
      const footers = part.content!.map(each =>
        each.type === 'footer' ? { ...each, content: [paragraph('footer')] } : each,
      )
      return { ...part, attrs: { 'place-show': true }, content: footers }
    })
    const view = openView({ doc: loadDocument({ ...rest, content: parts }), plugins: pagePlugins })
    view.flush()
    return textsOf(view)
  }
  // The same rectangle as the drawing's own. `d` begins at 300 px, so the drawing reaches down to
  // 1000 px, past the page's 930.
  const beside = { left: 0, right: 300, top: 0, bottom: 700 }
  // Without a note the paragraph stays, as the five blocks take just 500 px. The note alone makes
  // the difference to the next line.
  expect(pagesWith(block('d'), beside)).toEqual(['abcde'])
  expect(pagesWith(block('D', 0), beside)).toEqual(['abc', 'De'])
  // Text may pass this one.
  expect(pagesWith(block('D', 0))).toEqual(['abc', 'De'])
})
