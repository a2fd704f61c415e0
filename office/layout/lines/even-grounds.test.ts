/*
 * Draws a right-to-left line that mixes fonts and sizes, and compares the edges of its coloured
 * backgrounds as the browser shows them.
 */
import { expect, it } from 'vitest'
import { openView } from '#office/view/testing/test-view.ts'
import { linePlugins, linesDocument, text } from './testing/line-view.ts'

it('makes the colours behind Arabic and Latin words equally high', () => {
  const yellow = { _: 'background_color', value: '#ffff00' }
  // The last word is the largest but has no background, so it must not make those of the others
  // higher.
  const content = [
    text('سلام', yellow, { _: 'font_size', value: 20 }),
    text('Word', yellow, { _: 'font_size', value: 12 }, { _: 'font_family', value: 'monospace' }),
    text('سلام', { _: 'font_size', value: 40 }),
  ]
  const attrs = { direction: 'rtl', textAlign: 'right' }
  const doc = linesDocument([{ type: 'paragraph', attrs, content }])
  const view = openView({ doc, plugins: linePlugins })
  view.flush()
  const grounds = view.content.querySelectorAll('[style*="background-color"]')
  const [first, second] = Array.from(grounds, ground => ground.getBoundingClientRect())
  expect(grounds).toHaveLength(2)
  // Tops and bottoms are compared apart, since equal heights alone could still be shifted.
  expect(Math.abs(first!.top - second!.top)).toBeLessThan(1)
  expect(Math.abs(first!.bottom - second!.bottom)).toBeLessThan(1)
})
