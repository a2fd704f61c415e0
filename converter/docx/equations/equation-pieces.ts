import {
  childElement,
  descendant,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { cleanText } from '../text/clean-text.ts'
import type { EquationBox } from './equation-box.ts'

export interface EquationPiece {
  /** "\n" ends the line */
  readonly text: string
  readonly script: 'super' | 'sub' | undefined
  /** as of a run of text (`w:rPr`) */
  readonly properties: XmlElement
  /** stands in place of a text */
  readonly drawn?: DrawnPart
}

export interface DrawnPart {
  readonly box: EquationBox
  /** The same as text, for where it can't be drawn. */
  readonly instead: () => readonly EquationPiece[]
}

export type FractionKind = 'bar' | 'noBar' | 'skw' | 'lin'

export function fractionKind(fraction: XmlElement): FractionKind {
  const type = propertyOf(fraction, 'm:type')
  return type === 'noBar' || type === 'skw' || type === 'lin' ? type : 'bar'
}

/** The value of one of an element's own properties; empty where it is there without one. */
export function propertyOf(element: XmlElement, name: string): string | undefined {
  const property = childElement(childElement(element, `${element.name}Pr`), name)
  return property && (property.attributes['m:val'] ?? '')
}

/** A property without a value is on. */
export function hasOn(element: XmlElement, name: string): boolean {
  return !isOff(propertyOf(element, name) ?? 'off')
}

/** What only keeps its room (`m:phant`). */
export function isUnseen(element: XmlElement): boolean {
  return element.name === 'm:phant' && isOff(propertyOf(element, 'm:show') ?? 'on')
}

const isOff = (value: string) => value === '0' || value === 'off' || value === 'false'

/** The sign above what an accent (`m:acc`) belongs to: one that joins the letter before it. */
export function accentOf(accent: XmlElement): string {
  return propertyOf(accent, 'm:chr') ?? '\u0302'
}

/** How the signs of an element look. */
export function controlLook(element: XmlElement): XmlElement | undefined {
  return descendant(childElement(element, `${element.name}Pr`), 'm:ctrlPr', 'w:rPr')
}

/**
 * Signs between two sides of a formula; those of relations, and of sums and products. Long rows of spaces before
 * them are looked at once, from their beginning.
 */
const signs = /(?:(?<!\s)\s+)?([=<>≤≥≠≈≡≅∼∝→⇒⇔∈∉⊂⊆+\u2212±∓×÷])\s*/gu

/** Files keep no spaces: office programs leave room around signs, but not before a number or in an index. */
export function withRoom(piece: EquationPiece, before: string): EquationPiece {
  if (piece.script || piece.drawn) return piece
  const text = piece.text.replace(signs, (_all, sign: string, at: number) => {
    const left = at > 0 ? piece.text[at - 1]! : before
    const isOwnSign = /^[+\u2212±∓]$/.test(sign) && /^$|[([{|,;=<>≤≥/\s\u2002]/.test(left)
    return isOwnSign ? sign : `\u2005${sign}\u2005`
  })
  return text === piece.text ? piece : { ...piece, text }
}

/** The last letter of what stands before a text; something drawn counts as one. */
export function letterBefore(piece: EquationPiece | undefined): string {
  if (piece?.drawn) return 'x'
  return piece?.text.at(-1) ?? ''
}

/** Letters lean, but for the names of functions and for ordinary text; numbers and signs stand upright. */
export function runPieces(run: XmlElement, script?: EquationPiece['script']): EquationPiece[] {
  const pieces: EquationPiece[] = []
  const kind = childElement(run, 'm:rPr')
  const isOrdinary = run.name === 'w:r' || childElement(kind, 'm:nor') !== undefined
  const style = childElement(kind, 'm:sty')?.attributes['m:val'] ?? ''
  const isBold = !isOrdinary && /^bi?$/.test(style)
  const runLook = childElement(run, 'w:rPr') ?? noProperties
  const own = isBold ? withLook(runLook, bold) : runLook
  for (const child of elements(run)) {
    if (child.name === 'w:br') pieces.push({ text: '\n', script, properties: signProperties(own) })
    if (child.name !== 'm:t' && child.name !== 'w:t') continue
    if (isOrdinary) {
      pieces.push({ text: cleanText(ownText(child)), script, properties: own })
      continue
    }
    const text = cleanText(ownText(child)).replaceAll('-', '\u2212')
    for (const [part] of text.matchAll(/\p{L}+|\P{L}+/gu)) {
      const leans = !/^[pb]$/.test(style) && leaningLetter.test(part)
      const properties = leans ? letterProperties(own) : signProperties(own)
      pieces.push({ text: part, script, properties })
    }
  }
  return pieces
}

/** Unicode has letters for formulas, too, which look as they should by themselves. */
const leaningLetter = /^(?![\u{1d400}-\u{1d7ff}])\p{L}/u

const noProperties: XmlElement = { name: 'w:rPr', attributes: {}, children: [] }

/** Fonts made for formulas have lines several times as high as their letters. */
const serif: XmlElement = {
  name: 'w:rFonts',
  attributes: { 'w:ascii': 'Cambria', 'w:hAnsi': 'Cambria' },
  children: [],
}
const upright: XmlElement = { name: 'w:i', attributes: { 'w:val': '0' }, children: [] }
const italic: XmlElement = { name: 'w:i', attributes: {}, children: [] }
const bold: XmlElement = { name: 'w:b', attributes: {}, children: [] }

export const signProperties = (own = noProperties) => withLook(own, serif, upright)
const letterProperties = (own = noProperties) => withLook(own, serif, italic)

/** `own` with these properties in place of its own ones. */
function withLook(own: XmlElement, ...look: XmlElement[]): XmlElement {
  const names = look.map(({ name }) => name)
  const others = elements(own).filter(({ name }) => !names.includes(name))
  return { ...own, children: [...others, ...look] }
}
