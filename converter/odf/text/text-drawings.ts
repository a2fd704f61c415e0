import { type AnchorSide, type TextAnchor, textDrawing } from '../../art/text-drawing.ts'
import { fullTurn, isLying } from '../../drawing/box.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import type { Place } from '../drawing/place.ts'
import type { ShapeSource, WrittenShape } from '../drawing/shape-source.ts'
import { lookOf } from '../drawing/shape-style.ts'
import { writeShapes } from '../drawing/shape-writer.ts'
import { DrawingText } from '../drawing/text/drawing-text.ts'
import { readEmu, readPt, usualFontSize } from '../lengths.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { withGrowth, withLeastSize, withSharedSize } from './frame-size.ts'
import { pageHeight, pageWidth } from './page-size.ts'
import { isUnnamedStyle, namedStyle } from './paragraph-properties.ts'
import { usualFrames } from './usual-styles.ts'

/** Gives the blocks of a text that stands in a frame or shape. `own` are the styles of one from another file. */
export type InnerTextWriter = (
  content: XmlElement,
  look: Properties,
  own?: OdfStyles,
) => readonly XmlElement[]

const horizontalOrigins: ReadonlyMap<string, string> = new Map([
  ['page', 'page'],
  ['page-content', 'margin'],
  ['page-start-margin', 'leftMargin'],
  ['page-end-margin', 'rightMargin'],
  ['char', 'character'],
])
const verticalOrigins: ReadonlyMap<string, string> = new Map([
  ['page', 'page'],
  ['page-content', 'margin'],
  ['page-content-top', 'topMargin'],
  ['page-content-bottom', 'bottomMargin'],
  ['char', 'line'],
  ['line', 'line'],
])
const origins = { horizontal: horizontalOrigins, vertical: verticalOrigins }
const inText: ReadonlySet<string> = new Set(['character', 'line'])
const horizontalAligns: ReadonlyMap<string, string> = new Map([
  ['left', 'left'],
  ['center', 'center'],
  ['right', 'right'],
  ['inside', 'inside'],
  ['outside', 'outside'],
])
const verticalAligns: ReadonlyMap<string, string> = new Map([
  ['top', 'top'],
  ['middle', 'center'],
  ['bottom', 'bottom'],
])

const wraps: ReadonlyMap<string, string> = new Map([
  ['none', 'TopAndBottom'],
  ['run-through', 'None'],
])

/** Where text stands at one side only */
const textSides: ReadonlyMap<string, string> = new Map([
  ['left', 'left'],
  ['right', 'right'],
  ['biggest', 'largest'],
  ['dynamic', 'largest'],
])

/** Shapes in a frame are drawn with their words, and have no paragraphs of the text. */
export function drawnTextWriter(parts: DrawingParts, styles: OdfStyles): ShapeSource['writeText'] {
  const references = { ...parts, fieldText: () => undefined }
  return (content, style, own = styles) =>
    new DrawingText(own, references).writeBody(content, style)
}

export const textInShape =
  (writeText: InnerTextWriter): ShapeSource['writeText'] =>
  (content, { room, text }, own) => [
    makeElement('wps:txbx', {}, [
      makeElement('w:txbxContent', {}, writeText(content, text.lookAt(0), own)),
    ]),
    withGrowth(room, content),
  ]

/**
 * Writes the runs of what stands in a text beside letters: in its line, or where it is anchored. `textSize` is that of
 * the letters around it.
 */
export function writeTextDrawing(
  drawing: XmlElement,
  styles: OdfStyles,
  parts: DrawingParts,
  writeText: ShapeSource['writeText'],
  textSize?: string,
): XmlElement[] {
  const source: ShapeSource = { styles, parts, writeText }
  const element = withStyle(drawing)
  const style = element.attributes['draw:style-name']
  const look = lookOf(element.name, 'graphic', style, styles)
  // Frames that say nothing of their place stand among the letters.
  const usual = element.name === 'draw:frame' ? 'as-char' : undefined
  const isInLine = (element.attributes['text:anchor-type'] ?? usual) === 'as-char'
  const sized = withSharedSize(withLeastSize(element, styles), styles)
  return writeShapes(sized, source).map(shape => {
    const { place, element: figure } = shape
    const anchor = isInLine
      ? undefined
      : keepOnPage(readAnchor(element, placeOfAnchor(shape), look), element, place, styles)
    const raise = isInLine ? raiseInLine(element, look, place.height / emuPerPt, textSize) : 0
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

const emuPerPt = 12_700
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

/** Anchors have the place of a drawing before it was turned, but of shapes that lie on their side that of what is seen. */
function placeOfAnchor({ element, place }: WrittenShape): Place {
  const { x, y, width, height, turn } = place
  const lies = isLying(fullTurn((turn * 180) / Math.PI))
  if (!lies || element.name.endsWith(':pic')) return place
  return { ...place, x: x + (width - height) / 2, y: y + (height - width) / 2 }
}

/** Frames never leave their page, whatever place they name. Shapes may. */
function keepOnPage(
  anchor: TextAnchor,
  { name }: XmlElement,
  { width, height }: Place,
  styles: OdfStyles,
): TextAnchor {
  if (name !== 'draw:frame') return anchor
  const keep = (side: AnchorSide, size: number, page: number) => {
    const most = Math.max(0, (page / 20) * emuPerPt - size)
    return side.from === 'page' && side.offset > most ? { ...side, offset: most } : side
  }
  return {
    ...anchor,
    horizontal: keep(anchor.horizontal, width, pageWidth(styles)),
    vertical: keep(anchor.vertical, height, pageHeight(styles)),
  }
}

function readAnchor({ name, attributes }: XmlElement, place: Place, look: Properties): TextAnchor {
  const get = (property: string) => look.get(`style:${property}`) ?? ''
  const isOnPage = attributes['text:anchor-type'] === 'page'
  const originOf = (side: 'horizontal' | 'vertical', rel: string) => {
    const origin = origins[side].get(rel)
    // What belongs to a page has no letters or lines to stand at.
    return isOnPage && (!origin || inText.has(origin)) ? 'page' : origin
  }
  const distance = (side: string) =>
    readEmu(look.get(`frame:margin-${side}`) ?? look.get('frame:margin')) ?? 0
  const verticalRel = look.get('loext:vertical-rel') ?? get('vertical-rel')
  // Shapes lie over the text unless they say otherwise, frames beside it. Where they are to share its place, they lie below.
  const wrap = look.get('style:wrap') ?? (name === 'draw:frame' ? 'parallel' : 'run-through')
  const layer = get('run-through') || (look.has('style:wrap') ? 'background' : 'foreground')
  return {
    horizontal: {
      from: originOf('horizontal', get('horizontal-rel')) ?? 'column',
      align: horizontalAligns.get(get('horizontal-pos')),
      offset: place.x,
    },
    vertical: {
      from: originOf('vertical', verticalRel) ?? 'paragraph',
      align: verticalAligns.get(get('vertical-pos')),
      offset: place.y,
    },
    wrap: wraps.get(wrap) ?? 'Square',
    textSide: textSides.get(wrap),
    isBehindText: wrap === 'run-through' && layer === 'background',
    isKeptInText: name === 'draw:frame' && wrap === 'none',
    order: Number(attributes['draw:z-index']) || 0,
    distance: {
      top: distance('top'),
      right: distance('right'),
      bottom: distance('bottom'),
      left: distance('left'),
    },
  }
}

/** Words in drawings have looks of their own, those in boxes the styles of the text. */
export function isPartOfText(content: XmlElement, styles: OdfStyles): boolean {
  if (content.name === 'draw:text-box') return true
  const style = childElement(content, 'text:p')?.attributes['text:style-name']
  return style !== undefined && !isUnnamedStyle(namedStyle(style, styles))
}
