/*
 * Checks that pages far from the view give up the elements of their text, and have them again when
 * someone scrolls to them, prints, follows a link or marks something there. Each test opens a long
 * document in a scroller 500 px high. A `maximum` of 0 sends to rest whatever may rest, while
 * infinity keeps everything drawn and so gives the pages to compare with.
 */
import { expect, it, onTestFinished } from 'vitest'
import { editableDocumentParts } from '#office/editing/document-engine.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import { replaceText } from '#office/view/testing/test-view.ts'
import { openText } from './testing/open-text.ts'

const text = (text: string, ...marks: readonly object[]) => ({ type: 'text', text, marks })

/**
 * Takes two lines at least: the name with a bold word, and `end` after the break.
 */
function paragraph(name: string, attrs: object = {}): NodeJson {
  const content = [text(`${name} `), text('bold', { _: 'strong' }), { type: 'hard_break' }]
  return { type: 'paragraph', attrs, content: [...content, text('end')] } as NodeJson
}

const row = (name: string): NodeJson => ({
  type: 'table_row',
  content: ['a', 'b'].map(cell => ({
    type: 'table_cell',
    content: [paragraph(`${name}${cell}`)],
  })),
})

/** Seven pages: a table that goes over several, then text. Documents that can be changed have a paragraph before it. */
const blocks: readonly NodeJson[] = [
  {
    type: 'table',
    attrs: { colgroup: [{ width: 113 }, { width: 113 }] },
    content: Array.from({ length: 70 }, (_, index) => row(`row ${index}`)),
  },
  ...Array.from({ length: 60 }, (_, index) => paragraph(`text ${index}`, { indentLeft: 20 })),
  paragraph('heading', { headingId: 'there', headingLevel: 1 }),
  ...Array.from({ length: 30 }, () => paragraph('after')),
]

async function openDocument(maximum: number, body = blocks) {
  const scroller = document.createElement('div')
  scroller.className = 'orli-o-doc-viewer'
  scroller.style.cssText = 'height: 500px; overflow: auto; position: relative'
  // The scroller has to be in the document before the view opens, as nothing outside of it has a
  // size to measure.
  document.body.append(scroller)
  const view = openText(
    {
      place: scroller,
      doc: documentJson(body),
      pluginConfigs: {
        resting_pages: { maximum },
        scroll: { defaultScrollerInfo: { dom: scroller } },
        viewer: { highlightConfig: { default: { markerClass: 'marker' } } },
      },
    },
    editableDocumentParts,
  )
  onTestFinished(() => scroller.remove())
  await view.nextTick()
  const pages = () => [...view.content.querySelectorAll('.orli-o-doc-pm-page-content-container')]
  // `top` must differ from where the scroller stands, or no event comes and this waits forever.
  // Listening after the change is early enough, since browsers send scroll events later and not
  // during the assignment.
  const scrollTo = async (top: number) => {
    scroller.scrollTop = top
    await new Promise(resolve => scroller.addEventListener('scroll', resolve, { once: true }))
  }
  return { view, scroller, pages, scrollTo }
}

/** Tables get an id of their own each time. */
const htmlOf = (page: Element) => page.innerHTML.replace(/orlitable="\w+"/g, '')

it('draws the text of far pages once more when they come near, just as it was', async () => {
  const whole = (await openDocument(Number.POSITIVE_INFINITY)).pages().map(htmlOf)
  const { scroller, pages, scrollTo } = await openDocument(0)
  const isSame = () => pages().map((page, index) => htmlOf(page) === whole[index])
  // The first page is in view and the second next to it. The last one never rests, as it may still
  // be filled. With seven pages, that leaves the four between them empty.
  expect(isSame()).toEqual([true, true, ...whole.slice(3).map(() => false), true])

  const seen = new Set<number>()
  // The bound is the farthest that a view of 500 px can scroll, so each step really moves and gets
  // its event.
  for (let top = 1000; top < scroller.scrollHeight - 500; top += 1000) {
    await scrollTo(top)
    for (const [index, same] of isSame().entries()) if (same) seen.add(index)
  }
  expect(seen.size).toBe(whole.length)
  expect(isSame()[0]).toBe(false)
})

it('ends pages after the same rows when text above a table at rest goes', async () => {
  const above = paragraph('above')
  // The 31 paragraphs are equal, so thirty times the size of the first covers exactly thirty of
  // them. One stays, as in the document compared with below.
  const { view, pages } = await openDocument(0, [...Array(31).fill(above), ...blocks])
  const start = view.doc.queryChildResolvedPos('EditArea')!.pos + 1
  replaceText(view, start, start + 30 * view.doc.resolve(start).self!.nodeSize, '')
  await view.nextTick()
  const rowsOn = (page: Element) => page.querySelectorAll('tr').length
  const whole = await openDocument(Number.POSITIVE_INFINITY, [above, ...blocks])
  // This counts `tr` elements on pages at rest too, so resting may take the text of rows but not
  // the rows.
  expect(pages().map(rowsOn)).toEqual(whole.pages().map(rowsOn))
})

it('keeps the ends of a selection', async () => {
  const { view, pages, scrollTo, scroller } = await openDocument(0)
  const first = pages()[0]!.querySelector('.orli-o-doc-pm-text')!.firstChild!
  // Browsers tell of a new selection only later, and the plugin knows its ends from that event
  // alone. Scrolling before it came could send the selected page to rest.
  const isTold = new Promise(resolve => {
    document.addEventListener('selectionchange', resolve, { once: true })
  })
  getSelection()!.setBaseAndExtent(first, 2, first, 3)
  await isTold
  onTestFinished(() => getSelection()!.removeAllRanges())
  await scrollTo(scroller.scrollHeight)
  // It has to be the very same text node: one drawn anew with equal text would have lost the
  // selection.
  expect(getSelection()!.anchorNode).toBe(first)
  expect(view.content.contains(first)).toBe(true)
})

it('leads by links to headings on far pages', async () => {
  const { view, scroller, pages } = await openDocument(0)
  // The heading's element stays on a page at rest, without its text, so links still find it there.
  const heading = view.content.querySelector('#there')!
  expect(heading.textContent).toBe('')
  const hasScrolled = new Promise(resolve => scroller.addEventListener('scroll', resolve))
  expect(view.getPlugin('link')!.openLink('#there')).toBe(true)
  await hasScrolled
  const { top } = heading.getBoundingClientRect()
  expect(top).toBeCloseTo(scroller.getBoundingClientRect().top, 0)
  expect(pages().find(page => page.contains(heading))!.textContent).toContain('heading')
})

it('marks what stands on a far page', async () => {
  const { view, pages } = await openDocument(0)
  // The path leads to the table, its row 65, the second cell and the paragraph in that. The table
  // is child 1, as a paragraph stands before it. As scrolling is skipped, marking alone has to get
  // the page drawn.
  await view
    .getPlugin('viewer')!
    .highlight({ type: 'edit_area', childPath: [1, 65, 1, 0] }, { skipScroll: true })
  const marked = pages().find(page => page.querySelector('.marker'))
  expect(marked?.textContent).toContain('row\u00a065b')
})

it('marks a table on all its pages', async () => {
  const { view, pages } = await openDocument(0)
  await view
    .getPlugin('viewer')!
    .highlight({ type: 'edit_area', childPath: [1] }, { skipScroll: true })
  const marked = pages().flatMap(page => [...page.querySelectorAll('td:has(.marker)')])
  // 70 rows of two cells make 140 names. `\s` also matches the no-break space that is drawn after
  // `row`. Marked cells without a name give `undefined`, which doesn't count.
  const names = new Set(marked.map(cell => cell.textContent.match(/row\s\d+[ab]/)?.[0]))
  names.delete(undefined)
  expect(names.size).toBe(140)
})

it('has all text there until the last print has ended', async () => {
  const { view, pages, scrollTo } = await openDocument(0)
  const countEmpty = () => pages().filter(page => !page.textContent).length
  const tell = (event: 'beforePrint' | 'afterPrint') =>
    view.dispatchEvent(event, undefined, undefined)
  const empty = countEmpty()
  expect(empty).toBeGreaterThan(0)
  await tell('beforePrint')
  // Two prints are under way, so the first `afterPrint` leaves one that still needs the text.
  // Scrolling between them, which otherwise sends far pages to rest, must not do so either.
  await tell('beforePrint')
  await scrollTo(1000)
  await tell('afterPrint')
  expect(countEmpty()).toBe(0)
  await tell('afterPrint')
  expect(countEmpty()).toBeGreaterThan(0)
})

it('scrolls to the start of a table on several pages without marking it', async () => {
  const { view, scroller, scrollTo } = await openDocument(0)
  // Starts from the far end, where the table's first page is at rest. Only one paragraph stands
  // above the table, so its start is less than 200 px down.
  await scrollTo(scroller.scrollHeight)
  const table = { type: 'edit_area', childPath: [1] }
  const { scrollPromise } = await view.getPlugin('viewer')!.highlight(table, { skipMarker: true })
  await scrollPromise
  expect(scroller.scrollTop).toBeLessThan(200)
})
