/*
 * Checks that pieces of text, placed by hand, come out of `ReadingOrder` in the order in which
 * they are read. A case lists its pieces as they are drawn; `read` makes them into text items, and
 * `textOf` joins what `take` yields, with a "|" at line ends. `row` works out places for pieces
 * that touch, while other cases give their own, since gaps, overlaps and steps back matter there.
 * Expected texts are in reading order, which an editor may show turned round.
 */
import { expect, it } from 'vitest'
import type { TextPart } from './line-places.ts'
import { ReadingOrder } from './reading-order.ts'

type Piece = readonly [x: number, text: string, y?: number]

/** A line of letters that are 10 units wide. */
function read(...pieces: readonly Piece[]): string {
  // Only the last piece ends a line, which makes `take` hand on what it has gathered. An earlier
  // "|" has to come from the heights: "Two" at 690 is 10 below "One" at 700, more than half of the
  // height of 12, and in the same column, so a new line begins.
  const parts = pieces.map(([x, str, y = 700], index) => ({
    str,
    dir: 'ltr',
    transform: [12, 0, 0, 12, x, y],
    width: 10 * str.length,
    height: 12,
    fontName: 'f',
    hasEOL: index === pieces.length - 1,
  }))
  // Each call needs a `ReadingOrder` of its own, since it remembers where texts were drawn: "גם"
  // at 100 begins several cases, and would be emptied as a repeated text from the second one on.
  // Nothing is read until `textOf` goes through the generator.
  return textOf(new ReadingOrder().take(parts))
}

/**
 * Signs of marked content have no `str` and add nothing.
 */
const textOf = (parts: Iterable<TextPart>): string =>
  Array.from(parts, part => ('str' in part ? part.str + (part.hasEOL ? '|' : '') : '')).join('')

/** Each piece stands right behind the one before. */
function row(...texts: readonly string[]): readonly Piece[] {
  // Moves on by the width that `read` gives a piece, so that no gap arises: '34', ' ' and '12'
  // start at 100, 120 and 130.
  let x = 100
  return texts.map(text => {
    const piece = [x, text] as const
    x += 10 * text.length
    return piece
  })
}

// In the second case, Hebrew words at both ends make the line one from the right. Its groups are
// turned round, but "Visual 2.5" stays one group, as a word from the left keeps the number behind
// it. Fractions in places stand for small overlaps: "د" at 190.4 ends at 200.4, which is 0.4 past
// the start of "م", and still has to count as a step back.
it.each<[string, readonly Piece[], string]>([
  ['letters of their own, as shapes', row('.', 'ﺎ', 'ﻬ', 'ﻠ', 'ﺧ', 'دا'), 'داخلها.|'],
  [
    'words and numbers from the left',
    row('גם', ' ', 'Visual', ' ', '2.5', ' ', 'עם'),
    'עם Visual 2.5 גם|',
  ],
  ['two numbers', row('34', ' ', '12', ' ', 'עם'), 'עם 12 34|'],
  ['a date', row('در', ' ', '۱۳', '۶۵', '/', '۰۳', ' ', 'تولد'), 'تولد ۱۳۶۵/۰۳ در|'],
  ['a telephone number in Hebrew', row('03', '-', '12', ' ', 'טלפון'), 'טלפון 03-12|'],
  ['one in Arabic', row('456-011', ' ', 'هاتف'), 'هاتف 011-456|'],
  [
    'money and per cents in Hebrew',
    row('17', '%', ' ', 'או', ' ', '$', '5', ' ', 'עם'),
    'עם $5 או 17%|',
  ],
  ['per cents in Arabic', row('%', '17', ' ', 'خصم'), 'خصم 17%|'],
  ['a colon behind a word from the left', row('גם', ' ', ':V1'), 'V1: גם|'],
  ['an address behind a word', row('info@a.com', ' ', ':', 'אתר'), 'אתר: info@a.com|'],
  ['a time', row('30', ':', '10', ' ', 'עם'), 'עם 30:10|'],
  ['brackets as they look', row('גם', ' ', '(', 'עם', ')'), '(עם) גם|'],
  ['brackets as they are meant', row('גם', ' ', ')', 'עם', '('), '(עם) גם|'],
  [
    'brackets behind one that stands alone',
    row(')', 'עם', '(', ' ', 'גם', ' )', 'א'),
    'א) גם (עם)|',
  ],
  ['the number of an item', row(': עם', 'Server', ' ', '.', '1'), '1. Server: עם|'],
  ['the page behind a title', row('12', '....', 'FAQ', ' ', 'ספרים'), 'ספרים FAQ....12|'],
  ['signs behind a number', row('!15%', ' ', 'עם'), 'עם 15%!|'],
  ['several signs in a row', row('.)', '3', ' ', 'עם', '('), '(עם 3).|'],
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
    'joined letters that are drawn one by one as they are read, each a little over the last',
    [
      [200, 'م'],
      [190.4, 'د'],
      [180.8, 'ی'],
    ],
    'مدی|',
  ],
  [
    'a point to the left of a letter, in a text from the right',
    [
      [200, 'עם'],
      [180, 'a'],
      [177, '.'],
    ],
    'עם a.|',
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
    'letters that are drawn when the rest of the line is there',
    [
      [100, '-'],
      [170, ','],
      [120, 'Abcde'],
      [190, 'f'],
    ],
    '- Abcde, f|',
  ],
  [
    'signs that are drawn later around a word within a text from the right',
    [
      [300, 'עם'],
      [245, '('],
      [285, ')'],
      [255, 'API'],
    ],
    'עם (API)|',
  ],
  [
    'signs that are drawn before the letters around them',
    [
      [150, '.'],
      [100, 'Abcde'],
      [170, 'f'],
    ],
    'Abcde. f|',
  ],
  [
    'marks of lists that are drawn behind their items, in lines close to each other',
    [
      [130, 'One'],
      [105, '1.'],
      [130, 'Two', 690],
      [105, '2.', 690],
    ],
    '1. One|2. Two|',
  ],
  [
    'the sign that ends a line of a document from the right',
    [
      [120, 'ISO'],
      [110, '.'],
    ],
    'ISO.|',
  ],
  [
    'words from the left that are drawn from the right, with the signs around them',
    [
      [200, 'One'],
      [190, ','],
      [130, 'Two'],
      [110.1, '.)'],
    ],
    'One, Two).|',
  ],
  [
    'cells without Hebrew or Arabic as they are',
    [
      [300, 'b'],
      [200, '->'],
      [100, '(a'],
    ],
    'b -> (a|',
  ],
  [
    'the number of an item whose parts are drawn as they are read',
    [
      [300, '1'],
      [290, '.'],
      [220, 'Server'],
      [180, ': עם'],
    ],
    '1. Server: עם|',
  ],
  [
    'cells from the left whose words are drawn from the right',
    [
      [155, 'עם'],
      [130, 'UI'],
      [150, ' '.repeat(15)],
      [300, 'גם'],
    ],
    'עם UI גם|',
  ],
  [
    'brackets around words whose pieces overlap a little',
    [
      [300, 'סטטוס'],
      [290, '('],
      [210.1, 'Dropdown'],
      [200.2, ')'],
    ],
    'סטטוס(Dropdown)|',
  ],
])('reads %s', (_name, pieces, text) => {
  // Compares spaces, too: the one in "שמ גל" is in no piece, and is added because the line steps
  // back over a wide gap.
  expect(read(...pieces)).toBe(text)
})

it('reads marks with the letters that they are drawn before, without the spaces seen around them', () => {
  // Marks have no width and a line may end at a mark, neither of which `read` can give.
  const piece = (str: string, x: number, width: number, y = 700, hasEOL = false) => ({
    str,
    dir: 'rtl',
    transform: [12, 0, 0, 12, x, y],
    width,
    height: 12,
    fontName: 'f',
    hasEOL,
  })
  // "ג" starts at 115, 5 behind the end of "ל", so a space stays between them. "ב" starts at 125,
  // just where "ג" ends, so the space seen there has to go.
  const parts = [
    piece('ל', 100, 10),
    piece(' ִ', 119, 0),
    piece(' ', 110, 5),
    piece('ג', 115, 10),
    piece('ָ', 130, 0),
    piece(' ', 125, 4),
    piece('ב', 125, 10),
    // The first mark of the next line
    piece('ֵ', 108, 0, 680, true),
    piece('ש', 105, 10, 680),
    piece('ם', 115, 10, 680, true),
  ]
  // The mark at 680 ends the first line but is 20 below its letters, so it moves on to "ש", while
  // the line end stays behind "ל".
  expect(textOf(new ReadingOrder().take(parts))).toBe('בָגִ ל|םשֵ|')
})

// Accents at 703 and dots at 698 stay in their line, being less than half a height away. Copies
// count as repeated up to 1.2 away, a tenth of the height: "Bold" at 101 is dropped, the one at
// 150 stays. "11 12" at 101.5 is too far from the first "11" at 100, so the later copies have to
// be remembered for its start to be taken off.
it.each<[string, readonly Piece[], string]>([
  [
    'accents with the letters over which they are drawn',
    [
      [100, 'aqu´'],
      [130, 'ı, fran¸'],
      [200, 'caise, '],
      [270, 'ˇ', 703],
      [268, 'Cas´'],
    ],
    'aquí, française, Čas´|',
  ],
  [
    'cedillas with the capitals above them',
    [
      [100, 'FRANC'],
      [144, '¸ AIS'],
      [183, '¸ ˜'],
      [204, 'A'],
    ],
    'FRANÇAIŞ Ã|',
  ],
  [
    'dots below letters with these',
    [
      [100, 'Vis'],
      [123, '. n', 698],
      [144, '. u.', 698],
    ],
    'Viṣṇu.|',
  ],
  ['quotes as they are', row('a `', 'b` ', 'c´', 'd'), 'a `b` c´d|'],
  [
    'once what is drawn again for bold letters and shadows',
    [
      [100, 'Bold'],
      [100.4, 'Bold'],
      [101, 'Bold', 699],
      [150, 'Bold'],
    ],
    'BoldBold|',
  ],
  [
    'once short texts whose copies move away from the first one',
    [
      [100, '11'],
      [100.5, '11'],
      [101, '11'],
      [101.5, '11 12'],
    ],
    '11 12|',
  ],
  [
    'once what is drawn again together with the text behind it',
    [
      [100, 'Bold'],
      [100.4, 'Bold and shadow'],
      [191, 'shadow.'],
    ],
    'Bold and shadow.|',
  ],
  [
    'header and footer as two lines',
    [
      [500, 'Pro!', 760],
      [50, '3 / 14', 20],
    ],
    'Pro!|3 / 14|',
  ],
])('reads %s', (_case, pieces, text) => {
  expect(read(...pieces)).toBe(text)
})
