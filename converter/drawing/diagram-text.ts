import { makeElement } from '../xml/make-element.ts'
import { childElement, elements, ownText, type XmlElement } from '../xml/xml-element.ts'
import type { DiagramPoint } from './read-diagram.ts'
import { emuFromPx } from './units.ts'

/** What a shape of a diagram says. */
export interface DiagramText {
  readonly paragraphs: readonly DiagramParagraph[]
  readonly anchor: 't' | 'ctr'
}

interface DiagramParagraph {
  readonly written: XmlElement
  /** 0 for a heading; others have a mark and as many indents */
  readonly level: number
  readonly align: 'l' | 'ctr'
}

export const headingOf = (
  { paragraphs }: DiagramPoint,
  align: DiagramParagraph['align'] = 'ctr',
): DiagramText => ({
  paragraphs: paragraphs.map(written => ({ written, level: 0, align })),
  anchor: 'ctr',
})

export const itemsOf = (
  { points }: DiagramPoint,
  anchor: DiagramText['anchor'] = 'ctr',
): DiagramText => ({ paragraphs: points.flatMap(point => itemAt(point, 1)), anchor })

const itemAt = ({ paragraphs, points }: DiagramPoint, level: number): DiagramParagraph[] => [
  ...paragraphs.map(written => ({ written, level, align: 'l' as const })),
  ...points.flatMap(point => itemAt(point, level + 1)),
]

/** A heading with what is below it in the same shape. */
export function wholeTextOf(point: DiagramPoint): DiagramText {
  const heading = headingOf(point, point.points.length ? 'l' : 'ctr')
  return { ...heading, paragraphs: [...heading.paragraphs, ...itemsOf(point).paragraphs] }
}

/** px of a mark from the side of its shape */
const leastInset = 7

/** px that a shape keeps free around a text of that size (pt). Headings often fill all of their room. */
function insetsFor(size: number, { paragraphs }: DiagramText) {
  const across = 0.4 * size
  const hasMarks = paragraphs.some(({ level }) => level > 0)
  return { across: hasMarks ? Math.max(leastInset, across) : across, down: 0.2 * size }
}

/** of a letter and a line, in sizes of the text */
const letterWidth = 0.55
const lineHeight = 1.08
/** after a paragraph, in the same sizes */
const paragraphGap = 0.2

const px = (size: number) => size / 0.75

/** px that a text needs in a shape of that width, where it names no size of its own */
export function heightOf(text: DiagramText, size: number, width: number): number {
  const { across, down } = insetsFor(size, text)
  return text.paragraphs.reduce((height, { written, level }) => {
    const own = px(ownSize(written) ?? size)
    const room = Math.max(own, width - 2 * across - level * indent * own)
    const lines = Math.max(1, Math.ceil((lengthsOf(written).whole * letterWidth * own) / room))
    return height + (lines * lineHeight + paragraphGap) * own
  }, 2 * down)
}

/** pt */
const largest = 44
const smallest = 5

/** The largest size, in pt, for which that is true. */
export function largestSize(fits: (size: number) => boolean): number {
  let size = largest
  while (size > smallest && !fits(size)) size--
  return size
}

/** Whether a text fits a shape without being broken within a word. */
export function fitsShape(text: DiagramText, size: number, width: number, height: number): boolean {
  const room = width - 2 * insetsFor(size, text).across
  const longest = text.paragraphs.reduce(
    (most, { written }) => Math.max(most, lengthsOf(written).longestWord),
    0,
  )
  return longest * letterWidth * px(size) <= room && heightOf(text, size, width) <= height
}

interface TextLengths {
  readonly whole: number
  readonly longestWord: number
}

/** A paragraph is measured in dozens of sizes. */
const knownLengths = new WeakMap<XmlElement, TextLengths>()

/** in letters */
function lengthsOf(paragraph: XmlElement): TextLengths {
  let lengths = knownLengths.get(paragraph)
  if (!lengths) {
    const text = textOf(paragraph)
    const words = text.split(/\s+/)
    const longestWord = words.reduce((most, word) => Math.max(most, word.length), 0)
    lengths = { whole: text.length, longestWord }
    knownLengths.set(paragraph, lengths)
  }
  return lengths
}

function textOf(element: XmlElement): string {
  return element.name === 'a:t' ? ownText(element) : elements(element).map(textOf).join('')
}

/** pt that the author chose; all other texts are as large as they fit */
function ownSize(paragraph: XmlElement): number | undefined {
  for (const run of elements(paragraph)) {
    const size = Number(childElement(run, 'a:rPr')?.attributes.sz)
    if (size > 0) return size / 100
  }
  return undefined
}

/** of an item beside its mark, in sizes of the text */
const indent = 0.8
const emuOfPoint = 12700

export function writeText(text: DiagramText, size: number): XmlElement {
  const { paragraphs, anchor } = text
  const { across, down } = insetsFor(size, text)
  const [sides, ends] = [across, down].map(emuFromPx)
  const insets = { lIns: sides, rIns: sides, tIns: ends, bIns: ends }
  return makeElement('dsp:txBody', {}, [
    makeElement('a:bodyPr', { anchor, ...insets }),
    ...paragraphs.map(paragraph => writeParagraph(paragraph, size)),
  ])
}

function writeParagraph({ written, level, align }: DiagramParagraph, size: number): XmlElement {
  const own = childElement(written, 'a:pPr')
  const runsLeft = own?.attributes.rtl === '1'
  const step = Math.round(indent * (ownSize(written) ?? size) * emuOfPoint)
  const start = align === 'l' && runsLeft ? 'r' : align
  const places = { marL: step * level, indent: level ? -step : 0 }
  const mark = own && elements(own).filter(({ name }) => /^a:bu/.test(name))
  const usualMark = makeElement(level ? 'a:buChar' : 'a:buNone', { char: level ? '•' : undefined })
  const properties = makeElement(
    'a:pPr',
    { algn: start, rtl: own?.attributes.rtl, ...places, ...own?.attributes },
    [
      makeElement('a:lnSpc', {}, [makeElement('a:spcPct', { val: 90000 })]),
      makeElement('a:spcAft', {}, [makeElement('a:spcPct', { val: paragraphGap * 100000 })]),
      ...(mark?.length ? mark : [usualMark]),
    ],
  )
  const content = elements(written).filter(child => child !== own)
  return makeElement('a:p', {}, [properties, ...content.map(run => withSize(run, size))])
}

function withSize(run: XmlElement, size: number): XmlElement {
  const look = childElement(run, 'a:rPr')
  if (look?.attributes.sz || run.name === 'a:endParaRPr') return run
  const others = elements(run).filter(child => child !== look)
  const sized = makeElement('a:rPr', { ...look?.attributes, sz: size * 100 }, look?.children)
  return { ...run, children: [sized, ...others] }
}
