import { textDrawing } from '../../art/text-drawing.ts'
import { ptFromEmu } from '../../drawing/units.ts'
import { nextBox } from '../../own-attributes.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { lookOf } from '../drawing/shape-look.ts'
import type { ShapeSource } from '../drawing/shape-source.ts'
import { writeShapes } from '../drawing/shape-writer.ts'
import { readPt, usualFontSize } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { withGrowth, withLeastSize, withSharedSize } from './frame-size.ts'
import { isUnnamedStyle, namedStyle } from './named-style.ts'
import { anchorOf } from './text-anchor.ts'
import { usualFrames } from './usual-styles.ts'

/** Gives the blocks of a text that stands in a frame or shape. `own` are the styles of one from another file. */
export type InnerTextWriter = (
  content: XmlElement,
  look: Properties,
  own?: OdfStyles,
) => readonly XmlElement[]

export const textInShape =
  (writeText: InnerTextWriter): ShapeSource['writeText'] =>
  (content, { room, text }, own) => [
    makeElement('wps:txbx', linkOf(content), [
      makeElement('w:txbxContent', {}, writeText(content, text.lookAt(0), own)),
    ]),
    withGrowth(room, content),
  ]

/** A text may go on in another frame, which its own one names. */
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
  const look = lookOf({ element: element.name, family: 'graphic', style }, styles)
  // Frames that say nothing of their place stand among the letters.
  const usual = element.name === 'draw:frame' ? 'as-char' : undefined
  const isInLine = (element.attributes['text:anchor-type'] ?? usual) === 'as-char'
  const sized = withSharedSize(withLeastSize(element, styles), styles)
  // Frames beside the text cover what is behind them, in the colour of the paper. Those in a line don't: there may be the
  // ground of their paragraph.
  const { paper, ...others } = source
  const isCovering = !isInLine && !isPlainBox(style, styles)
  return writeShapes(sized, isCovering ? source : others).map(shape => {
    const { place, element: figure } = shape
    const looks = { drawing: look, paragraph: around }
    const anchor = isInLine ? undefined : anchorOf(element, shape, looks, styles)
    const raise = isInLine ? raiseInLine(element, look, ptFromEmu(place.height), textSize) : 0
    const properties = raise
      ? makeElement('w:rPr', {}, [makeElement('w:position', { 'w:val': Math.round(2 * raise) })])
      : undefined
    return makeElement('w:r', {}, [properties, textDrawing(figure, place, anchor)])
  })
}

/** Scripts write frames whose own look is based on no style. Office programs take these for shapes with a text. */
const isPlainBox = (style: string | undefined, styles: OdfStyles): boolean =>
  style !== undefined &&
  styles.isAutomatic('graphic', style) &&
  !styles.find('graphic', style)?.attributes['style:parent-style-name']

/** Scripts write frames without a style. Office programs give them their own. */
function withStyle(element: XmlElement): XmlElement {
  const { name, attributes } = element
  if (name !== 'draw:frame' || attributes['draw:style-name']) return element
  const isText = childElement(element, 'draw:text-box') !== undefined
  const style = isText ? usualFrames.text : usualFrames.picture
  return { ...element, attributes: { ...attributes, 'draw:style-name': style } }
}

/** Gives a frame's name to its text box, too, as nothing else of it is known where the text is written. */
function withNamedBox(frame: XmlElement): XmlElement {
  const box = childElement(frame, 'draw:text-box')
  const name = frame.attributes['draw:name']
  if (!box || !name) return frame
  const attributes = { ...box.attributes, 'draw:name': name }
  const named = { ...box, attributes }
  return { ...frame, children: frame.children.map(child => (child === box ? named : child)) }
}

/** How far the middle of letters is above the baseline, as a share of their size */
const middleOfLetters = 0.33

/** pt that a drawing of this height stands above the baseline; less than 0 below it. */
function raiseInLine(
  { attributes }: XmlElement,
  look: Properties,
  height: number,
  textSize: string | undefined,
): number {
  const isAtBaseline = look.get('style:vertical-rel') === 'baseline'
  const place = look.get('style:vertical-pos')
  const top = readPt(attributes['svg:y'])
  if (place === 'from-top' && top !== undefined) return -top - height
  if (place === 'bottom' && isAtBaseline) return -height
  // Without a word of it, drawings stand on the baseline, whatever `svg:y` says.
  if (place !== 'middle') return 0
  return (isAtBaseline ? 0 : middleOfLetters * (readPt(textSize) ?? usualFontSize)) - height / 2
}

/** Whether words look as the document's styles say, as in all boxes, and not as their shape does. */
export function isPartOfText(content: XmlElement, styles: OdfStyles): boolean {
  if (content.name === 'draw:text-box') return true
  const style = childElement(content, 'text:p')?.attributes['text:style-name']
  return style !== undefined && !isUnnamedStyle(namedStyle(style, styles))
}
