/*
 * Tests highlights and selection outlines on a real viewer with two slides. The first slide has a
 * table and a group of two text boxes, the second a box with text and an empty one. `openSlides`
 * builds a fresh view for each test, and the tests then either call `highlight` on the viewer
 * plugin and read the markers from the page, or select objects through the indicator plugin or the
 * node type and read the outline's stroke.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { openDocument } from '#office/layout/viewer/doc-engine.ts'
import type { HighlightTarget } from '#office/layout/viewer/highlights/highlighter.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { presentationOf } from '../testing/presentation-of.ts'
import { presentationParts } from '../viewer/presentation-entry.ts'
import { highlightedType } from './outline-highlight.ts'
import { slidePositionPlugins } from './slide-position-plugins.ts'
import { findObject, findSlideById, selectWhole } from './slide-targets.ts'

const text = (text: string, ...marks: readonly object[]) =>
  ({ type: 'text', text, marks }) as NodeJson

const at = (left: number) => ({ left, top: 100, width: 200, height: 50 })

const textBox = (id: string, transform: object, ...content: readonly NodeJson[]): NodeJson => ({
  type: 'text_box',
  attrs: { id, transform },
  content: [
    {
      type: 'text_shape',
      content: [{ type: 'text_block', content: [{ type: 'paragraph', content }] }],
    },
  ],
})

const cell = (text: string): NodeJson => ({
  type: 'table_cell',
  content: [{ type: 'paragraph', content: [{ type: 'text', text }] }],
})

/**
 * `trackingSelf` puts comment `t` on the table itself, whereas comment `c` below is a mark on a
 * piece of text.
 */
const table: NodeJson = {
  type: 'table_box',
  attrs: { id: 'table', transform: at(0), trackingSelf: ['t'] },
  content: [
    {
      type: 'table_block',
      content: [
        {
          type: 'table',
          attrs: { colgroup: [{ width: 100 }, { width: 100 }] },
          content: [{ type: 'table_row', content: [cell('a'), cell('b')] }],
        },
      ],
    },
  ],
}

/**
 * The children reach beyond the stored 200 by 50: the second one ends at 300 + 200 = 500 across
 * and 20 + 50 = 70 down. Tests can so tell the measured bounds from the stored ones.
 */
const group: NodeJson = {
  type: 'object_group',
  attrs: { id: 'group', transform: at(400), trackingSelf: ['g'] },
  content: [
    textBox('first', { ...at(0), top: 0 }, text('one-'), text('two', { _: 'tracking', id: ['c'] })),
    textBox('second', { ...at(300), top: 20 }, text('three')),
  ],
}

const style = { markerClass: 'marker framed' }

async function openSlides() {
  const place = document.createElement('div')
  // Offsets and client rectangles are zero for elements outside the page, so the place has to be
  // attached before anything is measured.
  document.body.append(place)
  const slide = { objects: [table, group] }
  const view = openDocument(presentationParts, {
    place,
    doc: presentationOf(
      { slide },
      { objects: [textBox('other', at(0), text('four')), textBox('empty', at(500))] },
    ),
    comments: ['c', 't', 'g'].map(id => {
      return { id, author: 1, status: 0, text: 'Hm', timestamp: 0, lastModified: 0 }
    }),
    pluginConfigs: { viewer: { highlightConfig: { default: style, media: style } } },
  })
  // Runs for failed tests, too. `markers` searches the whole page, so a view left behind would add
  // its markers to those of the next test.
  onTestFinished(() => {
    view.destroy()
    place.remove()
  })
  await view.nextTick()
  return { view, viewer: view.getPlugin('viewer')! }
}

/**
 * In page order, which needn't be the order of the targets.
 */
const markers = () => [...document.querySelectorAll<HTMLElement>('.marker')]

// Comment `c` is only on "two", but the text of the whole object is marked. `constructor` is a
// name that every plain object inherits, so a careless lookup would find something for it.
it.each<[string, HighlightTarget, string[]]>([
  [
    'the text of an object, also in a group',
    { type: 'floating', floatingId: 'first' },
    ['one-two'],
  ],
  ['the cells of a table', { type: 'floating', floatingId: 'table' }, ['a', 'b']],
  ['what a comment is on', { type: 'comment', commentId: 'c' }, ['one-two']],
  ['what a comment is on as a whole', { type: 'comment', commentId: 't' }, ['a', 'b']],
  ['nothing for an object of another slide', { type: 'floating', floatingId: 'other' }, []],
  ['nothing for an unknown comment', { type: 'comment', commentId: 'constructor' }, []],
  ['nothing of another type', { type: 'watermark' }, []],
])('marks %s', async (_name, target, expected) => {
  const { viewer } = await openSlides()
  // For comments the slide id makes no difference, as their slide is found from where the range
  // begins. For `other` it does: that object is on the second slide, so it isn't found on `s0`.
  const { removeMarker } = await viewer.highlight(
    { slideId: 's0', ...target },
    { skipScroll: true },
  )
  // A marker lies within the element of the text that it marks, so the parent's text tells what
  // was marked.
  expect(markers().map(marker => marker.parentElement!.textContent)).toEqual(expected)
  removeMarker()
  expect(markers()).toEqual([])
})

it('covers a whole slide, or an object that shows a file or has no text', async () => {
  const { viewer } = await openSlides()
  await viewer.highlight(
    [
      { type: 'note', slideId: 's1' },
      { type: 'floating', slideId: 's0', floatingId: 'group', fileId: 'a.png' },
      { type: 'floating', slideId: 's1', floatingId: 'empty' },
      { type: 'comment', commentId: 'g' },
    ],
    { skipScroll: true },
  )
  const boxes = markers().map(marker => [
    marker.closest('.orli-o-slide-slide')!.id,
    marker.offsetLeft,
    marker.offsetTop,
    marker.offsetWidth,
    marker.offsetHeight,
  ])
  // The group starts at 400, 100 and its children span 500 by 70. It comes twice, for the file
  // target and for comment `g`. The note is the first target but comes third, since its slide
  // follows in the page, and it covers all of the 960 by 540.
  expect(boxes).toEqual([
    ['s0', 400, 100, 500, 70],
    ['s0', 400, 100, 500, 70],
    ['s1', 0, 0, 960, 540],
    ['s1', 500, 100, 200, 50],
  ])
})

it('scrolls to the first target alone', async () => {
  const { view, viewer } = await openSlides()
  // The spy still calls the real method, so the promise below settles as it does in use.
  const scroll = vi.spyOn(view.getPlugin('scroll')!, 'scroll')
  const targets = ['s1', 's0'].map(slideId => ({ type: 'slide', slideId }))
  const { scrollPromise } = await viewer.highlight(targets)
  await scrollPromise
  expect(scroll).toHaveBeenCalledTimes(1)
  expect(markers()).toHaveLength(2)
})

// The numbers are the distance from the top of the slide and the height, both in px.
it.each([
  ['group', [100, 70]],
  // One row, which is lower than the stored box.
  ['table', [100, 23]],
])('scrolls to where a %s shows', async (id, expected) => {
  const { view } = await openSlides()
  const found = findSlideById(view.doc, 's0')!
  const selection = selectWhole(view.doc, findObject(found, id)!)!
  const { top, bottom } = view.getPlugin('scroll')!.getSelectionRect(selection)!
  // The selection's rectangle is relative to the window, so the slide's own top is taken off.
  // Rounding evens out fractions of a pixel from the layout.
  const slideTop = found.node.dom!.getBoundingClientRect().top
  expect([top - slideTop, bottom - top].map(Math.round)).toEqual(expected)
})

it('outlines the objects that somebody else has selected, until they leave them', async () => {
  const { view } = await openSlides()
  view.initPlugins(slidePositionPlugins)
  const objects = selectWhole(view.doc, findObject(findSlideById(view.doc, 's0')!, 'first')!)!
  // Stands in for the action that editors bring along. It gives the same objects for whatever
  // selection it is asked about.
  const action = { findFloatingSelection: () => objects }
  Object.assign(view.plugin, { operator: { getAction: () => action, destroy: () => {} } })
  const indicator = view.getPlugin('indicator')!
  const others = indicator.getCollabControl()
  const outlines = () =>
    [...view.content.querySelectorAll('rect[rx]')].map(rect => rect.getAttribute('stroke'))
  // The second round replaces Ann's first outline. If red were still on the object's list, it
  // would show again once blue is cleared, and the last check would fail.
  for (const color of ['red', 'blue']) {
    others.trigger('Ann', objects, { color })
    indicator.drawIndicator()
    expect(outlines()).toEqual([color])
  }
  others.clear('Ann')
  expect(outlines()).toEqual([])
})

it('shows the outline of the highest rank, and the next one when that goes', async () => {
  const { view } = await openSlides()
  const { node } = findObject(findSlideById(view.doc, 's0')!, 'first')!
  const sel = selectWhole(view.doc, findObject(findSlideById(view.doc, 's0')!, 'first')!)!
  const outlineOf = (color: string, rank: number) => ({ sel, color, rank, onMouseOut: vi.fn() })
  const [own, ann, bob] = [outlineOf('green', 2), outlineOf('red', 1), outlineOf('blue', 1)]
  const type = highlightedType(node)!
  const shown = () => node.dom!.querySelector('rect[rx]')?.getAttribute('stroke')
  const colors = [ann, own, bob].map(highlight => {
    type.showHighlight(node, highlight)
    return shown()
  })
  // Equal rank puts the latest first, but green has rank 2 and stays in front. The list ends up as
  // green, blue, red.
  expect(colors).toEqual(['red', 'green', 'green'])
  // Green is removed twice: the second time it is no longer on the list, so blue stays. Without
  // blue, red is next, and after red the rectangle itself is gone.
  const left = [own, own, bob, ann].map(highlight => {
    type.removeHighlight(node, highlight)
    return shown()
  })
  expect(left).toEqual(['blue', 'blue', 'red', undefined])
})
