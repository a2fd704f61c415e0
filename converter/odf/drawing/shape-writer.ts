import { fullTurn } from '../../drawing/box.ts'
import { angleFromDegrees, shareUnit } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  elements,
  isElement,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { readEmu } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { plainText } from '../plain-text.ts'
import type { DrawingParts, EmbeddedFormula } from './drawing-parts.ts'
import { findSheet, type SheetScale, scaleInFrame } from './embedded-sheet.ts'
import { flatBodies, shadeBody } from './flat-bodies.ts'
import { makeFormulaShape } from './formula-shape.ts'
import { presetGeometry, readShapeGeometry } from './geometry/shape-geometry.ts'
import { growShape } from './grow-shape.ts'
import { withNumberUpright } from './number-upright.ts'
import { makeEffects } from './paint/effects.ts'
import { makeFill, noFill } from './paint/fill.ts'
import { keepDirection } from './paint/gradient.ts'
import { makeLine } from './paint/line.ts'
import { makePicture } from './picture.ts'
import { type Place, placeAround, readPlace, transformElement } from './place.ts'
import { makeNames } from './shape-names.ts'
import type { ShapeSource, WrittenShape } from './shape-source.ts'
import { readShapeStyle, type ShapeStyle } from './shape-style.ts'
import { writeStroke } from './stroke.ts'
import { writeTable } from './table.ts'
import { growFrame } from './text/grow-frame.ts'
import { isLettering, makeLettering } from './text/lettering.ts'
import { placeBlock } from './text/place-block.ts'
import { placeLines } from './text/place-lines.ts'
import { scaleText, shrinkText } from './text/shrink-text.ts'
import { textPlace } from './text/text-place.ts'

/** Whether an element among words or cells is one. */
export function isDrawing({ name }: XmlElement): boolean {
  return name.startsWith('draw:') || name === 'dr3d:scene'
}

/** Writes a shape, picture, chart, table or group; nothing for other elements. */
export function writeShapes(element: XmlElement, source: ShapeSource): WrittenShape[] {
  if (!isOnScreen(element)) return []
  switch (element.name) {
    case 'draw:frame':
      return writeFrame(element, source)
    case 'draw:custom-shape':
    case 'draw:rect':
    case 'draw:ellipse':
    case 'draw:circle':
    case 'draw:caption':
      return [writeArea(element, source)]
    case 'draw:line':
    case 'draw:measure':
    case 'draw:connector':
    case 'draw:polyline':
    case 'draw:polygon':
    case 'draw:regular-polygon':
    case 'draw:path':
      return writeStroke(element, source)
    case 'draw:g':
      return writeGroup(element, source)
    case 'dr3d:scene':
      return flatBodies(element).flatMap(body =>
        writeShapes(body, source).map(({ element: shape, place }) => ({
          element: shadeBody(shape, body),
          place,
        })),
      )
    case 'draw:a':
      return elements(element).flatMap(child => writeShapes(child, source))
    default:
      return []
  }
}

/** Some shapes are for the printer only. */
const isOnScreen = ({ attributes }: XmlElement) =>
  !/^(?:printer|none)$/.test(attributes['drawooo:display'] ?? attributes['draw:display'] ?? '')

function writeFrame(frame: XmlElement, source: ShapeSource): WrittenShape[] {
  const place = readPlace(frame)
  const style = readShapeStyle(frame, source.styles, source.ground)
  const table = childElement(frame, 'table:table')
  if (table) return [{ element: writeTable(frame, table, place, style, source), place }]
  const box = childElement(frame, 'draw:text-box')
  if (box) {
    const radius = readEmu(box.attributes['draw:corner-radius'])
    const outlineIn = (seen: Place) =>
      radius ? roundGeometry(radius, seen) : presetGeometry('rect')
    const parts = { place, outlineIn, style, source, content: box }
    return [{ element: makeShape(frame, parts), place }]
  }
  const chart = childrenNamed(frame, 'draw:object')
    .map(({ attributes }) => source.parts.addChart(attributes['xlink:href'] ?? ''))
    .find(id => id !== undefined)
  if (chart !== undefined) return [{ element: makeChartFrame(frame, place, chart, source), place }]
  const formula = findFormula(frame, source.parts)
  if (formula) {
    return [{ element: makeFormulaShape(frame, place, formula.equation, source), place }]
  }
  const picture = makePicture(frame, place, style, source)
  if (picture) return [{ element: picture, place }, ...writePictureText(frame, place, source)]
  const sheet = findSheet(frame, source.parts)
  if (!sheet) {
    return writeEmbeddedDrawing(frame, place, source) ?? writeEmbeddedText(frame, place, source)
  }
  const scale = scaleInFrame(sheet.seen, place)
  const own = sourceInFrame(source, sheet.styles, scale)
  return [{ element: writeTable(frame, sheet.table, place, style, own, scale), place }]
}

/** For what comes from another file, and is larger or smaller in its frame. */
const sourceInFrame = (
  source: ShapeSource,
  styles: OdfStyles,
  { across, down }: SheetScale,
): ShapeSource => ({
  ...source,
  styles,
  writeText: (content, look) =>
    source.writeText(content, look, styles).map(body => scaleText(body, Math.min(across, down))),
})

function writeEmbeddedDrawing(
  frame: XmlElement,
  place: Place,
  source: ShapeSource,
): WrittenShape[] | undefined {
  const object = childElement(frame, 'draw:object')?.attributes['xlink:href']
  const drawing = object ? source.parts.readDrawing(object) : undefined
  if (!drawing) return undefined
  const { page, styles, parts, seen } = drawing
  const own = { ...sourceInFrame(source, styles, scaleInFrame(seen, place)), parts }
  const members = elements(page).flatMap(shape => writeShapes(shape, own))
  if (members.length === 0) return []
  const inside =
    seen.width && seen.height
      ? { ...seen, x: seen.left, y: seen.top }
      : placeAround(members.map(member => member.place))
  return [{ element: makeGroup(frame, members, place, inside, source), place }]
}

/** What is written on a picture. */
function writePictureText(frame: XmlElement, place: Place, source: ShapeSource): WrittenShape[] {
  const content = childElement(frame, 'draw:image')
  if (!content || plainText(content).trim() === '') return []
  const style = readShapeStyle(frame, source.styles, source.ground)
  const element = makeElement('p:sp', {}, [
    makeNames('p:nvSpPr', frame, source.parts),
    makeElement('p:spPr', {}, [transformElement(place), presetGeometry('rect'), noFill]),
    ...source.writeText(content, style),
  ])
  return [{ element, place }]
}

/** The pictures of such objects are mostly of a kind that only their program can draw. */
function writeEmbeddedText(frame: XmlElement, place: Place, source: ShapeSource): WrittenShape[] {
  const object = childElement(frame, 'draw:object')?.attributes['xlink:href']
  const text = object && source.writeEmbedded ? source.parts.readText(object) : undefined
  if (!text) return []
  const element = makeElement('p:sp', {}, [
    makeNames('p:nvSpPr', frame, source.parts),
    makeElement('p:spPr', {}, [transformElement(place), presetGeometry('rect'), noFill]),
    ...source.writeEmbedded!(text),
  ])
  return [{ element, place }]
}

export function findFormula(frame: XmlElement, parts: DrawingParts): EmbeddedFormula | undefined {
  return childrenNamed(frame, 'draw:object')
    .map(({ attributes }) => parts.readFormula(attributes['xlink:href'] ?? ''))
    .find(Boolean)
}

function makeChartFrame(
  frame: XmlElement,
  place: Place,
  id: string,
  { parts }: ShapeSource,
): XmlElement {
  return makeElement('p:graphicFrame', {}, [
    makeNames('p:nvGraphicFramePr', frame, parts),
    transformElement(place, 'p:xfrm'),
    makeElement('a:graphic', {}, [
      makeElement('a:graphicData', {}, [makeElement('c:chart', { 'r:id': id })]),
    ]),
  ])
}

function writeArea(element: XmlElement, source: ShapeSource): WrittenShape {
  const geometry = childElement(element, 'draw:enhanced-geometry')
  const upright = withNumberUpright(element, readPlace(element))
  const isMirrored = (axis: string) => geometry?.attributes[`draw:mirror-${axis}`] === 'true'
  const [isAcross, isDown] = [isMirrored('horizontal'), isMirrored('vertical')]
  const place: Place = {
    ...upright,
    // A shape is turned first and mirrored then, here the other way round.
    turn: isAcross === isDown ? upright.turn : -upright.turn,
    flipH: isAcross !== Boolean(upright.flipH),
    flipV: isDown !== Boolean(upright.flipV),
  }
  const style = readShapeStyle(element, source.styles, source.ground)
  const outlineIn = (seen: Place) => readAreaOutline(element, geometry, seen)
  const parts = { place, outlineIn, style, source, content: element }
  return { element: makeShape(element, parts), place }
}

function readAreaOutline(
  element: XmlElement,
  geometry: XmlElement | undefined,
  place: Place,
): XmlElement {
  const { name, attributes } = element
  if (name === 'draw:custom-shape') return readShapeGeometry(geometry, place)
  if (name === 'draw:rect' || name === 'draw:caption') {
    const radius = readEmu(attributes['draw:corner-radius'] ?? attributes['svg:rx'])
    return radius ? roundGeometry(radius, place) : presetGeometry('rect')
  }
  const part = ellipseParts.get(attributes['draw:kind'] ?? '')
  if (!part) return presetGeometry('ellipse')
  // From angle to angle clockwise there, counter-clockwise here, and of the circle that the ellipse is made of.
  const angle = (side: string) => {
    const turn = ((Number(attributes[`draw:${side}-angle`]) || 0) * Math.PI) / 180
    const seen = Math.atan2(place.height * Math.sin(turn), place.width * Math.cos(turn))
    return angleFromDegrees((360 - (seen * 180) / Math.PI) % 360)
  }
  return presetGeometry(part, { adj1: angle('end'), adj2: angle('start') })
}

const ellipseParts: ReadonlyMap<string, string> = new Map([
  ['section', 'pie'],
  ['cut', 'chord'],
  ['arc', 'arc'],
])

function roundGeometry(radius: number, { width, height }: Place): XmlElement {
  const share = radius / (Math.min(width, height) || 1)
  return presetGeometry('roundRect', { adj: Math.min(0.5, share) * shareUnit })
}

interface ShapeParts {
  readonly place: Place
  /** A place that grew with its text has another. */
  readonly outlineIn: (place: Place) => XmlElement
  readonly style: ShapeStyle
  readonly source: ShapeSource
  /** what holds the text */
  readonly content: XmlElement
}

function makeShape(
  element: XmlElement,
  { place, outlineIn, style, source, content }: ShapeParts,
): XmlElement {
  const { styles, parts } = source
  const isShape = element.name !== 'draw:frame'
  const geometry = childElement(element, 'draw:enhanced-geometry')
  const side = style.properties.get('draw:textarea-horizontal-align')
  const findPlace = () => textPlace(place, outlineIn(place))
  const written = source
    .writeText(content, style)
    .map(part =>
      part.name === 'a:bodyPr'
        ? placeBlock(part, side, findPlace, content, style, styles)
        : placeLines(part, side, findPlace),
    )
  const text = turnText(written, geometry)
  const isOpen = element.attributes['draw:kind'] === 'arc'
  const fill = isOpen
    ? noFill
    : keepDirection(makeFill(style.properties, styles, parts, isShape, place), place)
  const line = makeLine(style.properties, styles, isShape)
  if (isLettering(geometry)) {
    const paint = fill.name === 'a:noFill' ? (childElement(line, 'a:solidFill') ?? fill) : fill
    return makeElement('p:sp', {}, [
      makeNames('p:nvSpPr', element, source.parts),
      makeElement('p:spPr', {}, [transformElement(place), presetGeometry('rect'), noFill]),
      ...text.map(body => makeLettering(body, { paint, line, geometry, place })),
    ])
  }
  const [body] = text
  const isShrunk = shrinks(element, style)
  const seen = body && !isShrunk ? growWithText(element, place, body, style, outlineIn) : place
  return makeElement('p:sp', {}, [
    makeNames('p:nvSpPr', element, source.parts),
    makeElement('p:spPr', {}, [
      transformElement(seen),
      outlineIn(seen),
      fill,
      line,
      makeEffects(style.properties),
    ]),
    ...(isShrunk ? text.map(body => shrinkText(body, place)) : text),
  ])
}

function growWithText(
  { name }: XmlElement,
  place: Place,
  body: XmlElement,
  { properties }: ShapeStyle,
  outlineIn: ShapeParts['outlineIn'],
): Place {
  if (name === 'draw:frame') return growFrame(place, body, properties)
  return name === 'draw:custom-shape' ? growShape(place, body, properties, outlineIn) : place
}

/** Text may run up or down in a shape that stands upright itself. */
function turnText(
  text: readonly XmlElement[],
  geometry: XmlElement | undefined,
): readonly XmlElement[] {
  const angle = Number(geometry?.attributes['draw:text-rotate-angle'] ?? 0)
  const vert = textDirections.get(fullTurn(angle))
  if (!vert) return text
  const turn = (part: XmlElement): XmlElement =>
    part.name === 'a:bodyPr'
      ? makeElement(part.name, { ...part.attributes, vert }, part.children)
      : part
  // In texts, a shape's room stands beside its text, on slides in it.
  return text.map(part => ({
    ...turn(part),
    children: turn(part).children.map(child => (isElement(child) ? turn(child) : child)),
  }))
}

/** By the degrees that a text is turned against the clock. */
const textDirections: ReadonlyMap<number, string> = new Map([
  [90, 'vert270'],
  [270, 'vert'],
])

/** The program breaks the lines of a footer within words, and so gets along with the room that it has. */
const footers = /^(?:header|footer|date-time|page-number)$/

function shrinks({ attributes }: XmlElement, { properties }: ShapeStyle): boolean {
  return (
    footers.test(attributes['presentation:class'] ?? '') ||
    properties.get('draw:fit-to-size') === 'shrink-to-fit' ||
    properties.get('style:shrink-to-fit') === 'true'
  )
}

function writeGroup(group: XmlElement, source: ShapeSource): WrittenShape[] {
  const members = elements(group).flatMap(child => writeShapes(child, source))
  if (members.length === 0) return []
  const place = placeAround(members.map(member => member.place))
  return [{ element: makeGroup(group, members, place, place, source), place }]
}

const makeGroup = (
  group: XmlElement,
  members: readonly WrittenShape[],
  place: Place,
  inside: Parameters<typeof transformElement>[2],
  { parts }: ShapeSource,
) =>
  makeElement('p:grpSp', {}, [
    makeNames('p:nvGrpSpPr', group, parts),
    makeElement('p:grpSpPr', {}, [transformElement(place, 'a:xfrm', inside)]),
    ...members.map(member => member.element),
  ])
