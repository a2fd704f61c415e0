import { ptFromPx } from '#common/css-units.ts'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import { iterateGraphemeBoundaries } from '#common/text/graphemes.ts'
import { inkOf } from '../../equations/equation-box.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import { lineFactor } from '../../fonts/font-lines.ts'
import { baselineBelowMiddle } from '../../fonts/line-box.ts'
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
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { runsLeft } from '../runs-left.ts'
import { sideOf } from '../side-of.ts'
import { textWidth } from './page-size.ts'
import { makeRunProperties } from './run-properties.ts'

/** What modern files have above the baseline of an initial, as a share of its lines; they lower it by the rest. */
const shareAbove = 0.8
/** px */
const measuredSize = 100
/** How far letters reach up and down, as a share of their size, where nothing can measure them */
const usualReach: Reach = { above: 0.72, below: 0 }
/** From top to foot, as a share of their size. Lower signs, such as dashes and quotes, get the size of capital letters. */
const leastHeight = 0.4
/** A style may ask for a whole word, which can be of any length. */
const mostLetters = 30
const mostLines = 20

/** Office programs that write OpenDocument files set lines so. */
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

/** The lines beside an initial */
interface LinesBeside {
  readonly font: string
  /** pt of their letters */
  readonly size: number
  /** 1 for single ones */
  readonly spacing: number
  /** how many there are */
  readonly lines: number
}

/** pt */
interface FittedLetters {
  readonly size: number
  /** the height of all lines beside them */
  readonly room: number
  /** how far they stand below the place that modern files give them */
  readonly lowered: number
}

/** Has letters reach from the top of the first line's capitals down to the last line's baseline. */
function fitLetters(
  letters: string,
  ownFont: string,
  { font, size, spacing, lines }: LinesBeside,
): FittedLetters {
  const single = size * lineFactor(font, lineHabits)
  const line = single * spacing
  const room = lines * line
  const height = (lines - 1) * line + size * reachOf('H', font).above
  const { above, below } = reachOf(letters, ownFont)
  const large = height / (above + below)
  const name = drawnFont(font)
  const lastBaseline =
    (lines - 1) * line + single / 2 + ptFromPx(baselineBelowMiddle({ name, size }))
  return { size: large, room, lowered: lastBaseline - below * large - shareAbove * room }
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

/** How far letters reach from their baseline, as a share of their size */
interface Reach {
  readonly above: number
  readonly below: number
}

function reachOf(letters: string, font: string): Reach {
  const ink = inkOf(letters, { marks: [], font: drawnFont(font), size: measuredSize })
  if (!ink || ink.top - ink.bottom < leastHeight * measuredSize) return usualReach
  return { above: ink.top / measuredSize, below: Math.max(0, -ink.bottom / measuredSize) }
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
