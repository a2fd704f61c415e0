import { type CodePointRange, normalizeCodePointRanges } from '#common/text/code-points.ts'
import { dualJoining, rightJoining, strongRightToLeft, transparentJoining } from './unicode-data.ts'

/** Code points and ranges in hexadecimal digits, parted by white space. */
function parseRanges(text: string): CodePointRange[] {
  const ranges = text
    .trim()
    .split(/\s+/)
    .map((item): CodePointRange => {
      const [first = '', last = first] = item.split('-')
      return [Number.parseInt(first, 16), Number.parseInt(last, 16)]
    })
  return normalizeCodePointRanges(ranges)
}

/** Read when somebody asks: most texts have none of them. */
const charClasses = {
  cjk: '2e80-2fdf 2ff0-2fff 3100-312f 31a0-31ef 3400-4dbf 4e00-9fff f900-faff 20000-2a6df 2a700-2ebe0 2f800-2fa1f',
  kana: '3040-30ff 3190-319f 31f0-31ff ff65-ff9f 1b000-1b16f',
  // the letters of Korean: Hangul, under the name that callers know
  hangui: '1100-11ff 3130-318f a960-a97f ac00-d7ff ffa0-ffdc',
  symbol: '2000-2bff 2e00-2e7f fe00-fe0f ff00-ffff',
  symbolCjk: '3000-303f 3200-33ff fe10-fe1f fe30-fe6f 16fe0-16fff 1f200-1f2ff',
  arabic: '600-6ff 750-77f 8a0-8ff fb50-fdff fe70-feff',
  thai: 'e00-e7f',
  // Nothing here asks for these five. Apps may, by their names.
  space: '9-d 20 a0 2000-200a 202f 205f feff',
  asciiTabNewline: '9 a d',
  asciiWhitespace: '9 a c d 20',
  breakingSpace: '9 a d 20 85 1680 2000-2006 2008-200b 2028 2029 205f 3000',
  surrogate: 'd800-dfff',

  // How letters join, as Unicode has it
  joiningTypeLeft: 'a872 10acd 10ad7 10d00',
  joiningTypeRight: rightJoining,
  joiningTypeDual: dualJoining,
  joiningTypeTransparent: transparentJoining,
  joiningTypeCausing: '640 7fa 180a 200d',
}

export type CharClass = keyof typeof charClasses

/** The ranges of one class, or of several as one list. */
export function getCharClassRanges(...names: readonly CharClass[]): readonly CodePointRange[] {
  return parseRanges(names.map(name => charClasses[name]).join(' '))
}

/** Characters that only stand in right-to-left text. */
export function getRightToLeftRanges(): readonly CodePointRange[] {
  return parseRanges(strongRightToLeft)
}
