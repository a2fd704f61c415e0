/*
 * Holds lookup tables that translate the formats of list levels to CSS list styles and HTML `type`
 * attributes, and back. The way back isn't exact: four number formats become `cjk-decimal`, which
 * returns as `ideographDigital`, and "◦" becomes `circle`, which returns as "○".
 * `cssListStyleToNumFmt` covers bullets as well as numbers, so its result may be either sort of
 * format. The tables are filled while the module loads and call `bulletFormatName` for that, so
 * `list-formats.ts` has to be ready by then.
 */
import { bulletFormatName } from './list-formats.ts'

// Between the formats of list levels and what HTML and CSS call them.

type Names = ReadonlyMap<string, string>

/** One entry for each character or word of a group. */
function grouped(
  groups: Readonly<Record<string, Iterable<string>>>,
  toKey: (name: string) => string = name => name,
): Names {
  // Turns the groups inside out: the group's key becomes the value, and each of its names a key.
  // `disc: '●•'` thus gives two entries, both with the value `disc`. A string is taken apart into
  // characters, so a single word has to stand in an array, as `['disc']` does. If a name occurs
  // twice, the later group wins without notice.
  return new Map(
    Object.entries(groups).flatMap(([value, names]) =>
      Array.from(names, name => [toKey(name), value] as const),
    ),
  )
}

/** CSS `list-style-type` by number format. */
export const numFmtToCssListStyle: Names = new Map([
  ['decimal', 'decimal'],
  ['decimalZero', 'decimal-leading-zero'],
  ['lowerLetter', 'lower-alpha'],
  ['upperLetter', 'upper-alpha'],
  ['lowerRoman', 'lower-roman'],
  ['upperRoman', 'upper-roman'],
  ['chineseCounting', 'cjk-decimal'],
  ['ideographDigital', 'cjk-decimal'],
  ['taiwaneseCounting', 'cjk-decimal'],
  ['taiwaneseDigital', 'cjk-decimal'],
  ['chineseCountingThousand', 'simp-chinese-informal'],
  ['chineseLegalSimplified', 'simp-chinese-formal'],
  ['ideographLegalTraditional', 'trad-chinese-formal'],
  ['taiwaneseCountingThousand', 'trad-chinese-informal'],
])

/** CSS `list-style-type` by bullet format. */
export const bulletFormatToCssListStyle: Names = grouped(
  {
    disc: '●•',
    circle: '○◦',
    square: '■□▪▫',
    'disclosure-open': '▼▽▾▿',
    'disclosure-closed': '▶▷▸▹►▻',
  },
  bulletFormatName,
)

/** Formats by CSS `list-style-type`; scripts that no number format writes are counted in decimals. */
export const cssListStyleToNumFmt: Names = grouped({
  [bulletFormatName('●')]: ['disc'],
  [bulletFormatName('○')]: ['circle'],
  [bulletFormatName('■')]: ['square'],
  [bulletFormatName('▾')]: ['disclosure-open'],
  [bulletFormatName('▸')]: ['disclosure-closed'],
  decimalZero: ['decimal-leading-zero'],
  lowerLetter: ['lower-alpha', 'lower-latin'],
  upperLetter: ['upper-alpha', 'upper-latin'],
  lowerRoman: ['lower-roman'],
  upperRoman: ['upper-roman'],
  ideographDigital: ['cjk-decimal'],
  chineseCountingThousand: ['simp-chinese-informal'],
  chineseLegalSimplified: ['simp-chinese-formal'],
  ideographLegalTraditional: ['trad-chinese-formal'],
  taiwaneseCountingThousand: ['trad-chinese-informal', 'cjk-ideographic'],
  decimal: [
    'decimal',
    'arabic-indic',
    'armenian',
    'upper-armenian',
    'lower-armenian',
    'bengali',
    'cambodian',
    'khmer',
    'devanagari',
    'georgian',
    'gujarati',
    'gurmukhi',
    'hebrew',
    'kannada',
    'lao',
    'malayalam',
    'mongolian',
    'myanmar',
    'oriya',
    'persian',
    'tamil',
    'telugu',
    'thai',
    'tibetan',
    'lower-greek',
    'hiragana',
    'hiragana-iroha',
    'katakana',
    'katakana-iroha',
    'cjk-earthly-branch',
    'cjk-heavenly-stem',
    'japanese-informal',
    'japanese-formal',
    'korean-hangul-formal',
    'korean-hanja-informal',
    'korean-hanja-formal',
  ],
})

/** Formats by the `type` attribute of `ol`. */
export const htmlOlTypeToNumFmt: Names = new Map([
  ['a', 'lowerLetter'],
  ['A', 'upperLetter'],
  ['i', 'lowerRoman'],
  ['I', 'upperRoman'],
  ['1', 'decimal'],
])

/** Formats by the `type` attribute of `ul`. */
export const htmlUlTypeToBulletFormat: Names = new Map([
  ['disc', bulletFormatName('●')],
  ['circle', bulletFormatName('○')],
  ['square', bulletFormatName('■')],
])
