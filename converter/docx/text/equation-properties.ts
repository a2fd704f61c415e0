import type { PieceLook } from '../../equations/equation-pieces.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import type { RunFormat } from './run-format.ts'

const noProperties = makeElement('w:rPr')

/** Fonts made for formulas have lines several times as high as their letters. */
const serif = makeElement('w:rFonts', { 'w:ascii': 'Cambria', 'w:hAnsi': 'Cambria' })
const upright = makeElement('w:i', { 'w:val': '0' })
const italic = makeElement('w:i')
const bold = makeElement('w:b')

/** What a run of text that looks like a piece of an equation would have for its properties (`w:rPr`). */
export function equationProperties({ own = noProperties, slant, isBold }: PieceLook): XmlElement {
  if (!slant) return own
  const look = [serif, slant === 'italic' ? italic : upright, ...(isBold ? [bold] : [])]
  const names = look.map(({ name }) => name)
  const others = elements(own).filter(({ name }) => !names.includes(name))
  return { ...own, children: [...others, ...look] }
}

/** of the size of the letters around it: how large an index is, and how far it stands above or below their line */
const index = { size: 2 / 3, above: 1 / 3, below: 1 / 8 }

/** The size of ordinary letters of `px`, and how far they stand above their line, where their own format lifts them. */
export function raisedLetters(
  { marks, raise }: RunFormat,
  px: number,
): { readonly size: number; readonly raise: number } {
  const isIndex = (name: string) => raise === 0 && marks.some(({ _ }) => _ === name)
  if (isIndex('superscript')) return { size: px * index.size, raise: px * index.above }
  if (isIndex('subscript')) return { size: px * index.size, raise: -px * index.below }
  return { size: px, raise }
}
