import { groupBy } from 'es-toolkit'
import { expect, it } from 'vitest'
import { allScripts } from '#common/text/characters/all-scripts.ts'
import { openView } from '#office/view/testing/test-view.ts'
import { lettersFromLeft, linePlugins, linesDocument, linesOf, text } from './testing/line-view.ts'

const pluginConfigs = { line_breaker: { scripts: { rules: allScripts } } }

/** The characters of each line as they stand from left to right, without spaces. */
function readLines(container: Element): string[] {
  const lines = groupBy(lettersFromLeft(container), ({ bottom }) => Math.round(bottom))
  return Object.values(lines).map(line => line.map(({ letter }) => letter).join(''))
}

it.each([
  ['right', 'הפגישה תתקיים ב-Grand Hotel, London (room 12), בשעה 18:00.', 110],
  ['left', 'המכתב הגיע ב-12 באפריל 2024, בשעה 10:30 (לפני הצהריים) אל המשרד.', 150],
  ['justify', 'טלפון: 03-123-4567, פקס 03 765 4321.', 110],
  ['right', 'كانت جيدة جدا 2010-2020 و', 110],
  ['left', 'המסמך הזה מתייחס לשנים 2010-2020 בלבד.', 80],
  // A bracket that was opened on the line before
  ['right', 'שלום (abc a/b 1,000 def) 3.5 2010-2020 עולם.', 140],
  // Numbers in texts of their own
  ['right', '2010-2020| 12| שלום עולם וברוכים הבאים', 110],
])(
  'puts the text of a line in order by the whole paragraph: %s, "%s"',
  (textAlign, words, width) => {
    const attrs = { textAlign, indentRight: 600 - width }
    const content = words.split('|').map(part => text(part))
    const doc = linesDocument([{ type: 'paragraph', attrs, content }])
    const view = openView({ doc, plugins: linePlugins, pluginConfigs })
    view.flush()

    const paragraph = document.createElement('p')
    const { font } = getComputedStyle(view.content.querySelector('.orli-o-doc-pm-text')!)
    Object.assign(paragraph.style, { font, width: `${width}px`, whiteSpace: 'pre-wrap' })
    paragraph.dir = textAlign === 'left' ? 'ltr' : 'rtl'
    paragraph.textContent = words.replaceAll('|', '')
    view.wrapper.append(paragraph)
    expect(linesOf(view).length).toBeGreaterThan(1)
    expect(readLines(view.content)).toEqual(readLines(paragraph))
  },
)

it('parts words and numbers at tabs, as in contents', () => {
  const content = [text('מטרת על'), { type: 'tab' }, text('16')]
  const doc = linesDocument([{ type: 'paragraph', content }])
  const view = openView({ doc, plugins: linePlugins, pluginConfigs })
  view.flush()
  expect(readLines(view.content)).toEqual(['לעתרטמ16'])
})

it('hangs the number of a right-to-left list item out at the right', () => {
  const attrs = { textAlign: 'right', listId: 'numbers', indentRight: 400 }
  const words = text('המכתב הגיע בבוקר מוקדם, והדרך אל העיר הייתה ארוכה')
  const doc = linesDocument([{ type: 'paragraph', attrs, content: [words] }], {
    listMap: { numbers: { type: 'ol' } },
  })
  const view = openView({ doc, plugins: linePlugins, pluginConfigs })
  view.flush()
  const { left } = view.content.getBoundingClientRect()
  const ends = linesOf(view).map(line => {
    const container = line.querySelector('[pm-container]')!
    return Math.round(container.getBoundingClientRect().right - left)
  })
  expect(ends.length).toBeGreaterThan(1)
  expect(new Set(ends)).toEqual(new Set([200]))
})

it('leaves lines whole that turn at every letter', () => {
  const content = [text('\u2067a\u2069'.repeat(600))]
  const view = openView({
    doc: linesDocument([{ type: 'paragraph', content }]),
    plugins: linePlugins,
    pluginConfigs,
  })
  view.flush()
  const lines = linesOf(view)
  expect(lines.length).toBeGreaterThan(1)
  expect(view.content.querySelectorAll('.orli-o-doc-pm-text').length).toBeLessThan(200)
})
