import { expect, it } from 'vitest'
import { ReadingOrder, type TextPart } from './reading-order.ts'

type Piece = readonly [x: number, text: string]

/** A line of letters that are 10 units wide. */
function read(...pieces: readonly Piece[]): string {
  const parts = pieces.map(([x, str], index) => ({
    str,
    dir: 'ltr',
    transform: [12, 0, 0, 12, x, 700],
    width: 10 * str.length,
    height: 12,
    fontName: 'f',
    hasEOL: index === pieces.length - 1,
  }))
  const order = new ReadingOrder()
  const text = (all: Iterable<TextPart>) =>
    Array.from(all, part => ('str' in part ? part.str + (part.hasEOL ? '|' : '') : '')).join('')
  return text(order.take(parts))
}

/** Each piece stands right behind the one before. */
function row(...texts: readonly string[]): readonly Piece[] {
  let x = 100
  return texts.map(text => {
    const piece = [x, text] as const
    x += 10 * text.length
    return piece
  })
}

it.each<[string, readonly Piece[], string]>([
  ['letters of their own, as shapes', row('.', 'ﺎ', 'ﻬ', 'ﻠ', 'ﺧ', 'دا'), 'داخلها.|'],
  [
    'words and numbers from the left',
    row('גם', ' ', 'Visual', ' ', '2.5', ' ', 'עם'),
    'עם Visual 2.5 גם|',
  ],
  ['two numbers', row('34', ' ', '12', ' ', 'עם'), 'עם 12 34|'],
  ['a time', row('30', ':', '10', ' ', 'עם'), 'עם 30:10|'],
  ['brackets as they look', row('גם', ' ', '(', 'עם', ')'), '(עם) גם|'],
  ['brackets as they are meant', row('גם', ' ', ')', 'עם', '('), '(עם) גם|'],
  [
    'a passage within a text from the left',
    row('It means ', 'לכם', ' ', 'שלום', ' (peace).'),
    'It means שלום לכם (peace).|',
  ],
  [
    'words that are drawn as they are read',
    [
      [200, 'שלום'],
      [150, 'לכם'],
      [100, 'abc'],
    ],
    'שלום לכם abc|',
  ],
  [
    'cells from the right, letter by letter',
    [
      [200, 'מ'],
      [210, 'ש'],
      [100, 'ל'],
      [110, 'ג'],
    ],
    'שמ גל|',
  ],
  [
    'no other text',
    [
      [200, 'b'],
      [100, '(a'],
    ],
    'b(a|',
  ],
])('reads %s', (_name, pieces, text) => {
  expect(read(...pieces)).toBe(text)
})
