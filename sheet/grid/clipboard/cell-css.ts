import { quoteFontName } from '#common/fonts/quote-font-name.ts'
import type { ConditionalStyle } from '../../model/cells/cell-properties.ts'
import type { CellStyle } from '../../model/style/cell-style.ts'
import type { FontValues } from '../../model/style/part-records.ts'

/** Properties by name, in the order in which they are written. */
export type CssProperties = Map<string, string>

/** As a file has it, with or without "#". What is no colour must not get into a style. */
export function toCssColor(color: string | null | undefined): string | undefined {
  const digits = color?.replace('#', '')
  return digits && /^(?:[\da-f]{3}){1,2}$/i.test(digits) ? `#${digits}` : undefined
}

/** Adds what the font says; it may be only a part of one. */
export function addFontCss(
  css: CssProperties,
  font: Partial<FontValues> | ConditionalStyle | null | undefined,
): void {
  if (!font) return
  if ('name' in font && font.name) css.set('font-family', quoteFontName(font.name))
  if ('size' in font && font.size) css.set('font-size', `${font.size}pt`)
  const color = toCssColor(font.color)
  if (color) css.set('color', color)
  if (font.bold) css.set('font-weight', 'bold')
  if (font.italic) css.set('font-style', 'italic')
  if (!font.strike && !font.underline) return
  const lines = new Set(css.get('text-decoration')?.split(' '))
  if (font.strike) lines.add('line-through')
  if (font.underline) lines.add('underline')
  css.set('text-decoration', [...lines].join(' '))
}

export function addFillCss(css: CssProperties, fill: string | null | undefined): void {
  const color = toCssColor(fill)
  if (color) css.set('background-color', color)
}

/** Many cells share a style, which never changes. */
const cssByStyle = new WeakMap<CellStyle, CssProperties>()

/** All but the lines around the cell, which it shares with its neighbours. */
export function addStyleCss(css: CssProperties, style: CellStyle): void {
  let own = cssByStyle.get(style)
  if (!own) {
    own = createStyleCss(style)
    cssByStyle.set(style, own)
  }
  for (const [name, value] of own) css.set(name, value)
}

function createStyleCss(style: CellStyle): CssProperties {
  const css: CssProperties = new Map()
  addFontCss(css, style.getFont())
  const { halign, valign, wrap } = style.getAlignment()
  if (halign) css.set('text-align', halign)
  if (valign && valign !== 'middle') css.set('vertical-align', valign)
  if (wrap) {
    css.set('word-wrap', wrap === 'wrap' ? 'break-word' : 'normal')
    // "clip" is known to the engine alone: the cell's text is to stay inside it.
    css.set('white-space', wrap === 'wrap' ? 'pre-wrap' : 'clip')
  }
  addFillCss(css, style.getFill().bg)
  return css
}

export function writeCss(css: CssProperties): string {
  let text = ''
  for (const [name, value] of css) text += `${name}:${value};`
  return text
}
