import { koreanLetter } from '#common/text/characters/korean-letter.ts'
import { arabicLetter } from '#common/text/characters/right-to-left-letters.ts'
import { countScriptGaps } from '#common/text/characters/script-gaps.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { eastAsianPoint } from '../../fonts/east-asian-letters.ts'
import { isSameBox } from '../../fonts/line-box.ts'
import { round } from '../../round.ts'
import type { DocxSource, Frame } from '../docx-source.ts'
import { alignAtPoints, movePointStops } from '../lines/decimal-stop.ts'
import { lettersInFont } from '../lines/letters-of.ts'
import { tabStopsFor } from '../lines/tab-stops.ts'
import type { DocxSettings } from '../settings.ts'
import type { BaseParagraph } from '../styles/paragraph-formats.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { GatheredParagraph } from './gathered-paragraph.ts'
import type { ListItem } from './list-item.ts'
import type { ParagraphContent } from './paragraph-content.ts'

type Attrs = AttrsJson<'paragraph'>

export function lookAttrs(
  { content, properties, align }: GatheredParagraph,
  lineBox: LineBox,
  base: BaseParagraph,
  { settings }: DocxSource,
): Attrs {
  const attrs: Attrs = {}
  if (align !== 'left') attrs.textAlign = align
  if (align === 'justify' && settings.narrowsSpaces) attrs.narrowsSpaces = true
  if (align === 'justify' && properties.spreadsFullLines) attrs.spreadsLetters = true
  if (align === 'justify') Object.assign(attrs, stretchAttrs(content, properties, settings))
  if (hasScriptGaps(content, properties)) attrs.hasScriptGaps = true
  if (properties.keepsPointsInside && content.parts.some(hasPoint)) attrs.keepsPointsInside = true
  if (properties.skipsLineNumbers) attrs.skipsLineNumbers = true
  if (!properties.cutsWords && content.parts.some(hasKorean)) attrs.keepsKoreanWords = true
  if (!isSameBox(lineBox, base.lineBox)) attrs.lineBox = lineBox
  const background = visible(properties.background)
  if (background) attrs.backgroundColor = background
  return attrs
}

/**
 * Letters of texts that the engine stretches line by line, to the last. `spreadLetters` leaves them alone: no space can stand
 * between Arabic ones, which are joined, and East Asian texts mostly take several lines.
 */
const spreadInLines = (text: string) => arabicLetter.test(text) || /[\u3040-\u9fff]/.test(text)

/** Which lines are as wide as others though they aren't full. */
function stretchAttrs(
  { parts }: ParagraphContent,
  { spreadsLetters, stretchesEnd }: ParagraphProperties,
  settings: DocxSettings,
): Attrs {
  const texts = parts.flat()
  const isSpread = spreadsLetters && texts.some(({ text }) => text && spreadInLines(text))
  const hasBreaks = texts.some(({ type }) => type === 'hard_break')
  const attrs: Attrs = {}
  if (hasBreaks && (isSpread || settings.stretchesBreaks)) attrs.stretchesBreaks = true
  if (isSpread || stretchesEnd) attrs.stretchesEnd = true
  return attrs
}

/** The engine parts all or nothing: where there are words and numbers, the words decide. */
function hasScriptGaps(
  { parts }: ParagraphContent,
  { partsScripts = true, partsNumbers = true }: ParagraphProperties,
): boolean {
  if (!partsScripts && !partsNumbers) return false
  const texts = parts.map(nodes => nodes.map(({ text = ' ' }) => text).join(''))
  const hasGap = (text: string) => countScriptGaps(text) > 0
  if (!texts.some(hasGap)) return false
  if (partsScripts === partsNumbers) return true
  const hasWords = texts.some(text => hasGap(text.replace(/\d/g, ' ')))
  return hasWords ? partsScripts : partsNumbers
}

const hasPoint = (nodes: readonly NodeJson[]): boolean =>
  nodes.some(({ text }) => text !== undefined && eastAsianPoint.test(text))

const hasKorean = (nodes: readonly NodeJson[]): boolean =>
  nodes.some(({ text }) => text !== undefined && koreanLetter.test(text))

export function visible(color: string | undefined): string | undefined {
  return color === 'none' ? undefined : color
}

/** more than any page holds */
const allLines = 1000

/** What may stand at the end of a page without the rest: control of widows and orphans, and what is kept with the next. */
export function pageEndAttrs(
  { properties, frame }: GatheredParagraph,
  { partsLinesInCells }: DocxSettings,
): Attrs {
  const { keepNext, keepLines, widowControl } = properties
  const mayPartLines = widowControl === false || (partsLinesInCells && frame.cell !== undefined)
  const attrs: Attrs = {}
  if (keepNext) attrs.keepWithNext = true
  if (keepLines) attrs.linesTogether = allLines
  else if (mayPartLines) attrs.linesTogether = 1
  return attrs
}

export function indentAttrs(
  { properties, frame, align }: GatheredParagraph,
  item: ListItem | undefined,
): Attrs {
  const { start = 0, end = 0, firstLine = 0, rightToLeft } = properties
  const [before, after] = rightToLeft ? [end, start] : [start, end]
  const { left: gapLeft = 0, right: gapRight = 0 } = frame.gaps ?? {}
  // Text moves away from the line of a cell at the side where it begins, and stays as wide.
  const moved = align === 'right' ? -gapRight : align === 'center' ? 0 : gapLeft
  const left = before + (frame.margins?.left ?? 0) - (item?.indent ?? 0) + moved
  const right = after + (frame.margins?.right ?? 0) - moved
  const first = left + (item?.firstLine ?? firstLine)
  const attrs: Attrs = {}
  if (left !== 0) attrs.indentLeft = round(left)
  if (right !== 0) attrs.indentRight = round(right)
  if (first !== 0) attrs.indentFirst = round(first)
  if (frame.isBody && frame.aroundColumns) attrs.columnWidth = frame.width
  return attrs
}

/**
 * The stops of a paragraph with tabs. In a table's cell, this changes its content first: numbers get tabs that lead to their
 * points, and an end that nobody sees goes (`dropUnseenEnd`).
 */
export function tabAttrs(paragraph: GatheredParagraph, source: DocxSource): Attrs {
  const { content, properties, align, lineFont, frame } = paragraph
  const letters = lettersInFont(lineFont)
  const aligned = content.hasTabs
    ? movePointStops(properties, content, letters, frame.width, source.hasDecimalCommas)
    : properties
  if (frame.cell && align === 'left') {
    alignAtPoints(content, properties, letters, frame.width, source.hasDecimalCommas)
    const hasLeaders = [...(properties.tabs?.values() ?? [])].some(
      stop => stop && stop.leader !== 'none',
    )
    if (content.hasTabs && !hasLeaders) dropUnseenEnd(content)
  }
  if (!content.hasTabs) return {}
  const { tabStep } = source.settings
  return { tabStops: tabStopsFor(aligned, content, tabStep, frame, endOfPaper(frame, source)) }
}

/**
 * Scripts fill up the cells of amounts with tabs and blanks. They run out of the cell without a trace, and would take a line
 * of their own here.
 */
function dropUnseenEnd({ last }: ParagraphContent): void {
  const seen = last.findLastIndex(node => !isUnseen(node))
  const end = last.slice(seen + 1)
  if (seen >= 0 && end.some(({ type }) => type === 'tab')) last.splice(seen + 1)
}

/** Nothing of it is drawn, be it a line or a ground. */
const isUnseen = ({ type, text, marks = [] }: NodeJson): boolean =>
  (type === 'tab' || text?.trim() === '') &&
  marks.every(({ _ }) => ['font_size', 'font_family', 'color', 'strong', 'em'].includes(_))

/** px from where lines begin to the right edge of the paper, for text that a tab may lead into the margin */
function endOfPaper({ depth, margins }: Frame, { page, settings }: DocxSource): number {
  return depth > 0 || settings.keepsTabsInside ? 0 : page.width - page.left - (margins?.left ?? 0)
}
