import { loadPatiently } from '../waiting/load-patiently.ts'
import { isLoaded, localSource, pageFonts } from './device-fonts.ts'
import { fileFonts } from './file-fonts.ts'
import { cutNames } from './find-relative.ts'
import { areFontsFitted, fitFont, forgetUnknown, leaveRoomForFonts } from './fitted-fonts.ts'
import { cutOf, isNarrowName } from './font-names.ts'
import { fittedRules } from './font-rules.ts'
import { addRows, findFont, forgetMetRows, isOfOtherScript } from './font-table.ts'
import { hasFont } from './has-font.ts'
import { forgetLetters } from './letters-of-fonts.ts'
import { loadOtherLetters } from './load-other-letters.ts'

/*
 * Most phones have few of the fonts that documents are written in, and browsers then take their own usual one, often
 * with serifs. Whoever draws or measures text asks here for its font, so that all of them mean the same one.
 */

/** Words in the names of fonts that nothing else is known of, and what these tell of their letters */
const monospaced =
  /courier|mono(?!type)|menlo|monaco|typewriter|\bcode\b|\bfixed|letter gothic|3270|(?:batang|dotum|gulim|gungsuh)che/i
const sans = /sans/i
const withSerifs =
  /serif|times|roman|antiqua|baskerville|bodoni|caslon|chancery|corsiva|didot|garamond|minion|perpetua|\blora\b|simsun|song|mincho|ming|batang|myungjo|[宋明]|바탕|명조/i

/**
 * Of one file. Looking for a font takes time, and so does measuring text in it. No document needs this many: further
 * ones count as missing.
 */
const mostFonts = 500

const drawnFonts = new Map<string, string>()

/**
 * The font that this device draws text of `name` in: the name itself where the device has it or another one stands in
 * under that name, else a usual one. Fonts that the file brings along have names of their own.
 */
export function drawnFont(name: string): string {
  const own = fileFonts.size > 0 && fileFonts.get(name.toLowerCase())
  if (own) return own.family
  let drawn = drawnFonts.get(name)
  if (drawn === undefined) {
    if (drawnFonts.size >= mostFonts) return fontLike(name)
    drawn = fitFont(name) || hasFont(name) ? name : standInFor(name)
    if (areFontsFitted()) drawnFonts.set(name, drawn)
  }
  return drawn
}

/** To be called when there are more figures of fonts (`font-table.ts`), before text in these is drawn. */
export function reviewFonts(): void {
  forgetUnknown()
  drawnFonts.clear()
}

/** Makes room for the fonts of the next file. To be called between two files, while no text is shown or read. */
export function startNextFonts(): void {
  forgetLetters()
  forgetMetRows()
  leaveRoomForFonts()
  reviewFonts()
}

/**
 * Takes over rows of fonts that another thread has met. Fitting the other letters of a font also changes how its Latin ones
 * look. So a file that names such a font has them fitted at once: it looks the same whatever was opened before.
 */
export async function learnFonts(rows: readonly string[]): Promise<void> {
  if (addRows(rows)) reviewFonts()
  if (!rows.some(isOfOtherScript)) return
  try {
    await loadPatiently(loadOtherLetters)
  } catch (error) {
    // The text is there all the same.
    console.warn('The letters of other scripts are missing.', error)
  }
}

/** All that older devices have for Chinese, Japanese and Korean. Without Latin letters, it can't be measured by them. */
const eastAsianFallback = 'Droid Sans Fallback'
let hasEastAsianFallback: boolean | undefined

/**
 * Like `drawnFont`, for the letters of East Asian texts, which the usual stand-ins lack. Browsers find a font for these
 * letters by themselves. But for an East Asian comma between Latin letters they take any font that has one, so it is named.
 */
export function drawnEastAsianFont(name: string): string {
  const own = fileFonts.get(name.toLowerCase())
  // One that was only seen in place of another is the device's.
  if (own && !own.seen) return own.family
  // `drawnFont` would fit it, which takes time, and most texts that name such a font have none of its letters.
  const hasOtherLetters = !own && findFont(name)?.other
  if (hasOtherLetters && areFontsFitted()) return name
  const drawn = drawnFont(name)
  if (drawn === name) return drawn
  hasEastAsianFallback ??=
    pageFonts() !== undefined && isLoaded(new FontFace('Any', localSource(eastAsianFallback)))
  return hasEastAsianFallback ? eastAsianFallback : drawn
}

/** Whether the device draws text of this name in another font. */
export function isStandIn(name: string): boolean {
  if (fileFonts.has(name.toLowerCase())) return false
  return drawnFont(name) !== name || fittedRules.has(name.toLowerCase())
}

/** Characters. No font has more, and the search for the last word of an endless name would hold the page up. */
const longestName = 200

/** The device may have the family of a cut that has a name of its own, such as "Verdana Pro Light". */
function standInFor(name: string): string {
  if (name.length > longestName) return fontLike(name)
  const family = name.replace(/[\s-]+\S+$/, '')
  const isOther = [isNarrowName, isMonospaced].some(isKind => isKind(name) && !isKind(family))
  if (family !== name && !isOther && (fitFont(family) || hasFont(family))) return family
  const standIn = fontLike(name)
  const cut = `${standIn}${cutNames[cutOf(name)]![0]}`
  return fitFont(cut) ? cut : standIn
}

const isMonospaced = (name: string) => monospaced.test(name)

/** The usual font of the same kind. */
export function fontLike(name: string): string {
  const kind = findFont(name)?.kind
  if (kind === 'mono' || (!kind && monospaced.test(name))) return 'Courier New'
  if (kind === 'narrow' || (!kind && isNarrowName(name))) return 'Arial Narrow'
  if (kind === 'serif' || (!kind && withSerifs.test(name) && !sans.test(name))) {
    return 'Times New Roman'
  }
  return 'Arial'
}
