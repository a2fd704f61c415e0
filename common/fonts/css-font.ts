import { parseCssLength, pxFromPt } from '#common/css-units.ts'
import { quoteFontName } from './quote-font-name.ts'

/** What a text is drawn in. Fields that are absent take the value of a fresh canvas. */
export interface FontStyle {
  /** a whole CSS font value, which wins over all other fields */
  readonly font?: string
  readonly fontStyle?: string
  readonly fontVariant?: string
  readonly fontWeight?: string
  readonly fontStretch?: string
  /** px, or a CSS length */
  readonly fontSize?: number | string
  /** a CSS font-family value, or plain names */
  readonly fontFamily?: string | readonly string[]
  readonly lineHeight?: number | string
}

const wellQuoted = /^(?:"(?:[^"\\\n]|\\[^\n])*"|'(?:[^'\\\n]|\\[^\n])*')$/

/**
 * Names in a list are those of fonts: "serif" gets quotes as well, and then is no generic family. A single letter stays bare,
 * as apps may rely on.
 */
function toFamilyName(name: string): string {
  const trimmed = name.trim()
  if (wellQuoted.test(trimmed) || /^[a-z]$/i.test(trimmed)) return trimmed
  return quoteFontName(trimmed)
}

/** The CSS font shorthand, as canvases and elements take it. */
export function toCssFont(style?: FontStyle | null): string {
  if (!style) return '10px sans-serif'
  if (style.font) return style.font

  const { fontSize = '10px', fontFamily = 'sans-serif', lineHeight = '' } = style
  const size = typeof fontSize === 'number' ? `${fontSize}px` : fontSize
  const parts = [style.fontStyle, style.fontVariant, style.fontWeight, style.fontStretch]
  const family =
    typeof fontFamily === 'string' ? fontFamily : fontFamily.map(toFamilyName).join(',')
  parts.push(lineHeight === '' ? size : `${size} / ${lineHeight}`, family)
  return parts.filter(Boolean).join(' ')
}

/** px; not-a-number for a size that depends on others, such as "2em" */
export const fontSizeInPx = (size: NonNullable<FontStyle['fontSize']>): number =>
  typeof size === 'number' ? size : parseCssLength(size, 'px')

/** For a single font, by its name alone: quotes in it are part of the name. */
export function namedCssFont(px: number, name: string): string {
  return `${px}px ${quoteFontName(name)}`
}

/** "italic bold 12pt / 1.5 Arial": the look, the size, its number and unit, the line height if that is a number, the families */
const fontParts = /^([^"']*?)(([\d.]+)(px|pt))(?: \/ (?:([\d.]+)|\S+))? (.*)/

/** A CSS font value, as `toCssFont` writes it. */
export interface CssFont {
  readonly isBold: boolean
  readonly isItalic: boolean
  /** with its unit */
  readonly size: string
  readonly px: number
  readonly families: string
  /** in terms of the size */
  readonly lineHeight?: number
}

export function readCssFont(font: string): CssFont {
  const [, look = '', size = '10px', length = 10, unit, lineHeight, families = 'sans-serif'] =
    fontParts.exec(font) ?? []
  return {
    isBold: /bold|[6-9]00/.test(look),
    isItalic: /italic|oblique/.test(look),
    size,
    px: unit === 'pt' ? pxFromPt(Number(length)) : Number(length),
    families,
    ...(lineHeight && { lineHeight: Number(lineHeight) }),
  }
}
