import { iterateGraphemeBoundaries } from '#common/text/graphemes.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import { property } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { readPt, readShare, readTwips, twipsFromPt, usualFontSize } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { runsLeft } from '../runs-left.ts'
import { sideOf } from '../side-of.ts'
import { type FittedLetters, fitLetters } from './fit-initial.ts'
import { textWidth } from './page-size.ts'
import { makeRunProperties } from './run-properties.ts'

/** A style may ask for a whole word, which can be of any length. */
const mostLetters = 30
const mostLines = 20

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
  const own = new Map([...look, ...styles.changesOf('text', attributes['style:style-name'])])
  const fit = fitLetters(letters, fontOfLetters(letters, own, styles), {
    font: fontOfLetters(letters, look, styles),
    size,
    spacing: readShare(look.get('fo:line-height')) ?? 1,
    lines,
  })
  const frame = makeElement('w:framePr', {
    'w:dropCap': 'drop',
    'w:lines': lines,
    'w:wrap': 'around',
    'w:vAnchor': 'text',
    'w:y': readTwips(sideOf(look, 'fo:margin', 'top')) || undefined,
    'w:hAnchor': 'text',
    'w:xAlign': runsLeft(look) ? 'right' : undefined,
    'w:hSpace': readTwips(attributes['style:distance']) ?? 0,
  })
  const properties = makeRunProperties(new Map([...own, ['fo:font-size', `${fit.size}pt`]]), styles)
  return { initial: writeInitial(letters, frame, properties, fit), runs: parts.runs }
}

function writeInitial(
  letters: string,
  frame: XmlElement,
  properties: XmlElement,
  { room, lowered }: FittedLetters,
): XmlElement {
  const spacing = {
    'w:before': 0,
    'w:after': 0,
    'w:line': twipsFromPt(room),
    'w:lineRule': 'exact',
  }
  // Half points, upwards
  const position = property('w:position', Math.round(-2 * lowered))
  return makeElement('w:p', {}, [
    makeElement('w:pPr', {}, [frame, makeElement('w:spacing', spacing), properties]),
    makeElement('w:r', {}, [
      { ...properties, children: [...properties.children, position] },
      makeElement('w:t', {}, [letters]),
    ]),
  ])
}

function fontOfLetters(letters: string, look: Properties, styles: OdfStyles): string {
  const fonts = childElement(makeRunProperties(look, styles), 'w:rFonts')?.attributes
  return fonts?.[eastAsianLetters.test(letters) ? 'w:eastAsia' : 'w:ascii'] ?? ''
}

/** Parts the letters of an initial from the others. `length` is their number or "word". */
function cutLetters(
  runs: readonly XmlElement[],
  length = '1',
): { readonly letters: string; readonly runs: XmlElement[] } | undefined {
  const at = runs.findIndex(run => childElement(run, 'w:t') !== undefined)
  const first = runs[at]
  // Letters behind a picture or the like are no initial.
  const isBehind = runs.slice(0, at).some(run => run.name !== 'w:bookmarkStart')
  if (!first || isBehind) return undefined
  const text = ownText(childElement(first, 'w:t')!)
  const whole = length === 'word' ? (/^\s*\S+/.exec(text)?.[0] ?? '') : text
  const count = length === 'word' ? mostLetters : Math.min(Number(length) || 1, mostLetters)
  const letters = whole.slice(0, endOfLetters(whole, count))
  if (letters.trim() === '') return undefined
  const children = first.children.map(child =>
    isElement(child) && child.name === 'w:t'
      ? makeElement('w:t', child.attributes, [text.slice(letters.length)])
      : child,
  )
  return { letters, runs: [...runs.slice(0, at), { ...first, children }, ...runs.slice(at + 1)] }
}

/** Accents may be characters of their own, and belong to the letter before them. */
function endOfLetters(text: string, count: number): number {
  let end = 0
  let left = count
  for (const boundary of iterateGraphemeBoundaries(text)) {
    end = boundary
    if (--left <= 0) break
  }
  return end
}

/** of a letter, as a share of its size */
const usualWidth = 0.5

/** About how many lines the paragraph has, as initials are no higher than their text. */
function countLines(runs: readonly XmlElement[], size: number, styles: OdfStyles): number {
  const texts = runs.flatMap(run => childrenNamed(run, 'w:t').map(ownText))
  const letters = texts.reduce((sum, text) => sum + text.length, 0)
  return Math.ceil(twipsFromPt(letters * size * usualWidth) / textWidth(styles))
}
