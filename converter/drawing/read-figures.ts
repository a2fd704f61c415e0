import { localChild, localName } from '../xml/local-name.ts'
import { childElement, elements, type XmlElement } from '../xml/xml-element.ts'
import { placeMember, readBox, uprightBox } from './box.ts'
import { type ChartPart, openChart } from './chart/chart-part.ts'
import { readKnownChart } from './chart/known-charts.ts'
import { withFrame } from './chart/read-chart.ts'
import { findChartShapes } from './chart-shapes.ts'
import { readLaidOutDiagram } from './diagram/lay-out-diagram.ts'
import { readDiagramGround } from './diagram/read-diagram-ground.ts'
import { readDrawnDiagram } from './diagram/read-drawn-diagram.ts'
import { splitDoubleLine } from './double-line.ts'
import { deepestGroup } from './drawing-limits.ts'
import type { DrawingSource } from './drawing-source.ts'
import type { Box, Figure, PictureSource } from './figure.ts'
import { boxOf, type FigureFrame, unscaled } from './figure-frame.ts'
import { fillWithin } from './fill-within.ts'
import { readOutline } from './geometry/read-outline.ts'
import { readGroupFrame } from './group-frame.ts'
import { readGroupShadow } from './group-shadow.ts'
import { sourceOfInk } from './ink.ts'
import { readPictureBehindChart } from './picture-behind-chart.ts'
import { readFigureText } from './read-figure-text.ts'
import { findFill, readFill } from './read-fill.ts'
import { readLine } from './read-line.ts'
import { readPictureSource } from './read-picture-source.ts'
import { readReflection } from './read-reflection.ts'
import { readShadow, readSoftEdge } from './read-shadow.ts'
import { scaledText, sourceOfOnlineDrawing } from './scaled-with-group.ts'
import { readShapePaint } from './shape-style.ts'
import { readWordArt } from './vml/read-vml-text.ts'

/**
 * Reads a shape, picture, connector, group or canvas of any office file, or what a graphic frame
 * shows. The members of groups come as figures of their own, back to front, placed where they are
 * seen. An element that isn't a figure gives none.
 */
export function readFigures(
  element: XmlElement,
  source: DrawingSource,
  frame: FigureFrame,
): Figure[] {
  if (frame.depth > deepestGroup) return []
  switch (localName(element)) {
    case 'sp':
    case 'wsp':
    case 'cxnSp':
      return readShape(element, source, frame)
    case 'pic':
      return readPicture(element, source, frame)
    case 'grpSp':
    case 'wgp':
    case 'spTree':
      return readGroup(element, source, frame)
    // What was copied from slides is made larger and smaller as a whole.
    case 'lockedCanvas':
      return readGroup(element, { ...source, scalesText: true }, frame)
    case 'wpc':
      return readCanvas(element, source, frame)
    case 'graphicFrame':
      return readGraphicFrame(element, source, frame)
    case 'chart':
      return readChartFigure(element, source, frame)
    // Embedded files are shown by the picture that stands in them.
    case 'oleObj':
      return readMembers(element, source, frame)
    case 'relIds':
      return readDiagramFigures(element, source, frame)
    case 'AlternateContent':
      return readAlternates(element, source, (content, own) => readMembers(content, own, frame))
    default:
      return []
  }
}

/** The first of the alternates that gives anything. */
export function readAlternates<T, Source extends DrawingSource>(
  alternates: XmlElement,
  source: Source,
  read: (content: XmlElement, source: Source) => readonly T[],
): T[] {
  const own = sourceOfOnlineDrawing(alternates, sourceOfInk(alternates, source))
  for (const alternate of elements(alternates)) {
    const found = read(alternate, own)
    if (found.length) return [...found]
  }
  return []
}

/** The figures that stand side by side in an element. */
function readMembers(parent: XmlElement, source: DrawingSource, frame: FigureFrame): Figure[] {
  return elements(parent).flatMap(child => readFigures(child, source, frame))
}

/** What `a:graphic` shows. */
export function readGraphic(
  graphic: XmlElement | undefined,
  source: DrawingSource,
  frame: FigureFrame,
): Figure[] {
  const data = childElement(graphic, 'a:graphicData')
  return data ? readMembers(data, source, frame) : []
}

function readShape(element: XmlElement, source: DrawingSource, frame: FigureFrame): Figure[] {
  const properties = localChild(element, 'spPr')
  const box = boxOf(properties, frame)
  const { textColor, textFont, fill, ...paint } = readShapePaint(
    properties,
    localChild(element, 'style'),
    source,
    frame.fill,
  )
  const lettering = readWordArt(element, box, fill, paint.line)
  if (lettering) {
    return [{ kind: 'shape', box, outline: { type: 'rect' }, fill: undefined, text: lettering }]
  }
  const outline = readOutline(properties, box)
  const stored = readFigureText(element, box, outline, source)
  const text = stored && source.scalesText ? scaledText(stored, frame.scale ?? unscaled) : stored
  const styled = text && { ...text, color: textColor, font: textFont }
  const figure = {
    kind: 'shape',
    box,
    outline,
    fill: fillWithin(fill, box),
    ...paint,
    text: styled,
  } as const
  return splitDoubleLine(figure, localChild(properties, 'ln')?.attributes.cmpd)
}

function readPicture(element: XmlElement, source: DrawingSource, frame: FigureFrame): Figure[] {
  const picture = readPictureFill(element, source)
  const properties = localChild(element, 'spPr')
  const box = boxOf(properties, frame)
  if (!picture) {
    return isLinked(element)
      ? [{ kind: 'shape', box, outline: { type: 'rect' }, fill: undefined }]
      : []
  }
  const effects = childElement(properties, 'a:effectLst')
  const line = readLine(childElement(properties, 'a:ln'), source)
  return [
    {
      kind: 'shape',
      box,
      outline: readOutline(properties, box),
      fill: picture,
      line: line && { ...line, isAround: true },
      shadow: readShadow(effects, source),
      reflection: readReflection(effects),
      softEdge: readSoftEdge(effects),
    },
  ]
}

/** What stands outside of the file isn't fetched, but the text keeps its place free. */
function isLinked(picture: XmlElement): boolean {
  const blip = childElement(localChild(picture, 'blipFill'), 'a:blip')
  return blip?.attributes['r:link'] !== undefined
}

/** Some programs store a picture as a PDF, with one that all can draw as its alternate. */
function readPictureFill(element: XmlElement, source: DrawingSource): PictureSource | undefined {
  const alternates = localChild(element, 'AlternateContent')
  const holder = alternates ? elements(alternates).at(-1) : element
  const picture = readPictureSource(localChild(holder, 'blipFill'), source)
  return picture && source.isMarkerInk ? { ...picture, darkens: true } : picture
}

function readGroup(element: XmlElement, source: DrawingSource, frame: FigureFrame): Figure[] {
  const { inner, place } = readGroupFrame(element, source, frame)
  const members = readMembers(element, source, inner).map(place)
  return [...readGroupShadow(element, source, members), ...members]
}

/** A canvas has its figures' own coordinates and may itself be painted. */
function readCanvas(element: XmlElement, source: DrawingSource, frame: FigureFrame): Figure[] {
  const members = readMembers(element, source, { depth: frame.depth + 1 })
  const fill = readFill(findFill(localChild(element, 'bg')), source)
  const line = readLine(childElement(localChild(element, 'whole'), 'a:ln'), source)
  if (!frame.box || !(fill || line)) return members
  return [{ kind: 'shape', box: frame.box, outline: { type: 'rect' }, fill, line }, ...members]
}

function readGraphicFrame(
  element: XmlElement,
  source: DrawingSource,
  frame: FigureFrame,
): Figure[] {
  const box = frame.box ?? readBox(localChild(element, 'xfrm'))
  return readGraphic(childElement(element, 'a:graphic'), source, { ...frame, box })
}

/** px of a chart that the file gives no size: as large as the engine draws such charts (`usualChartSize`) */
const usualChartBox = uprightBox(560, 410)

function readChartFigure(element: XmlElement, source: DrawingSource, frame: FigureFrame): Figure[] {
  const part =
    element.name === 'c:chart' ? openChart(element.attributes['r:id'], source) : undefined
  const chart = part && readKnownChart(part)
  if (!chart) return []
  const box = frame.box ?? usualChartBox
  return [
    ...readPictureBehindChart(part, box),
    { kind: 'chart', box, chart: withFrame(chart), part },
    ...readChartShapes(part, box, frame.depth),
  ]
}

/** What people have drawn over a chart */
export function readChartShapes(part: ChartPart, chart: Box, depth: number): Figure[] {
  return findChartShapes(part, chart).flatMap(({ anchor, source, box }) =>
    readMembers(anchor, source, { box, depth: depth + 1 }),
  )
}

/** A diagram isn't stretched with the groups around it: it is laid out for the room that it has in the end. */
function readDiagramFigures(ids: XmlElement, source: DrawingSource, frame: FigureFrame): Figure[] {
  const box = frame.box ?? uprightBox(0, 0)
  const { x, y } = frame.scale ?? unscaled
  const room = uprightBox(box.width * x, box.height * y)
  const shapes = readDiagramShapes(ids, source, room, frame.depth + 1)
  return [...readDiagramGround(ids, source, room), ...shapes].map(figure => ({
    ...figure,
    box: placeMember(figure.box, room, { ...box, deg: 0, flipH: false, flipV: false }),
  }))
}

/** The shapes of a diagram, in the coordinates of `room`, which begins at 0. */
function readDiagramShapes(
  ids: XmlElement,
  source: DrawingSource,
  room: Box,
  depth: number,
): Figure[] {
  const drawn = readDrawnDiagram(ids, source)
  const figures = drawn ? readMembers(drawn.tree, drawn.source, { depth }) : []
  const diagram = figures.length ? undefined : readLaidOutDiagram(ids, source, room)
  if (!diagram) return figures
  const { tree, relationships } = diagram
  return readMembers(tree, { ...source, relationships, isDiagram: true }, { depth })
}
