import type { Size } from '#common/size.ts'
import { cellPadding } from '#common/text/engine-measures.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { smallHeight } from '../drawings/drawing-places.ts'
import { extentOf } from '../lines/paragraph-extent.ts'
import { readPx } from '../property-values.ts'
import { type Place, verticalOrigin } from './frame-place.ts'

/** px; lower boxes beside text are taken for signs, which stand in its line */
const leastHeight = smallHeight + 1

/** px that lines around text take above and below it, with the thin paragraph that stands before them in any box */
const linesAround = 10

/** px beside text with lines at its sides: they stand off it, and the box would cut them off */
export const lineRoom = cellPadding + 1

interface FrameSize extends Size {
  /** px between its text and its lower end, where they can be seen */
  readonly below: number
}

/** px; what the frame doesn't say, its text does. */
export function measureFrame(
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

/** Whether a ground or a line below the text shows where the frame ends. */
function showsItsEnd(paragraphs: readonly XmlElement[], source: DocxSource): boolean {
  return paragraphs.some(paragraph => {
    const { borders, background } = propertiesOf(paragraph, source)
    return Boolean(background || borders?.bottom?.width)
  })
}

/** Whether lines stand beside the text. */
export function hasSideLines(paragraphs: readonly XmlElement[], source: DocxSource): boolean {
  return paragraphs.some(paragraph => {
    const { borders } = propertiesOf(paragraph, source)
    return Boolean(borders?.left?.width || borders?.right?.width)
  })
}

export const propertiesOf = (paragraph: XmlElement, { paragraphs }: DocxSource) =>
  paragraphs.propertiesOf(childElement(paragraph, 'w:pPr'))
