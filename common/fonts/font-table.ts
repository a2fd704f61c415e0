import { BoundedCache } from '../bounded-cache.ts'
import { type FontFigures, readFontRow } from './font-figures.ts'
import { cutOf, type FontName, fontNameKey, readFontName } from './font-names.ts'
import { type KnownFont, KnownFonts } from './known-fonts.ts'
import type { FindRow } from './rows-by-name.ts'
import { similarFont } from './similar-fonts.ts'
import usualFonts from './usual-fonts.txt?raw'

/*
 * All that is known of fonts, whatever their script: whoever measures, draws or fits a text asks here. Cuts that have no row
 * are known by their family's (`font-names.ts`). Nobody publishes figures for the condensed Rockwell and Tw Cen MT, for
 * David, for some Indian and for most Persian fonts: theirs are estimated by those of other such fonts, and by where the
 * lines of texts end. Latin letters of Vrinda are as large as those of Shruti, which look the same: the only figures for
 * them are smaller by a third, and what people wrote in it would be hard to read.
 */

/**
 * For Latin letters, and for other scripts. Rare ones are apart: `readName` asks for usual ones first, and must not find a rare
 * one among them because an earlier text had it.
 */
const usual = new KnownFonts()
for (const row of usualFonts.trim().split('\n')) usual.add(readFontRow(row))
const rare = new KnownFonts()

/** From here on, all fonts for other scripts are known (`script-fonts.ts`). */
export function useScriptFonts(findRow: FindRow): void {
  usual.useTable(findRow)
}

/** Nothing is known of these yet. */
const missing = new Set<string>()
/** Enough to tell whether there is any */
const mostMissing = 100

/** The fonts that nothing is known of, until there is the table of rarer ones (`rare-fonts.ts`). */
export const missingFonts: ReadonlySet<string> = missing

/** From here on, rarer fonts are known as well. */
export function useRareFonts(findRow: FindRow): void {
  rare.useTable(findRow)
  missing.clear()
}

export const knowsRareFonts = (): boolean => rare.hasTable

/**
 * Rows that the texts of this worker's file have needed beside the usual ones: the page needs the same. Chinese names are
 * percent-encoded: pages search all that they get for letters that need further rules (`load-scripts.ts`), which a font's
 * name doesn't.
 */
export const metRows = (): readonly string[] =>
  [...usual.metRows, ...rare.metRows].map(row => row.replace(/[^ -~]+/g, encodeURIComponent))

/** To be called between two files: `metRows` are those of one. */
export function forgetMetRows(): void {
  usual.forgetMet()
  rare.forgetMet()
  foundNames.clear()
}

/** Has `metRows` name the font, whether an earlier file had it or not. */
export const meetFont = (name: string): void => void readName(name)

/** Takes rows that another thread has met. Whether there are new ones. */
export function addRows(rows: readonly string[]): boolean {
  const isNew = ({ names: [name = ''] }: KnownFont) =>
    [usual, rare].every(fonts => !fonts.get(fontNameKey(name)))
  const added = rows.map(row => readFontRow(decodeURIComponent(row))).filter(isNew)
  // All fonts for other scripts are usual ones.
  for (const font of added) (font.figures.other ? usual : rare).add(font)
  if (added.length > 0) foundNames.clear()
  return added.length > 0
}

/** Whether a row that was met is of a font that is made for other letters than Latin ones. */
export const isOfOtherScript = (row: string): boolean =>
  readFontRow(decodeURIComponent(row)).figures.other !== undefined

const isUsual = (key: string): boolean => usual.meet(key)
const isRare = (key: string): boolean => rare.meet(key)

/** Every run of a text asks for its font. */
const foundNames = new BoundedCache<string, FontName>(1000)

function readName(name: string): FontName | undefined {
  const known = foundNames.get(name)
  if (known) return known
  const found = readFontName(name, isUsual) ?? readSimilar(name) ?? readFontName(name, isRare)
  if (found) foundNames.set(name, found)
  else if (name && !rare.hasTable && missing.size < mostMissing) missing.add(name)
  return found
}

function readSimilar(name: string): FontName | undefined {
  const family = similarFont(name)
  return family && isUsual(family) ? { family, cut: cutOf(name), width: 1 } : undefined
}

const fontOf = ({ family }: FontName): KnownFont => (usual.get(family) ?? rare.get(family))!

/** One key for all ways to write a font's name and for most of its cuts. */
export const fontKey = (name: string): string => readName(name)?.family ?? fontNameKey(name)

/** Made to take the place of others, and no longer quite as wide. */
const successors: ReadonlyMap<string, string> = new Map([
  ['cambria', 'Caladea'],
  ['cambriamath', 'Caladea'],
])

export const successorOf = (name: string): string | undefined => successors.get(fontKey(name))

/** The fonts whose letters look most like those of this one: its family, under all its names, after what was made like it. */
export function relatedFonts(name: string): readonly string[] {
  const font = readName(name)
  // A condensed cut is only known by its family, whose letters are wider.
  if (font?.width !== 1) return []
  const { names } = fontOf(font)
  const successor = successorOf(name)
  return successor ? [successor, ...names] : names
}

/** Undefined for a font that nothing is known of. */
export function findFont(name: string): FontFigures | undefined {
  const found = readName(name)
  if (!found) return undefined
  const { figures } = fontOf(found)
  if (found.cut === 0 && found.width === 1) return figures
  const { kind, widths, spaces, digits, ...rest } = figures
  const isNarrow = found.width < 1 && (kind === 'sans' || kind === 'serif')
  return {
    ...rest,
    kind: isNarrow ? 'narrow' : kind,
    cut: figures.cut | found.cut,
    widths: widths.map((_, at) => widths[at | found.cut]! * found.width),
    // Those of a condensed cut are unknown.
    ...(found.width === 1 && { spaces, digits }),
  }
}
