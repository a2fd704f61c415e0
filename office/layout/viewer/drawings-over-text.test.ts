/*
 * Checks where drawings end up among the text: their corners, their page, and what lies in front.
 * Small helpers build the JSON, which is opened as a view and measured by client rectangles or
 * `elementFromPoint`. The cases with many text boxes open no view, but run the renderer's
 * generator step by step into loose elements.
 */
import { describe, expect, it } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson, documentOf } from '#office/schema/testing/document-of.ts'
import { openText } from './testing/open-text.ts'

const openPages = (...body: readonly NodeJson[]) => openDocument(documentJson(body))

async function openDocument(doc: NodeJson) {
  const view = openText({ doc })
  await view.nextTick()
  return [...view.content.querySelectorAll<HTMLElement>('.orli-o-doc-pm-page')]
}

const attrs = { textAlign: 'center', paddingTop: 30, paddingBottom: 0 }
const text: NodeJson = { type: 'text', text: 'text' }
const paragraph = (...content: NodeJson[]): NodeJson => ({ type: 'paragraph', attrs, content })

function line(alignment: string, top: number): NodeJson {
  // Without height, stroke or padding at the left and top, the measured rectangle starts right at
  // `left` and `top`.
  const config = { type: 'line', alignment, left: 10, top, width: 50, height: 0 }
  const noPadding = { paddingLeft: 0, paddingTop: 0, paddingRight: 0, 'stroke-width': 0 }
  return { type: 'connector', attrs: { config: { ...config, ...noPadding } } }
}

const drawingOf = (page: HTMLElement | undefined) => page?.querySelector('.orli-o-doc-pm-drawing')

it.each([
  // The paragraph starts 96 px from the page's edges, its text below that.
  ['of its paragraph', 'over', -5, 91],
  ['of its page', 'over-page', 300, 300],
])('places a drawing by the corner %s, where it takes no room', async (_case, kind, top, y) => {
  const heightOf = (page: HTMLElement) =>
    page.querySelector<HTMLElement>('.orli-o-doc-pm-paragraph')!.offsetHeight
  const [plain] = await openPages(paragraph(text))
  const [page] = await openPages(paragraph(line(kind, top), text))
  const corner = page!.getBoundingClientRect()
  const place = drawingOf(page)!.getBoundingClientRect()
  // Sideways, both kinds count from where the paragraph starts: 96 + 10 = 106. Downwards, `over`
  // does too, 96 − 5 = 91, while `over-page` counts from the page's edge. Neither the centring nor
  // the 30 px of padding shifts them.
  expect([place.left - corner.left, place.top - corner.top].map(Math.round)).toEqual([106, y])
  expect(heightOf(page!)).toBe(heightOf(plain!))
})

it('has a drawing go to the next page with its text', async () => {
  // 930.52 px of text fit on a page.
  const above = { type: 'paragraph', attrs: { paddingTop: 905, paddingBottom: 0 } }
  // The padding above leaves 930.52 − 905 = 25.52 px, too little for the empty line there and this
  // text.
  const below = { ...paragraph(line('over', 0), text), attrs: { paddingTop: 0, paddingBottom: 0 } }
  const pages = await openPages(above, below)
  expect(pages.map(page => drawingOf(page) != null)).toEqual([false, true])
})

it('shows what stands in the room beside the text of a box', async () => {
  const raised = {
    type: 'paragraph',
    attrs: { indentLeft: -15, indentFirst: -15 },
    content: [text],
  }
  const insets = { anchor: 't', lIns: 20, tIns: 0, rIns: 0, bIns: 0 }
  const config = { type: 'rect', alignment: 'over', left: 0, top: 0, width: 90, height: 60 }
  const box = { type: 'text_box', attrs: insets, content: [raised] }
  const [page] = await openPages(paragraph({ type: 'shape', attrs: { config }, content: [box] }))
  const line = drawingOf(page)!.querySelector('.orli-o-doc-pm-line-content')!
  // `elementFromPoint` finds nothing outside the window, so the line has to be scrolled to before
  // it is measured.
  line.scrollIntoView()
  const letters = document.createRange()
  letters.selectNodeContents(line)
  const { left, top, height } = letters.getBoundingClientRect()
  // The negative indents pull the text into the inset of 20 px. A point 3 px into the letters
  // finds the line only if nothing cuts it off or covers it there.
  expect(line.contains(document.elementFromPoint(left + 3, top + height / 2))).toBe(true)
})

it('ends the lines of a box where it does, whatever spaces they end with', async () => {
  const words = { type: 'text', text: 'several words that need more lines' }
  const aligned = { type: 'paragraph', attrs: { textAlign: 'right' }, content: [words] }
  const config = { type: 'rect', alignment: 'over', left: 0, top: 0, width: 90, height: 90 }
  const box = { type: 'text_box', content: [aligned] }
  const [page] = await openPages(paragraph({ type: 'shape', attrs: { config }, content: [box] }))
  const lines = drawingOf(page)!.querySelectorAll('.orli-o-doc-pm-text')
  const ends = [...lines].map(line => Math.round(line.getBoundingClientRect().right))
  // The words must have wrapped, as a single line would have a single end anyway.
  expect(ends.length).toBeGreaterThan(2)
  expect(new Set(ends).size).toBe(1)
})

describe('a paragraph of many text boxes', () => {
  const config = { type: 'rect', alignment: 'over', width: 50, height: 20 }
  const box = { type: 'text_box', content: [paragraph(text)] }
  const shape = { type: 'shape', attrs: { config }, content: [box] }
  const doc = documentOf(paragraph(...Array.from({ length: 50 }, () => shape)))
  const page = document.createElement('div')
  // Returns the generator without running it. `placeOf` can send a node's children to another
  // element; undefined keeps the usual container.
  const drawInSteps = (placeOf?: (node: Node) => Element | undefined) =>
    doc.schema.getDomRenderer().getNodeGenerator(doc, page, {
      pos: -1,
      filterContentProgressiveRenderable: 'EditArea',
      overrideChildContainer: (node, _element, container) => placeOf?.(node) ?? container,
    })

  it('comes in steps, and is seen when it is whole', () => {
    const steps = drawInSteps()
    const texts = []
    while (!steps.next().done) texts.push(page.textContent)
    // More than 50 steps pass with the page still empty, and then the whole text is there at once:
    // the paragraph is put in after its boxes are drawn, so no part of it shows before.
    expect(texts.filter(shown => shown === '').length).toBeGreaterThan(50)
    expect(new Set(texts)).toEqual(new Set(['', 'text'.repeat(50)]))
  })

  it('goes to the next page if the last one was filled meanwhile', () => {
    const [last, next] = [document.createElement('div'), document.createElement('div')]
    let place = last
    const steps = drawInSteps(node => (node.is('EditArea') ? place : undefined))
    // This stops within the paragraph, which takes more than 50 steps before it shows, as the test
    // above has it.
    for (let step = 0; step < 30; step++) steps.next()
    place = next
    while (!steps.next().done);
    // So the container has to be asked for when the paragraph is finished; one chosen at its start
    // would be `last`.
    expect([last.childElementCount, next.textContent]).toEqual([0, 'text'.repeat(50)])
  })
})

async function openWithHeader(header: NodeJson, body: NodeJson, areaAttrs = {}) {
  // Rebuilds the tree from the top down. A header gets the new content in place of its own, the
  // edit area keeps its content and gains attributes, and `page_decorate` is left with
  // `place-show` alone.
  const change = (node: NodeJson): NodeJson => {
    if (node.type === 'header') return { ...node, content: [header] }
    const content = node.content?.map(change)
    if (node.type === 'edit_area') return { ...node, attrs: { ...node.attrs, ...areaAttrs } }
    const attrs = node.type === 'page_decorate' ? { 'place-show': true } : node.attrs
    return { ...node, attrs, content }
  }
  const [page] = await openDocument(change(documentJson([body])))
  return page!
}

it('has all of the text above what stands in a header, however high in its order', async () => {
  const config = { type: 'rect', alignment: 'over', left: 0, top: 0, width: 400, height: 400 }
  const ground: NodeJson = { type: 'shape', attrs: { config: { ...config, order: 9 } } }
  const page = await openWithHeader(paragraph(ground), paragraph(text))
  const words = page.querySelector('.orli-o-doc-pm-page-content .orli-o-doc-pm-paragraph')!
  const { left, top } = words.getBoundingClientRect()
  // Without a drawing in the header, the next check would prove nothing.
  expect(page.querySelector('.orli-o-doc-pm-page-header .orli-o-doc-pm-drawing')).not.toBeNull()
  // The paragraph has 30 px of padding, so 35 px down is 5 px into its text.
  expect(words.contains(document.elementFromPoint(left + 2, top + 35))).toBe(true)
})

it.each([
  ['behind it where they share their layers', true],
  ['before it elsewhere', false],
])('has a cover behind the text that reaches over the header %s', async (_, sharesLayers) => {
  // `left` counts from 96 px inside the page, so −96 is the page's own edge; from the top, 900 px
  // reach over header and text.
  const size = { left: -96, top: 0, width: 700, height: 900 }
  const config = { type: 'rect', alignment: 'over-page', ...size, fill: '#00ff00', order: -9 }
  const cover: NodeJson = { type: 'shape', attrs: { config } }
  const page = await openWithHeader(paragraph(text), paragraph(cover, text), { sharesLayers })
  // The viewer lets the pointer through drawings, to keep text selectable. `elementFromPoint`
  // would look through the cover too, and find the words even where they are hidden.
  for (const part of page.querySelectorAll<SVGElement>('.orli-o-doc-pm-drawing *'))
    part.style.pointerEvents = 'auto'
  const words = page.querySelector('.orli-o-doc-pm-page-header .orli-o-doc-pm-text')!
  const { left, top } = words.getBoundingClientRect()
  expect(words.contains(document.elementFromPoint(left + 2, top + 5))).toBe(sharesLayers)
})
