import { textDrawing } from '../../art/text-drawing.ts'
import { ptFromEmu } from '../../drawing/units.ts'
import { nextBox } from '../../next-box.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import type { ShapeSource } from '../drawing/shape-source.ts'
import { lookOf } from '../drawing/shape-style.ts'
import { writeShapes } from '../drawing/shape-writer.ts'
import { DrawingText } from '../drawing/text/drawing-text.ts'
import { readPt, usualFontSize } from '../lengths.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { withGrowth, withLeastSize, withSharedSize } from './frame-size.ts'
import { isUnnamedStyle, namedStyle } from './paragraph-properties.ts'
import { anchorOf } from './text-anchor.ts'
import { usualFrames } from './usual-styles.ts'

/** Gives the blocks of a text that stands in a frame or shape. `own` are the styles of one from another file. */
export type InnerTextWriter = (
  content: XmlElement,
  look: Properties,
  own?: OdfStyles,
) => readonly XmlElement[]

/** Shapes in a frame are drawn with their words, and have no paragraphs of the text. */
export function drawnTextWriter(parts: DrawingParts, styles: OdfStyles): ShapeSource['writeText'] {
  const references = { ...parts, fieldText: () => undefined }
  return (content, style, own = styles) =>
    new DrawingText(own, references).writeBody(content, style)
}

export const textInShape =
  (writeText: InnerTextWriter): ShapeSource['writeText'] =>
  (content, { room, text }, own) => [
    makeElement('wps:txbx', linkOf(content), [
      makeElement('w:txbxContent', {}, writeText(content, text.lookAt(0), own)),
    ]),
    withGrowth(room, content),
  ]

/** Frames may share a text, by their names. */
const linkOf = ({ attributes }: XmlElement) => ({
  id: attributes['draw:name'],
  [nextBox]: attributes['draw:chain-next-name'],
})

/**
 * Writes the runs of what stands in a text beside letters: in its line, or where it is anchored. `around` is the
 * look of the letters beside it, and of their paragraph.
 */
export function writeTextDrawing(
  drawing: XmlElement,
  source: ShapeSource,
  around: Properties,
): XmlElement[] {
  const { styles } = source
  const textSize = around.get('fo:font-size')
  const element = withNamedBox(withStyle(drawing))
  const style = element.attributes['draw:style-name']
  const look = lookOf(element.name, 'graphic', style, styles)
  // Frames that say nothing of their place stand among the letters.
  const usual = element.name === 'draw:frame' ? 'as-char' : undefined
  const isInLine = (element.attributes['text:anchor-type'] ?? usual) === 'as-char'
  const sized = withSharedSize(withLeastSize(element, styles), styles)
  // Behind a frame in a line there may be the ground of its paragraph.
  const { paper, ...others } = source
  return writeShapes(sized, isInLine ? others : source).map(shape => {
    const { place, element: figure } = shape
    const anchor = isInLine ? undefined : anchorOf(element, shape, look, styles, around)
    const raise = isInLine ? raiseInLine(element, look, ptFromEmu(place.height), textSize) : 0
    const properties = raise
      ? makeElement('w:rPr', {}, [makeElement('w:position', { 'w:val': Math.round(2 * raise) })])
      : undefined
    return makeElement('w:r', {}, [properties, textDrawing(figure, place, anchor)])
  })
}

/** Scripts leave it to office programs how frames look. */
function withStyle(element: XmlElement): XmlElement {
  const { name, attributes } = element
  if (name !== 'draw:frame' || attributes['draw:style-name']) return element
  const isText = childElement(element, 'draw:text-box') !== undefined
  const style = isText ? usualFrames.text : usualFrames.picture
  return { ...element, attributes: { ...attributes, 'draw:style-name': style } }
}

/** What its text is written into knows the frame's name, too. */
function withNamedBox(frame: XmlElement): XmlElement {
  const box = childElement(frame, 'draw:text-box')
  const name = frame.attributes['draw:name']
  if (!box || !name) return frame
  const attributes = { ...box.attributes, 'draw:name': name }
  const named = { ...box, attributes }
  return { ...frame, children: frame.children.map(child => (child === box ? named : child)) }
}

/** of letters, above the baseline, as a share of their size */
const middleOfLetters = 0.33

/** pt that a drawing of this height stands above the baseline; less than 0 below it. */
function raiseInLine(
  { attributes }: XmlElement,
  look: Properties,
  height: number,
  textSize: string | undefined,
): number {
  const isAtBaseline = look.get('style:vertical-rel') === 'baseline'
  // What says nothing of it stands on the baseline, whatever height it names.
  const place = look.get('style:vertical-pos')
  const top = readPt(attributes['svg:y'])
  if (place === 'from-top' && top !== undefined) return -top - height
  if (place === 'bottom' && isAtBaseline) return -height
  if (place !== 'middle') return 0
  return (isAtBaseline ? 0 : middleOfLetters * (readPt(textSize) ?? usualFontSize)) - height / 2
}

/** Words in drawings have looks of their own, those in boxes the styles of the text. */
export function isPartOfText(content: XmlElement, styles: OdfStyles): boolean {
  if (content.name === 'draw:text-box') return true
  const style = childElement(content, 'text:p')?.attributes['text:style-name']
  return style !== undefined && !isUnnamedStyle(namedStyle(style, styles))
}
