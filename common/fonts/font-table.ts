import { BoundedCache } from '../bounded-cache.ts'
import { type FontFigures, readFontRow } from './font-figures.ts'
import { cutOf, type FontName, readFontName, withoutSpaces } from './font-names.ts'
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

interface Font {
  /** all of them */
  readonly names: readonly string[]
  readonly figures: FontFigures
}

/**
 * The fonts of a table that are read by now, by their names as `withoutSpaces` writes them. Usual and rare ones are apart:
 * `readName` asks for usual ones first, and must not find a rare one among them because an earlier text had it.
 */
type ReadFonts = Map<string, Font>

function addFont(font: Font, fonts: ReadFonts): void {
  for (const name of font.names) fonts.set(withoutSpaces(name), font)
}

/** for Latin letters, and for other scripts */
const usual: ReadFonts = new Map()
for (const row of usualFonts.trim().split('\n')) addFont(readFontRow(row), usual)
const rare: ReadFonts = new Map()

/** Undefined where nobody reads files. */
let findScriptRow: FindRow | undefined
/** Undefined until somebody has needed one. */
let findRareRow: FindRow | undefined

/** From here on, all fonts for other scripts are known (`script-fonts.ts`). */
export function useScriptFonts(findRow: FindRow): void {
  findScriptRow = findRow
}

/** Nothing is known of these yet. */
const missing = new Set<string>()
/** Enough to tell whether there is any */
const mostMissing = 100

/** The fonts that nothing is known of, until there is the table of rarer ones (`rare-fonts.ts`). */
export const missingFonts: ReadonlySet<string> = missing

/** From here on, rarer fonts are known as well. */
export function useRareFonts(findRow: FindRow): void {
  findRareRow = findRow
  missing.clear()
}

export const knowsRareFonts = (): boolean => findRareRow !== undefined

const met: string[] = []

/**
 * Rows that the texts of this worker have needed beside the usual ones: the page needs the same. Chinese names are
 * percent-encoded: pages search all that they get for letters that need further rules (`load-scripts.ts`), which a font's
 * name doesn't.
 */
export const metRows = (): readonly string[] => met

/** Takes rows that another thread has met. Whether there are new ones. */
export function addRows(rows: readonly string[]): boolean {
  const isNew = ({ names: [name = ''] }: Font) =>
    [usual, rare].every(fonts => !fonts.has(withoutSpaces(name)))
  const added = rows.map(row => readFontRow(decodeURIComponent(row))).filter(isNew)
  // All fonts for other scripts are usual ones.
  for (const font of added) addFont(font, font.figures.other ? usual : rare)
  if (added.length > 0) foundNames.clear()
  return added.length > 0
}

/** Whether a row that was met is of a font that is made for other letters than Latin ones. */
export const isOfOtherScript = (row: string): boolean =>
  readFontRow(decodeURIComponent(row)).figures.other !== undefined

function meetFont(key: string, fonts: ReadFonts, findRow: FindRow | undefined): boolean {
  if (fonts.has(key)) return true
  const row = findRow?.(key)
  if (!row) return false
  met.push(row.replace(/[^ -~]+/g, encodeURIComponent))
  addFont(readFontRow(row), fonts)
  return true
}

/** Whether a table has a font of this name. Its row is read on the way, and added to `met`. */
const isUsual = (key: string): boolean => meetFont(key, usual, findScriptRow)
const isRare = (key: string): boolean => meetFont(key, rare, findRareRow)

/** Every run of a text asks for its font. */
const foundNames = new BoundedCache<string, FontName>(1000)

function readName(name: string): FontName | undefined {
  const known = foundNames.get(name)
  if (known) return known
  const found = readFontName(name, isUsual) ?? readSimilar(name) ?? readFontName(name, isRare)
  if (found) foundNames.set(name, found)
  else if (name && !findRareRow && missing.size < mostMissing) missing.add(name)
  return found
}

function readSimilar(name: string): FontName | undefined {
  const family = similarFont(name)
  return family && isUsual(family) ? { family, cut: cutOf(name), width: 1 } : undefined
}

const fontOf = ({ family }: FontName): Font => (usual.get(family) ?? rare.get(family))!

/** One key for all ways to write a font's name and for most of its cuts. */
export const fontKey = (name: string): string => readName(name)?.family ?? withoutSpaces(name)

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
