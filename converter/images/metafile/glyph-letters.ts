import { fontKey } from '#common/fonts/font-table.ts'

/** Fonts, by `fontKey`, whose shapes for ASCII follow each other from the blank on. */
const inOrder = new Set([
  'arial',
  'arialnarrow',
  'couriernew',
  'dejavusans',
  'georgia',
  'liberationsans',
  'liberationserif',
  'segoeui',
  'tahoma',
  'timesnewroman',
  'trebuchetms',
  'verdana',
])
const [blankInOrder, lastInOrder] = [3, 97]

/** Calibri has each letter with its accents together, and digits and signs behind all letters. */
const calibriGlyphs: readonly (readonly [letters: string, glyphs: readonly number[]])[] = [
  [
    ' ABCDEFGHIJKLMNOPQRSTUVWXYZ',
    [
      3, 4, 17, 18, 24, 28, 38, 39, 44, 47, 58, 60, 62, 68, 69, 75, 87, 89, 90, 94, 100, 104, 115,
      116, 121, 122, 127,
    ],
  ],
  [
    'abcdefghijklmnopqrstuvwxyz',
    [
      258, 271, 272, 282, 286, 296, 336, 346, 349, 361, 364, 367, 373, 374, 381, 393, 395, 396, 400,
      410, 437, 448, 449, 454, 455, 460,
    ],
  ],
  ['0123456789', [1004, 1005, 1006, 1007, 1008, 1009, 1010, 1011, 1012, 1013]],
  [',;:.’/-–()$%+=', [853, 854, 855, 856, 859, 876, 882, 884, 894, 895, 936, 1081, 1085, 1089]],
]
const ofCalibri = new Map(
  calibriGlyphs.flatMap(([letters, glyphs]) =>
    glyphs.map((glyph, at) => [glyph, letters[at]!] as const),
  ),
)

/**
 * The text of a drawing that has numbers of its font's shapes in place of letters. Undefined where they can't be told:
 * the font itself is missing here, and some letters alone would say something else.
 */
export function lettersOfGlyphs(glyphs: string, family: string): string | undefined {
  const font = fontKey(family)
  const letterOf = (glyph: number): string | undefined => {
    if (font === 'calibri') return ofCalibri.get(glyph)
    const isKnown = inOrder.has(font) && glyph >= blankInOrder && glyph <= lastInOrder
    return isKnown ? String.fromCharCode(0x20 + glyph - blankInOrder) : undefined
  }
  const letters = Array.from({ length: glyphs.length }, (_, at) => letterOf(glyphs.charCodeAt(at)))
  return letters.includes(undefined) ? undefined : letters.join('')
}
