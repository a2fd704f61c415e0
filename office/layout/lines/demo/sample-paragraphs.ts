/*
 * Builds the document of the demo as plain JSON. Small helpers make the paragraphs for lists,
 * contents and table-like rows, and `sampleParagraphs` puts them in order. List items name their
 * list by an id, which has to be a key of the `listMap` in `sampleLists`.
 */
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { text } from '../testing/line-view.ts'

const prose =
  'Lines are broken by the engine, not by the browser, so that a page ends where its author saw it end. ' +
  'The browser only draws them, each in an element of its own.'

const tab: NodeJson = { type: 'tab' }

function paragraph(attrs: AttrValues, ...content: readonly NodeJson[]): NodeJson {
  // The caller's attributes come last, so that a `paddingBottom` of 0 replaces the 8.
  return { type: 'paragraph', attrs: { paddingBottom: 8, ...attrs }, content }
}

const item = (listId: string, listLevel: number, words: string) =>
  paragraph({ listId, listLevel, paddingBottom: 0 }, text(words))

/**
 * The only tab stop is a right one, so page numbers of one or two digits end at the same place,
 * behind a row of dots.
 */
const contents = (title: string, page: string) =>
  paragraph(
    { tabStops: [{ pos: 600, type: 'right', leader: 'dot' }], paddingBottom: 0 },
    text(title),
    tab,
    text(page),
  )

/**
 * A tab goes before each cell but the first, so four cells use up the three stops. In the first
 * row "Tea" starts the line, "green" begins at 150, "2.50" is centred on 320, and "12" ends at 500
 * behind underscores.
 */
const row = (...cells: readonly string[]) =>
  paragraph(
    {
      tabStops: [
        { pos: 150, type: 'left' },
        { pos: 320, type: 'center' },
        { pos: 500, type: 'right', leader: 'underscore' },
      ],
      paddingBottom: 0,
    },
    ...cells.flatMap((cell, i) => (i === 0 ? text(cell) : [tab, text(cell)])),
  )

const latinAndChinese = { _: 'font_family', value: 'Times New Roman', eastAsia: 'Noto Sans CJK SC' }

/**
 * The first four have the same prose, so that they differ by their alignment alone.
 */
export const sampleParagraphs: readonly NodeJson[] = [
  ...['left', 'center', 'right', 'justify'].map(textAlign => paragraph({ textAlign }, text(prose))),
  paragraph({ indentFirst: 40, indentLeft: 20, indentRight: 60, lineHeight: 1.5 }, text(prose)),
  contents('1. What a line is', '3'),
  contents('2. How long lines are cut', '17'),
  row('Tea', 'green', '2.50', '12'),
  row('Coffee', 'black', '3.00', '7'),
  paragraph({}),
  item('steps', 0, 'Measure the fonts.'),
  item('steps', 1, 'Once for each, in a frame that nobody sees.'),
  item('steps', 1, 'Never while a page is drawn.'),
  item('steps', 0, `Break the text. ${prose}`),
  item('points', 0, 'Spaces'),
  item('points', 1, 'Tabs'),
  item('points', 2, 'Ideographs'),
  ...['A foreword', 'Another one', 'Thanks'].map(words => item('roman', 0, words)),
  paragraph({}),
  paragraph(
    {},
    text('E = mc'),
    text('2', { _: 'superscript' }),
    text(' and H', { _: 'font_size', value: 16 }),
    text('2', { _: 'font_size', value: 16 }, { _: 'subscript' }),
    text('O; ', { _: 'font_size', value: 16 }),
    text('a link', { _: 'link', href: 'example.com' }, { _: 'underline' }),
    text(', then '),
    text('Latin letters 和汉字 in one run', latinAndChinese),
    { type: 'hard_break' },
    text('after a break'),
  ),
]

export const sampleLists: AttrValues = {
  listMap: {
    steps: { type: 'ol' },
    points: { type: 'ul' },
    roman: { type: 'ol', configs: [{ format: 'lowerRoman', text: '%1.' }] },
  },
}
