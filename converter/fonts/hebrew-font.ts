import { cssFamilies } from '#common/fonts/css-families.ts'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import { findFont, fontKey } from '#common/fonts/font-table.ts'
import { arialHebrew, calibriHebrew } from '#common/fonts/usual-letters.ts'
import { measuringContext } from '#common/measuring-context.ts'
import '#common/fonts/script-fonts.ts'

const sample = 'אבגדהוזחטיכלמנסעפצקרשת'

/** Letters that are hardly wider or narrower than the author's stay as the device has them. */
const tolerance = 0.04

const ownLetters: ReadonlyMap<string, string> = new Map([
  [fontKey('Arial'), arialHebrew],
  [fontKey('Calibri'), calibriHebrew],
])

const isUnlike = new Map<string, boolean>()

/**
 * The font for Hebrew words of `font`. What devices have in its place mostly lacks its Hebrew letters, and those of other
 * fonts are a tenth wider: nearly every paragraph would end one line too late. `font` itself where it needs no other.
 */
export function hebrewFont(font: string): string {
  const letters = ownLetters.get(fontKey(font))
  if (!letters) return font
  let isOther = isUnlike.get(letters)
  if (isOther === undefined) {
    const usualWidth = (findFont(letters)?.other?.width ?? 0) / 1000
    isOther = Math.abs(drawnWidth(font) / usualWidth - 1) > tolerance
    isUnlike.set(letters, isOther)
  }
  return isOther ? drawnFont(letters) : font
}

/** Of a letter, in terms of the font's size. 0 where nothing can be measured: then the font counts as unlike the author's. */
function drawnWidth(font: string): number {
  const context = measuringContext()
  if (!context) return 0
  context.font = `100px ${cssFamilies(drawnFont(font))}`
  return context.measureText(sample).width / sample.length / 100
}

export const hasHebrew = (text: string): boolean => /[\u0590-\u05ff\ufb1d-\ufb4f]/.test(text)
