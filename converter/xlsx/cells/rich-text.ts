import { isSymbolFont, symbolText } from '../../fonts/symbol-fonts.ts'
import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { FontJson } from '../styles/cell-format.ts'
import type { FewFonts } from '../styles/few-fonts.ts'
import { readFont } from '../styles/fonts.ts'
import type { SheetColors } from '../styles/sheet-colors.ts'
import { unescapeCharacters } from './escaped-characters.ts'

/** A text in which parts have fonts of their own. */
export interface RichText {
  readonly t: 'r'
  readonly v: readonly { readonly tx: string; readonly s?: FontJson }[]
}

/** What the fonts of a text's parts are read with. */
export interface TextLook {
  readonly colors: SheetColors
  readonly fonts: FewFonts
}

/** Reads `s:si` or `s:is`. Phonetic marks above the text aren't part of it. */
export function readText(item: XmlElement, source: TextLook): string | RichText {
  const runs = childrenNamed(item, 's:r')
  const start = textIn(item)
  if (!runs.length) return start
  const v = runs.map(run => readRun(run, source))
  // Some programs leave the first part without a run.
  if (start) v.unshift({ tx: start })
  return v.some(({ s }) => s) ? { t: 'r', v } : v.map(({ tx }) => tx).join('')
}

function readRun(run: XmlElement, { colors, fonts }: TextLook): RichText['v'][number] {
  const properties = childElement(run, 's:rPr')
  const text = textIn(run)
  if (!properties) return { tx: text }
  const font = readFont(properties, colors)
  const { n, ...look } = font
  if (n && isSymbolFont(n)) return { tx: symbolText(n, text), s: fonts.take(look) }
  return { tx: text, s: fonts.take(font) }
}

export function plainText(text: string | RichText): string {
  return typeof text === 'string' ? text : text.v.map(({ tx }) => tx).join('')
}

function textIn(parent: XmlElement): string {
  const text = childElement(parent, 's:t')
  return text ? unescapeCharacters(ownText(text)) : ''
}
