import { readCssFont } from './css-font.ts'
import { boldCut, cutOf, fontNameKey, italicCut } from './font-names.ts'
import { relatedFonts } from './font-table.ts'
import { type FindRow, rowsByName } from './rows-by-name.ts'

/*
 * A font that stands in for the author's is as wide in usual texts, but not letter by letter, and so some line of every other
 * paragraph would end a word earlier or later. So for the fonts that most texts are written in, there is a table of all
 * letters (`all-letters.ts`). Lines end by these, and what is drawn stands a little closer or further apart to be as wide.
 */

/** By code unit, in 1/1000 of the font's size */
export type LetterWidths = ReadonlyMap<number, number>

/** Undefined where nobody reads files. */
let findInTable: FindRow | undefined
let findLearned: FindRow | undefined
const learned: string[] = []

/** From here on, the letters of all these fonts are known. */
export function useLetters(findRow: FindRow): void {
  findInTable = findRow
}

/** Takes over what another thread knows of the fonts of a file, before its text is measured. */
export function learnLetters(rows: readonly string[]): void {
  const added = rows.map(decodeURIComponent).filter(row => !learned.includes(row))
  if (added.length === 0) return
  learned.push(...added)
  findLearned = rowsByName(learned.join('\n'))
  changes++
}

/** To be called between two files. Sheets break their cells by the letters that are drawn, also behind a text in the same font. */
export function forgetLetters(): void {
  if (learned.length === 0) return
  learned.length = 0
  findLearned = undefined
  changes++
}

let changes = 0

/** How often other letters were known than before: what was measured until then may have other widths now. */
export const countLetterChanges = (): number => changes

/**
 * The rows for these fonts, as `learnLetters` takes them: percent-encoded for the same reason as `metRows`.
 */
export function letterRowsFor(names: Iterable<string>): readonly string[] {
  const rows = new Set<string>()
  for (const name of names) {
    const row = findRowOf(name)
    if (row) rows.add(row.replace(/[^ -$&-~]+/g, encodeURIComponent))
  }
  return [...rows]
}

function findRowOf(name: string): string | undefined {
  for (const related of [name, ...relatedFonts(name)]) {
    const key = fontNameKey(related)
    const row = findLearned?.(key) ?? findInTable?.(key)
    if (row) return row
  }
  return undefined
}

/** by row, for each cut as `boldCut` numbers them */
const read = new Map<string, readonly (LetterWidths | undefined)[]>()

/** Undefined where nothing is known of them. `font` is a CSS font value. */
export function lettersOf(font: string): LetterWidths | undefined {
  const { families, isBold, isItalic } = readCssFont(font)
  const name = /^["']?([^"',]*)/.exec(families)![1]!
  const row = findRowOf(name)
  if (!row) return undefined
  let cuts = read.get(row)
  if (!cuts) {
    cuts = readCuts(row)
    read.set(row, cuts)
  }
  return cuts[cutOf(name) | (isBold ? boldCut : 0) | (isItalic ? italicCut : 0)]
}

/** in the order of their bits */
const cutNames = ['normal', 'bold', 'italic', 'both']

/**
 * Names in lower case, a colon, then for each cut its name and all letters by their widths, with ␣ for the space. A number
 * alone stands for letters that are so many times as wide as upright ones. Italic cuts that aren't named have the same widths.
 *
 *     verdana: normal 269=' 274=il 344=j 352=␣f … bold …
 */
function readCuts(row: string): readonly (LetterWidths | undefined)[] {
  const cuts: (Map<number, number> | undefined)[] = []
  let at = 0
  for (const word of row.slice(row.indexOf(':') + 2).split(' ')) {
    const [, width, letters] = /^([\d.]+)(?:=(.+))?$/.exec(word) ?? []
    if (!width) {
      at = cutNames.indexOf(word)
      cuts[at] = new Map()
    } else if (letters) {
      // Spaces and hyphens at which no line ends are as wide as the usual ones.
      for (const letter of letters.replace('␣', ' \u00a0').replace('-', '-\u2010\u2011')) {
        cuts[at]!.set(letter.charCodeAt(0), Number(width))
      }
    } else {
      const upright = cuts[at & boldCut] ?? []
      cuts[at] = new Map([...upright].map(([unit, own]) => [unit, own * Number(width)]))
    }
  }
  const [normal, bold, italic = normal, both = bold] = cuts
  return [normal, bold, italic, both]
}

/** Letters with an accent are as wide as without. Undefined for what the table lacks. */
export function widthInFont(letters: LetterWidths, unit: number): number | undefined {
  return letters.get(unit) ?? letters.get(String.fromCharCode(unit).normalize('NFD').charCodeAt(0))
}
