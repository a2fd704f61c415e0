import { quoteFontName } from './quote-font-name.ts'

/** What a text is drawn in. Fields that are absent take the value of a fresh canvas. */
export interface FontStyle {
  /** a whole CSS font value, which wins over all other fields */
  font?: string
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

/** For a single font, by its name alone: quotes in it are part of the name. */
export function namedCssFont(px: number, name: string): string {
  return `${px}px ${quoteFontName(name)}`
}
