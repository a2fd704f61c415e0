/*
 * Opens small documents, highlights places in them and compares the markers with the boxes that
 * the browser reports for the same content. `openDocument` builds the view with a known marker
 * class, by which `markers` then finds the results in the page. Most of the checks are about
 * geometry, so they depend on real layout, and several run at a zoom other than 1 to show that
 * marker and content scale alike. Tests of position skip the scroll where it doesn't matter.
 */
import { expect, it, vi } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { TextSelection } from '#office/model/selection/text-selection.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import type { DocEngineConfig } from '../doc-engine.ts'
import { documentPositionPlugins } from '../indicators/document-position-plugins.ts'
import { openText } from '../testing/open-text.ts'
import type { HighlightTarget } from './highlighter.ts'

/**
 * With no padding and no line, a drawing's box should have just the size in its config, so a width
 * of 40 can be expected as 40 times the zoom.
 */
const noPadding = { paddingLeft: 0, paddingTop: 0, paddingRight: 0, paddingBottom: 0 }
const noLine = { stroke: 'none', 'stroke-width': 0 }

const text = (text: string, ...marks: readonly object[]) =>
  ({ type: 'text', text, marks }) as NodeJson

/**
 * The indexes matter to the tests: 0 is a paragraph whose second text carries the comment's id, 1
 * a table of one row with two cells, 2 a paragraph with a picture among its text.
 */
const blocks: readonly NodeJson[] = [
  { type: 'paragraph', content: [text('one-'), text('two', { _: 'tracking', id: ['c'] })] },
  {
    type: 'table',
    attrs: { colgroup: [{ width: 113 }, { width: 113 }] },
    content: [
      {
        type: 'table_row',
        content: ['a', 'b'].map(cell => ({
          type: 'table_cell',
          content: [{ type: 'paragraph', content: [text(cell)] }],
        })),
      },
    ],
  },
  {
    type: 'paragraph',
    content: [
      text('with'),
      {
        type: 'picture',
        attrs: { id: 'inline', config: { width: 40, height: 30, ...noPadding, ...noLine } },
      },
    ],
  },
]

/**
 * Put into the `invisible` part instead of the body, so it doesn't shift the child indexes.
 */
const floating: NodeJson = {
  type: 'shape',
  attrs: {
    id: 'floating',
    config: {
      type: 'rect',
      ...{ left: 200, top: 300, width: 80, height: 50, alignment: 'break' },
      ...noPadding,
      ...noLine,
    },
  },
  content: [{ type: 'text_box', content: [{ type: 'paragraph' }] }],
}

/**
 * `attrs` are merged into those of the body and also leave the floating shape out. With a `doc` of
 * its own, a test's `blocks` are not used, which is why some pass an empty list.
 */
async function openDocument(
  blocks: readonly NodeJson[],
  zoom = 1,
  attrs?: NodeJson['attrs'],
  doc = documentJson(blocks),
) {
  const content = doc.content!.map(part =>
    part.type === 'invisible'
      ? { ...part, content: attrs ? [] : [floating] }
      : part.type === 'edit_area'
        ? { ...part, attrs: { ...part.attrs, ...attrs } }
        : part,
  )
  // The comment has the id that the tracking marks in the texts refer to, and `markerClass` is the
  // class that `markers` looks for.
  const config: DocEngineConfig = {
    doc: { ...doc, content },
    comments: [{ id: 'c', author: 1, status: 0, text: 'Hm', timestamp: 0, lastModified: 0 }],
    pluginConfigs: { viewer: { highlightConfig: { default: { markerClass: 'marker' } } } },
  }
  const view = openText(config)
  await view.nextTick()
  view.getPlugin('zoom')!.setZoomLevel(zoom)
  return { view, viewer: view.getPlugin('viewer')! }
}

const markers = () => [...document.querySelectorAll<HTMLElement>('.marker')]

// Paths are followed index by index: [1, 0, 1] goes to the table, its only row and the second
// cell, "b". 99 is cut down to the last index, 2, and [0, 3] stops at the paragraph, as a
// textblock ends the walk. The id `constructor` is a name that plain objects inherit, so a
// careless lookup by key would find something.
it.each([
  ['a paragraph', { type: 'edit_area', childPath: [0] }, ['one-two']],
  ['the last one for a path that leads too far', { type: 'edit_area', childPath: [99] }, ['with']],
  [
    'a paragraph for a path that goes on in it',
    { type: 'edit_area', childPath: [0, 3] },
    ['one-two'],
  ],
  ['a table', { type: 'edit_area', childPath: [1] }, ['a', 'b']],
  ['a cell', { type: 'edit_area', childPath: [1, 0, 1] }, ['b']],
  ['nothing of another type', { type: 'slide', childPath: [0] }, []],
  ['nothing for an unknown drawing', { type: 'drawing', drawingId: 'constructor' }, []],
  ['nothing for an unknown comment', { type: 'comment', commentId: 'constructor' }, []],
])('marks %s', async (_name, target, expected) => {
  const { viewer } = await openDocument(blocks)
  const { removeMarker } = await viewer.highlight(target, { skipScroll: true })
  // A marker is put inside what it marks, so its parent's text tells what was found; the table
  // gives one marker for each cell.
  expect(markers().map(marker => marker.parentElement!.textContent)).toEqual(expected)
  // The remover must be callable even where nothing was marked.
  removeMarker()
  expect(markers()).toEqual([])
})

it.each([1, 2])('puts markers where things are at zoom %d', async zoom => {
  const { view, viewer } = await openDocument(blocks, zoom)
  const boxOf = (element: Element) => {
    const { left, top, width, height } = element.getBoundingClientRect()
    // Precision 0 lets the values differ by less than half a pixel; the -1 used further down
    // allows less than five.
    return [left, top, width, height].map(value => expect.closeTo(value, 0))
  }
  const markerOf = async (target: HighlightTarget) => {
    const { removeMarker } = await viewer.highlight(target, { skipScroll: true })
    const { left, top, width, height } = markers()[0]!.getBoundingClientRect()
    // Removed at once, so that the first marker found for the next target is its own.
    removeMarker()
    return [left, top, width, height]
  }
  const find = (selector: string) => view.content.querySelector(selector)!
  const drawing = await markerOf({ type: 'drawing', drawingId: 'floating' })
  expect(drawing).toEqual(boxOf(find('.orli-o-doc-pm-page [orligraph="floating"]')))

  // Only left and width are compared here, so the marker's top and height may differ from the
  // picture's.
  const [left, , width] = await markerOf({ type: 'drawing', drawingId: 'inline' })
  const picture = find('[orligraph="inline"]').getBoundingClientRect()
  expect([left, width]).toEqual([expect.closeTo(picture.left, 0), expect.closeTo(40 * zoom, -1)])

  const cell = await markerOf({ type: 'edit_area', childPath: [1, 0, 0] })
  // 113 px without half of both borders
  expect(cell[2]).toBeCloseTo(112 * zoom)

  const comment = await markerOf({ type: 'comment', commentId: 'c' })
  const word = [...view.content.querySelectorAll('.orli-o-doc-pm-page [data-orli-inline]')].find(
    element => element.textContent === 'two',
  )!
  // A comment is marked by a caret at its start: it must stand at most 2 px, times the zoom,
  // before the word, with its middle between the word's top and bottom.
  const middle = comment[1]! + comment[3]! / 2
  const { left: start, top, bottom } = word.getBoundingClientRect()
  expect(comment[0]).toBeGreaterThan(start - 2 * zoom)
  expect(comment[0]).toBeLessThan(start)
  expect(middle).toBeGreaterThan(top)
  expect(middle).toBeLessThan(bottom)
})

it('puts them on text in the second column', async () => {
  const columns = [0, 300].map(left => ({ left, width: 280 }))
  const columnSections = [{ block: 0, end: 4, left: 0, columns }]
  const paragraphs = ['a', 'b', 'c'].map(name => ({ type: 'paragraph', content: [text(name)] }))
  // The break is a block too, so "c" has index 3 and the section ends at 4.
  const second = [{ type: 'page_break', attrs: { endsColumn: true } }, paragraphs[2]!]
  const { view, viewer } = await openDocument([...paragraphs.slice(0, 2), ...second], 2, {
    columnSections,
  })
  await viewer.highlight({ type: 'edit_area', childPath: [3] }, { skipScroll: true })
  const marker = markers()[0]!.getBoundingClientRect()
  const lines = [...view.content.querySelectorAll('.orli-o-doc-pm-page .orli-o-doc-pm-line')]
  const line = lines.find(({ textContent }) => textContent === 'c')!.getBoundingClientRect()
  // The second column starts 300 px after the first, which zoom 2 makes 600, so text still in the
  // first column would fail here.
  expect(line.left).toBeGreaterThan(600)
  expect([marker.left, marker.top]).toEqual([
    expect.closeTo(line.left, -1),
    expect.closeTo(line.top, -1),
  ])
})

it.each([
  ['of right-to-left text', 'rtl', ['שלום עולם ', 'מודגש מאוד ', 'סוף השורה']],
  ['within text in both directions', 'ltr', ['one שלום ', 'עולם two ', 'three']],
])('covers the words %s', async (_name, direction, words) => {
  // The mark on the middle words gives them an inline element of their own, which the test looks
  // up below.
  const content = words.map((word, index) =>
    text(word, ...(index === 1 ? [{ _: 'tracking', id: ['c'] }] : [])),
  )
  const attrs = { textAlign: direction === 'rtl' ? 'justify' : 'left' }
  const { view } = await openDocument([{ type: 'paragraph', attrs, content }])
  // No highlight is made in this test, so the plugin that draws the indicator is registered by
  // hand.
  view.initPlugins(documentPositionPlugins)
  // The 2 steps over the openings of the body and the paragraph. In the mixed case the first words
  // have 9 characters, so the selection starts 11 after the body's position and is 8 long.
  const start = view.doc.queryChildResolvedPos('EditArea')!.pos + 2 + words[0]!.length
  const selection = TextSelection.create(view.doc, start, start + words[1]!.trim().length)
  const indicator = view
    .getPlugin('indicator')!
    .getSelectionControl()
    .createIndicator(selection.toMultiSelection()!, {})!
  const covered = indicator.elements.map(element => element.getBoundingClientRect())

  const range = document.createRange()
  const word = [...view.content.querySelectorAll('.orli-o-doc-pm-page [data-orli-inline]')].find(
    element => element.textContent.replace(/\s/g, ' ').trim() === words[1]!.trim(),
  )!
  const inner = document.createTreeWalker(word, NodeFilter.SHOW_TEXT).nextNode() as Text
  range.setStart(inner, 0)
  range.setEnd(inner, words[1]!.trim().length)
  const expected = [...range.getClientRects()].map(({ left, right }) => [left, right])
  // In the mixed line the two Hebrew words run from right to left, so the selected one stands left
  // of the unselected one, and "two" comes after both: the selection falls into two boxes with a
  // gap.
  expect(expected.length).toBe(direction === 'rtl' ? 1 : 2)
  // The indicator's elements are expected from left to right, an order that the browser's
  // rectangles needn't have.
  expect(covered.map(({ left, right }) => [left, right])).toEqual(
    expected
      .toSorted(([a], [b]) => a! - b!)
      .map(sides => sides.map(side => expect.closeTo(side, 0))),
  )
})

// Sixty paragraphs push the target far down, and the first of `blocks` thus has index 60.
it('brings the start of what is highlighted into sight at every zoom', async () => {
  const { view, viewer } = await openDocument(
    [...Array(60).fill({ type: 'paragraph', content: [text('above')] }), ...blocks],
    3,
  )
  const { scrollPromise } = await viewer.highlight({ type: 'edit_area', childPath: [60] })
  await scrollPromise
  const { left, top } = markers()[0]!.getBoundingClientRect()
  const { margin } = view.getPlugin('scroll')!.getDefaultScrollerInfo()
  expect([left, top]).toEqual([expect.closeTo(margin, 0), expect.closeTo(margin, 0)])
})

it('scrolls to the first target alone', async () => {
  const { view, viewer } = await openDocument(blocks)
  // Spied on before highlighting, as the call to count happens during it.
  const scroll = vi.spyOn(view.getPlugin('scroll')!, 'scroll')
  const targets = [2, 0, 1].map(index => ({ type: 'edit_area', childPath: [index] }))
  const { scrollPromise } = await viewer.highlight(targets)
  await scrollPromise
  expect(scroll).toHaveBeenCalledTimes(1)
  // One marker for each of the two paragraphs and two for the table's cells: all targets are
  // marked though one is scrolled to.
  expect(markers()).toHaveLength(4)
})

it.each([
  ['the first page', {}, 0],
  ['the second page where a cover has none', { skipsFirst: true }, 1],
])('covers %s for the watermark', async (_, config, index) => {
  // The break gives the document two pages, so index 1 exists for the case that skips the first.
  const json = documentJson([{ type: 'paragraph' }, { type: 'page_break' }, { type: 'paragraph' }])
  const attrs = { finalSection: { watermark: { type: 'text', config } } }
  const content = json.content!.map(part => (part.type === 'settings' ? { ...part, attrs } : part))
  const { view, viewer } = await openDocument([], 1, undefined, { ...json, content })
  await viewer.highlight({ type: 'watermark' }, { skipScroll: true })
  const page = view.content.querySelectorAll('.orli-o-doc-pm-page')[index]!
  expect(markers()[0]!.getBoundingClientRect()).toEqual(page.getBoundingClientRect())
})

it('marks the words on a page that is shown smaller than others', async () => {
  const wide = { type: 'paragraph', content: [text('some words to '), text('find')] }
  const json = documentJson([{ type: 'paragraph' }, { type: 'page_break' }, wide])
  // The second section starts at block 2, right after the break, and its paper is far wider than
  // the first page.
  const sections = [{ block: 0 }, { block: 2, paper: { width: 1600, height: 900 } }]
  const doc = {
    ...json,
    content: json.content!.map(part =>
      part.type === 'page_decorate' ? { ...part, attrs: { ...part.attrs, sections } } : part,
    ),
  }
  const { view, viewer } = await openDocument([], 1.5, undefined, doc)
  await viewer.highlight({ type: 'edit_area', childPath: [2] })
  const parts = [...view.doc.child(3).child(2).dom!.querySelectorAll('*')]
  // Elements come in document order, so the last match is the innermost one, whose box fits the
  // word more closely than that of the line around it.
  const [first, last] = ['some', 'find'].map(
    word => parts.findLast(part => part.textContent.startsWith(word))!,
  )
  const [marker] = markers().map(each => each.getBoundingClientRect())
  expect(marker!.left).toBeCloseTo(first!.getBoundingClientRect().left, 0)
  expect(marker!.right).toBeCloseTo(last!.getBoundingClientRect().right, 0)
})
