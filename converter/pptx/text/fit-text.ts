import { sum } from 'es-toolkit'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { fittingSize } from '../../drawing/fitting-size.ts'
import { drawnHeightOf } from '../../fonts/line-height.ts'
import { widestWord } from '../../fonts/line-starts.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { countLines, engineText, lengthOf, linesOf, roomFor } from './count-lines.ts'
import {
  lineSlack,
  readTextBody,
  type TextBodyJson,
  type TextSurroundings,
} from './read-text-body.ts'
import type { TextSource } from './text-source.ts'

/** px */
interface Room {
  readonly width: number
  readonly height: number
  /** how high a text may be that runs out of it and still ends on its page */
  readonly heightOnPage?: number
}

const step = 0.05
/** Other fonts aren't much wider: a text that is higher still ran out of its box for its author, too. */
const smallest = 0.75
/** The same of texts that shrink as far as they must. */
const smallestToRead = 0.4
/** The same of boxes that don't say that their text fits them. */
const smallestByChance = 0.9
/** The same of texts that would run off their page. */
const smallestOnPage = 0.8
/** A word that needs less, such as an address, was broken for its author, too. */
const smallestForWord = 0.88
/** A line that its author ended by hand had all its words there, unless it needs less. */
const smallestForOwnLine = 0.96
/** Lines that are closer, as a share of usual ones, would cover each other: a paragraph with such lines had only one. */
const closest = 0.6
/** of a line, beyond which a text is plainly too high */
const mostOver = 0.6
/** lines that fit a box whose text had one */
const mostOfLabel = 1.5
/** px; nobody sees that a text or a table is too high by less */
export const leastExcess = 4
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
  around: TextSurroundings,
): TextBodyJson {
  const settings = childElement(body, 'a:bodyPr')
  const wraps = settings?.attributes.wrap !== 'none'
  const surroundings = wraps ? around : { ...around, width: undefined }
  const text = readTextBody(body, source, surroundings)
  const mayDiffer = text.hasStandIn || isUnfitted(settings) || isLabel(text, room, settings)
  const canShrink = mayDiffer && wraps
  if (wraps && surroundings.scale === undefined) {
    const width = surroundings.width ?? room.width
    const scale = Math.min(scaleForWords(text, width), scaleForOwnLines(text, width))
    if (scale < 1) return readFittingText(body, room, source, { ...surroundings, scale })
  }
  if (wraps && !text.hasStandIn && isLineTooHigh(text, room, settings)) {
    const smaller = (surroundings.scale ?? 1) * byWholePoints(1, text)
    const change = text.hasArabic ? { scale: smaller } : { hasLooseLines: true }
    return readTextBody(body, source, { ...surroundings, ...change })
  }
  const { lnSpcReduction } = childElement(settings, 'a:normAutofit')?.attributes ?? {}
  const canCloseUp = Boolean(lnSpcReduction) && !surroundings.hasClosestLines
  if (canCloseUp && heightOf(withoutEnd(text), room.width, 1) > room.height + leastExcess) {
    return readFittingText(body, room, source, { ...surroundings, hasClosestLines: true })
  }
  const scale = canShrink ? scaleForLines(text, room, settings) : 1
  if (scale === 1) {
    if (!wraps) return text
    const fits = (one: TextBodyJson) => heightOf(withoutEnd(one), room.width, 1) <= room.height
    const low = withLowLines(text, fits, body, source, surroundings)
    return onPage(low, body, room, source, surroundings)
  }
  const whole = scale * (surroundings.scale ?? 1)
  return readTextBody(body, source, { ...surroundings, scale: whole })
}

/** Lines have whole pixels. Where a text is too high only because they are rounded up, they are rounded down. */
function withLowLines(
  text: TextBodyJson,
  fits: (text: TextBodyJson) => boolean,
  body: XmlElement,
  source: TextSource,
  surroundings: TextSurroundings,
): TextBodyJson {
  if (text.excess < leastExcess || fits(text)) return text
  const lower = readTextBody(body, source, { ...surroundings, hasLowLines: true })
  return fits(lower) ? lower : text
}

/**
 * Whoever wrote a text saw its last line on the page. Where it would be cut here, the lines come closer or the letters
 * are a little smaller. A text that needs more than that ran off the page for its author, too.
 */
function onPage(
  text: TextBodyJson,
  body: XmlElement,
  { width, heightOnPage = Number.POSITIVE_INFINITY }: Room,
  source: TextSource,
  surroundings: TextSurroundings,
): TextBodyJson {
  const fits = (one: TextBodyJson, scale = 1) =>
    heightOf(withoutEnd(one), width, scale) <= heightOnPage
  if (fits(text)) return text
  const lower = readTextBody(body, source, { ...surroundings, hasLowLines: true })
  if (fits(lower)) return lower
  let nearest = text
  for (let scale = 1 - step; scale > smallestOnPage - step / 2; scale -= step) {
    if (!fits(text, scale)) continue
    const whole = byWholePoints(scale, text) * (surroundings.scale ?? 1)
    nearest = readTextBody(body, source, { ...surroundings, scale: whole })
    // Sizes are rounded to whole points: some letters are larger than that, and a line may need another.
    if (fits(nearest)) break
  }
  return nearest
}

/** How much smaller the letters of a wrapped text have to be, so that it has no more lines than its author saw. */
function scaleForLines(text: TextBodyJson, room: Room, settings: XmlElement | undefined): number {
  const filled = withoutEnd(text)
  const isCovered = (scale: number) =>
    filled.some(next => isClose(next) && countLines(next, room.width, scale) > 1)
  const hasCover = isCovered(1)
  if (!hasCover && heightOf(filled, room.width, 1) <= room.height) return 1
  // A box that is as high as its text counts the empty lines below it, too.
  const paragraphs = childElement(settings, 'a:spAutoFit') ? text.paragraphs : filled
  const line = paragraphs.reduce((most, next) => Math.max(most, lineHeightOf(next)), 0)
  const isPlainlyTooHigh = heightOf(paragraphs, room.width, 1) > room.height + mostOver * line
  if (!isPlainlyTooHigh && !hasCover) return 1
  const isFitted = fitsBox(settings)
  // A box that doesn't say that its text fits may have been too low for its author, too: only a title or a label is
  // sure to be right in fewer lines.
  if (!isFitted && paragraphs.length > 1) return 1
  const usual = isFitted && text.hasStandIn ? smallest : smallestByChance
  const least = isUnfitted(settings) ? smallestToRead : usual
  for (let scale = 1 - step; scale > least - step / 2; scale -= step) {
    const needed = heightOf(paragraphs, room.width, scale, isFitted ? scale : 1)
    if (needed <= room.height * tolerance && !isCovered(scale)) return byWholePoints(scale, text)
  }
  return 1
}

/** Nobody misses the empty lines below a text. */
const withoutEnd = ({ paragraphs }: TextBodyJson): readonly NodeJson[] =>
  paragraphs.slice(0, paragraphs.findLastIndex(({ content }) => content?.some(isSeen)) + 1)

const unseenText = /^[\s\p{Cf}]*$/u

const isSeen = ({ type, text = '' }: NodeJson): boolean =>
  type === 'text' ? !unseenText.test(text) : type !== 'hard_break' && type !== 'tab'

/** Lettering that its author's program stretches over its whole box: it is as large as fits there. */
export function readLettering(
  body: XmlElement,
  room: Room,
  source: TextSource,
  surroundings: TextSurroundings,
): TextBodyJson {
  const text = readTextBody(body, source, surroundings)
  const words = text.paragraphs.map(lineOf).join('\n').trim()
  if (!words) return text
  const scale = letteringSize(words, room) / largestSize(text)
  return readTextBody(body, source, { ...surroundings, scale })
}

/** Of letters, in sizes of their font: from their feet to the top of capitals, below, and from line to line */
const capitalHeight = 0.72
const descent = 0.21
const lineDistance = 1.2
const hasDescent = /[gjpqy,;()]/
/** Letters beyond Latin, Greek and Cyrillic ones fill their lines, or are much wider. */
const hasLargeLetter = /[\u0590-\u1dff\u2e80-\uffff]/

/** The size, in pt, at which the letters themselves fill a box, not the lines that they stand in. */
function letteringSize(words: string, room: Room): number {
  if (hasLargeLetter.test(words)) return fittingSize(words, room)
  const { width, height } = room
  const lines = words.split('\n')
  const lastLine = capitalHeight + (hasDescent.test(lines.at(-1)!) ? descent : 0)
  const ofHeight = (0.75 * height) / (lineDistance * (lines.length - 1) + lastLine)
  return Math.min(fittingSize(words, { width, height: Number.POSITIVE_INFINITY }), ofHeight)
}

const lineOf = ({ content = [] }: NodeJson): string =>
  content.map(({ type, text = '' }) => (type === 'hard_break' ? '\n' : text)).join('')

/** The text of a table's cell, whose row grows with it: by all of its lines, even empty ones at the end. */
export function readCellText(
  body: XmlElement,
  { width, height }: Room,
  source: TextSource,
  around: TextSurroundings,
): TextBodyJson {
  const plain = readTextBody(body, source, { ...around, width })
  const surroundings = { ...around, width, scale: scaleForWords(plain, width) }
  const text = surroundings.scale < 1 ? readTextBody(body, source, surroundings) : plain
  const most = height + leastExcess
  const fits = ({ paragraphs }: TextBodyJson) => heightOf(paragraphs, width, 1) <= most
  return withLowLines(text, fits, body, source, surroundings)
}

/**
 * Where the longest word just fitted its author's box, another font would have to break it. Its text is drawn a little
 * smaller instead.
 */
function scaleForWords(text: TextBodyJson, width: number): number {
  if (!text.hasStandIn && !text.hasArabic) return 1
  const scale = text.paragraphs.reduce((least, next) => Math.min(least, wordScale(next, width)), 1)
  if (scale >= 1 || scale < smallestForWord) return 1
  return byWholePoints(scale - 0.02, text)
}

/**
 * Where a line that its author ended by hand is a hair too long in another font, its last word would stand alone. So
 * would that of a title.
 */
function scaleForOwnLines(text: TextBodyJson, width: number): number {
  const scale = byWholePoints(1, text)
  if (!text.hasStandIn || scale < smallestForOwnLine) return 1
  const isSplit = (line: NodeJson) =>
    countLines(line, width) > 1 && countLines(line, width, scale) === 1
  const filled = withoutEnd(text)
  const isTitle = filled.length === 1
  return filled.flatMap(next => ownLines(next, isTitle)).some(isSplit) ? scale : 1
}

/** The lines that end in a break, and the last one if asked for, each as a paragraph. */
function ownLines(paragraph: NodeJson, hasLast: boolean): NodeJson[] {
  const { content = [] } = paragraph
  const ends = content.flatMap(({ type }, at) => (type === 'hard_break' ? [at] : []))
  if (hasLast) ends.push(content.length)
  // Only the first of them has the indent of a first line.
  const further = { ...paragraph.attrs, indentFirst: paragraph.attrs?.indentLeft }
  return ends.map((end, at) =>
    at === 0
      ? { ...paragraph, content: content.slice(0, end) }
      : { ...paragraph, attrs: further, content: content.slice(ends[at - 1]! + 1, end) },
  )
}

/** Sizes are whole points: text that is smaller is so by one at least. */
function byWholePoints(scale: number, text: TextBodyJson): number {
  const size = largestSize(text)
  return Math.min(scale, (size - 0.5) / (size + 0.5))
}

/** pt */
function largestSize({ paragraphs }: TextBodyJson): number {
  const nodes = paragraphs.flatMap(({ content = [] }) => content)
  return nodes.reduce((largest, { marks }) => Math.max(largest, markedSize(marks) ?? 1), 1)
}

const wordScale = (paragraph: NodeJson, width: number): number =>
  roomFor(paragraph, width) / Math.max(1, widestWord(paragraph.content ?? [], engineText))

/**
 * Whether a box lacks a line, which its text has for a hair's breadth. Some programs make labels just as wide as their
 * text, and don't say that they fit it.
 */
function isLineTooHigh(
  { paragraphs }: TextBodyJson,
  { width, height }: Room,
  settings: XmlElement | undefined,
): boolean {
  const [only, next] = paragraphs
  const isLow = only && !next && height < mostOfLabel * lineHeightOf(only)
  if (!isLow && !childElement(settings, 'a:spAutoFit')) return false
  const over = heightOf(paragraphs, width, 1) - height
  return over > 0 && Math.abs(heightOf(paragraphs, width + lineSlack, 1) - height) < over
}

/** Even fonts that are as wide in Latin letters as those they stand in for differ in these: Hebrew and Arabic. */
const rareLetter = /[\u0590-\u08ff]/

/** Whether a box that is as high as its text had one line of such letters for its author. */
function isLabel(
  { paragraphs }: TextBodyJson,
  { height }: Room,
  settings: XmlElement | undefined,
): boolean {
  const [only, next] = paragraphs
  if (!only || next || !childElement(settings, 'a:spAutoFit')) return false
  const line = lineOf(only)
  return rareLetter.test(line) && !line.includes('\n') && height < mostOfLabel * lineHeightOf(only)
}

function fitsBox(settings: XmlElement | undefined): boolean {
  return Boolean(childElement(settings, 'a:normAutofit') ?? childElement(settings, 'a:spAutoFit'))
}

/**
 * Whether a text shrinks to fit, but nobody has said how far. The author's program says so wherever a text is too high:
 * this one fitted, or comes from a program that left the shrinking to others.
 */
function isUnfitted(settings: XmlElement | undefined): boolean {
  const fit = childElement(settings, 'a:normAutofit')
  return fit !== undefined && !fit.attributes.fontScale && !fit.attributes.lnSpcReduction
}

/** px that the paragraphs are high where their letters are this much smaller */
export function heightOf(
  paragraphs: readonly NodeJson[],
  width: number,
  scale: number,
  lineScale = scale,
): number {
  let height = 0
  for (const paragraph of paragraphs) {
    const spaces = lengthOf(paragraph, 'paddingTop') + lengthOf(paragraph, 'paddingBottom')
    const lines = linesOf(paragraph, width, scale)
    height += sum(lines.map(line => lineHeightOf(paragraph, line))) * lineScale + spaces
  }
  return height
}

/** Line breaks that the author set stay, however close their lines are. */
function isClose({ attrs, content = [] }: NodeJson): boolean {
  return Number(attrs?.lineHeight) < closest && content.every(({ type }) => type !== 'hard_break')
}

/** px of a line with this content; by itself, the highest that the paragraph can have */
function lineHeightOf({ attrs, content = [] }: NodeJson, line = content): number {
  const own = attrs?.textMarks as readonly MarkJson[] | undefined
  // Equal looks are the same marks.
  const looks = new Set(line.length ? line.map(({ marks = [] }) => marks) : [own ?? []])
  const texts = Array.from(looks, marks => {
    const mark = (name: string) => marks.find(({ _ }) => _ === name)?.value
    const font = String(mark('font_family') ?? engineText.family)
    return { font, size: markedSize(marks) ?? engineText.size }
  })
  return drawnHeightOf(texts, Number(attrs?.lineHeight) || 1)
}
