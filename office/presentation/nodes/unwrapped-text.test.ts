/*
 * Checks by measuring rendered DOM that lines of a text block with `unwrapped` set keep to the
 * side or middle their alignment names, however far they run past their box. One text box holds
 * the same paragraph aligned left, centre and right, and a DOM range around each line gives its
 * real edges.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { presentationOf } from '../testing/presentation-of.ts'
import { openSlides } from '../viewer/testing/open-slides.ts'

const left = 300
const width = 100

const paragraph = (textAlign: string): NodeJson => ({
  type: 'paragraph',
  attrs: { textAlign, tabStops: [{ pos: 120, type: 'left' }] },
  content: [
    { type: 'text', text: 'far' },
    { type: 'tab' },
    { type: 'text', text: 'longer than it' },
  ],
})

const unwrapped: NodeJson = {
  type: 'text_box',
  attrs: { transform: { left, top: 100, width, height: 100 } },
  content: [
    {
      type: 'text_shape',
      content: [
        {
          type: 'text_block',
          attrs: { unwrapped: true, padding: { left: 0, top: 0, right: 0, bottom: 0 } },
          content: ['left', 'center', 'right'].map(paragraph),
        },
      ],
    },
  ],
}

it('lets lines that never wrap grow away from their side, and leaves what is beside them free', async () => {
  const { slides } = await openSlides({ doc: presentationOf({ slide: { objects: [unwrapped] } }) })
  const origin = slides[0]!.getBoundingClientRect()
  const lines = [...slides[0]!.querySelectorAll('.orli-o-doc-pm-line-content')].slice(0, 3)
  const places = lines.map(line => {
    const range = document.createRange()
    range.selectNodeContents(line)
    const rect = range.getBoundingClientRect()
    // This point is 20 px past the line's right end, at half its height. If it hit the text box,
    // overflowing text would cover its neighbours.
    const beside = document.elementFromPoint(rect.right + 20, rect.top + rect.height / 2)
    expect(line.closest('.orli-o-slide-text-box')!.contains(beside)).toBe(false)
    return { start: rect.left - origin.left, end: rect.right - origin.left }
  })
  // With left 300 and width 100, the fixed points are 300 for the start, 350 for the middle and
  // 400 for the end, each to within half a pixel.
  const [first, middle, last] = places
  expect(first!.start).toBeCloseTo(left, 0)
  expect((middle!.start + middle!.end) / 2).toBeCloseTo(left + width / 2, 0)
  expect(last!.end).toBeCloseTo(left + width, 0)
  // The tab is as wide in all of them.
  expect(new Set(places.map(({ start, end }) => Math.round(end - start))).size).toBe(1)
})
