/*
 * Checks how page sections shape the pages of a viewed document: the header and number that a page
 * shows, the room left for its text, and the size of its paper. Blocks, sections and headers are
 * put into a copy of the example document, which is opened and given one tick for its layout.
 * Tests that read text go on to fire `beforePrint`, which draws far pages too, and get one string
 * for each page. A section's `block` is an index into the blocks passed in, where a page break
 * counts as one, and its header names refer to the `type` of a header node.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { PageSection } from '#office/schema/containers/page-sections.ts'
import { exampleDocument } from '#office/schema/testing/example-document.ts'
import { openText } from './testing/open-text.ts'

const text = (words: string, marks?: NodeJson['marks']): NodeJson => ({
  type: 'paragraph',
  content: [{ type: 'text', text: words, marks }],
})
const pageBreak: NodeJson = { type: 'page_break' }
/**
 * The 0 is only what the JSON holds. On a page the mark puts the page's own number in its place,
 * as in '3: x' below.
 */
const pageNumber = text('0', [{ _: 'page_field', value: 'page' }])
const header = (type: string, ...content: NodeJson[]) => ({
  type: 'header',
  attrs: { type },
  content,
})

async function openView(
  blocks: readonly NodeJson[],
  sections: readonly Partial<PageSection>[],
  headers: readonly NodeJson[],
) {
  // Parts are copied and not changed in place, as `exampleDocument` is shared by the tests. The
  // headers are added after those that the example has.
  const content = exampleDocument.content!.map(part => {
    if (part.type === 'edit_area') return { ...part, content: [...blocks] }
    if (part.type !== 'page_decorate') return part
    return { ...part, attrs: { sections }, content: [...part.content!, ...headers] }
  })
  const doc = { ...exampleDocument, content }
  const view = openText({ doc })
  await view.nextTick()
  return view
}

/** What each page shows above its text, and that. */
async function openPages(...parts: Parameters<typeof openView>): Promise<string[]> {
  const view = await openView(...parts)
  // Others get theirs when they come near.
  await view.dispatchEvent('beforePrint', undefined, undefined)
  // Headers and texts are paired by index, so a page that lacked one of the two elements would
  // shift the pairs after it. An empty header gives ': x', and a page without text '7:', as the
  // end is trimmed.
  const textsOf = (part: string) =>
    [...view.content.querySelectorAll(`.orli-o-doc-pm-page-${part}`)].map(found =>
      found.textContent.trim(),
    )
  const texts = textsOf('content')
  return textsOf('header').map((above, index) => `${above}: ${texts[index]}`.trimEnd())
}

it('shows the headers of each section, and numbers its pages from the one where it begins', async () => {
  const many = Array.from({ length: 60 }, () => text('x'))
  // Sixty line breaks without any text: they fill a whole page that reads as empty, and `b` comes
  // on the page after it.
  const long = { type: 'paragraph', content: many.flatMap(() => [{ type: 'hard_break' }]) }
  const blocks = [text('a'), pageBreak, ...many, pageBreak, long, text('b')]
  const pages = await openPages(
    blocks,
    [
      { block: 0, header: { normal: 'mine' } },
      { block: 2, header: { cover: '', normal: 'numbered' } },
      { block: 63, number: 7, header: { even: 'mine', normal: 'numbered' } },
    ],
    [header('mine', text('M')), header('numbered', pageNumber)],
  )
  // Block 2 begins a section whose first page has the empty cover header. The next page is the
  // document's third and shows 3, as that section sets no number. Block 63 (1 + 1 + 60 + 1) starts
  // again at 7, which is odd and takes the normal header; page 8 is even and takes 'mine'. How
  // many x fit on a page depends on the font, so runs of them are cut to one.
  expect(pages.map(page => page.replace(/x+/, 'x'))).toEqual(['M: a', ': x', '3: x', '7:', 'M: b'])
})

it('names on each page the first chapter that begins there, or else the last one before', async () => {
  const filled = Array.from({ length: 40 }, () => text('x'))
  const chapter = (block: number, title: string) => ({
    block,
    isChapter: true,
    header: { normal: title },
  })
  const blocks = [text('A'), text('B'), pageBreak, text('b'), text('C'), text('D'), ...filled]
  // Chapters a and b both begin on page 1, which names a. Page 2 starts with text of b, but c and
  // d begin there, so it names c. Nothing begins on page 3, so it names d, the last one before.
  // Block 48 is E, on page 4.
  const pages = await openPages(
    [...blocks, pageBreak, text('d'), text('E')],
    [chapter(0, 'a'), chapter(1, 'b'), chapter(4, 'c'), chapter(5, 'd'), chapter(48, 'high')],
    [...'abcd']
      .map(title => header(title, text(title)))
      .concat(header('high', ...Array.from({ length: 9 }, () => text('h')))),
  )
  expect(pages.map(page => page.replace(/x+/, 'x'))).toEqual([
    'a: AB',
    'c: bCDx',
    'd: x',
    // Its header needs more room than the page has left for one.
    'd: dE',
  ])
})

it('has room on each page for what that shows', async () => {
  const high = header('high', ...Array.from({ length: 20 }, () => text('h')))
  const blocks = Array.from({ length: 200 }, (_, index) => text(`${index};`))
  // Each paragraph ends in a semicolon, so the pieces less one are the paragraphs on a page. The
  // page break goes in at index 100, which makes 101 the first block after it.
  const countOn = async (sections: readonly Partial<PageSection>[], shown: NodeJson = high) => {
    const pages = await openPages(blocks.toSpliced(100, 0, pageBreak), sections, [shown])
    return pages.map(page => page.split(';').length - 1)
  }
  const none = { block: 0, header: { normal: '' } }
  const usual = await countOn([none])
  const later = await countOn([none, { block: 101, header: { normal: 'high' } }])
  const [full = 0] = usual
  expect(later.slice(0, 2)).toEqual(usual.slice(0, 2))
  // The page on which the second half begins: those before it hold 100 paragraphs together. If 40
  // went on a page, the counts would be 40, 40, 20, 40, 40, 20, and `start` would be 3.
  const start = usual.findIndex(
    (_, index) => usual.slice(0, index).reduce((a, b) => a + b, 0) === 100,
  )
  // The header's twenty lines have to cost the page at least six paragraphs, while the pages of
  // the section before keep their counts.
  expect(later[start]).toBeLessThan(full - 5)

  // The same header, but kept in the margin, may take no room from the text, so the counts equal
  // those without a header.
  const { type, attrs, content } = high
  const beside = { type, attrs: { ...attrs, staysInMargin: true }, content }
  expect(await countOn([{ block: 0, header: { normal: 'high' } }], beside)).toEqual(usual)

  const margins = { top: 20, bottom: 20 }
  const longer = await countOn([none, { block: 101, header: { normal: '' }, margins }])
  expect(longer.slice(0, 2)).toEqual(usual.slice(0, 2))
  expect(longer[start]).toBeGreaterThan(full + 3)
})

it('has the text of a page where it is to stay before the page comes near', async () => {
  const high = header('high', ...Array.from({ length: 20 }, () => text('h')))
  const blocks = Array.from({ length: 6 }, () => [text('a'), pageBreak]).flat()
  // Without `beforePrint`, later pages are still far from the view and may not have their headers
  // yet. Their text must already stand as low as on the first page, or it would jump when the
  // header comes.
  const view = await openView(blocks, [{ block: 0, header: { normal: 'high' } }], [high])
  const findTops = () =>
    [...view.content.querySelectorAll('.orli-o-doc-pm-page')].map(page => {
      const content = page.querySelector('.orli-o-doc-pm-page-content')!
      return content.getBoundingClientRect().top - page.getBoundingClientRect().top
    })
  const [first = 0, ...others] = findTops()
  expect(first).toBeGreaterThan(200)
  for (const top of others) expect(top).toBeCloseTo(first, 1)
})

it('counts the pages of each section, and names those in the text as their section does', async () => {
  const field = (value: string) => text('0', [{ _: 'page_field', value }])
  const blocks = [text('a'), pageBreak, field('page'), text('b'), pageBreak, text('c'), pageBreak]
  const count = { header: { normal: 'count' } }
  const pages = await openPages(
    [...blocks, field('page'), field('sectionPages')],
    [
      { block: 0, numberFormat: 'upperRoman', ...count },
      { block: 2, numberFormat: 'upperRoman', isWithin: true, ...count },
      { block: 3, ...count },
    ],
    [header('count', field('sectionPages'))],
  )
  // The section at block 2 is within the first, so they count pages 1 and 2 together. The last one
  // begins at `b`, in the middle of page 2, and counts pages 2 to 4, which makes 3. Page 2 calls
  // itself II in the text, but the count in its header stays in digits. The final 43 is page 4
  // followed by 3 pages.
  expect(pages).toEqual(['2: a', '2: IIb', '3: c', '3: 43'])
})

it('has each page as large as the paper of its section, and shows none wider than usual ones', async () => {
  const many = Array.from({ length: 60 }, () => text('x'))
  const none = { header: { normal: '' } }
  const size = { width: 1200, height: 500 }
  const view = await openView(
    [text('a'), pageBreak, ...many, pageBreak, text('b')],
    [
      { block: 0, ...none },
      { block: 2, paper: size, ...none },
      { block: 63, ...none },
    ],
    [],
  )
  const pages = [...view.content.querySelectorAll<HTMLElement>('.orli-o-doc-pm-page')]
  const viewer = view.getPlugin('viewer')!
  const usual = viewer.getPageSize()
  const [first, wide] = pages
  const last = pages.at(-1)!
  // The inner element keeps the size of the paper, while the page around it is as wide as usual
  // and lower in the same ratio. With a usual width of 600, 1200 by 500 would become 600 by 250.
  const body = wide!.firstElementChild as HTMLElement
  expect([body.offsetWidth, body.offsetHeight]).toEqual([size.width, size.height])
  expect([first!, wide!, last].map(page => page.offsetWidth)).toEqual(
    Array(3).fill(Math.round(usual.width)),
  )
  expect([first!, last].map(page => page.offsetHeight)).toEqual(
    Array(2).fill(Math.round(usual.height)),
  )
  expect(wide!.offsetHeight).toBe(Math.round((500 * usual.width) / 1200))
  const linesOn = (page: Element) => page.textContent.replace(/[^x]/g, '').length
  expect(linesOn(wide!)).toBeLessThan(25)

  // Who scrolls counts with these heights, and a gap below each page.
  const gap = 20
  let top = 0
  for (const [index, page] of pages.entries()) {
    // What stands above a page is the sum of the earlier pages with their gaps, so 0 for the
    // first. `getPagesIn` goes the other way, from a height to a number of pages: past a page and
    // its gap it gives exactly one more.
    expect(viewer.getHeightOf(index, gap)).toBeCloseTo(top)
    expect(viewer.getPagesIn(top + page.offsetHeight / 2, gap)).toBeGreaterThan(index)
    top += page.offsetHeight + gap
    expect(viewer.getPagesIn(top, gap)).toBeCloseTo(index + 1)
  }
})

it('has narrower pages stand in the middle', async () => {
  const none = { header: { normal: '' } }
  const size = { width: 400, height: 300 }
  const view = await openView(
    [text('a'), pageBreak, text('b')],
    [
      { block: 0, paper: size, ...none },
      { block: 2, ...none },
    ],
    [],
  )
  const [first, second] = [...view.content.querySelectorAll('.orli-o-doc-pm-page')].map(page =>
    page.getBoundingClientRect(),
  )
  expect(first!.width).toBe(400)
  // Equal space is left on both sides. Beside a usual page of 600, one of 400 would have 100 at
  // its left and at its right.
  expect(first!.left - second!.left).toBeCloseTo(second!.right - first!.right, 0)
})

it('shows a document without sections after one that had some', async () => {
  const blocks = [text('a'), pageBreak, text('b')]
  const view = await openView(blocks, [{ block: 0 }, { block: 2 }], [])
  // Built from the example again and not from the view's document, so that the sections set above
  // are gone. The added `c` also changes the text of the first page.
  const plain = exampleDocument.content!.map(part =>
    part.type === 'edit_area' ? { ...part, content: [text('c'), ...blocks] } : part,
  )
  view.setState(view.schema.nodeFromJSON({ ...exampleDocument, content: plain }) as RootNode)
  await view.nextTick()
  const pages = [...view.content.querySelectorAll('.orli-o-doc-pm-page-content')]
  expect(pages.map(page => page.textContent.trim())).toEqual(['ca', 'b'])
})
