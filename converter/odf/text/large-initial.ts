import { lineFactor } from '../../fonts/font-lines.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { readPt, readShare, readTwips, usualFontSize } from '../lengths.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { textWidth } from './page-size.ts'
import { makeRunProperties } from './run-properties.ts'

/** of capital letters, as a share of their size */
const capitalHeight = 0.72
/** Letters that reach below their line, and the share of the room that they may be large without being cut off there */
const tailed = /[gjpqyçş,;]/
const tailedShare = 0.88
/** More letters are no initial, but may be a word. */
const mostLetters = 30
const mostLines = 20

const lineHabits = { hasLineGaps: true, partsEastAsianLines: false }

export interface ParagraphWithInitial {
  /** the paragraph of its own that the large letters are in modern files */
  readonly initial: XmlElement
  readonly runs: XmlElement[]
}

/** Takes a drop cap from the beginning of a paragraph: the letters that its style has as high as several lines. */
export function takeInitial(
  runs: readonly XmlElement[],
  look: Properties,
  style: string | undefined,
  styles: OdfStyles,
): ParagraphWithInitial | undefined {
  const path = ['style:paragraph-properties', 'style:drop-cap']
  const attributes = styles.findIn('paragraph', style, path)?.attributes
  if (!attributes) return undefined
  const size = readPt(look.get('fo:font-size')) ?? usualFontSize
  const lines = Math.min(
    Number(attributes['style:lines']) || 1,
    mostLines,
    countLines(runs, size, styles),
  )
  const parts = lines > 1 ? cutLetters(runs, attributes['style:length']) : undefined
  if (!parts) return undefined
  const { letters } = parts
  const font = styles.fontNamed(look.get('style:font-name') ?? look.get('fo:font-family') ?? '')
  const line = size * lineFactor(font, lineHabits) * (readShare(look.get('fo:line-height')) ?? 1)
  // From the top of the first line's capitals down to the last baseline
  const upright = ((lines - 1) * line) / capitalHeight + size
  const large = tailed.test(letters) ? lines * line * tailedShare : upright
  const own = new Map([...look, ...styles.changesOf('text', attributes['style:style-name'])])
  const properties = makeRunProperties(own.set('fo:font-size', `${large}pt`), styles)
  const place = {
    'w:dropCap': 'drop',
    'w:lines': lines,
    'w:wrap': 'around',
    'w:vAnchor': 'text',
    'w:y': readTwips(look.get('fo:margin-top') ?? look.get('fo:margin')) || undefined,
    'w:hAnchor': 'text',
    'w:hSpace': readTwips(attributes['style:distance']) ?? 0,
  }
  const height = Math.round(lines * line * 20)
  const spacing = { 'w:before': 0, 'w:after': 0, 'w:line': height, 'w:lineRule': 'exact' }
  return {
    initial: makeElement('w:p', {}, [
      makeElement('w:pPr', {}, [
        makeElement('w:framePr', place),
        makeElement('w:spacing', spacing),
        properties,
      ]),
      makeElement('w:r', {}, [properties, makeElement('w:t', {}, [letters])]),
    ]),
    runs: parts.runs,
  }
}

/** Parts the letters of an initial from the others. `length` is their number or "word". */
function cutLetters(
  runs: readonly XmlElement[],
  length = '1',
): { readonly letters: string; readonly runs: XmlElement[] } | undefined {
  const at = runs.findIndex(run => childElement(run, 'w:t') !== undefined)
  const first = runs[at]
  // What else begins a paragraph stands in its line.
  const isBehind = runs.slice(0, at).some(run => run.name !== 'w:bookmarkStart')
  if (!first || isBehind) return undefined
  const text = ownText(childElement(first, 'w:t')!)
  const letters =
    length === 'word'
      ? (/^\s*\S+/.exec(text)?.[0].slice(0, mostLetters) ?? '')
      : Array.from(text)
          .slice(0, Math.min(Number(length) || 1, mostLetters))
          .join('')
  if (letters.trim() === '') return undefined
  const children = first.children.map(child =>
    isElement(child) && child.name === 'w:t'
      ? makeElement('w:t', child.attributes, [text.slice(letters.length)])
      : child,
  )
  return { letters, runs: [...runs.slice(0, at), { ...first, children }, ...runs.slice(at + 1)] }
}

/** of letters, as a share of their size */
const usualWidth = 0.5

/** About as many as the paragraph has: initials are no higher than their text. */
function countLines(runs: readonly XmlElement[], size: number, styles: OdfStyles): number {
  const texts = runs.flatMap(run => childrenNamed(run, 'w:t').map(ownText))
  const letters = texts.reduce((sum, text) => sum + text.length, 0)
  return Math.ceil((letters * size * usualWidth * 20) / textWidth(styles))
}
