import type { MarkJson, NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { fittingSize } from '../../drawing/fitting-size.ts'
import { drawnHeightIn, engineSize } from '../../fonts/line-height.ts'
import { lineStarts, widestWord } from '../../fonts/line-starts.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import {
  lineSlack,
  markerRoom,
  readTextBody,
  type TextBodyJson,
  type TextSurroundings,
} from './read-text-body.ts'
import type { TextSource } from './text-source.ts'

const usualFont = { family: 'Arial', size: engineSize }

/** px */
interface Room {
  readonly width: number
  readonly height: number
}

const step = 0.05
/** Other fonts aren't much wider: a text that is higher still ran out of its box for its author, too. */
const smallest = 0.75
/** A word that needs less, such as an address, was broken for its author, too. */
const smallestForWord = 0.88
/** of a line, beyond which a text is plainly too high */
const mostOver = 0.6
/** A text that hardly fits isn't worth a guess. */
const tolerance = 1.06

/**
 * Some boxes are as high as their text was in its author's font. Where another stands in and makes a line more of it,
 * it would run over what lies below: its letters are drawn a little smaller instead. Lines that its author's program
 * set closer are so, as far as the text needs it.
 */
export function readFittingText(
  body: XmlElement,
  room: Room,
  source: TextSource,
  surroundings: TextSurroundings,
): TextBodyJson {
  const settings = childElement(body, 'a:bodyPr')
  const text =
    settings?.attributes.wrap === 'none'
      ? readTextBody(body, source, surroundings)
      : readWholeWords(body, room.width, source, surroundings)
  const { lnSpcReduction } = childElement(settings, 'a:normAutofit')?.attributes ?? {}
  const canCloseUp = Boolean(lnSpcReduction) && !surroundings.hasClosestLines
  const canShrink = text.hasStandIn && fitsBox(settings)
  if (fitsBox(settings) && !text.hasStandIn && isLineTooHigh(text, room, settings)) {
    return readTextBody(body, source, { ...surroundings, hasLooseLines: true })
  }
  if (!canCloseUp && !canShrink) return text
  // Nobody misses the empty lines below a text.
  const end = text.paragraphs.findLastIndex(({ content }) => content?.length) + 1
  const filled = text.paragraphs.slice(0, end)
  if (heightOf(filled, room.width, 1) <= room.height) return text
  if (canCloseUp) {
    return readFittingText(body, room, source, { ...surroundings, hasClosestLines: true })
  }
  // A box that is as high as its text counts them.
  const paragraphs = childElement(settings, 'a:spAutoFit') ? text.paragraphs : filled
  const line = paragraphs.reduce((most, next) => Math.max(most, lineHeightOf(next)), 0)
  if (heightOf(paragraphs, room.width, 1) <= room.height + mostOver * line) return text
  for (let scale = 1 - step; scale >= smallest; scale -= step) {
    if (heightOf(paragraphs, room.width, scale) <= room.height * tolerance) {
      return readTextBody(body, source, { ...surroundings, scale })
    }
  }
  return text
}

/** Lettering that its author's program stretches over its whole box: it is as large as fits there. */
export function readLettering(
  body: XmlElement,
  room: Room,
  source: TextSource,
  surroundings: TextSurroundings,
): TextBodyJson {
  const text = readTextBody(body, source, surroundings)
  const nodes = text.paragraphs.flatMap(({ content = [] }) => content)
  const sizes = nodes.map(({ marks }) => Number(marks?.find(({ _ }) => _ === 'font_size')?.value))
  const words = text.paragraphs.map(lineOf).join('\n').trim()
  if (!words) return text
  const scale = fittingSize(words, room) / Math.max(1, ...sizes.filter(Boolean))
  return readTextBody(body, source, { ...surroundings, scale })
}

const lineOf = ({ content = [] }: NodeJson): string =>
  content.map(({ type, text = '' }) => (type === 'hard_break' ? '\n' : text)).join('')

/**
 * Where the longest word just fitted its author's box, another font would have to break it. Its text is drawn a little
 * smaller instead.
 */
export function readWholeWords(
  body: XmlElement,
  width: number,
  source: TextSource,
  surroundings: TextSurroundings,
): TextBodyJson {
  const text = readTextBody(body, source, surroundings)
  if (!text.hasStandIn) return text
  const scale = Math.min(...text.paragraphs.map(paragraph => wordScale(paragraph, width)))
  if (scale >= 1 || scale < smallestForWord) return text
  // Sizes are whole points.
  const safe = (surroundings.scale ?? 1) * (scale - 0.02)
  return readTextBody(body, source, { ...surroundings, scale: safe })
}

const wordScale = (paragraph: NodeJson, width: number): number =>
  roomFor(paragraph, width) / Math.max(1, widestWord(paragraph.content ?? [], usualFont))

/** px that the lines of a paragraph have in a text of that width */
function roomFor({ attrs = {} }: NodeJson, width: number): number {
  const length = (name: keyof SlideAttrsJson<'paragraph'>) => Number(attrs[name]) || 0
  const marker = attrs.listId === undefined ? 0 : markerRoom * (length('listLevel') + 1)
  return Math.max(width - length('indentLeft') - length('indentRight') - marker, 10)
}

/** Whether a box that is as high as its text lacks a line, which the text has for a hair's breadth. */
function isLineTooHigh(
  { paragraphs }: TextBodyJson,
  { width, height }: Room,
  settings: XmlElement | undefined,
): boolean {
  if (!childElement(settings, 'a:spAutoFit')) return false
  const over = heightOf(paragraphs, width, 1) - height
  return over > 0 && Math.abs(heightOf(paragraphs, width + lineSlack, 1) - height) < over
}

function fitsBox(settings: XmlElement | undefined): boolean {
  const fit = childElement(settings, 'a:normAutofit') ?? childElement(settings, 'a:spAutoFit')
  return fit !== undefined && settings?.attributes.wrap !== 'none'
}

/** px that the paragraphs are high where their letters are this much smaller */
function heightOf(paragraphs: readonly NodeJson[], width: number, scale: number): number {
  let height = 0
  for (const paragraph of paragraphs) {
    const { attrs = {}, content = [] } = paragraph
    const length = (name: keyof SlideAttrsJson<'paragraph'>) => Number(attrs[name]) || 0
    const lines = 1 + lineStarts(content, roomFor(paragraph, width) / scale, usualFont).length
    const spaces = length('paddingTop') + length('paddingBottom')
    height += lines * lineHeightOf(paragraph) * scale + spaces
  }
  return height
}

function lineHeightOf({ attrs, content = [] }: NodeJson): number {
  const factor = Number(attrs?.lineHeight) || 1
  const own = attrs?.textMarks as readonly MarkJson[] | undefined
  const looks = [own ?? [], ...content.map(({ marks = [] }) => marks)]
  let height = drawnHeightIn(usualFont.family, factor, usualFont.size)
  for (const marks of looks) {
    const mark = (name: string) => marks.find(({ _ }) => _ === name)?.value
    const family = String(mark('font_family') ?? usualFont.family)
    const size = Number(mark('font_size') ?? usualFont.size)
    height = Math.max(height, drawnHeightIn(family, factor, size))
  }
  return height
}
