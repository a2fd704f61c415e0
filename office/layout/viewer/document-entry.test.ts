/*
 * Opens documents and reads from the DOM what became of them: pages, headers, numbers, pictures
 * and copied drawings. Many cases change a few parts of one example, wait for a tick and look at
 * the pages. Some then zoom, scroll or send the event that comes before printing, and look again.
 */
import { expect, it } from 'vitest'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { oldDocument, paragraph } from '#office/schema/migration/testing/old-document.ts'
import { documentSchema } from '#office/schema/spec/document.ts'
import { exampleDocument } from '#office/schema/testing/example-document.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { DocEngineConfig } from './doc-engine.ts'
import { prepareDocument, readDocument } from './document-entry.ts'
import { openText } from './testing/open-text.ts'

async function openDocument(config: DocEngineConfig = {}, prepare?: (view: EditorView) => void) {
  const view = openText(config)
  // Before the first tick, so that a plugin's mode is set when pages are first drawn.
  prepare?.(view)
  await view.nextTick()
  const pages = () => [...view.content.querySelectorAll<HTMLElement>('.orli-o-doc-pm-page')]
  return { view, pages }
}

/** The example with other parts in place of some of its own. */
function exampleWith(parts: Readonly<Record<string, Partial<NodeJson>>>): NodeJson {
  // Parts are matched by type, and a given field replaces the whole one: new `attrs` drop those of
  // the example, while `content` stays unless it is given too.
  const content = exampleDocument.content!.map(part => ({ ...part, ...parts[part.type] }))
  return { ...exampleDocument, content }
}

it('shows the pictures that a list has as bullets', async () => {
  const url = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" />'
  const marks = [{ _: 'font_family', value: 'Arial' }]
  const listMap = { l: { type: 'ul', configs: [{ format: 'picture_sign', marks }] } }
  const item = { type: 'paragraph', attrs: { listId: 'l', listLevel: 0 } }
  // The picture is asked for as `sign`, the format without `picture_`. Other ids get no URL, which
  // would leave the bullet empty.
  const { view } = await openDocument({
    doc: exampleWith({ edit_area: { attrs: { listMap }, content: [item] } }),
    pluginConfigs: { image: { requestImageUrl: id => (id === 'sign' ? url : undefined) } },
  })
  const [bullet] = view.content.querySelectorAll<HTMLElement>('.orli-o-doc-pm-list-item-text span')
  await expect.poll(() => bullet?.style.backgroundImage).toContain('svg')
})

it('shows an empty page without a document', async () => {
  const { pages } = await openDocument()
  expect(pages()).toHaveLength(1)
})

it('raises documents of older versions, and shows no others', async () => {
  const old = oldDocument(9, [paragraph('old')])
  // The engine for texts has no `migrator` of its own, so opening throws at once unless
  // `prepareDocument` has raised the document.
  expect(() => openText({ doc: old })).toThrow('another version')
  const { doc, comments } = await prepareDocument({ doc: old, comments: [] })
  const { view } = await openDocument({ doc, comments })
  expect(view.content.textContent).toContain('old')

  const attrs: AttrValues = { ...documentSchema.getPresetJson().attrs, schema: 14 }
  await expect(prepareDocument({ doc: { type: 'doc', attrs } })).rejects.toThrow('newer')
})

it('shows the same document when it was read in steps before', async () => {
  // The steps are mere pauses; the finished `RootNode` is the value of the last one, where `done`
  // is true. The engine takes such a node without reading or updating it again.
  const steps = readDocument(exampleDocument)
  let step = steps.next()
  while (!step.done) step = steps.next()
  const { view } = await openDocument({ doc: step.value })
  const { view: direct } = await openDocument({ doc: exampleDocument })
  expect(String(view.doc)).toBe(String(direct.doc))
  expect(view.content.textContent).toBe(direct.content.textContent)
})

it('lays the options of the caller over its own', async () => {
  // Only the size is given, so the URL must come through from the defaults: options are merged
  // field by field.
  const emptyImageSize = { width: 1, height: 1 }
  const { view } = await openDocument({ pluginConfigs: { chart: { emptyImageSize } } })
  expect(view.getPlugin('chart')!.options).toMatchObject({
    emptyImageSize,
    emptyImageUrl: expect.stringMatching(/^data:image.svg/),
  })
})

it('gives a page the room that it takes at the zoom, and scales what is in it', async () => {
  const { view, pages } = await openDocument({ doc: exampleDocument })
  const viewer = view.getPlugin('viewer')!
  expect([viewer.getPageCount(), viewer.getClientPageSize().width]).toEqual([2, 794])
  view.getPlugin('zoom')!.setZoomLevel(1.005)
  for (const page of pages()) {
    const body = page.firstElementChild as HTMLElement
    // The page takes whole pixels on the screen: 793.7 × 1.005 = 797.67, so 798. Its body keeps
    // the 793.7 and is scaled instead.
    expect([page.style.width, body.style.width]).toEqual(['798px', '793.7px'])
    expect(body.style.transform).toBe('scale(1.005)')
  }
})

// Each row ends with the numbers of the two pages. `num-cover` leaves the first without one, and
// the second starts at 1. With `num-first` as well, the hidden page uses up the 1, and the second
// shows 2.
it.each([
  ['from the second', { 'num-cover': true }, ['', '1']],
  ['from the first, whose number is hidden', { 'num-cover': true, 'num-first': 1 }, ['', '2']],
  ['from a number of their own', { 'num-first': 7 }, ['7', '8']],
])('shows headers and counts pages %s', async (_way, attrs, numbers) => {
  const decorate = exampleDocument.content!.at(-1)!
  const { pages } = await openDocument({
    doc: exampleWith({ page_decorate: { attrs: { ...decorate.attrs, ...attrs } } }),
  })
  const textOf = (part: string) =>
    pages().map(page => page.querySelector(`.orli-o-doc-pm-page-${part}`)!.textContent)
  expect(textOf('header')).toEqual(['Draft', 'Draft'])
  expect(textOf('page-number')).toEqual(numbers)
})

it('prints headers on pages that were only shown without', async () => {
  const { view, pages } = await openDocument({ doc: exampleDocument }, view =>
    view.getPlugin('paginator')!.setPaginationMode(false),
  )
  await view.dispatchEvent('beforePrint', undefined, undefined)
  const headers = pages().map(page => page.querySelector('.orli-o-doc-pm-page-header'))
  expect(headers.map(header => header!.textContent)).toEqual(['Draft', 'Draft'])
})

it('gives pages their headers when they come near the view, and all when they are printed', async () => {
  const page = [paragraph('text'), { type: 'page_break' }]
  const content = Array.from({ length: 30 }, () => page).flat()
  const { view, pages } = await openDocument({ doc: exampleWith({ edit_area: { content } }) })
  const headerOf = (index: number) =>
    pages().at(index)!.querySelector('.orli-o-doc-pm-page-header')!.textContent
  // Far pages have the element of a header already, only with nothing in it.
  expect([0, 1, 20, -1].map(headerOf)).toEqual(['Draft', 'Draft', '', ''])
  pages().at(-1)!.scrollIntoView()
  await expect.poll(() => headerOf(-1)).toBe('Draft')
  expect(headerOf(15)).toBe('')
  await view.dispatchEvent('beforePrint', undefined, undefined)
  expect(headerOf(15)).toBe('Draft')
})

it('copies floating drawings onto their pages, the higher order on top', async () => {
  const shape = (id: string, top: number, order = 0): NodeJson => ({
    type: 'shape',
    attrs: {
      id,
      config: {
        type: 'rect',
        ...{ left: 10, top, width: 50, height: 20, stroke: 'none', 'stroke-width': 0 },
        ...{ paddingLeft: 0, paddingTop: 0, paddingRight: 0, paddingBottom: 0 },
        ...{ alignment: 'break', order },
      },
    },
    content: [{ type: 'text_box', content: [{ type: 'paragraph' }] }],
  })
  // The text of the first page is 930.52 px high.
  const drawings = [
    ...[shape('a', 100, 3), shape('b', 100, 1), shape('c', 980.52), shape('d', 100, 3)],
    // Below the text, which ends on the second page.
    shape('e', 930.52 * 7 + 30),
  ]
  const { view, pages } = await openDocument({
    doc: exampleWith({ invisible: { content: drawings } }),
  })
  const copies = pages().map(page => [
    ...page.querySelectorAll<HTMLElement>('.orli-o-doc-pm-drawing-floating'),
  ])
  // The attribute holds the id. Later elements lie on top: `b` with order 1 comes first, then `a`
  // and `d`, which share order 3 and stay as they were listed.
  expect(copies.map(page => page.map(copy => copy.getAttribute('orligraph')))).toEqual([
    ['b', 'a', 'd'],
    ['c'],
    ['e'],
  ])
  const [copy] = copies[1]!
  expect(copy!.style.left).toBe('10px')
  // `top` runs on through the text of the pages: 980.52 − 930.52 leaves 50 on the second. By that
  // count `e` belongs on an eighth page, but just one is added after the text, where it keeps the
  // remainder of 30.
  expect(Number.parseFloat(copy!.style.top)).toBeCloseTo(50)
  expect(Number.parseFloat(copies[2]![0]!.style.top)).toBeCloseTo(30)
  expect(pages()[2]!.querySelector('.orli-o-doc-pm-page-header')!.textContent).toBe('Draft')
  // `matches` has to give false for the query to decide; null then means that nothing inside has
  // either attribute.
  expect(copy!.matches('[pm-size]') || copy!.querySelector('[pm-size], [pm-container]')).toBe(null)
  // The id must lead to the copy on the page, not to the drawing in `invisible`.
  expect(view.getPlugin('floating')!.getFloatingDom('c')).toBe(copy)
})
