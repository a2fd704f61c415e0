/*
 * Draws documents with `page_field` marks in the footer or in the text, and checks what each page
 * shows and, in some tests, what copying it gives. Helpers put one paragraph into the footer of a
 * two-page example, open it and collect the footers in page order, so that many tests just compare
 * a list with one text per page. Tests of fields in the text replace the content of the edit area
 * instead. Two tests also measure that a line still ends at its tab stop after its number has got
 * another width.
 */
import { expect, it, onTestFinished } from 'vitest'
import { sendClipboardEvent } from '#common/testing/clipboard-event.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { exampleDocument } from '#office/schema/testing/example-document.ts'
import type { PluginConfigs } from '#office/view/core/plugin-host/plugin-configs.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { fillPageReferences } from './page-fields.ts'
import { openText } from './testing/open-text.ts'

/**
 * `text` is what the document itself holds for the field. It stays visible until a number or sign
 * is known for it, so most tests pass a text that differs from the result on at least one page.
 */
const field = (text: string, mark: object): NodeJson => ({
  type: 'text',
  text,
  marks: [{ _: 'page_field', ...mark }],
})

/** The example, two pages long, with this paragraph as its footer. */
function withFooter(paragraph: NodeJson, first: number): NodeJson {
  const parts = exampleDocument.content!
  // Taken by position: the page decoration has to stay the last part of the example, as the return
  // below puts the new one there.
  const decorate = parts.at(-1)!
  const content = decorate.content!.map(part =>
    part.type === 'footer' && part.attrs?.type === 'normal'
      ? { ...part, content: [paragraph] }
      : part,
  )
  // These replace all attributes the decoration had. `num-first` is the number of the first page,
  // so 999 gives 999 and 1000.
  const attrs = { 'place-show': true, 'num-first': first }
  return { ...exampleDocument, content: [...parts.slice(0, -1), { ...decorate, attrs, content }] }
}

async function openView(doc: NodeJson, pluginConfigs?: PluginConfigs): Promise<EditorView> {
  const view = openText({ doc, pluginConfigs })
  await view.nextTick()
  return view
}

const footersOf = (view: EditorView) => [
  ...view.content.querySelectorAll<HTMLElement>('.orli-o-doc-pm-page-footer'),
]

/**
 * Moves the document's selection to the content of the element and leaves it there; the result is
 * the plain text that the copy event was given.
 */
function copyOf(element: Element): string {
  getSelection()!.selectAllChildren(element)
  return sendClipboardEvent().getData('text/plain')
}

// Starting at 999 makes the second number a digit longer than the first, so a tab as wide as on
// the first page would push the end of the line past 400.
it('shows the number of each page and that of all within a line, which stays at its tab stop', async () => {
  const view = await openView(
    withFooter(
      {
        type: 'paragraph',
        attrs: { tabStops: [{ pos: 400, type: 'right', leader: 'none' }] },
        content: [
          { type: 'text', text: 'Draft' },
          { type: 'tab' },
          { type: 'text', text: 'Page ' },
          field('1', { value: 'page' }),
          { type: 'text', text: ' of ' },
          field('1', { value: 'pages', format: 'lowerRoman' }),
        ],
      },
      999,
    ),
  )
  const footers = footersOf(view)
  // Whatever whitespace the tab is drawn with counts as one space here; the real tab is checked in
  // the copied text below.
  const texts = footers.map(({ textContent }) => textContent.replace(/\s+/g, ' '))
  expect(texts).toEqual(['Draft Page 999 of ii', 'Draft Page 1000 of ii'])
  const ends = footers.map(footer => {
    const left = footer.querySelector('.orli-o-doc-pm-page-footer-container')!
    // The second field is the last thing in the line, so its right edge is where the text before a
    // right tab stop has to end.
    const fields = footer.querySelectorAll('[data-page-field]')
    return fields[1]!.getBoundingClientRect().right - left.getBoundingClientRect().left
  })
  for (const end of ends) expect(end).toBeCloseTo(400, 0)

  const footer = footers[1]!.querySelector('.orli-o-doc-pm-page-footer-container')!
  expect(copyOf(footer)).toBe('Draft\tPage 1000 of ii')
})

// `signs` has one sign per line, for the numbers from 1 on: page 2 takes the second, "02", while
// the field without signs gives a plain "2".
it('copies each number as it is written', async () => {
  const content = [
    field('1', { value: 'page' }),
    { type: 'text', text: ' ' },
    field('1', { value: 'page', signs: '01\n02' }),
  ]
  const view = await openView(withFooter({ type: 'paragraph', content }, 1))
  const footer = footersOf(view)[1]!.querySelector('.orli-o-doc-pm-page-footer-container')!
  expect(copyOf(footer)).toBe('2 02')
})

// Script gaps are drawn into the footer before it is copied. They may not add characters to the
// text, nor get in the way when 999 is replaced by 1000.
it('keeps the numbers apart from the East Asian text around them', async () => {
  const content = [
    { type: 'text', text: '第' },
    field('1', { value: 'page' }),
    { type: 'text', text: '页' },
  ]
  const view = await openView(
    withFooter({ type: 'paragraph', attrs: { hasScriptGaps: true }, content }, 999),
  )
  const texts = footersOf(view).map(({ textContent }) => textContent.trim())
  expect(texts).toEqual(['第999页', '第1000页'])
})

it('writes the numbers of pages as the document has them, as far as they go', async () => {
  const number = field('1', { value: 'page', signs: 'أ\nب' })
  const textsFrom = async (first: number) => {
    const view = await openView(withFooter({ type: 'paragraph', content: [number] }, first))
    return footersOf(view).map(({ textContent }) => textContent.trim())
  }
  // Signs are chosen by the number of the page, not by its place in the document. Starting at 2,
  // the first page takes the second sign, and 3 has none left and falls back to digits.
  expect(await textsFrom(1)).toEqual(['أ', 'ب'])
  expect(await textsFrom(2)).toEqual(['ب', '3'])
})

it('says in the text on which page a heading is, up to its tab stop', async () => {
  const attrs = { tabStops: [{ pos: 400, type: 'right', leader: 'dot' }] }
  // The target is the `headingId` of the heading below. That stands after the page break, on the
  // second page, so with 99 as the first number the field has to show 100.
  const page = field('\u2007', { value: 'page', target: 'there' })
  const entry = { type: 'paragraph', attrs, content: [{ type: 'tab' }, page] }
  const heading = { type: 'paragraph', attrs: { headingId: 'there', headingLevel: 0 } }
  const doc = withFooter({ type: 'paragraph' }, 99)
  const content = doc.content!.map(part =>
    part.type === 'edit_area'
      ? { ...part, content: [entry, { type: 'page_break' }, heading] }
      : part,
  )
  const view = await openView({ ...doc, content })
  const shown = view.content.querySelector('[data-page-target]')!
  expect(shown.textContent).toBe('100')
  const paragraph = shown.closest('.orli-o-doc-pm-paragraph')!
  const findEnd = () => shown.getBoundingClientRect().right - paragraph.getBoundingClientRect().left
  expect(findEnd()).toBeCloseTo(400, 0)
  expect(copyOf(paragraph)).toBe('\t100')

  // Headings move on while pages are still filled.
  for (const page of [7, 10, 13]) {
    // Calls the filling directly, with a place that is on another page each time. From 100 to 7,
    // 10 and 13 the text gets shorter, longer, and then keeps its number of digits; the tab has to
    // make up for each change.
    const named = { page, pages: undefined, sectionPages: undefined, format: undefined }
    const places = { pageAround: () => undefined, pageNamed: () => named, footnotes: new Map() }
    fillPageReferences(paragraph, places)
    expect(shown.textContent).toBe(String(page))
    expect(findEnd()).toBeCloseTo(400, 0)
  }
})

it.each([
  ['in view', 0],
  ['that comes back into view', 6000],
])(
  'says so %s as soon as the page of the heading stands, while later ones are still drawn',
  async (_, away) => {
    const scroller = document.createElement('div')
    scroller.style.cssText = 'height: 500px; overflow: auto; position: relative'
    document.body.append(scroller)
    const entry = {
      type: 'paragraph',
      content: [field('\u2007', { value: 'page', target: 'there' })],
    }
    const heading = { type: 'paragraph', attrs: { headingId: 'there', headingLevel: 0 } }
    // Nine breaks after the entry put the heading on page 10, and thirty more after it leave many
    // pages to draw once its number is known.
    const breaks = (count: number): NodeJson[] => Array(count).fill({ type: 'page_break' })
    const doc = withFooter({ type: 'paragraph' }, 1)
    const content = doc.content!.map(part =>
      part.type === 'edit_area'
        ? { ...part, content: [entry, ...breaks(9), heading, ...breaks(30)] }
        : part,
    )
    const view = openText({
      place: scroller,
      doc: { ...doc, content },
      pluginConfigs: {
        draw: { progressiveStopThreshold: { preset: 'size', value: 3 } },
        scroll: { defaultScrollerInfo: { dom: scroller } },
      },
    })
    // Registered before anything is expected, so that the scroller goes away even if the test
    // fails.
    onTestFinished(() => scroller.remove())
    const shown: (string | null)[] = []
    // Has to listen before the tick is awaited, as the slices are drawn during it. Each one adds a
    // reading of what the entry shows at that moment.
    view.addEventListener('drawProgressive', () => {
      const count = view.getPlugin('paginator')!.getPageCount()
      // With 6 to 14 pages there, the second case scrolls the entry out of view, just while the
      // heading's page is drawn, and then back to the top. The first case stays at 0 throughout.
      scroller.scrollTop = count > 5 && count < 15 ? away : 0
      // The browser reports a new `scrollTop` only later, so the view is told at once, before the
      // text is read.
      view.dispatchEvent('scroll')
      shown.push(view.content.querySelector('[data-page-target]')!.textContent)
    })
    view.ensureOperation().progressiveFlush = true
    await view.nextTick()
    // A number that is right only after the last slice wouldn't be enough: several readings have
    // to show it while pages are still being added.
    expect(shown.filter(text => text === '10').length).toBeGreaterThan(5)
  },
)

it('counts footnotes anew on each page where the document wants that, also in what is copied', async () => {
  const number = (id: string) => field('1', { value: 'footnote', target: id, format: 'lowerRoman' })
  // Gives a paragraph that refers to the notes, then a paragraph for each note, which starts with
  // its own number. Each reference is one character long, so its index is also its offset `at`.
  const blocksOf = (...ids: string[]): NodeJson[] => [
    {
      type: 'paragraph',
      attrs: { footnotes: ids.map((id, at) => ({ at, id })) },
      content: ids.map(number),
    },
    ...ids.map(id => ({ type: 'paragraph', attrs: { footnote: id }, content: [number(id)] })),
  ]
  const content = exampleDocument.content!.map(part =>
    part.type === 'edit_area'
      ? { ...part, content: [...blocksOf('a'), { type: 'page_break' }, ...blocksOf('b', 'c')] }
      : part,
  )
  const view = await openView({ ...exampleDocument, content })
  const pages = [...view.content.querySelectorAll('.orli-o-doc-pm-page-content')]
  const numbersOf = (page: Element) =>
    Array.from(page.querySelectorAll('[data-page-field]'), shown => shown.textContent).join(' ')
  // Each note is numbered twice on its page, at the reference and in the note itself, and both
  // have to agree: "i i" for one note, "i ii i ii" for two.
  expect(pages.map(numbersOf)).toEqual(['i i', 'i ii i ii'])
  // The "iii" is not a three: it is the references "i" and "ii", which stand side by side in the
  // paragraph.
  expect(copyOf(pages[1]!)).toBe('iii\ni\nii')
})

it('shows nothing, or a text of its own, where the document has that for a page', async () => {
  // The line break at the start makes the first sign an empty one, which counts as a sign and
  // isn't replaced by "1". Page 2 would say "turn over", but `lastSign` goes first where the
  // page's number equals the number of pages.
  const note = field('1', { value: 'page', signs: '\nturn over', lastSign: 'the end' })
  const view = await openView(withFooter({ type: 'paragraph', content: [note] }, 1))
  expect(footersOf(view).map(({ textContent }) => textContent.trim())).toEqual(['', 'the end'])
})

it('has a text of its own for the only page', async () => {
  // On a single page, number 1 would give "first"; `onlySign` goes before both that and a last
  // sign.
  const note = field('1', { value: 'page', signs: 'first\nsecond', onlySign: 'alone' })
  const doc = withFooter({ type: 'paragraph', content: [note] }, 1)
  const content = doc.content!.map(part =>
    part.type === 'edit_area' ? { ...part, content: [{ type: 'paragraph' }] } : part,
  )
  const textsOf = async (one: NodeJson) =>
    footersOf(await openView(one)).map(({ textContent }) => textContent.trim())
  expect(await textsOf(doc)).toEqual(['first', 'second'])
  expect(await textsOf({ ...doc, content })).toEqual(['alone'])
})

it('shows how many pages the file says there are until more than the first ones are there', async () => {
  const doc = withFooter({ type: 'paragraph', content: [field('68', { value: 'pages' })] }, 1)
  // With `isTop` the number of pages stays unknown although two are drawn, so the field keeps its
  // "68" from the document.
  const view = await openView(doc, { page_decorator: { isTop: true } })
  const textsOf = () => footersOf(view).map(({ textContent }) => textContent.trim())
  expect(textsOf()).toEqual(['68', '68'])
  // The same document again: setting the state is what ends `isTop`, after which the pages are
  // counted and "68" becomes "2".
  view.setState(view.schema.nodeFromJSON(doc) as RootNode)
  await view.nextTick()
  expect(textsOf()).toEqual(['2', '2'])
})
