import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import type { Place } from '../drawing/place.ts'
import type { ShapeSource } from '../drawing/shape-source.ts'
import { writeShapes } from '../drawing/shape-writer.ts'
import { readEmu } from '../lengths.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { withWholeSize } from './frame-size.ts'

/** Gives the blocks of a text that stands in a frame or shape. */
export type InnerTextWriter = (content: XmlElement, look: Properties) => readonly XmlElement[]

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
  ['char', 'line'],
  ['line', 'line'],
])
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

/** Writes what stands in a text beside letters, as `w:drawing`: in its line, or where it is anchored. */
export function writeTextDrawing(
  element: XmlElement,
  styles: OdfStyles,
  parts: DrawingParts,
  writeText: InnerTextWriter,
): XmlElement[] {
  const source: ShapeSource = {
    styles,
    parts,
    writeText: (content, { room, text }) => [
      makeElement('wps:txbx', {}, [
        makeElement('w:txbxContent', {}, writeText(content, text.lookAt(0))),
      ]),
      room,
    ],
  }
  const look = styles.propertiesOf('graphic', element.attributes['draw:style-name'])
  const isInLine = element.attributes['text:anchor-type'] === 'as-char'
  return writeShapes(withWholeSize(element, styles), source).map(shape => {
    const { place } = shape
    const size = { cx: Math.round(place.width), cy: Math.round(place.height) }
    const content = [
      makeElement('wp:extent', size),
      makeElement('a:graphic', {}, [makeElement('a:graphicData', {}, [shape.element])]),
    ]
    const frame = isInLine
      ? makeElement('wp:inline', {}, content)
      : makeAnchor(element, place, look, content)
    return makeElement('w:drawing', {}, [frame])
  })
}

function makeAnchor(
  { name, attributes }: XmlElement,
  place: Place,
  look: Properties,
  content: readonly XmlElement[],
): XmlElement {
  const get = (property: string) => look.get(`style:${property}`) ?? ''
  const isOnPage = attributes['text:anchor-type'] === 'page'
  const distance = (side: string) =>
    readEmu(look.get(`frame:margin-${side}`) ?? look.get('frame:margin'))
  // Shapes lie over the text unless they say otherwise, frames beside it.
  const wrap = look.get('style:wrap') ?? (name === 'draw:frame' ? 'parallel' : 'run-through')
  const isBehind = wrap === 'run-through' && get('run-through') === 'background'
  return makeElement(
    'wp:anchor',
    {
      behindDoc: isBehind ? 1 : 0,
      relativeHeight: attributes['draw:z-index'] ?? 0,
      distT: distance('top') ?? 0,
      distB: distance('bottom') ?? 0,
      distL: distance('left') ?? 0,
      distR: distance('right') ?? 0,
    },
    [
      makePosition(
        'wp:positionH',
        isOnPage ? 'page' : (horizontalOrigins.get(get('horizontal-rel')) ?? 'column'),
        horizontalAligns.get(get('horizontal-pos')),
        place.x,
      ),
      makePosition(
        'wp:positionV',
        isOnPage ? 'page' : (verticalOrigins.get(get('vertical-rel')) ?? 'paragraph'),
        verticalAligns.get(get('vertical-pos')),
        place.y,
      ),
      makeElement(wraps.get(wrap) ?? 'wp:wrapSquare'),
      ...content,
    ],
  )
}

const wraps: ReadonlyMap<string, string> = new Map([
  ['none', 'wp:wrapTopAndBottom'],
  ['run-through', 'wp:wrapNone'],
])

function makePosition(
  name: string,
  relativeFrom: string,
  align: string | undefined,
  offset: number,
): XmlElement {
  const place = align
    ? makeElement('wp:align', {}, [align])
    : makeElement('wp:posOffset', {}, [String(Math.round(offset))])
  return makeElement(name, { relativeFrom }, [place])
}
