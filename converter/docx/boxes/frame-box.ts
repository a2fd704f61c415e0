import { twipsFromPx } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { readPx } from '../property-values.ts'
import { boxAside } from './box-aside.ts'
import { distancesOf, isAtRight, isInitial, type Place, startsOf } from './frame-place.ts'
import { hasSideLines, lineRoom, measureFrame, propertiesOf } from './frame-size.ts'
import { setInitial } from './set-initial.ts'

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
  const { width, height, below } = measureFrame(set, place, source, textWidth)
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

const twips = (px: number) => String(Math.round(twipsFromPx(px)))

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
