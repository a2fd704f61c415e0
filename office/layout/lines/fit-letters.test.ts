import { beforeAll, expect, it } from 'vitest'
import '#common/fonts/all-letters.ts'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { openView } from '#office/view/testing/test-view.ts'
import { linePlugins, linesDocument, linesOf } from './testing/line-view.ts'

beforeAll(provideFittedFonts)

it.each([
  ['mill', 1538],
  ['trot TROT', 4239],
])('draws "%s" as wide as in its own font, which this machine lacks', (text, width) => {
  // In Century Gothic, m is nearly five times as wide as l.
  const marks = [
    { _: 'font_family', value: 'Century Gothic' },
    { _: 'font_size', value: 75 },
  ]
  const doc = linesDocument([{ type: 'paragraph', content: [{ type: 'text', text, marks }] }])
  const view = openView({ doc, plugins: linePlugins })
  view.flush()
  const range = document.createRange()
  range.selectNodeContents(linesOf(view)[0]!.querySelector('.orli-o-doc-pm-text')!)
  expect(range.getBoundingClientRect().width).toBeCloseTo(width / 10, 0)
})
