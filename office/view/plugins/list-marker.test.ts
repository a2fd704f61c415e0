/*
 * Checks what the markers of list items look like in a drawn view: text, fonts, bullet pictures
 * and background. Each test hands list configs and item levels to `drawMarkers`, which opens a
 * view of its own and returns the marker elements in document order, ready to be compared by
 * index.
 */
import { expect, it } from 'vitest'
import { linePlugins, linesDocument, text } from '#office/layout/lines/testing/line-view.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { openView } from '../testing/test-view.ts'

/** The markers of a list with an item at each of the levels. */
function drawMarkers(configs: readonly AttrValues[], levels: readonly number[]): Element[] {
  // The items share one `listId`, so their numbers run on from item to item.
  const items = levels.map(listLevel => ({
    type: 'paragraph',
    attrs: { listId: 'list', listLevel },
    content: [text('item')],
  }))
  const doc = linesDocument(items, { listMap: { list: { type: 'ol', configs } } })
  const view = openView({ doc, plugins: linePlugins })
  view.flush()
  return [...view.content.querySelectorAll('.orli-o-doc-pm-list-item')]
}

// Levels [0, 0, 1] put the third item at path [2, 1], so "%1.%2-5" gives "II.1-5"; the 5 follows
// no percent sign and stays literal. In "%0%1%2%" only %1 has a config, which leaves "1%".
it.each<[string, AttrValues[], number[], string[]]>([
  [
    'the number as its template says',
    [{ format: 'decimal', text: '(%1)' }],
    [0, 0],
    ['(1)', '(2)'],
  ],
  [
    'the numbers of outer levels, each in the format of its level',
    [
      { format: 'upperRoman', text: '%1.' },
      { format: 'decimal', text: '%1.%2-5' },
    ],
    [0, 0, 1],
    ['I.', 'II.', 'II.1-5'],
  ],
  ['nothing for a level that is not there', [{ format: 'decimal', text: '%0%1%2%' }], [0], ['1%']],
  ['a bullet', [{ format: 'bullet', text: '%1' }], [0], ['●']],
  ['no endless template', [{ format: 'decimal', text: '%1'.repeat(60) }], [0], ['1'.repeat(50)]],
])('writes %s', (_what, configs, levels, markers) => {
  expect(drawMarkers(configs, levels).map(marker => marker.textContent)).toEqual(markers)
})

it.each([
  ['Wingdings', 'bullet_§', '', ''],
  ['Georgia', 'bullet_§', 'Arial', 'normal'],
  ['Georgia', 'chineseCounting', 'SimSun', ''],
])('draws a marker of the font %s in the format %s in "%s"', (value, format, family, weight) => {
  const marks = [{ _: 'font_family', value, eastAsia: 'SimSun' }]
  const [marker] = drawMarkers([{ format, text: '%1', marks }], [0])
  // Where the marker's font will do, as in the Wingdings row, the piece is bare text without a
  // span, and both values fall back to ''.
  const style = marker!.querySelector<HTMLElement>('.orli-o-doc-pm-list-item-text > span')?.style
  expect([style?.fontFamily.replaceAll('"', '') ?? '', style?.fontWeight ?? '']).toEqual([
    expect.stringMatching(`^${family}(, (sans-)?serif)?$`),
    weight,
  ])
})

it('draws a picture as a bullet whether or not the marker has a font', () => {
  const marks = [{ _: 'font_family', value: 'Georgia' }]
  // A marker without a font mark is joined into one text unless it has a picture.
  for (const config of [{ marks }, {}]) {
    const [marker] = drawMarkers([{ format: 'picture_a.png', text: '%1', ...config }], [0])
    expect(marker!.querySelector('[data-orli-bullet-picture="a.png"]')).not.toBeNull()
  }
})

it('draws the ground of a marker behind its letters alone', () => {
  const marks = [{ _: 'background_color', value: '#ff0000' }]
  const [marker] = drawMarkers([{ format: 'decimal', text: '%1.', marks }], [0])
  const { style } = marker!.querySelector<HTMLElement>('.orli-o-doc-pm-list-item-text')!
  expect([style.backgroundColor, style.display]).toEqual(['rgb(255, 0, 0)', 'inline'])
})
