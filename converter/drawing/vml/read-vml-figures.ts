import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { type GroupSpace, placeMember } from '../box.ts'
import { deepestGroup } from '../drawing-limits.ts'
import type { DrawingSource } from '../drawing-source.ts'
import { type Box, type Figure, isLineOutline } from '../figure.ts'
import { boundsOf, pointNames, readPoints } from './points.ts'
import { readVmlOutline, shapeNumber } from './read-vml-outline.ts'
import { readVmlBorder, readVmlFill, readVmlLine } from './read-vml-paint.ts'
import { pictureIdOf, readVmlPicture } from './read-vml-picture.ts'
import { readVmlText, readWordArt } from './read-vml-text.ts'
import { readPair, readVmlDegrees, readVmlFlag, readVmlLength } from './read-vml-values.ts'
import { pictureFrame } from './shape-numbers.ts'
import { readStyle } from './style.ts'

/** The definitions of types that shapes refer to, by id. */
export type ShapeTypes = ReadonlyMap<string, XmlElement>

const shapeNames: ReadonlySet<string> = new Set([
  'v:shape',
  'v:rect',
  'v:roundrect',
  'v:oval',
  'v:line',
  'v:arc',
  'v:polyline',
  'v:curve',
  'v:image',
])

export function isVmlFigure({ name }: XmlElement): boolean {
  return name === 'v:group' || shapeNames.has(name)
}

/** Reads a shape, or a group's members where they are seen, back to front. `box` wins over the place in the style. */
export function readVmlFigures(
  element: XmlElement,
  source: DrawingSource,
  types: ShapeTypes,
  box = readVmlBox(element),
  depth = 0,
): Figure[] {
  if (depth > deepestGroup || !isVmlFigure(element)) return []
  const style = readStyle(element)
  if (style.get('visibility') === 'hidden' || style.get('display') === 'none') return []
  if (isInkFrame(element)) return []
  if (element.name !== 'v:group') return [readVmlShape(element, box, source, types)]
  const [left, top] = readPair(element.attributes.coordorigin, 0)
  const [width, height] = readPair(element.attributes.coordsize, 1000)
  const space: GroupSpace = { left, top, width, height }
  return elements(element)
    .flatMap(member => readVmlFigures(member, source, types, undefined, depth + 1))
    .map(member => ({ ...member, box: placeMember(member.box, space, box) }))
}

/** What people wrote by hand has its strokes in a format of their own, which isn't read. Nobody saw the frame around them. */
const isInkFrame = (shape: XmlElement): boolean =>
  shape.name === 'v:rect' &&
  childElement(shape, 'o:ink') !== undefined &&
  childElement(shape, 'v:imagedata') === undefined

function readVmlShape(
  shape: XmlElement,
  box: Box,
  source: DrawingSource,
  types: ShapeTypes,
): Figure {
  const style = readStyle(shape)
  const definition = types.get((shape.attributes.type ?? '').replace('#', ''))
  const usual = definition?.attributes
  const isFrame = shapeNumber(shape, definition) === pictureFrame || shape.name === 'v:image'
  const image = childElement(shape, 'v:imagedata')
  // Raised shapes have a `v:imagedata`, too, with a colour but no picture.
  const isPainted = !isFrame && pictureIdOf(image) === undefined
  const line = readVmlLine(shape, readVmlFlag(usual?.stroked, isPainted)) ?? readVmlBorder(shape)
  const outline = readVmlOutline(shape, definition, box, line?.width ?? 0)
  const fill = isLineOutline(outline)
    ? undefined
    : readVmlFill(shape, source, readVmlFlag(usual?.filled, isPainted))
  const wordArt = readWordArt(shape, box, fill, line)
  if (wordArt) {
    return { kind: 'shape', box, outline: { type: 'rect' }, fill: undefined, text: wordArt }
  }
  const text = readVmlText(shape, style)
  return { kind: 'shape', box, outline, fill: readVmlPicture(image, source) ?? fill, line, text }
}

export function readVmlBox(element: XmlElement): Box {
  const style = readStyle(element)
  const length = (name: string) => readVmlLength(style.get(name))
  const flip = style.get('flip') ?? ''
  const [flipH, flipV] = [flip.includes('x'), flip.includes('y')]
  const deg = readVmlDegrees(style.get('rotation'))
  const box: Box = {
    left: length('left') + length('margin-left'),
    top: length('top') + length('margin-top'),
    width: Math.abs(length('width')),
    height: Math.abs(length('height')),
    // VML turns before it mirrors, so the angle of a mirrored shape is the opposite one.
    deg: flipH === flipV ? deg : (360 - deg) % 360,
    flipH,
    flipV,
  }
  return pointNames.has(element.name) ? aroundPoints(element, box) : box
}

/** Lines and curves stand where their points are. */
function aroundPoints(element: XmlElement, box: Box): Box {
  const points = readPoints(element)
  const [first, last] = [points[0], points.at(-1)]
  if (!first || !last) return box
  const { left, top, width, height } = boundsOf(points)
  const isLine = element.name === 'v:line'
  return {
    ...box,
    left: box.left + left,
    top: box.top + top,
    width,
    height,
    flipH: box.flipH !== (isLine && last.x < first.x),
    flipV: box.flipV !== (isLine && last.y < first.y),
  }
}
