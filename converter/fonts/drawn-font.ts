import { hasFont } from '#common/has-font.ts'

/*
 * Most phones have few of the fonts that documents are written in, and browsers then take their own
 * usual one, often with serifs. A font of the same kind that is everywhere keeps the text's look.
 */

const monospaced =
  /courier|cumberland|consolas|mono|menlo|monaco|typewriter|lucida console|\bcode\b/i
const sans = /sans|century gothic/i
const withSerifs =
  /serif|times|thorndale|roman|georgia|cambria|garamond|palatino|antiqua|bookman|century|baskerville|bodoni|caslon|constantia|didot|minion|perpetua|rockwell|merriweather|playfair|\blora\b|simsun|song|mincho|ming|batang|myungjo|[宋明]|바탕|명조/i

/**
 * Looking for a font takes time, and so does measuring text in it. No document needs this many: further ones
 * count as missing.
 */
const mostFonts = 500

const drawnFonts = new Map<string, string>()

/** The font that this device draws text of `name` in: that one, or what comes nearest to it. */
export function drawnFont(name: string): string {
  let drawn = drawnFonts.get(name)
  if (drawn === undefined) {
    if (drawnFonts.size >= mostFonts) return fontLike(name)
    drawn = hasFont(name) ? name : standInFor(name)
    drawnFonts.set(name, drawn)
  }
  return drawn
}

/** Light, narrow and other cuts of a family have names of their own: "Calibri Light". */
function standInFor(name: string): string {
  const family = name.replace(/[\s-]+\S+$/, '')
  return family !== name && hasFont(family) ? family : fontLike(name)
}

function fontLike(name: string): string {
  if (monospaced.test(name)) return 'Courier New'
  return withSerifs.test(name) && !sans.test(name) ? 'Times New Roman' : 'Arial'
}
