import type { Size } from '#common/size.ts'
import { cellPadding } from '#common/text/engine-measures.ts'
import { twipsFromPx } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { smallHeight } from '../drawings/drawing-places.ts'
import { extentOf } from '../lines/paragraph-extent.ts'
import { readPx } from '../property-values.ts'
import { boxAside } from './box-aside.ts'
import {
  distancesOf,
  isAtRight,
  isInitial,
  type Place,
  startsOf,
  verticalOrigin,
} from './frame-place.ts'
import { setInitial } from './set-initial.ts'

/** px; lower boxes beside text are taken for signs, which stand in its line */
const leastHeight = smallHeight + 1

/** px that lines around text take above and below it, with the thin paragraph that stands before them in any box */
const linesAround = 10

/** px beside text with lines at its sides: they stand off it, and the box would cut them off */
const lineRoom = cellPadding + 1

/** A run with the frame's text box. */
export function boxOf(
  paragraphs: readonly XmlElement[],
  place: Place,
  source: DocxSource,
  textWidth: number,
): XmlElement {
  const initials = isInitial(place) ? paragraphs.map(each => setInitial(each, source)) : []
  const set = initials.length > 0 ? initials.map(({ paragraph }) => paragraph) : paragraphs
  const growth = initials.reduce((sum, { growth }) => sum + growth, 0)
  const rise = initials[0]?.rise ?? 0
  const { width, height, below } = sizeOf(set, place, source, textWidth)
  const side = hasSideLines(paragraphs, source) ? lineRoom : 0
  const align = place['w:xAlign'] ?? (isAtRight(place, source) ? 'right' : 'left')
  const isFitted = !readPx(place['w:w'])
  const filled = below > 0 ? [...set, emptyLine(below, set.at(-1)!)] : set
  const content = filled.map(paragraph => {
    const indents = side ? [indentBy(side, paragraph, source)] : []
    return unframed(paragraph, isFitted ? align : undefined, indents)
  })
  const box = { width, height, side, inLines: height - growth, rise }
  return boxAside({
    content,
    width: width + 2 * side,
    height,
    ...startsOf(place, box),
    distance: distancesOf(place, box),
    flowsBeside: place['w:wrap'] !== 'notBeside',
    liesOver: place['w:wrap'] === 'none',
  })
}

/** Lines around a frame's text, and its ground, are as high as the frame: more of the same paragraph fills it. */
function emptyLine(height: number, { name, children }: XmlElement): XmlElement {
  const spacing = {
    'w:before': '0',
    'w:after': '0',
    'w:line': twips(height),
    'w:lineRule': 'exact',
  }
  const look = children.filter(isElement).filter(child => child.name === 'w:pPr')
  const own = look.flatMap(elements).filter(child => !/^w:(?:spacing|numPr)$/.test(child.name))
  return makeElement(name, {}, [
    makeElement('w:pPr', {}, [...own, makeElement('w:spacing', spacing)]),
  ])
}

interface FrameSize extends Size {
  /** px between its text and its lower end, where they can be seen */
  readonly below: number
}

/** px; what the frame doesn't say, its text does. */
function sizeOf(
  paragraphs: readonly XmlElement[],
  place: Place,
  source: DocxSource,
  textWidth: number,
): FrameSize {
  const extents = paragraphs.map(paragraph => extentOf(paragraph, source))
  // Lines around the text stand off it.
  const sides = hasSideLines(paragraphs, source) ? 2 * lineRoom : 0
  const longest = extents.reduce((most, { width }) => Math.max(most, width), 0) + sides
  const width = readPx(place['w:w']) || Math.min(longest, textWidth)
  const ownHeight = readPx(place['w:h']) ?? 0
  const text = extents.reduce((sum, { heightIn }) => sum + heightIn(width), -extents.at(-1)!.after)
  const below = showsItsEnd(paragraphs, source) ? ownHeight - text - linesAround : 0
  if (place['w:hRule'] === 'exact' && ownHeight > 0) return { width, height: ownHeight, below }
  const least = verticalOrigin(place) === 'text' ? leastHeight : 0
  return { width, height: Math.max(ownHeight, text + sides, least), below }
}

const twips = (px: number) => String(Math.round(twipsFromPx(px)))

/** Whether a ground or a line below the text shows where the frame ends. */
function showsItsEnd(paragraphs: readonly XmlElement[], source: DocxSource): boolean {
  return paragraphs.some(paragraph => {
    const { borders, background } = propertiesOf(paragraph, source)
    return Boolean(background || borders?.bottom?.width)
  })
}

function hasSideLines(paragraphs: readonly XmlElement[], source: DocxSource): boolean {
  return paragraphs.some(paragraph => {
    const { borders } = propertiesOf(paragraph, source)
    return Boolean(borders?.left?.width || borders?.right?.width)
  })
}

const propertiesOf = (paragraph: XmlElement, { paragraphs }: DocxSource) =>
  paragraphs.propertiesOf(childElement(paragraph, 'w:pPr'))

/** Moves both ends of the lines inwards. */
function indentBy(px: number, paragraph: XmlElement, source: DocxSource): XmlElement {
  const { start = 0, end = 0 } = propertiesOf(paragraph, source)
  return makeElement('w:ind', { 'w:start': twips(start + px), 'w:end': twips(end + px) })
}

/**
 * The paragraph without its frame, and with `added` among its properties. `align` is the side of a frame that is as
 * wide as its text: the lines stand at it, unless the paragraph says where.
 */
function unframed(
  paragraph: XmlElement,
  align: string | undefined,
  added: readonly XmlElement[],
): XmlElement {
  const children = paragraph.children.map(child => {
    if (!isElement(child) || child.name !== 'w:pPr') return child
    const kept = elements(child).filter(({ name }) => name !== 'w:framePr')
    const isAligned = !align || kept.some(({ name }) => name === 'w:jc')
    const others = isAligned ? kept : [...kept, makeElement('w:jc', { 'w:val': align })]
    // Without attributes it takes away what a style says.
    return { ...child, children: [makeElement('w:framePr'), ...others, ...added] }
  })
  return { ...paragraph, children }
}
