import { BoundedCache } from '../bounded-cache.ts'
import { type FontFigures, readFontRow } from './font-figures.ts'
import { cutOf, type FontName, readFontName, withoutSpaces } from './font-names.ts'
import { similarFont } from './similar-fonts.ts'
import usualFonts from './usual-fonts.txt?raw'

/*
 * All that is known of fonts, whatever their script: whoever measures, draws or fits a text asks here. Cuts that have no row
 * are known by their family's (`font-names.ts`). Nobody publishes figures for the condensed Rockwell and Tw Cen MT, for
 * David, for some Indian and for most Persian fonts: theirs are estimated by those of other such fonts, and by where the
 * lines of texts end. Latin letters of Vrinda are as large as those of Shruti, which look the same: the only figures for
 * them are smaller by a third, and what people wrote in it would be hard to read.
 */

/** by their names as `withoutSpaces` writes them */
const fonts = new Map<string, FontFigures>()
/** all names of a font, by each of them */
const families = new Map<string, readonly string[]>()
for (const row of usualFonts.trim().split('\n')) addRow(row)

function addRow(row: string): void {
  const { names, figures } = readFontRow(row)
  for (const name of names) {
    fonts.set(withoutSpaces(name), figures)
    families.set(withoutSpaces(name), names)
  }
}

/** Gives the row of a rarer font. Undefined until somebody has needed one. */
let findRareRow: ((key: string) => string | undefined) | undefined
/** Nothing is known of these yet. */
const missing = new Set<string>()
/** Enough to tell whether there is any */
const mostMissing = 100
const rareRows: string[] = []

/** The fonts that nothing is known of, until there is the table of rarer ones (`rare-fonts.ts`). */
export const missingFonts: ReadonlySet<string> = missing

/** From here on, rarer fonts are known as well. */
export function useRareFonts(findRow: (key: string) => string | undefined): void {
  findRareRow = findRow
  missing.clear()
}

export const knowsRareFonts = (): boolean => findRareRow !== undefined

/** Rows of the rarer fonts that this worker has met: the page needs the same. */
export const metRareRows = (): readonly string[] => rareRows

/** Takes rows that another thread has met. Whether there are new ones. */
export function addRows(rows: readonly string[]): boolean {
  const added = rows.filter(row => !fonts.has(withoutSpaces(/^[^,:]*/.exec(row.trim())![0])))
  for (const row of added) addRow(row)
  return added.length > 0
}

function meetRareFont(key: string): boolean {
  const row = findRareRow?.(key)
  if (!row) return false
  rareRows.push(row)
  addRow(row)
  return true
}

/** Every run of a text asks for its font. */
const foundNames = new BoundedCache<string, FontName>(1000)

function readName(name: string): FontName | undefined {
  const known = foundNames.get(name)
  if (known) return known
  const similar = similarFont(name)
  const found =
    readFontName(name, key => fonts.has(key)) ??
    (findRareRow && readFontName(name, key => fonts.has(key) || meetRareFont(key))) ??
    (similar ? { family: similar, cut: cutOf(name), width: 1 } : undefined)
  if (found) foundNames.set(name, found)
  else if (name && !findRareRow && missing.size < mostMissing) missing.add(name)
  return found
}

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
  if (font?.width !== 1) return []
  const family = families.get(font.family)!
  const successor = successorOf(name)
  return successor ? [successor, ...family] : family
}

/** Undefined for a font that nothing is known of. */
export function findFont(name: string): FontFigures | undefined {
  const found = readName(name)
  const family = found && fonts.get(found.family)
  if (!family || (found.cut === 0 && found.width === 1)) return family
  const { kind, widths, capitals, spaces, digits, ...rest } = family
  const isNarrow = found.width < 1 && (kind === 'sans' || kind === 'serif')
  return {
    ...rest,
    kind: isNarrow ? 'narrow' : kind,
    cut: family.cut | found.cut,
    widths: widths.map((_, at) => widths[at | found.cut]! * found.width),
    ...(capitals && { capitals: capitals * found.width }),
    // Those of a condensed cut are unknown.
    ...(found.width === 1 && { spaces, digits }),
  }
}
