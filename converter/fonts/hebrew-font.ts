import { namedCssFont } from '#common/fonts/css-font.ts'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import { fontKey } from '#common/fonts/font-table.ts'
import { arialHebrew } from '#common/fonts/usual-letters.ts'
import { measuringContext } from '#common/measuring-context.ts'

const sample = 'אבגדהוזחטיכלמנסעפצקרשת'

/** Of `sample` in Arial, in terms of its size. */
const arialWidth = 10.8
/** Letters that are hardly wider than these stay as the device has them. */
const tolerance = 1.04

let isWide: boolean | undefined

/**
 * The font for Hebrew words of `font`. What devices have in Arial's place mostly lacks its Hebrew letters, and those of
 * other fonts are a tenth wider: nearly every paragraph on slides would end one line too late. Texts flow on, and break
 * where other programs break them without it.
 */
export function hebrewFont(font: string): string {
  if (fontKey(font) !== 'arial') return font
  isWide ??= drawnWidth(font) > tolerance * arialWidth
  return isWide ? drawnFont(arialHebrew) : font
}

function drawnWidth(font: string): number {
  const context = measuringContext()
  if (!context) return 0
  context.font = namedCssFont(100, font)
  return context.measureText(sample).width / 100
}

export const hasHebrew = (text: string): boolean => /[\u0590-\u05ff]/.test(text)
