import { koreanLetter } from '#common/text/characters/korean-letter.ts'
import { arabicLetter } from '#common/text/characters/right-to-left-letters.ts'
import { countScriptGaps } from '#common/text/characters/script-gaps.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { eastAsianPoint } from '../../fonts/east-asian-letters.ts'
import { isSameBox } from '../../fonts/line-box.ts'
import { round } from '../../round.ts'
import type { DocxSource } from '../docx-source.ts'
import type { DocxSettings } from '../settings.ts'
import type { BaseParagraph } from '../styles/paragraph-formats.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { GatheredParagraph } from './gathered-paragraph.ts'
import type { ListItem } from './list-item.ts'
import type { ParagraphContent } from './paragraph-content.ts'

export type Attrs = AttrsJson<'paragraph'>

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
