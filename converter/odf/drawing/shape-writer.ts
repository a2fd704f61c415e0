/*
 * Turns a drawing element of an ODF page into DrawingML elements, each returned together with its
 * place on the page. writeShapes chooses by element name: areas and strokes go to their own
 * modules, while frames, groups, scenes and links are resolved here, the last three by calling
 * writeShapes again on what they hold. The place travels beside each element because a group takes
 * its own box from the places of its members. The ShapeSource handed down carries styles, parts
 * and the text writer; content of another file is written by the same functions with a changed
 * copy of it.
 */
import { makeElement } from '../../xml/make-element.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readEmu } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { plainText } from '../plain-text.ts'
import { roundGeometry, writeArea } from './area-shape.ts'
import { shadeBody } from './body-light.ts'
import type { DrawingParts, EmbeddedFormula } from './drawing-parts.ts'
import { findSheet } from './embedded-sheet.ts'
import { flatBodies } from './flat-bodies.ts'
import { makeFormulaShape } from './formula-shape.ts'
import { type FrameScale, scaleInFrame } from './frame-scale.ts'
import { presetGeometry } from './geometry/preset-geometry.ts'
import { makeGraphicFrame, makeTextFrame } from './graphic-frame.ts'
import { makeShape } from './make-shape.ts'
import { makePicture } from './picture.ts'
import { type Place, type PlaceBox, placeAround, readPlace, transformElement } from './place.ts'
import { makeNames } from './shape-names.ts'
import type { ShapeSource, WrittenShape } from './shape-source.ts'
import { readShapeStyle, type ShapeStyle } from './shape-style.ts'
import { writeStroke } from './stroke.ts'
import { writeTable } from './table.ts'
import { scaleText } from './text/shrink-text.ts'

/** Whether an element among words or cells is a drawing. */
export function isDrawing({ name }: XmlElement): boolean {
  // This is wider than the cases of writeShapes: a draw: element without a case there passes here
  // and later gives an empty list.
  return name.startsWith('draw:') || name === 'dr3d:scene'
}

/** Writes a shape, picture, chart, table or group; nothing for other elements. */
export function writeShapes(element: XmlElement, source: ShapeSource): WrittenShape[] {
  // A hidden element ends here with all that it holds, so the members of a hidden group are
  // neither written nor counted in the bounds of a group around it.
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
      // Each flat body is written like a shape of its own and then shaded. Shading replaces only
      // the element, so the place is passed on as it was.
      return flatBodies(element).flatMap(body =>
        writeShapes(body, source).map(({ element: shape, place }) => ({
          element: shadeBody(shape, body),
          place,
        })),
      )
    case 'draw:a':
      // A link adds no level of its own: what its children give takes its place in the list.
      return elements(element).flatMap(child => writeShapes(child, source))
    default:
      return []
  }
}

/** Some shapes are for the printer only. */
const isOnScreen = ({ attributes }: XmlElement) =>
  !/^(?:printer|none)$/.test(attributes['drawooo:display'] ?? attributes['draw:display'] ?? '')

/**
 * Objects come with a picture of them. Charts and formulas are drawn anew all the same, sheets, drawings and texts of other
 * files only where that picture can't be shown.
 */
function writeFrame(frame: XmlElement, source: ShapeSource): WrittenShape[] {
  // The first branch below that finds its content returns, so their order is the order of
  // preference. The picture must stay behind the chart and the formula, or it would be shown
  // instead of them.
  const place = readPlace(frame)
  const style = readShapeStyle(frame, source.styles, source.ground)
  const table = childElement(frame, 'table:table')
  if (table) return [{ element: writeTable(frame, table, place, style, source), place }]
  const box = childElement(frame, 'draw:text-box')
  if (box) {
    // A radius that is missing or 0 gives a plain rectangle. The outline is a function because the
    // corners depend on the box that is handed to it, which need not be the place read above.
    const radius = readEmu(box.attributes['draw:corner-radius'])
    const outlineIn = (seen: Place) =>
      radius ? roundGeometry(radius, seen) : presetGeometry('rect')
    const parts = { place, outlineIn, style, source, content: box }
    return [{ element: makeShape(frame, parts), place }]
  }
  // A missing link goes in as an empty string. An object that gets no id leaves the search open
  // for the next one, and a frame without any falls through to the formula.
  const chart = childrenNamed(frame, 'draw:object')
    .map(({ attributes }) => source.parts.addChart(attributes['xlink:href'] ?? ''))
    .find(id => id !== undefined)
  if (chart !== undefined) {
    const content = makeElement('c:chart', { 'r:id': chart })
    return [{ element: makeGraphicFrame(frame, place, content, source.parts), place }]
  }
  const formula = findFormula(frame, source.parts)
  if (formula) {
    return [{ element: makeFormulaShape(frame, place, formula.equation, source), place }]
  }
  const picture = makePicture(frame, place, style, source)
  // A picture element of a slide can't hold text, so the words follow as a text frame at the same
  // place. Coming later in the list, they are drawn above the picture.
  if (picture)
    return [{ element: picture, place }, ...writePictureText(frame, place, style, source)]
  const sheet = findSheet(frame, source.parts)
  if (!sheet) {
    // Only undefined, for an object that is no drawing, leads on to the embedded text. A drawing
    // without visible shapes gives an empty list, which ends the search.
    return writeEmbeddedDrawing(frame, place, source) ?? writeEmbeddedText(frame, place, source)
  }
  // The cells are read with the styles of the sheet's own file, while the look of the frame still
  // comes from this one.
  const scale = scaleInFrame(sheet.seen, place)
  const own = sourceInFrame(source, sheet.styles, scale)
  return [{ element: writeTable(frame, sheet.table, place, style, own, scale), place }]
}

/** For what comes from another file, and is larger or smaller in its frame. */
const sourceInFrame = (
  source: ShapeSource,
  styles: OdfStyles,
  { across, down }: FrameScale,
): ShapeSource => ({
  ...source,
  styles,
  // Letters have a single size, so the smaller scale counts: with 0.5 across and 0.8 down the text
  // is scaled by 0.5.
  writeText: (content, look) =>
    source.writeText(content, look, styles).map(body => scaleText(body, Math.min(across, down))),
})

/**
 * Writes the page of a linked drawing as one group. The members keep the coordinates of their own
 * page, and the group maps the seen part of that page onto the frame.
 */
function writeEmbeddedDrawing(
  frame: XmlElement,
  place: Place,
  source: ShapeSource,
): WrittenShape[] | undefined {
  const object = childElement(frame, 'draw:object')?.attributes['xlink:href']
  const drawing = object ? source.parts.readDrawing(object) : undefined
  if (!drawing) return undefined
  const { page, styles, parts, seen } = drawing
  // Links inside the drawing are resolved by the parts that came with it. The group below is made
  // with the outer source, as it belongs to this file.
  const own = { ...sourceInFrame(source, styles, scaleInFrame(seen, place)), parts }
  const members = elements(page).flatMap(shape => writeShapes(shape, own))
  if (members.length === 0) return []
  // The inner box is what the place is filled with: if it begins at 0 and is 2000 wide, and the
  // place is 500 wide, a member at 1000 appears 250 from the left of the place. A box without
  // width or height can't be scaled, so the bounds of the members are taken instead.
  const inside =
    seen.width && seen.height
      ? { ...seen, x: seen.left, y: seen.top }
      : placeAround(members.map(member => member.place))
  return [{ element: makeGroup(frame, members, place, inside, source), place }]
}

/** What is written on a picture. */
function writePictureText(
  frame: XmlElement,
  place: Place,
  style: ShapeStyle,
  source: ShapeSource,
): WrittenShape[] {
  const content = childElement(frame, 'draw:image')
  // Blank text is left out, so that no empty frame lies over the picture.
  if (!content || plainText(content).trim() === '') return []
  const text = source.writeText(content, style)
  return [{ element: makeTextFrame(frame, place, text, source.parts), place }]
}

/** The pictures of such objects are mostly of a kind that only their program can draw. */
function writeEmbeddedText(frame: XmlElement, place: Place, source: ShapeSource): WrittenShape[] {
  const { parts, writeEmbedded } = source
  const object = childElement(frame, 'draw:object')?.attributes['xlink:href']
  // The writer for embedded texts is optional in a source; without it such an object gives
  // nothing.
  if (!object || !writeEmbedded) return []
  const text = parts.readText(object)
  return text ? [{ element: makeTextFrame(frame, place, writeEmbedded(text), parts), place }] : []
}

/**
 * Gives the first object in the frame that can be read as a formula, or undefined if there is
 * none.
 */
export function findFormula(frame: XmlElement, parts: DrawingParts): EmbeddedFormula | undefined {
  return childrenNamed(frame, 'draw:object')
    .map(({ attributes }) => parts.readFormula(attributes['xlink:href'] ?? ''))
    .find(Boolean)
}

function writeGroup(group: XmlElement, source: ShapeSource): WrittenShape[] {
  const members = elements(group).flatMap(child => writeShapes(child, source))
  // Without members there are no bounds to take a place from, so an empty group is dropped.
  if (members.length === 0) return []
  const place = placeAround(members.map(member => member.place))
  // Place and inner box are the same here, so the group neither moves nor scales its members,
  // which keep the coordinates they were written with.
  return [{ element: makeGroup(group, members, place, place, source), place }]
}

/**
 * The place is the box of the group on the page, and `inside` is that same box in the coordinates
 * of the members. The places of the members are dropped here, as the group's place stands for them
 * from now on.
 */
const makeGroup = (
  group: XmlElement,
  members: readonly WrittenShape[],
  place: Place,
  inside: PlaceBox,
  { parts }: ShapeSource,
) =>
  makeElement('p:grpSp', {}, [
    makeNames('p:nvGrpSpPr', group, parts),
    makeElement('p:grpSpPr', {}, [transformElement(place, 'a:xfrm', inside)]),
    ...members.map(member => member.element),
  ])
