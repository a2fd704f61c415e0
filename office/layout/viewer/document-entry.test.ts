import { expect, it, onTestFinished } from 'vitest'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentSchema } from '#office/schema/spec/document.ts'
import { exampleDocument } from '#office/schema/testing/example-document.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { ChartPlugin } from '#office/view/plugins/chart.ts'
import { replaceText } from '#office/view/testing/test-view.ts'
import type { PaginatorPlugin } from '../pagination/paginator-plugin.ts'
import type { DocEngineConfig } from './doc-engine.ts'
import { readDocument } from './document-entry.ts'
import type { FloatingPlugin } from './floating-plugin.ts'
import type { ViewerPlugin } from './viewer-plugin.ts'
import type { ZoomPlugin } from './zoom-plugin.ts'

async function openDocument(config: DocEngineConfig = {}, prepare?: (view: EditorView) => void) {
  const view = globalThis.Vellumra.createDocEngine({ place: document.body, ...config })
  prepare?.(view)
  onTestFinished(() => {
    view.destroy()
    view.wrapper.remove()
  })
  await view.nextTick()
  const pages = () => [...view.content.querySelectorAll<HTMLElement>('.orli-o-doc-pm-page')]
  return { view, pages }
}

/** The example with other parts in place of some of its own. */
function exampleWith(parts: Readonly<Record<string, Partial<NodeJson>>>): NodeJson {
  const content = exampleDocument.content!.map(part => ({ ...part, ...parts[part.type] }))
  return { ...exampleDocument, content }
}

it('shows an empty page without a document', async () => {
  const { pages } = await openDocument()
  expect(pages()).toHaveLength(1)
})

it('refuses a document of a later version', () => {
  const attrs: AttrValues = { ...documentSchema.getPresetJson().attrs, schema: 14 }
  const { createDocEngine } = globalThis.Vellumra
  expect(() => createDocEngine({ doc: { type: 'doc', attrs } })).toThrow('newer')
})

it('shows the same document when it was read in steps before', async () => {
  const steps = readDocument(exampleDocument)
  let step = steps.next()
  while (!step.done) step = steps.next()
  const { view } = await openDocument({ doc: step.value })
  const { view: direct } = await openDocument({ doc: exampleDocument })
  expect(String(view.doc)).toBe(String(direct.doc))
  expect(view.content.textContent).toBe(direct.content.textContent)
})

it('lays the options of the caller over its own', async () => {
  const emptyImageSize = { width: 1, height: 1 }
  const { view } = await openDocument({ pluginConfigs: { chart: { emptyImageSize } } })
  expect(view.getPlugin<ChartPlugin>('chart')!.options).toMatchObject({
    emptyImageSize,
    emptyImageUrl: expect.stringMatching(/^data:image.svg/),
  })
})

it('gives a page the room that it takes at the zoom, and scales what is in it', async () => {
  const { view, pages } = await openDocument({ doc: exampleDocument })
  const viewer = view.getPlugin<ViewerPlugin>('viewer')!
  expect([viewer.getPageCount(), viewer.getClientPageSize().width]).toEqual([2, 794])
  view.getPlugin<ZoomPlugin>('zoom')!.setZoomLevel(1.005)
  for (const page of pages()) {
    const body = page.firstElementChild as HTMLElement
    expect([page.style.width, body.style.width]).toEqual(['798px', '793.7px'])
    expect(body.style.transform).toBe('scale(1.005)')
  }
})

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

it('shows a changed header on every page', async () => {
  const { view, pages } = await openDocument({ doc: exampleDocument })
  let at = 0
  view.doc.descendants((node, pos) => {
    if (node.isText && node.textDescendants() === 'Draft') at = pos
  })
  replaceText(view, at, at + 5, 'Final')
  await view.nextTick()
  const headers = pages().map(page => page.querySelector('.orli-o-doc-pm-page-header'))
  expect(headers.map(header => header!.textContent)).toEqual(['Final', 'Final'])
})

it('prints headers on pages that were only shown without', async () => {
  const { view, pages } = await openDocument({ doc: exampleDocument }, view =>
    view.getPlugin<PaginatorPlugin>('paginator')!.setPaginationMode(false),
  )
  await view.dispatchEvent('beforePrint', undefined, undefined)
  const headers = pages().map(page => page.querySelector('.orli-o-doc-pm-page-header'))
  expect(headers.map(header => header!.textContent)).toEqual(['Draft', 'Draft'])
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
  expect(copies.map(page => page.map(copy => copy.getAttribute('orligraph')))).toEqual([
    ['b', 'a', 'd'],
    ['c'],
    ['e'],
  ])
  const [copy] = copies[1]!
  expect(copy!.style.left).toBe('10px')
  expect(Number.parseFloat(copy!.style.top)).toBeCloseTo(50)
  expect(Number.parseFloat(copies[2]![0]!.style.top)).toBeCloseTo(30)
  expect(pages()[2]!.querySelector('.orli-o-doc-pm-page-header')!.textContent).toBe('Draft')
  expect(copy!.matches('[pm-size]') || copy!.querySelector('[pm-size], [pm-container]')).toBe(null)
  expect(view.getPlugin<FloatingPlugin>('floating')!.getFloatingDom('c')).toBe(copy)
})
