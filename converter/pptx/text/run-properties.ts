import { cssColor } from '../../drawing/color/paint-color.ts'
import { type ColorSource, readColor } from '../../drawing/color/read-color.ts'
import type { Shadow } from '../../drawing/figure.ts'
import { findFill, readPaint } from '../../drawing/read-fill.ts'
import { readFlag, readInteger, readShare } from '../../drawing/read-values.ts'
import { widestEdge } from '../../drawing/text-edge.ts'
import { readTextGradient, type TextGradient } from '../../drawing/text-gradient.ts'
import { readUnderline, type Underline } from '../../drawing/underline.ts'
import { ptFromEmu, usualLineWidth } from '../../drawing/units.ts'
import { round } from '../../round.ts'
import { isWrittenLeft } from '../../text-order.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readRelief } from './letter-shadow.ts'
import { resolveFace } from './theme-faces.ts'

/** How a piece of text looks, as far as one style or one run says it. */
export interface RunProperties {
  /** pt, with fractions */
  readonly size?: number
  /** to fit its box: programs then draw it in whole points */
  readonly isShrunk?: boolean
  /** the share of `size` at which the letters of a stand-in font are as wide as the author's */
  readonly letterShare?: number
  /** whether its language is written from right to left; undefined where none is named */
  readonly runsLeft?: boolean
  readonly bold?: boolean
  readonly italic?: boolean
  readonly underline?: Underline
  /** where it isn't that of the text */
  readonly underlineColor?: string
  readonly strike?: boolean
  /** how far the text stands above its line, as a share of its size */
  readonly raise?: number
  /** pt between letters, beyond what the font has */
  readonly spacing?: number
  /** Letters stand closer in pairs, as in OpenDocument files. Office programs never do this on slides. */
  readonly letterFit?: 'joined'
  readonly capitals?: 'none' | 'all' | 'small'
  /** "#rrggbb" or, for letters that are seen through, "#rrggbbaa" */
  readonly color?: string
  readonly gradient?: TextGradient
  readonly highlight?: string
  /** the line around letters that are filled otherwise; its width is in pt */
  readonly outline?: { readonly color: string; readonly width: number }
  /** the shade below raised letters */
  readonly relief?: Shadow
  readonly latin?: string
  /** The theme may leave this one and the next to the language of the text: see `inLanguage` in `theme-faces.ts`. */
  readonly eastAsia?: string
  readonly complexScript?: string
  /** Quotes, dashes and dots are as wide as the Chinese or Japanese letters around them. */
  readonly hasWideSigns?: boolean
  /** a symbol font, whose signs stand in the place of some letters */
  readonly symbols?: string
}

/** Reads `a:rPr`, `a:defRPr` or `a:endParaRPr`: what it says, and nothing else. */
export function readRunProperties(
  element: XmlElement | undefined,
  source: ColorSource,
): RunProperties {
  if (!element) return {}
  const { sz, b, i, u, strike, baseline, cap, spc, kern, lang } = element.attributes
  const face = (name: string) => {
    const typeface = childElement(element, name)?.attributes.typeface
    return typeface && resolveFace(typeface, source.theme)
  }
  const size = readInteger(sz) / 100
  const found: { -readonly [K in keyof RunProperties]: RunProperties[K] } = {}
  if (size > 0) found.size = Math.min(size, mostPoints)
  if (lang) found.runsLeft = isWrittenLeft(lang)
  if (b !== undefined) found.bold = readFlag(b)
  if (i !== undefined) found.italic = readFlag(i)
  if (u !== undefined) found.underline = readUnderline(u)
  if (strike !== undefined) found.strike = strike !== 'noStrike'
  if (baseline !== undefined) found.raise = readShare(baseline)
  // Written by our own reader of OpenDocument files. Others have a size there, which slides don't go by.
  if (kern === 'joined') found.letterFit = kern
  if (spc !== undefined) found.spacing = readInteger(spc) / 100
  if (cap === 'all' || cap === 'small' || cap === 'none') found.capitals = cap
  const color = readTextColor(element, source)
  if (color) {
    found.color = color
    // A plain colour takes the place of a gradient that a style below names.
    found.gradient = readTextGradient(findFill(element), source)
  }
  const underlineColor = readPaint(findFill(childElement(element, 'a:uFill')), source)
  if (underlineColor) found.underlineColor = underlineColor.color
  const line = findFill(childElement(element, 'a:ln'))
  if (line) found.outline = readOutline(element, source)
  const relief = readRelief(element, source)
  if (relief) found.relief = relief
  const highlight = readColor(childElement(element, 'a:highlight'), source)
  if (highlight) found.highlight = highlight.color
  const latin = face('a:latin')
  const eastAsia = face('a:ea')
  const complexScript = face('a:cs')
  const symbols = face('a:sym')
  if (latin) found.latin = latin
  if (eastAsia) found.eastAsia = eastAsia
  if (complexScript) found.complexScript = complexScript
  if (symbols) found.symbols = symbols
  return found
}

/** pt; no program allows larger letters */
const mostPoints = 4000

/** the colour of hollow letters */
export const unfilled = '#00000000'

/** Letters without filling are seen by their outline, if they have one. */
function readTextColor(element: XmlElement, source: ColorSource): string | undefined {
  const fill = findFill(element)
  if (!fill) return undefined
  const filling = readPaint(fill, source)
  if (filling) return cssColor(filling)
  return fill.name === 'a:noFill' || readOutline(element, source) ? unfilled : undefined
}

function readOutline(element: XmlElement, source: ColorSource): RunProperties['outline'] {
  const line = childElement(element, 'a:ln')
  const paint = readPaint(findFill(line), source)
  const width = ptFromEmu(readInteger(line?.attributes.w ?? usualLineWidth))
  // The engine's outlines are opaque: one that is hardly seen is better left out.
  if (!paint || paint.opacity < 0.5 || width <= 0) return undefined
  return { color: paint.color, width: Math.min(round(width), widestEdge) }
}
