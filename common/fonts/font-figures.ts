import { boldCut } from './font-names.ts'

/** Of fonts with letters. Narrow ones are sans-serif. */
export type LetterKind = 'sans' | 'serif' | 'mono' | 'narrow'

/** Fonts of signs draw them in the places of letters. */
export type FontKind = LetterKind | 'signs'

/** The browser's own fonts of each kind. */
export const genericFamilies: Readonly<Record<FontKind, string>> = {
  sans: 'sans-serif',
  narrow: 'sans-serif',
  signs: 'sans-serif',
  serif: 'serif',
  mono: 'monospace',
}

/**
 * Scripts that fonts are made for beside Latin letters, by their languages; `zh` and `tw` have simple and full Chinese
 * signs.
 */
const scriptNames = [
  'zh',
  'tw',
  'ja',
  'ko',
  'ar',
  'he',
  'th',
  'lo',
  'km',
  'hi',
  'bn',
  'gu',
  'pa',
  'ta',
  'te',
  'kn',
  'ml',
  'or',
  'si',
] as const

export type OtherScript = (typeof scriptNames)[number]

/** What a reader without the font must know of it. In 1/1000 of the font's size. */
export interface FontFigures {
  readonly kind: FontKind
  /** in which its usual letters are, see `boldCut` */
  readonly cut: number
  /** of a line above and below the baseline, and between two lines */
  readonly ascent: number
  readonly descent: number
  readonly gap: number
  /** of a letter in English texts, by the cut that is asked for; 0 for signs */
  readonly widths: readonly number[]
  /** of a space, by the cut, where it isn't in proportion to the letters: people line words up with spaces */
  readonly spaces?: readonly number[]
  /** of a digit, by the cut, where it isn't in proportion to the letters: cells are as wide as their numbers */
  readonly digits?: readonly number[]
  /** of an underscore, where it is neither half the font's size nor, in `mono` fonts, as wide as a letter */
  readonly underscore?: number
  /** what the font is made for beside Latin letters, and how wide a letter of that is */
  readonly other?: {
    readonly script: OtherScript
    readonly width: number
    /** of the space between such letters, where it isn't as wide as they are */
    readonly wideSpace?: number
  }
}

/** of a font's size, in 1/1000: what Latin letters take beside signs of East Asia in fonts for terminals */
export const halfWidth = 500

/** Whether all Latin letters are as wide as a space, which is half as wide as the font's Chinese, Japanese or Korean ones. */
export const hasHalfWidths = ({ widths, spaces, digits }: FontFigures): boolean =>
  [widths, spaces, digits].every(ofCuts => ofCuts?.[0] === halfWidth)

/**
 * Reads a row of a table of fonts: names in lower case, a colon, the kind with ascent, descent, gap and widths (normal,
 * bold, italic and both). A star stands for a font whose usual letters are as strong as bold ones of others. Further words
 * say what the widths behind them are of: "space" and "digit" (normal and bold), "line", which is an underscore, or a script,
 * which has those of a letter and of the wide space between two.
 *
 *     georgia, gelasio: serif 917 219 0 450 523 458 533 space 241 254 line 643
 */
export function readFontRow(row: string): { names: readonly string[]; figures: FontFigures } {
  const [names = '', rest = ''] = row.split(':')
  const [kind = '', ...words] = rest.trim().split(' ')
  const usual: number[] = []
  const parts = new Map<string, number[]>()
  let part = usual
  for (const word of words) {
    const number = Number(word)
    if (Number.isNaN(number)) {
      part = []
      parts.set(word, part)
    } else part.push(number)
  }
  const [ascent = 0, descent = 0, gap = 0, normal = 0, bold = normal, italic = normal] = usual
  const underscore = parts.get('line')?.[0]
  const script = scriptNames.find(name => parts.has(name))
  return {
    names: names.split(',').map(name => name.trim()),
    figures: {
      kind: kind.replace('*', '') as FontKind,
      cut: kind.endsWith('*') ? boldCut : 0,
      ascent,
      descent,
      gap,
      widths: [normal, bold, italic, usual[6] ?? bold],
      ...(underscore && { underscore }),
      ...byCut('spaces', parts.get('space')),
      ...byCut('digits', parts.get('digit')),
      ...(script && { other: readOther(script, parts.get(script)!) }),
    },
  }
}

const readOther = (script: OtherScript, [width = 1000, wideSpace]: readonly number[]) => ({
  script,
  width,
  ...(wideSpace && { wideSpace }),
})

const byCut = (name: 'spaces' | 'digits', widths: readonly number[] | undefined) => {
  if (!widths) return undefined
  const [normal = 0, bold = normal] = widths
  return { [name]: [normal, bold, normal, bold] }
}
