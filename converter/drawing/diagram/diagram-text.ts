import { pxFromPt } from '#common/css-units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readFlag } from '../read-values.ts'
import { runsInColumns } from '../text-columns.ts'
import { textTurnOf } from '../text-turn.ts'
import { emuFromPx, shareUnit } from '../units.ts'
import { itemSize, text as look } from './proportions.ts'
import type { DiagramPoint } from './read-diagram.ts'
import { sizeIn, type WrittenParagraph } from './written-paragraph.ts'

/** The text in a shape of a diagram. */
export interface DiagramText {
  readonly paragraphs: readonly DiagramParagraph[]
  readonly anchor: 't' | 'ctr'
  /** how its lines run, as office files name it: "vert270" */
  readonly direction?: string
}

export interface DiagramParagraph extends WrittenParagraph {
  /** 0 for a heading; others have a mark and as many indents */
  readonly level: number
  readonly align: 'l' | 'ctr'
  /** the size of its letters, in terms of the text's size */
  readonly scale: number
}

export const headingOf = (
  { paragraphs, direction }: DiagramPoint,
  align: DiagramParagraph['align'] = 'ctr',
): DiagramText => ({
  paragraphs: paragraphs.map(written => ({ ...written, level: 0, align, scale: 1 })),
  anchor: 'ctr',
  direction,
})

/** Whether its lines run along the height of their shape. */
export const runsUpright = ({ direction = '' }: DiagramText): boolean =>
  textTurnOf(direction) !== 0 || runsInColumns(direction)

/** The lines of a list lie, as each of its points may have a direction of its own. */
export const itemsOf = (
  { points }: DiagramPoint,
  anchor: DiagramText['anchor'] = 'ctr',
): DiagramText => ({ paragraphs: points.flatMap(point => itemAt(point, 1, 1)), anchor })

const itemAt = (
  { paragraphs, points }: DiagramPoint,
  level: number,
  scale: number,
): DiagramParagraph[] => [
  ...paragraphs.map(written => ({ ...written, level, align: 'l' as const, scale })),
  ...points.flatMap(point => itemAt(point, level + 1, scale)),
]

/** A heading with what is below it in the same shape. */
export function wholeTextOf(point: DiagramPoint): DiagramText {
  const heading = headingOf(point, point.points.length ? 'l' : 'ctr')
  const items = point.points.flatMap(below => itemAt(below, 1, itemSize))
  return { ...heading, paragraphs: [...heading.paragraphs, ...items] }
}

/** pt in which letters are drawn: the size that their author chose (`own`), but no more than fits the shape (`size`). */
export const drawnSize = (own: number | undefined, size: number): number =>
  Math.min(own ?? size, size)

/** pt of the largest letters in a paragraph. A damaged file may have more runs than a function takes arguments. */
export const largestIn = ({ runs }: DiagramParagraph, size: number): number =>
  runs.reduce((largest, run) => Math.max(largest, drawnSize(run.size, size)), 0)

/** px that a list's marks keep away from the side of their shape */
const leastInset = 7

/** px that a shape keeps free around a text of at most that size (pt). Headings often fill all of their room. */
export function insetsFor(most: number, { paragraphs }: DiagramText) {
  const size =
    paragraphs.reduce((largest, one) => Math.max(largest, largestIn(one, most * one.scale)), 0) ||
    most
  const across = pxFromPt(look.across * size)
  const hasMarks = paragraphs.some(({ level }) => level > 0)
  return {
    across: hasMarks ? Math.max(leastInset, across) : across,
    down: pxFromPt(look.down * size),
  }
}

/** px from the side of a text to the words of a paragraph in that size */
export const indentOf = ({ level }: DiagramParagraph, size: number): number =>
  pxFromPt(level * look.indent * size)

export function writeText(text: DiagramText, size: number): XmlElement {
  const { paragraphs, anchor, direction } = text
  const { across, down } = insetsFor(size, text)
  const [sides, ends] = [across, down].map(emuFromPx)
  const insets = { lIns: sides, rIns: sides, tIns: ends, bIns: ends }
  return makeElement('dsp:txBody', {}, [
    makeElement('a:bodyPr', { anchor, vert: direction, ...insets }),
    ...paragraphs.map(paragraph => writeParagraph(paragraph, size * paragraph.scale)),
  ])
}

function writeParagraph(paragraph: DiagramParagraph, size: number): XmlElement {
  const { written, level, align, runs } = paragraph
  const own = childElement(written, 'a:pPr')
  const runsLeft = readFlag(own?.attributes.rtl)
  const left = emuFromPx(indentOf(paragraph, drawnSize(runs[0]?.size, size)))
  const start = align === 'l' && runsLeft ? 'r' : align
  const places = { marL: left, indent: level ? -Math.round(left / level) : 0 }
  const mark = own && elements(own).filter(({ name }) => /^a:bu/.test(name))
  const usualMark = makeElement(level ? 'a:buChar' : 'a:buNone', { char: level ? '•' : undefined })
  const properties = makeElement('a:pPr', { algn: start, ...places, ...own?.attributes }, [
    makeElement('a:lnSpc', {}, [makeElement('a:spcPct', { val: look.line * shareUnit })]),
    makeElement('a:spcAft', {}, [makeElement('a:spcPct', { val: look.gap * shareUnit })]),
    ...(mark?.length ? mark : [usualMark]),
  ])
  const content = elements(written).filter(child => child !== own)
  return makeElement('a:p', {}, [properties, ...content.map(run => withSize(run, size))])
}

function withSize(run: XmlElement, size: number): XmlElement {
  if (run.name === 'a:endParaRPr') return run
  const own = childElement(run, 'a:rPr')
  const others = elements(run).filter(child => child !== own)
  const sz = Math.round(drawnSize(sizeIn(own), size) * 100)
  const sized = makeElement('a:rPr', { ...own?.attributes, sz }, own?.children)
  return { ...run, children: [sized, ...others] }
}
