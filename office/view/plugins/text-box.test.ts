/*
 * Checks how text boxes in drawings behave once drawn: where the anchor puts the text, whether
 * content beyond the box is seen, and when the box takes the pointer. Each test draws one
 * paragraph with shapes and reads the result from the styles or from the page itself.
 */
import { expect, it } from 'vitest'
import { PmElement } from '../core/pm-element/pm-element.ts'
import type { DocumentTextBoxPlugin } from './document-text-box.ts'
import { drawParagraph, findAll, shape } from './testing/document-view.ts'

// The offset is the free height times 0, a half or 1. In 100 px, 30 px of text leaves 70, so 'ctr'
// gives 35 and 'b' gives 70. Text of 130 px leaves -30, and half of that moves it up by 15.
it.each([
  ['t', 30, '0px'],
  ['ctr', 30, '35px'],
  ['b', 30, '70px'],
  ['ctr', 130, '-15px'],
])('anchored at %s, moves %i px of text in 100 px to %s', (anchor, height, top) => {
  const drawing = shape({ type: 'rect', width: 200, height: 100 })
  const [textBox] = drawing.content!
  const attrs = { ...textBox!.attrs, anchor }
  const view = drawParagraph([{ ...drawing, content: [{ ...textBox!, attrs }] }])
  const pmElement = new PmElement(findAll(view, '.orli-o-doc-pm-text-box')[0]!)
  const plugin = view.getPlugin('text_box') as DocumentTextBoxPlugin
  // The height is set by hand and the anchor applied directly, so the result doesn't hang on the
  // size of a font.
  pmElement._setContentHeight(height)
  plugin.onTextBoxAnchor(pmElement.getNode()!)
  expect(findAll(view, '.orli-o-doc-pm-text-box-content')[0]!.style.top).toBe(top)
})

it('shows what reaches out of an open box, and cuts it off at the edges of others', () => {
  const isSeen = (isOpen: boolean) => {
    const drawing = shape({ type: 'rect', width: 50, height: 50 }, { type: 'text', text: 'a' })
    const [textBox] = drawing.content!
    const attrs = { ...textBox!.attrs, isOpen }
    const view = drawParagraph([{ ...drawing, content: [{ ...textBox!, attrs }] }])
    const area = findAll(view, '.orli-o-doc-pm-text-box-area')[0]!
    const arrow = document.createElement('div')
    arrow.style.cssText = 'position: absolute; left: 0; top: 0; width: 150px; height: 20px'
    area.append(arrow)
    const { right, top } = arrow.getBoundingClientRect()
    // The arrow is 150 px wide in a box of 50, so this point lies well outside the box. Where the
    // box cuts its content off, the hit test finds something else there.
    return document.elementFromPoint(right - 5, top + 5) === arrow
  }
  expect([isSeen(true), isSeen(false)]).toEqual([true, false])
})

it('lets the pointer through to the drawing where there is no text', () => {
  const view = drawParagraph([shape({}), shape({}, { type: 'text', text: 'a' })])
  const pointers = () =>
    findAll(view, '.orli-o-doc-pm-text-box-area').map(({ style }) => style.pointerEvents)
  expect(pointers()).toEqual(['none', 'auto'])

  const plugin = view.getPlugin('text_box')!
  const empty = new PmElement(findAll(view, '.orli-o-doc-pm-text-box')[0]!).getNode()
  // While the empty box is the current one it takes the pointer. The call without a node ends that
  // and brings back 'none'.
  plugin.onCurrentTextBoxChange(empty)
  expect(pointers()).toEqual(['auto', 'auto'])
  plugin.onCurrentTextBoxChange()
  expect(pointers()).toEqual(['none', 'auto'])
})
