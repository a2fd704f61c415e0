/*
 * Checks the pagination as a whole: documents are built from JSON, opened in a real view with the
 * page plugins and flushed, and then the text, lines, sizes or offsets of the pages that came out
 * are compared. Expected pages follow from arithmetic on a text area of 930.52 px, with lines of
 * 20 px and mostly blocks of 100 px. Several tests then change the document or fill a page a
 * second time, as the result must not depend on how it was reached. Since sizes are read from laid
 * out elements, the tests need a browser's layout.
 */
import { describe, expect, it } from 'vitest'
import { ReplaceStep } from '#office/editing/steps/replace-step.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { documentJson, loadDocument } from '#office/schema/testing/document-of.ts'
import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { allSegments } from '#office/view/core/pm-element/segments.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { openView, replaceText } from '#office/view/testing/test-view.ts'
import {
  openPages,
  pagePlugins,
  paginatorOf,
  paragraph,
  table,
  textsOf,
} from './testing/paginated-view.ts'

/** A paragraph of one line, 100 px high. Nine fit on a page of 930.52 px. */
const block = (text: string | number) => paragraph(String(text), { paddingBottom: 80 })
/**
 * Each block shows its own index, so the joined text of a page tells which blocks are on it:
 * "1819" stands for blocks 18 and 19.
 */
const blocks = (count: number) => Array.from({ length: count }, (_, index) => block(index))

function openDocument(
  body: readonly NodeJson[],
  parts: Readonly<Record<string, Partial<NodeJson>>> = {},
): EditorView {
  const json = documentJson(body)
  // A part is laid over the document's child of the same type, one level deep: its `attrs` or
  // `content` replace the child's as a whole, and what the part leaves out stays.
  const content = json.content!.map(child => ({ ...child, ...parts[child.type] }))
  const view = openView({ doc: loadDocument({ ...json, content }), plugins: pagePlugins })
  view.flush()
  return view
}

it('spreads blocks over pages and tells of them', () => {
  const view = openPages(...blocks(20))
  const log: unknown[] = []
  view.addEventListener('pageCountChange', (...counts) => log.push(counts))
  view.addEventListener('paginate', pages => log.push(pages))
  view.flush()
  expect(textsOf(view)).toEqual(['012345678', '91011121314151617', '1819'])
  // The count comes before the pages, and the new number before the old one. Nothing was drawn
  // when the listeners were added, so the old one is 0 and all three pages are told.
  expect(log).toEqual([
    [3, 0],
    [0, 1, 2],
  ])
  const { doc } = view
  // The positions kept are those inside the area: 1 steps over its opening, and the end stops 1
  // before its closing. Blocks 0 and 1 are equally large, so twice the first one's size leads
  // behind both.
  const area = doc.query('/edit_area', true)!
  // All but the first two blocks go.
  const start = area.offset + 1 + 2 * area.node.firstChild!.nodeSize
  replaceText(view, start, area.offset + area.node.nodeSize - 1, '')
  view.flush()
  expect(textsOf(view)).toEqual(['01'])
  // The last entry is that of the pages, so the change from three pages to one is the one before
  // it.
  expect(log.at(-2)).toEqual([1, 3])
})

it('ends a page at a page break, and takes nothing back over it', () => {
  const view = openPages(block('a'), { type: 'page_break' }, block('b'), block('c'))
  view.flush()
  expect(textsOf(view)).toEqual(['a', 'bc'])
  const paginator = paginatorOf(view)
  const context = paginator.createPaginateContext(view.doc)
  // Just the second page is filled again. The first has 830 px free, enough for both blocks, so
  // they would go back there if the break didn't hold.
  context.addDirtyPages(1)
  paginator.getPaginator().paginate(context)
  expect(textsOf(view)).toEqual(['a', 'bc'])
})

describe('where spaces end with the page', () => {
  const edit_area = { attrs: { spaceEndsWithPage: true } }
  const lines = (count: number, attrs: AttrValues) =>
    paragraph(Array.from({ length: count }, (_, index) => `${index};`).join('\n'), attrs)
  const spaced = { height: 47, baseline: 30 }
  /** A line each, and `space` px below it. */
  const rows = (count: number, space: number) => {
    // The space goes to every node whose attrs are empty in the JSON. A node that has attrs
    // already doesn't match the text and stays as it is.
    const { content, ...rest } = table(Array(count).fill(['r']), 0)
    const spaced = JSON.stringify(content).replaceAll(
      '"attrs":{}',
      `"attrs":{"paddingBottom":${space}}`,
    )
    return { ...rest, content: JSON.parse(spaced) as NodeJson[] }
  }

  // Ten blocks stand on a page in the first case: nine take 900 px, and the tenth needs just its
  // line of 20 px, as its 80 px below may be cut. Spaces above work alike on a page that merely
  // follows, with 20 + 9 × 100 = 920 px, but at the start of the document and after a break the
  // first space counts, so only nine fit. In the last two cases 20 lines are 940 px high: without
  // the last line's 12 px they fit into 930, without 8 px they still need 932.
  it.each([
    ['below the last paragraph', blocks(22), [10, 10, 2]],
    [
      'below a row of a table, but not where its frame would lie on the footer',
      [lines(45, {}), rows(1, 15), lines(45, {}), rows(2, 15), lines(42, {}), rows(1, 60)],
      [46, 46, 43, 1],
    ],
    [
      'above the first one, but for that after a page break',
      [
        ...Array.from({ length: 20 }, () => paragraph('x', { paddingTop: 80 })),
        { type: 'page_break' },
        ...Array.from({ length: 10 }, () => paragraph('x', { paddingTop: 80 })),
      ],
      [9, 10, 1, 9, 1],
    ],
    // 46 lines fit on a page.
    ['in the middle of one', [lines(90, { paddingTop: 30, paddingBottom: 500 })], [45, 45]],
    // 20 of these lines would fit with all their spacing.
    ['in its last line', [lines(38, { lineHeight: 2.5 })], [21, 17]],
    // The page's text has 930 px.
    ['that keeps its lines apart', [lines(30, { lineBox: { ...spaced, spacing: 12 } })], [20, 10]],
    ['but no more than that', [lines(30, { lineBox: { ...spaced, spacing: 8 } })], [19, 11]],
  ])('leaves out the space %s', (_case, body, counts) => {
    const view = openDocument(body, { edit_area })
    const pages = () => [...view.content.querySelectorAll('.orli-o-doc-pm-page-content-container')]
    const countLines = () =>
      pages().map(page => page.querySelectorAll('.orli-o-doc-pm-line').length)
    expect(countLines()).toEqual(counts)
    // The second page's first line has to begin right at the top margin of 96 px, so a space above
    // it is gone from the layout, too, and not just from the count.
    const top = pages()[1]!.closest('.orli-o-doc-pm-page')!.getBoundingClientRect().top
    const line = pages()[1]!.querySelector('.orli-o-doc-pm-line')!
    expect(line.getBoundingClientRect().top - top).toBeCloseTo(96, 0)
    // Filling the second page once more starts from a finished layout, in which spaces are cut
    // already. The counts must come out the same.
    const context = paginatorOf(view).createPaginateContext(view.doc)
    context.addDirtyPages(1)
    paginatorOf(view).getPaginator().paginate(context)
    expect(countLines()).toEqual(counts)
  })

  // An empty paragraph takes up a line, but shows nothing. The tests below depend on that
  // difference.
  const unseen = paragraph()

  it('has a table at the foot of its page, if nothing is seen below it there', () => {
    const atFoot = { ...table([['t']], 50), attrs: { colgroup: [{ width: 90 }], isAtFoot: true } }
    // Gives the table's distance from the top of the page's text, not of the page, so the margin
    // isn't in it.
    const topBelow = (...below: readonly NodeJson[]) => {
      const view = openDocument([block('a'), atFoot, ...below], { edit_area })
      const [page] = view.content.querySelectorAll('.orli-o-doc-pm-page-content-container')
      const edge = page!.getBoundingClientRect().top
      return Math.round(page!.querySelector('table')!.getBoundingClientRect().top - edge)
    }
    // Block "a" ends at 100 px, and there the table stays while text follows it. With only an
    // empty line below, it goes down to the end of the text area: a row of 50 px then begins at
    // about 880.
    expect(topBelow(paragraph('b'))).toBe(100)
    expect(topBelow(unseen)).toBeGreaterThan(870)
  })

  const page_break = { type: 'page_break' }
  const shaded = paragraph('', { backgroundColor: 'ff0000' })

  it.each([
    ['no page for empty lines alone that end the document', [unseen, paragraph(' ')], 1],
    ['no page for empty lines alone before a page break', [unseen, unseen, page_break, shaded], 2],
    ['a page for an empty line with a ground', [shaded], 2],
    ['a page for an empty line and what follows it', [unseen, paragraph('x')], 2],
    ['a page for empty lines that are to fill one', Array(9).fill(unseen), 2],
  ])('begins %s', (_case, rest, count) => {
    // The 46 lines take 920 of 930.52 px, so not even one more line has room, and whatever needs a
    // place of its own shows as a second page.
    expect(textsOf(openDocument([lines(46, {}), ...rest], { edit_area })).length).toBe(count)
  })
})

describe('what stands together', () => {
  // The whole area asks for two lines together; a paragraph's own `linesTogether` goes before
  // that, as the cases with 99 and 1 show.
  const edit_area = { attrs: { linesTogether: 2 } }
  const heading = (text: string) => paragraph(text, { paddingBottom: 80, keepWithNext: true })
  const lines = (count: number, attrs: AttrValues = {}) =>
    paragraph(Array.from({ length: count }, (_, index) => `${index};`).join('\n'), attrs)
  // What a page shows of a paragraph made by `lines`, as the line breaks don't appear in the text
  // of a page.
  const texts = (count: number) => Array.from({ length: count }, (_, index) => `${index};`).join('')
  const keptTable = (rows: number) => {
    const { content, ...rest } = table(Array(rows).fill(['r']), 60)
    // As each row holds on to the next one, the whole table hangs together, and its last row to
    // what comes below the table.
    const kept = JSON.stringify(content).replaceAll('"attrs":{}', '"attrs":{"keepWithNext":true}')
    return { ...rest, content: JSON.parse(kept) as NodeJson[] }
  }

  const besideEmptyCell = (text: NodeJson): NodeJson => {
    const cells = [paragraph(), text].map(inside => ({ type: 'table_cell', content: [inside] }))
    return { ...table([['', '']], 0), content: [{ type: 'table_row', content: cells }] }
  }

  /** six lines high, with another row below it */
  const highRow = (attrs: AttrValues, ofText: AttrValues = {}): NodeJson[] => {
    // The attrs are those of the high row alone, and `ofText` those of its two paragraphs. The row
    // below it is taken over from `table` without a change.
    const { content, ...rest } = table([['x'], ['r']], 0)
    const cell = { type: 'table_cell', content: [lines(3, ofText), lines(3, ofText)] }
    return [{ ...rest, content: [{ type: 'table_row', attrs, content: [cell] }, content![1]!] }]
  }
  const high = `${texts(3)}${texts(3)}r`

  /** A line for each letter. A capital has a picture beside it, 300 px high. */
  const pictures = (letters: string, attrs: AttrValues = {}): NodeJson => {
    const picture = { type: 'picture', attrs: { config: { width: 100, height: 300 } } }
    const { content, ...rest } = paragraph([...letters].join('\n'), attrs)
    // Capitals come before "a" in the order of characters, so the comparison picks them out. Nodes
    // without text get no picture.
    const isBeside = ({ text }: NodeJson) => text !== undefined && text < 'a'
    return { ...rest, content: content!.flatMap(node => (isBeside(node) ? [node, picture] : node)) }
  }

  it.each<[string, readonly NodeJson[], readonly string[]]>([
    // Nine blocks fit on a page.
    ['a heading and its text', [...blocks(8), heading('a'), block('b')], ['01234567', 'ab']],
    [
      'headings below each other, and a framed one among them',
      [...blocks(7), heading('a'), keptTable(1), block('b')],
      ['0123456', 'arb'],
    ],
    [
      'a heading beside an empty cell, and its text',
      [...blocks(8), besideEmptyCell(heading('a')), block('b')],
      ['01234567', 'ab'],
    ],
    [
      'headings that fill a page as far as it goes',
      Array(12).fill(heading('a')),
      ['aaaaaaaaa', 'aaa'],
    ],
    [
      'headings that nothing but empty lines stand above, as far as the page goes',
      [paragraph(), ...Array(12).fill(heading('a'))],
      ['aaaaaaaaa', 'aaa'],
    ],
    // 46 lines fit on a page.
    ['two lines at the end', [lines(47)], [texts(45), '45;46;']],
    ['two lines at the beginning', [lines(45), lines(9)], [texts(45), texts(9)]],
    ['three lines', [lines(44), lines(3)], [texts(44), texts(3)]],
    ['a heading and two lines', [lines(43), heading('a'), lines(9)], [texts(43), `a${texts(9)}`]],
    [
      'all lines of a paragraph',
      [lines(30), lines(20, { linesTogether: 99 })],
      [texts(30), texts(20)],
    ],
    [
      'no lines that needn’t',
      [lines(45), lines(2, { linesTogether: 1 })],
      [`${texts(45)}0;`, '1;'],
    ],
    ['no picture that fits, and text', [lines(30), pictures('Abc')], [`${texts(30)}A`, 'bc']],
    ['no two pictures', [lines(30), pictures('AB')], [`${texts(30)}A`, 'B']],
    ['a picture and the only line below it', [lines(31), pictures('Ab')], [texts(31), 'Ab']],
    [
      'all pictures of a paragraph that says so',
      [lines(30), pictures('AB', { linesTogether: 99 })],
      [texts(30), 'AB'],
    ],
    [
      'as many lines as a page holds',
      [heading('a'), lines(60, { linesTogether: 99 })],
      [`a${texts(41)}`, texts(60).slice(texts(41).length)],
    ],
    ['the rows of a table', [...blocks(5), keptTable(9)], ['01234', 'rrrrrrrrr']],
    ['a row that says so', [lines(42), ...highRow({ keep_together: true })], [texts(42), high]],
    ['a heading row', [lines(42), ...highRow({ is_heading: true })], [texts(42), high]],
    ['a row of headings', [lines(42), ...highRow({}, { keepWithNext: true })], [texts(42), high]],
    ['no other row', [lines(42), ...highRow({})], [`${texts(42)}0;1;2;`, '0;1;2;r']],
    [
      'as many rows as a page holds',
      [heading('a'), keptTable(20)],
      [`a${'r'.repeat(13)}`, 'rrrrrrr'],
    ],
  ])('is %s', (_case, body, pages) => {
    const view = openDocument(body, { edit_area })
    expect(textsOf(view)).toEqual(pages)
    // What moved to the second page has to stay there when that page alone is filled again, though
    // the first one still has the free room it left.
    const context = paginatorOf(view).createPaginateContext(view.doc)
    context.addDirtyPages(1)
    paginatorOf(view).getPaginator().paginate(context)
    expect(textsOf(view)).toEqual(pages)
  })
})

describe('the heading rows of a table', () => {
  const withHeading = (rows: readonly (readonly string[])[], attrs: AttrValues = {}) => {
    const { content, ...rest } = table(rows, 60)
    // Only the first row is a heading, while the other attrs go to all rows, the heading included.
    const marked = content!.map((row, index) => ({
      ...row,
      attrs: { ...row.attrs, ...attrs, is_heading: index === 0 },
    }))
    return { ...rest, content: marked }
  }
  const rows = (count: number) => Array<string[]>(count).fill(['row'])
  const high = '\n'.repeat(60)

  // Eight blocks leave 130 px on the first page, enough for the heading and one row of 60 px. Each
  // further page holds 15 rows, one of them the heading again, so the 40 rows are spread as 1, 14,
  // 14 and 11. In the second case the repeated heading has to hold five lines, 100 px, and 13 rows
  // of 60 px fit below it.
  it.each<[string, NodeJson, readonly (readonly [first: string, rows: number])[]]>([
    [
      'stand above its rows',
      withHeading([['head'], ...rows(40)]),
      [
        ['head', 2],
        ['head', 15],
        ['head', 15],
        ['head', 12],
      ],
    ],
    [
      'hold all text of cells that go on below them',
      withHeading([['a\nb\nc\nd\ne/2', 'head'], ['', 'row'], ...rows(20)]),
      [
        ['abcdehead', 2],
        ['abcdehead', 14],
        ['abcdehead', 8],
      ],
    ],
    [
      'stand above a row that is higher than a page',
      withHeading([['head'], [high], ['row']], { keep_together: true }),
      [
        ['head', 2],
        ['head', 3],
      ],
    ],
  ])('%s on each page', (_case, body, pages) => {
    const view = openPages(...blocks(8), body)
    view.flush()
    const segments = allSegments(view.content.querySelector('table')!.parentElement!)
    const shown = segments.map(segment => {
      const shownRows = segment.querySelectorAll('tr')
      return [shownRows[0]!.textContent, shownRows.length]
    })
    expect(shown).toEqual(pages)
    // The height that the pagination code reads for each piece must agree with the laid out one,
    // repeated heading included; otherwise what stands below would be placed wrongly.
    for (const segment of segments) {
      const { height } = segment.getBoundingClientRect()
      expect(Math.abs(height - heightOf(segment))).toBeLessThan(2.5)
    }
  })
})

it('gives the same pages when the document is drawn in many slices', () => {
  const rows = Array.from({ length: 60 }, (_, index) =>
    index % 4 ? [`${index}`, ''] : [`${index}\nx\ny\nz/3`, 'w'],
  )
  // While only its first row is there, the long cell takes all of its room in that.
  const reaching = [[`${'far\n'.repeat(90)}/40`, ''], ...Array(39).fill(['', 'row'])]
  // Blocks hang together in threes: 1 and 2 hold on to the next one and 3 doesn't, then the same
  // from 4 to 6. A slice may thus end between a heading and its text.
  const headings = blocks(40).map(({ attrs, ...rest }, index) => ({
    ...rest,
    attrs: { ...attrs, keepWithNext: index % 3 > 0 },
  }))
  const body = [
    ...[...blocks(12), table(rows, 30), ...headings, paragraph('long\n'.repeat(100))],
    ...[table(reaching, 30), paragraph('end')],
  ]
  const whole = openPages(...body)
  whole.flush()
  // Only the drawing plugin gets other options: a threshold as low as 20 makes it stop often. All
  // others are the same as for the whole drawing, so the slices are the only difference.
  const plugins = pagePlugins.map(spec =>
    spec.getName() === 'draw'
      ? spec.config({ progressiveStopThreshold: { preset: 'size', value: 20 } })
      : spec,
  )
  const view = openView({ doc: loadDocument(documentJson(body)), plugins })
  let passes = 0
  view.addEventListener('paginate', () => passes++)
  view.ensureOperation().progressiveFlush = true
  while (view.hasOperation() || view.isFlushing()) view.flushProgressive()
  // Without this the comparison would prove nothing if the document had been drawn in one go.
  expect(passes).toBeGreaterThan(5)
  expect(textsOf(view)).toEqual(textsOf(whole))
})

it('makes pages as large as the paper of their section', () => {
  // `block` counts the children of the edit area, the page break among them, so 2 is the first
  // block behind the break. Paper of 500 px less two margins of 96 leaves 308 px, which is three
  // blocks.
  const sections = [{ block: 0 }, { block: 2, paper: { width: 1200, height: 500 } }]
  const body = [block(0), { type: 'page_break' }, ...blocks(4)]
  const view = openDocument(body, { page_decorate: { attrs: { sections } } })
  expect(textsOf(view)).toEqual(['0', '012', '3'])
  const paginator = paginatorOf(view)
  const sizes = [1, 2].map(index => {
    const { offsetWidth, offsetHeight } = paginator.getPageDOM(index) as HTMLElement
    return [offsetWidth, offsetHeight]
  })
  expect(sizes).toEqual([
    [1200, 500],
    [1200, 500],
  ])
  const [first, second] = [1, 2].map(index => paginator.getPageOffsets(index).y)
  // The paper's 500 px and the gap of 8 px between pages.
  expect(second! - first!).toBe(508)
})

it('makes the pages of one long paragraph in steps, or all that are left at once', () => {
  const lines = Array.from({ length: 1398 }, (_, index) => `${index};`)
  // Four lines fit between these margins.
  const page_setup = { top: 14, bottom: 14 }
  const json = documentJson([paragraph(lines.join('\n')), paragraph('end')], { page_setup })
  const view = openView({ doc: loadDocument(json), plugins: pagePlugins })
  view.ensureOperation().progressiveFlush = true
  // The 1398 lines and "end" are 1399, so at four a page there are 350 pages, the last with three
  // lines.
  const pages = Array.from({ length: 350 }, (_, index) =>
    [...lines, 'end'].slice(4 * index, 4 * index + 4).join(''),
  )
  // A pass pauses after 100 pages that one block goes over, so each of these calls adds 100 pages.
  // The plain `flush` below doesn't pause and makes the other 150.
  view.flushProgressive()
  expect(textsOf(view)).toEqual(pages.slice(0, 100))
  view.flushProgressive()
  expect(textsOf(view)).toEqual(pages.slice(0, 200))
  view.flush()
  expect(textsOf(view)).toEqual(pages)
})

it('fills all pages again that a deletion empties', () => {
  const lines = (name: string, count: number) =>
    paragraph(Array.from({ length: count }, (_, index) => `${name}${index};`).join('\n'))
  // Without "b", all of "d" fits on the first two pages, and "e" on the third.
  const body = [lines('a', 30), lines('b', 40), lines('c', 5), lines('d', 48)]
  // The first round ends with "d": 123 lines need three pages, and 83 just two, so a page has to
  // go. In the second round more text follows a break, so pages behind the emptied one have to
  // move up.
  for (const rest of [[], [{ type: 'page_break' }, lines('e', 90), lines('f', 9)]]) {
    const view = openPages(...body, ...rest)
    view.flush()
    const $removed = view.doc.queryChildResolvedPos('EditArea')!.extendIndex(1)
    replaceText(view, $removed.pos, $removed.pos + $removed.self!.nodeSize, '')
    view.flush()
    // A document that never had "b" gives the expected pages, so nothing of the old layout may be
    // left in the changed one.
    const fresh = openPages(...body.toSpliced(1, 1), ...rest)
    fresh.flush()
    expect(textsOf(view)).toEqual(textsOf(fresh))
  }
})

it('draws a table once more with all its rows', () => {
  const rows = Array.from({ length: 60 }, (_, index) => [`${index};`])
  const view = openPages(block('a'), table(rows, 30), block('b'))
  view.flush()
  const before = textsOf(view)
  const area = view.doc.queryChildResolvedPos('EditArea')!
  // The table has 1800 px and so goes over several pages. It has to be divided the same way
  // whether it is drawn again alone or, as below, with everything else.
  view.markNodeDirty(area.extendIndex(1).pos)
  view.flush()
  expect(textsOf(view)).toEqual(before)
  view.markAllDirty()
  view.flush()
  expect(textsOf(view)).toEqual(before)
})

it('leaves what stands below a table as it is when that gets many rows', () => {
  const view = openPages(table([['a']], 20), ...blocks(25))
  view.flush()
  // The first paragraph is the one in the table's cell, which isn't below the table.
  const [, ...below] = view.content.querySelectorAll('.orli-o-doc-pm-paragraph')
  const $row = view.doc.queryChildResolvedPos('EditArea')!.extendIndex(0).extendIndex(0)
  const rows = Slice.from(Array(20).fill($row.self))
  view.apply(view.tr.step(new ReplaceStep($row.pos, $row.pos, rows)))
  view.flush()
  // Blocks may move to other pages, but in the same elements: one that was drawn anew would leave
  // its old element outside the document.
  expect(below.every(element => element.isConnected)).toBe(true)
})

describe('headers and footers', () => {
  const lines = (count: number) => [paragraph(Array(count).fill('x').join('\n'))]
  const decorate = (attrs: AttrValues, heights: Readonly<Record<string, number>>) => {
    const { content } = documentJson([paragraph()]).content!.find(
      ({ type }) => type === 'page_decorate',
    )!
    return {
      attrs,
      content: content!.map(part => {
        // The keys are a part's type and the pages it is for, as in "header even". A part without
        // an entry keeps its usual content.
        const count = heights[`${part.type} ${part.attrs?.type}`]
        return count ? { ...part, content: lines(count) } : part
      }),
    }
  }

  it('take room from the text of the pages that show them, up to half of it', () => {
    const page_decorate = decorate(
      { 'place-show': true, 'place-even': true, 'num-show': true, 'num-even': true },
      // 7 lines and the padding are 162 px high.
      { 'header normal': 7, 'header even': 50, 'footer cover': 7, 'footer normal': 1 },
    )
    const view = openDocument(blocks(30), { page_decorate })
    const paginator = paginatorOf(view)
    const pages = [0, 1, 2].map(index => {
      const { top, bottom } = paginator.getPagePadding(index)
      return [top, bottom, paginator.getPageControl().getViewTypeFromIndex(index, 'header')]
    })
    // The even header of 50 lines is cut to 465.26 px, half of the 930.52 px of text. The footer
    // of one line is lower than the margin, so 96 stays. The first page shows the normal header,
    // and the high cover footer takes no room, as no cover is switched on.
    expect(pages).toEqual([
      [162, 96, 'normal'],
      [465.26, 96, 'even'],
      [162, 96, 'normal'],
    ])
    // Between 162 and 96 px, 864.52 px are left of the page, one block less than usual.
    expect(textsOf(view)[0]).toBe('01234567')
    const { page_num } = paginator.getPageControl().dec_info
    expect([page_num.cover, page_num.even, page_num.normal].map(info => info.view_pos)).toEqual([
      'br',
      'bl',
      'br',
    ])
  })

  it('leave the margin as it is when that is larger', () => {
    const json = documentJson(blocks(3), { page_setup: { top: 12 } })
    const content = json.content!.map(child =>
      child.type === 'page_decorate'
        ? { ...child, ...decorate({ 'place-show': true }, { 'header normal': 20 }) }
        : child,
    )
    const view = openView({ doc: loadDocument({ ...json, content }), plugins: pagePlugins })
    view.flush()
    // 12 cm are 453.54 px. The header's 20 lines with their padding come to about 422 px and fit
    // into that.
    expect(paginatorOf(view).getPagePadding(0).top).toBe(453.54)
  })

  it('may hold what the text of each page keeps clear of', () => {
    const place = { left: 0, top: 0, width: 800, height: 300 }
    const obstacle = { left: -10_000, right: 10_000, top: 0, bottom: 300 }
    const config = { type: 'rect', alignment: 'over-page', ...place, obstacle, order: -1 }
    const banner = { type: 'shape', attrs: { config }, content: [{ type: 'text_box' }] }
    const { attrs, content } = decorate({ 'place-show': true }, {})
    const withBanner = content.map(part =>
      part.type === 'header' && part.attrs?.type === 'normal'
        ? { ...part, content: [{ type: 'paragraph', content: [banner] }] }
        : part,
    )
    const pagesOf = (parts: readonly NodeJson[], body = blocks(30)) =>
      textsOf(openDocument(body, { page_decorate: { attrs, content: parts } })).slice(0, 2)
    expect(pagesOf(content)).toEqual(['012345678', '91011121314151617'])
    // The banner reaches 300 px down the page, 204 px of them below the top margin. That leaves
    // 726.52 px, so seven blocks on each page, and the same number of rows of 100 px in a table.
    expect(pagesOf(withBanner)).toEqual(['0123456', '78910111213'])
    const rows = 'abcdefghijklmnopqrstuvwxyz'.split('').map(row => [row])
    expect(pagesOf(withBanner, [table(rows, 100)])).toEqual(['abcdefg', 'hijklmn'])
  })
})

it('keeps text clear of floating drawings', () => {
  const config = { alignment: 'break', left: 0, top: 200, width: 100, height: 150, padding: 0 }
  const sides = { paddingLeft: 0, paddingTop: 0, paddingRight: 0, paddingBottom: 0 }
  const drawing = {
    type: 'picture',
    attrs: { id: 'p', config: { ...config, ...sides, 'stroke-width': 0 } },
  }
  const view = openDocument(
    Array.from({ length: 12 }, (_, index) => paragraph(`${index}`, { paddingBottom: 55 })),
    { invisible: { content: [drawing] } },
  )
  const paginator = paginatorOf(view)
  expect(paginator.getPageBlocker(0)!.subpages).toEqual([
    [0, 200],
    [350, 930.52],
  ])
  // Two blocks of 75 px stand above it. The third begins 50 px higher than the band below it.
  const heights = view.doc
    .query('/edit_area', true)!
    .node.getContent()
    .map(({ dom }) => new PmElement(dom!).getBlockerPadding())
  // The third block would reach from 150 to 225 px, into the drawing at 200. It is pushed down to
  // 350, so its padding is 350 − 150 = 200, and those behind it need none.
  expect(heights.slice(0, 4)).toEqual([0, 0, 200, 0])
  expect(textsOf(view)).toEqual(['012345678', '91011'])
})

it('fills the pages behind one that a drawing covers again, too, when blocks above it go', () => {
  const place = { left: 0, top: 930.52, width: 100, height: 930.52, padding: 0 }
  const sides = { paddingLeft: 0, paddingTop: 0, paddingRight: 0, paddingBottom: 0 }
  const config = { alignment: 'break', ...place, ...sides, 'stroke-width': 0 }
  const drawing = { type: 'picture', attrs: { id: 'p', config } }
  const view = openDocument(blocks(30), { invisible: { content: [drawing] } })
  const $removed = view.doc.queryChildResolvedPos('EditArea')!.extendIndex(0)
  replaceText(view, $removed.pos, $removed.pos + $removed.self!.nodeSize, '')
  view.flush()
  // The second page is empty before and after, so a walk that stopped at a page without a change
  // would never reach the third, which began with block 9 and now has to begin with 10.
  expect(textsOf(view)).toEqual([
    '123456789',
    '',
    '101112131415161718',
    '192021222324252627',
    '2829',
  ])
})

it('finds places in the stack of pages', () => {
  const view = openDocument(blocks(20))
  const paginator = paginatorOf(view)
  const round = ({ index, inner }: { index: number; inner: number }) => [index, Math.round(inner)]
  // A page of 1122.52 px and its gap of 8 px make 1130.52, where the second one begins.
  expect(round(paginator.pageIndexFromTop(1142.52, true))).toEqual([1, 12])
  expect(paginator.topFromPageIndex(1, true)).toBe(1130.52)
  expect(round(paginator.pageIndexFromTop(-5, false))).toEqual([0, -5])
  expect(round(paginator.pageIndexFromTop(930.52 * 7 + 3, false))).toEqual([7, 3])
  // Seven pages down is past the end of three. With `bound` the last page takes all that is left:
  // five times 930.52 px.
  expect(round(paginator.pageIndexFromTop(930.52 * 7, false, { bound: true }))).toEqual([2, 4653])
  // A walk page by page would not come to an end in any useful time here, so the index has to be
  // calculated.
  expect(paginator.pageIndexFromTop(1e15, false).index).toBeGreaterThan(1e12)
  // A point in the header is as good as the first of the text.
  expect(paginator.convertTop(20, true)).toBe(1)
  // 1000 px in the content are 69.48 px into the second page. In the view its top at 1130.52 and
  // the margin of 96 are added.
  expect(Math.round(paginator.convertTop(1000, false))).toBe(1131 + 96 + 69)
})

it('shows just what is on the pages when compressed', () => {
  const view = openDocument(blocks(12))
  const paginator = paginatorOf(view)
  const log: unknown[] = []
  view.addEventListener('paginationModeChange', mode => log.push(mode))
  view.addEventListener('pageLayoutChange', () => log.push('layout'))
  // Asking for the mode that is already set does nothing, which is why the log begins with
  // `false`.
  paginator.setPaginationMode(true)
  paginator.setPaginationMode(false)
  const page = (index: number) => (paginator.getPageDOM(index) as HTMLElement).style
  expect([page(0).height, page(0).paddingTop, page(1).height]).toEqual(['900px', '96px', '300px'])
  const filling = view.content.querySelector<HTMLElement>('.orli-o-doc-pm-edit-area-page-filling')!
  // The last page goes on to the end of its bottom margin: its text area and 96 px, less the 300
  // px of its three blocks.
  expect(Number.parseFloat(filling.style.height)).toBeCloseTo(930.52 + 96 - 300)
  // The nine blocks' 900 px and the first page's padding of 96, with no gap between compressed
  // pages.
  expect(paginator.topFromPageIndex(1, true)).toBe(996)
  paginator.setPaginationMode()
  expect([page(0).height, page(0).paddingTop, filling.style.height]).toEqual(['1122.52px', '', ''])
  expect(log).toEqual([false, 'layout', true, 'layout'])
})

it('prints whole pages, and goes back to compressed ones when the last print has ended', async () => {
  const view = openDocument(blocks(12))
  const paginator = paginatorOf(view)
  paginator.setPaginationMode(false)
  const modes: boolean[] = []
  for (const event of ['beforePrint', 'beforePrint', 'afterPrint', 'afterPrint'] as const) {
    await view.dispatchEvent(event, undefined, undefined)
    modes.push(paginator.isPaginatedMode())
  }
  // The second print begins when pages are whole already. If it noted that as the mode to go back
  // to, the last entry would be `true`.
  expect(modes).toEqual([true, true, true, false])
})
