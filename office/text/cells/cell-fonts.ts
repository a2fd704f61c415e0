import { drawnFont } from '#common/fonts/drawn-font.ts'
import { quoteFontName } from '#common/fonts/quote-font-name.ts'

/**
 * The font of a cell, or of a part of its text. Absent and null fields aren't set. It may not change once texts were
 * drawn in it: what is worked out for a font is kept by the object.
 */
export interface CellFont {
  readonly name?: string | null
  /** pt */
  readonly size?: number | null
  readonly bold?: boolean | null
  readonly italic?: boolean | null
  readonly strike?: boolean | null
  readonly underline?: boolean | null
  /** six hexadecimal digits */
  readonly color?: string | null
  /** pt above the baseline */
  readonly rise?: number | null
  clone(): CellFont
  /** Takes over what is set. */
  assign(attributes: { readonly bold?: boolean; readonly italic?: boolean }): unknown
}

export interface CellFontOptions {
  readonly font: CellFont
  readonly forceBold?: boolean
  readonly forceItalic?: boolean
}

const defaultCellFontName = 'Arial'
/** pt */
const defaultCellFontSize = 10

/** The default style of cell text; no line is lower than it asks for. */
export const CELL_TEXT_DEFAULT_STYLE = {
  fontFamily: defaultCellFontName,
  fontSize: `${defaultCellFontSize}pt`,
} as const

const variants = new WeakMap<CellFont, Map<string, CellFont>>()

/** The font with the forced styles: itself when it has them, else the same copy each time. */
export function getFontVariant(font: CellFont, forceBold = false, forceItalic = false): CellFont {
  const addsBold = forceBold && !font.bold
  const addsItalic = forceItalic && !font.italic
  if (!addsBold && !addsItalic) return font

  let known = variants.get(font)
  if (!known) {
    known = new Map()
    variants.set(font, known)
  }
  const key = `${addsBold} ${addsItalic}`
  let variant = known.get(key)
  if (!variant) {
    variant = font.clone()
    variant.assign({ ...(addsBold && { bold: true }), ...(addsItalic && { italic: true }) })
    known.set(key, variant)
  }
  return variant
}

type FontShape = Pick<CellFont, 'name' | 'size' | 'bold' | 'italic'>

export function fontRecordToCssFont(font: FontShape): string {
  const style = `${font.italic ? 'italic ' : ''}${font.bold ? 'bold ' : ''}`
  const family = font.name ? quoteFontName(font.name) : defaultCellFontName
  return `${style}${font.size || defaultCellFontSize}pt ${family}`
}

const canvasFonts = new WeakMap<FontShape, string>()

/**
 * The CSS font in which a cell's text is measured and painted. Letters that none of its fonts has come from one without
 * serifs, as sheets are mostly written in such fonts; browsers by themselves may take a serif font.
 */
export function toCanvasFont(font: FontShape): string {
  let css = canvasFonts.get(font)
  if (css === undefined) {
    const { name } = font
    const standIn = name ? drawnFont(name) : name
    const next = standIn && standIn !== name ? `, ${quoteFontName(standIn)}` : ''
    css = `${fontRecordToCssFont(font)}${next}, sans-serif`
    canvasFonts.set(font, css)
  }
  return css
}
