/*
 * Checks the markup of `drawParagraphs`, mostly as the browser lays it out: the string goes into a
 * `div` that is attached, measured and removed again. Under `vertical-rl` lines are columns, so
 * `clientWidth` is the thickness of a paragraph with its block padding, and the top of a `span`
 * shows its indent. Two tests compare the string alone.
 */
import { expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { lettersFromLeft } from '#office/layout/lines/testing/line-view.ts'
import type { NodeJson } from '../../document-json.ts'
import { drawParagraphs } from './draw-paragraphs.ts'

it('keeps the lines, spaces and indents of text in columns', () => {
  const paragraph = (attrs: NodeJson['attrs'], size = 15): NodeJson => ({
    type: 'paragraph',
    attrs: { lineHeight: 1, ...attrs },
    content: [{ type: 'text', text: '一', marks: [{ _: 'font_size', value: size }] }],
  })
  const page = document.createElement('div')
  page.style.cssText = 'position:absolute;top:0;writing-mode:vertical-rl;height:200px'
  page.innerHTML = drawParagraphs([
    paragraph({ paddingTop: 50 }),
    paragraph({ lineHeight: 2, paddingTop: 10, indentFirst: 40 }),
    paragraph({ indentLeft: 30, indentFirst: 30 }),
    // The engine's lines are no lower than those of 11 points.
    paragraph({ lineHeight: 0.5 }, 5.5),
  ])
  document.body.append(page)
  // Size 15 gives a line of 24, or 1.6 times as much. The second paragraph has 10 + 2 × 24 = 58;
  // the last counts as size 11, and 0.5 × 11 × 1.6 = 8.8 is rounded to 9.
  const widths = [...page.children].map(({ clientWidth }) => clientWidth)
  const tops = [...page.querySelectorAll('span')].map(span => span.getBoundingClientRect().top)
  page.remove()
  // Nothing stands above the first one.
  expect(widths).toEqual([24, 58, 24, 9])
  // `indentFirst` counts from the edge, not from `indentLeft`: the third paragraph begins at 30,
  // not at 60.
  expect(tops).toEqual([0, 40, 30, 0])
})

itInTestFonts('begins the text behind a marker where its other lines begin', () => {
  const content: NodeJson[] = [
    { type: 'text', text: '•' },
    { type: 'tab' },
    { type: 'text', text: 'one' },
  ]
  const page = document.createElement('div')
  page.style.cssText = 'position:absolute;top:0;writing-mode:vertical-rl;height:200px'
  page.innerHTML = drawParagraphs([
    { type: 'paragraph', attrs: { indentLeft: 40, indentFirst: 10 }, content },
  ])
  document.body.append(page)
  // The box around the marker, the marker's run and the text's run; the tab itself isn't drawn.
  // The box begins at 40 + (10 - 40) = 10 and is at least 40 - 10 = 30 long, so the text begins at
  // 40.
  const [marker, sign, text] = page.querySelectorAll('span')
  const tops = [marker, sign, text].map(span => span!.getBoundingClientRect().top)
  page.remove()
  expect(tops).toEqual([10, 10, 40])
})

it('has lines as low as their letters', () => {
  const page = document.createElement('div')
  page.style.font = '11pt/1.2 serif'
  const content: NodeJson[] = [{ type: 'text', text: 'a', marks: [{ _: 'font_size', value: 8 }] }]
  page.innerHTML = drawParagraphs([{ type: 'paragraph', content }])
  document.body.append(page)
  // A line in the font of the page would be 11pt × 1.2 = 17.6px high.
  expect(page.clientHeight).toBeLessThan(15)
  page.remove()
})

it('keeps smaller letters on the grid of their page, and gives larger ones more room', () => {
  const page = document.createElement('div')
  page.style.cssText = 'position:absolute;writing-mode:vertical-rl;height:200px'
  const lineBox = { height: 48, baseline: 30, size: 27, isLeast: true }
  page.innerHTML = drawParagraphs(
    [12, 54].map(value => ({
      type: 'paragraph',
      attrs: { lineBox },
      content: [{ type: 'text', text: '一', marks: [{ _: 'font_size', value }] }],
    })),
  )
  document.body.append(page)
  const widths = [...page.children].map(({ clientWidth }) => clientWidth)
  page.remove()
  expect(widths).toEqual([48, 96])
})

it('underlines letters that are struck out, too', () => {
  const marks = [{ _: 'underline' }, { _: 'strike' }] as const
  const drawn = drawParagraphs([
    { type: 'paragraph', content: [{ type: 'text', text: 'a', marks }] },
  ])
  // Both have to be in one declaration, as a second `text-decoration` would replace the first.
  expect(drawn).toContain('text-decoration:underline line-through;')
})

it('puts signs in order by the direction of their text', () => {
  const order = { _: 'text_direction', value: 'ltr' } as const
  // Two runs of one direction share one `dir` span. In a span of its own, the "#" would land to
  // the left of the "C".
  const content: NodeJson[] = [
    { type: 'text', text: 'C', marks: [order] },
    { type: 'text', text: '#', marks: [order, { _: 'strong' }] },
    { type: 'text', text: ' אב:' },
  ]
  const page = document.createElement('div')
  page.innerHTML = drawParagraphs([{ type: 'paragraph', attrs: { direction: 'rtl' }, content }])
  document.body.append(page)
  const letters = lettersFromLeft(page).map(({ letter }) => letter)
  page.remove()
  expect(letters.join('')).toBe(':באC#')
})

it('keeps the marker apart from words that run to the left with their tab', () => {
  const marks = [{ _: 'text_direction', value: 'rtl' }] as const
  const content: NodeJson[] = [
    { type: 'text', text: '1' },
    { type: 'tab', marks },
    { type: 'text', text: 'אחת', marks },
  ]
  const drawn = drawParagraphs([{ type: 'paragraph', attrs: { indentLeft: 40 }, content }])
  // The tab is dropped, so a `dir` span must not open at it and close behind the text.
  expect(drawn.split('<span').length).toBe(drawn.split('</span>').length)
})
