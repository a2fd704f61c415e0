/*
 * Checks which blocks `markDirections` turns, by their text and alignment together.
 */
import { expect, it } from 'vitest'
import { markDirections } from './block-directions.ts'

it('has paragraphs and lists read from the right where their lines do', () => {
  const copy = document.createElement('div')
  copy.innerHTML = `<p style="text-align: right">שלום (abc).</p><p style="text-align: left">\u200fשלום</p>
    <p style="text-align: left">שלום, a word of an English text</p><p style="text-align: right">12 May</p>
    <ul><li><p style="text-align: right">שלום.</p></li></ul>`
  markDirections(copy)
  const directions = Array.from(copy.querySelectorAll<HTMLElement>('p, ul, li'), ({ dir }) => dir)
  // In document order, the list and its item come before the paragraph that turned them: the last
  // three belong to `ul`, `li` and `p`.
  expect(directions).toEqual(['rtl', 'rtl', '', '', 'rtl', 'rtl', 'rtl'])
})
