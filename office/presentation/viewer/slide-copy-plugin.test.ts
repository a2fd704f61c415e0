/*
 * Selects text in drawn decks, sends a copy event and checks what it puts on the clipboard. The
 * builders make the JSON of text boxes and tables, and `find` turns a visible text into a DOM
 * position, which serves as one end of a selection. The later tests cover long decks, where the
 * browser's selection spans fewer slides than the copy does, and pictures lying between texts.
 */
import { expect, it } from 'vitest'
import { sendClipboardEvent } from '#common/testing/clipboard-event.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { presentationOf } from '../testing/presentation-of.ts'
import { openSlides } from './testing/open-slides.ts'

/**
 * Nodes in `before` precede the text in the same paragraph, such as a tab or a page number.
 */
const paragraph = (text: string, attrs = {}, ...before: readonly NodeJson[]): NodeJson => ({
  type: 'paragraph',
  attrs,
  content: [...before, { type: 'text', text }],
})
const transform = { left: 0, top: 0, width: 120, height: 100 }
const textBox = (...content: readonly NodeJson[]): NodeJson => ({
  type: 'text_box',
  attrs: { transform },
  content: [
    {
      type: 'text_shape',
      content: [{ type: 'text_block', attrs: { listMap: { a: { type: 'ol' } } }, content }],
    },
  ],
})
const cell = (text: string): NodeJson => ({ type: 'table_cell', content: [paragraph(text)] })
const table: NodeJson = {
  type: 'table',
  attrs: { colgroup: [{ width: 60 }, { width: 60 }] },
  content: [
    { type: 'table_row', content: [cell('a long cell'), cell('b1')] },
    { type: 'table_row', content: [cell('a2'), cell('b2')] },
  ],
}
const tableBox: NodeJson = {
  type: 'table_box',
  attrs: { transform },
  content: [{ type: 'table_block', content: [table] }],
}

/**
 * Both items share one list and level, so the second goes on counting: "1." and then "2.".
 */
const item = { listId: 'a', listLevel: 0 }
/**
 * Two slides: the first shows a layout's note behind its own title and list, the second has a
 * table and a page number, which reads 2 there.
 */
const doc = () =>
  presentationOf(
    {
      layout: { objects: [textBox(paragraph('a note that stands behind each slide'))] },
      slide: {
        objects: [
          textBox(paragraph('a title that takes several lines'), paragraph('below')),
          textBox(
            paragraph('the first of all the items', item),
            // Its number hangs far out.
            paragraph('another', { ...item, tabStops: [{ pos: 34 }] }, { type: 'tab' }),
          ),
        ],
      },
    },
    {
      objects: [
        tableBox,
        textBox(paragraph(' of two', {}, { type: 'text', text: 'page ' }, { type: 'page_number' })),
      ],
    },
  )

/** Where the slide shows a text, as a place in that text. */
function find(slide: Element, text: string, isEnd: boolean): [node: Node, offset: number] {
  // Takes the first match in document order. A text spread over several DOM text nodes isn't
  // found, so the tests search for short words.
  const walker = document.createTreeWalker(slide, NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) {
    const node = walker.currentNode as Text
    // One character replaces one character, so the index found also holds in the node's own data.
    // For an end, the length is added: "b2" found at 0 gives offset 2.
    const at = node.data.replaceAll('\u00a0', ' ').indexOf(text)
    if (at >= 0) return [node, at + (isEnd ? text.length : 0)]
  }
  throw new Error(`The slide doesn't show "${text}".`)
}

const copySelected = (type = 'text/plain') => sendClipboardEvent().getData(type)

// Each row names the slide and word where the selection starts, those where it ends, and the text
// expected. Lines wrapped by the narrow boxes add no breaks, cells are parted by tabs and rows by
// line breaks. An item keeps its number even if the selection starts in the middle of its text.
it.each([
  ['a paragraph without its lines', 0, 'title', 0, 'several', 'title that takes several'],
  ['items with their numbers', 0, 'first', 0, 'another', '1.\tfirst of all the items\n2.\tanother'],
  ['one text after the other', 0, 'below', 0, 'first', 'below\n1.\tthe first'],
  ['the rows of a table', 1, 'long', 1, 'b2', 'long cell\tb1\na2\tb2'],
  ['the number of a slide', 1, 'page', 1, 'of', 'page 2 of'],
  ['from slide to slide', 0, 'another', 1, 'cell', '2.\tanother\na long cell\t'],
  ['what stands behind the slide', 0, 'note', 0, 'each', 'note that stands behind each'],
])('copies %s', async (_name, fromSlide, from, toSlide, to, text) => {
  const { slides } = await openSlides({ doc: doc() })
  getSelection()!.setBaseAndExtent(
    ...find(slides[fromSlide]!, from, false),
    ...find(slides[toSlide]!, to, true),
  )
  expect(copySelected()).toBe(text)
})

it('selects the slides near the view alone when all of a long deck is selected, and copies all', async () => {
  const texts = Array.from({ length: 30 }, (_, index) => `text ${index}`)
  // The first argument makes a slide without objects, so the deck has 31 slides, and `text 0`
  // stands on the slide with index 1.
  const { view, slides } = await openSlides({
    doc: presentationOf({}, ...texts.map(text => ({ objects: [textBox(paragraph(text))] }))),
    pluginConfigs: { whole_selection: { maximum: 0 } },
  })
  // With `true`, a slide that is only partly selected counts too.
  const isSelected = (at: number) => getSelection()!.containsNode(slides[at]!, true)

  document.execCommand('selectAll')
  expect([0, 30].map(isSelected)).toEqual([true, false])
  expect(copySelected()).toBe(texts.join('\n'))

  slides[30]!.scrollIntoView()
  // The selection follows the scrolling with a delay, so it is polled, while the copied text stays
  // the same.
  await expect.poll(() => [0, 30].map(isSelected)).toEqual([false, true])
  expect(copySelected()).toBe(texts.join('\n'))

  slides[0]!.scrollIntoView()
  await expect.poll(() => isSelected(0)).toBe(true)
  view.getPlugin('zoom')!.setZoomLevel(0.1)
  // Zooming out shows more slides without any scrolling. `last` is the lowest slide whose top is
  // above the window's bottom edge. The one right after it isn't checked, and `last + 2` must
  // still be an index of the deck.
  const last = slides.findLastIndex(slide => slide.getBoundingClientRect().top < innerHeight)
  await expect.poll(() => [last, last + 2].map(isSelected)).toEqual([true, false])
})

it('copies pictures where they lie among the texts, and none beside what is selected', async () => {
  const picture = (file_id: string): NodeJson => ({
    type: 'image_box',
    attrs: { transform },
    content: [{ type: 'image', attrs: { file_id } }],
  })
  // The address ends with the file's id, so the copied `src` tells which picture it is.
  const { slides } = await openSlides({
    doc: presentationOf(
      {},
      { objects: [textBox(paragraph('above')), picture('a'), textBox(paragraph('below'))] },
      { objects: [picture('b')] },
    ),
    pluginConfigs: { image: { requestImageUrl: async id => `data:image/png,${id}` } },
  })
  const [, slide] = slides
  getSelection()!.setBaseAndExtent(...find(slide!, 'above', false), ...find(slide!, 'below', true))
  const copied = () => {
    const page = new DOMParser().parseFromString(copySelected('text/html'), 'text/html')
    // Elements come in document order. A paragraph has no `src`, so its text is taken instead.
    return [...page.querySelectorAll('p, img')].map(el => el.getAttribute('src') ?? el.textContent)
  }
  // The address comes from an async function, so the first copies may lack the picture. Picture
  // `b` lies on the next slide, outside the selection, and must not appear.
  await expect.poll(copied).toEqual(['above', 'data:image/png,a', 'below'])
  expect(copySelected()).toBe('above\nbelow')
})
