import { clamp } from 'es-toolkit'
import type { Size } from '#common/size.ts'
import { makeElement } from '../xml/make-element.ts'
import { childElement, descendant, elements, ownText, type XmlElement } from '../xml/xml-element.ts'
import { fullTurn, type GroupSpace, placeMember, readBox, turnedBox, uprightBox } from './box.ts'
import type { ChartJson } from './chart/chart-json.ts'
import { type ChartPart, openChart } from './chart/chart-part.ts'
import { readChart, withFrame } from './chart/read-chart.ts'
import { readLaidOutDiagram } from './diagram/lay-out-diagram.ts'
import { readDrawnDiagram } from './diagram/read-diagram.ts'
import { readDiagramGround } from './diagram/read-diagram-ground.ts'
import { splitDoubleLine } from './double-line.ts'
import { deepestGroup } from './drawing-limits.ts'
import { type DrawingSource, findPart } from './drawing-source.ts'
import {
  type Box,
  type Figure,
  type FigureText,
  type Fill,
  isPicture,
  type Outline,
  type PictureSource,
  type Sides,
} from './figure.ts'
import { readOutline } from './geometry/read-outline.ts'
import { readGroupShadow } from './group-shadow.ts'
import { sourceOfInk } from './ink.ts'
import { readWarp } from './lettering/read-warp.ts'
import { localChild, localName } from './names.ts'
import { fillWithin, findFill, readFill } from './read-fill.ts'
import { readLine } from './read-line.ts'
import { readPictureSource } from './read-picture-source.ts'
import { readReflection } from './read-reflection.ts'
import { readShadow, readSoftEdge } from './read-shadow.ts'
import { readDegrees, readFlag, readPx } from './read-values.ts'
import { readShapePaint } from './shape-style.ts'
import { textInsets } from './text-area.ts'
import { directionOf } from './text-flow.ts'
import { turnedInsets } from './text-turn.ts'
import { readWordArt } from './vml/read-vml-text.ts'

/** What a figure takes from the groups around it. */
export interface FigureFrame {
  /** The frame's own size, when the file gives it apart from the figure (in px). */
  readonly box?: Box
  readonly fill?: Fill
  /** px of the page that the figure itself is placed on; what reaches beyond isn't seen */
  readonly page?: Size
  /** how many groups lie around the figure */
  readonly depth: number
  /** how much wider and higher than in their own coordinates these groups are */
  readonly scale?: Scale
}

interface Scale {
  readonly x: number
  readonly y: number
}

const unscaled: Scale = { x: 1, y: 1 }

/** A group that is stretched further comes from a damaged file. */
const mostStretched = 100
const stretchOf = (shown: number, own: number) =>
  own ? clamp(shown / own, 1 / mostStretched, mostStretched) : 1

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
    case 'lockedCanvas':
      return readGroup(element, source, frame)
    case 'wpc':
      return readCanvas(element, source, frame)
    case 'graphicFrame':
      return readGraphicFrame(element, source, frame)
    case 'chart':
      return readChartFigure(element, source, frame)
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
  const own = sourceOfInk(alternates, source)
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

function boxOf(properties: XmlElement | undefined, frame: FigureFrame): Box {
  const box = placeOf(properties, frame)
  const turn = cameraTurn(properties)
  return turn ? { ...box, deg: fullTurn(box.deg + turn) } : box
}

/** Clockwise. Some frames for photos lie askew as their camera is turned, and not they themselves. */
function cameraTurn(properties: XmlElement | undefined): number {
  const rotation = descendant(properties, 'a:scene3d', 'a:camera', 'a:rot')?.attributes
  const isFlat = !readDegrees(rotation?.lat) && !readDegrees(rotation?.lon)
  return isFlat ? -readDegrees(rotation?.rev) : 0
}

function placeOf(properties: XmlElement | undefined, frame: FigureFrame): Box {
  const own = readBox(childElement(properties, 'a:xfrm'))
  if (!frame.box) return own ?? uprightBox(0, 0)
  const { left, top, width, height } = frame.box
  return own ? { ...own, left, top, width, height } : frame.box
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
  const text = readText(element, box, outline, source)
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

function readText(
  shape: XmlElement,
  box: Box,
  outline: Outline,
  { relationships }: DrawingSource,
): FigureText | undefined {
  // Slides that were copied into a text keep it apart from its shape.
  const apart = localChild(shape, 'txSp')
  const body = localChild(apart ?? shape, 'txBody')
  // One in which the text of another goes on has none of its own.
  const linked = localChild(shape, 'linkedTxbx') && makeElement('w:txbxContent')
  const content = body ?? childElement(localChild(shape, 'txbx'), 'w:txbxContent') ?? linked
  if (!content) return undefined
  const frame = localChild(body ?? shape, 'bodyPr')
  const properties = frame?.attributes
  const anchor = properties?.anchor
  // Who turns the text in its body only repeats the place of the shape.
  const isTurnedBack = readDegrees(properties?.rot) !== 0
  const place = isTurnedBack
    ? undefined
    : readBox(localChild(shape, 'txXfrm') ?? localChild(apart, 'xfrm'))
  const turn = place?.deg ?? (body && fullTurn(cameraTurn(frame)))
  // Slides turn the text of their own bodies themselves.
  const direction = body ? {} : directionOf(content, properties?.vert)
  const insets = {
    left: readPx(properties?.lIns ?? '91440'),
    top: readPx(properties?.tIns ?? '45720'),
    right: readPx(properties?.rIns ?? '91440'),
    bottom: readPx(properties?.bIns ?? '45720'),
  }
  return {
    content,
    anchor: anchor === 'b' ? 'b' : anchor && anchor !== 't' ? 'ctr' : 't',
    insets: turnedInsets(insets, direction.turn ?? 0),
    ...direction,
    isUpright: readFlag(properties?.upright),
    relationships,
    warp: readWarp(frame),
    ...(turn && { turn }),
    room: place && readRoom(place, box, outline),
  }
}

/** The shapes of diagrams place their texts themselves. Some old files only repeat the shape's own box. */
function readRoom(text: Box, shape: Box, outline: Outline): Sides {
  const { left, top, width, height } = turnedBox(shape, text.deg)
  const room = {
    left: text.left - left,
    top: text.top - top,
    right: left + width - text.left - text.width,
    bottom: top + height - text.top - text.height,
  }
  const isWhole = Object.values(room).every(side => Math.abs(side) < 0.01)
  return isWhole ? turnedInsets(textInsets(shape, outline), text.deg) : room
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

/** What a group gives its members, and how they are seen where it stands. */
export function readGroupFrame(
  element: XmlElement,
  source: DrawingSource,
  frame: FigureFrame,
): {
  readonly inner: FigureFrame
  readonly place: <Member extends Placed>(member: Member) => Member
} {
  const properties = localChild(element, 'grpSpPr')
  const written = findFill(properties)
  const own = written && localName(written) !== 'grpFill' ? readFill(written, source) : undefined
  const fill = isPicture(own) && !own.tiles ? { ...own, isOfGroup: true } : own
  const box = boxOf(properties, frame)
  const space = readSpace(childElement(properties, 'a:xfrm')) ?? box
  const { x, y } = frame.scale ?? unscaled
  return {
    inner: {
      fill: written && localName(written) !== 'grpFill' ? fill : frame.fill,
      depth: frame.depth + 1,
      scale: {
        x: x * stretchOf(box.width, space.width),
        y: y * stretchOf(box.height, space.height),
      },
    },
    place: member => ({
      ...member,
      ...(fill && member.fill && { fill: spreadOver(member.fill, member.box, space) }),
      box: placeMember(member.box, space, box),
    }),
  }
}

interface Placed {
  readonly box: Box
  readonly fill?: Fill
}

/** `fill` as a member shows it that lies in `box`. */
function spreadOver(fill: Fill, box: Box, group: GroupSpace): Fill {
  if (!isPicture(fill) || !fill.isOfGroup) return fill
  const { isOfGroup: _, ...picture } = fill
  const { width, height, deg, flipH, flipV } = box
  if (!(width && height && group.width && group.height)) return picture
  const spread = {
    left: (group.left - box.left) / width - 0.5,
    top: (group.top - box.top) / height - 0.5,
    width: group.width / width,
    height: group.height / height,
    turn: { deg, flipH, flipV },
  }
  return { ...picture, spread }
}

function readSpace(transform: XmlElement | undefined): GroupSpace | undefined {
  const size = childElement(transform, 'a:chExt')?.attributes
  if (!size) return undefined
  const corner = childElement(transform, 'a:chOff')?.attributes
  return {
    left: readPx(corner?.x),
    top: readPx(corner?.y),
    width: readPx(size.cx),
    height: readPx(size.cy),
  }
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

interface KnownChart extends Pick<DrawingSource, 'theme' | 'aliases'> {
  readonly chart: ChartJson | undefined
}

/** by `c:chartSpace` */
const knownCharts = new WeakMap<XmlElement, KnownChart>()

/** A chart that is shown again has the same colours, except on a slide with other ones. */
function readKnownChart({ space, source }: ChartPart): ChartJson | undefined {
  const { theme, aliases } = source
  const known = knownCharts.get(space)
  if (known?.theme === theme && known.aliases === aliases) return known.chart
  const chart = readChart(space, source)
  knownCharts.set(space, { theme, aliases, chart })
  return chart
}

/** of a chart that the file gives no size */
const usualChartBox = uprightBox(560, 410)

function readChartFigure(element: XmlElement, source: DrawingSource, frame: FigureFrame): Figure[] {
  const part =
    element.name === 'c:chart' ? openChart(element.attributes['r:id'], source) : undefined
  const chart = part && readKnownChart(part)
  if (!chart) return []
  const box = frame.box ?? usualChartBox
  return [
    ...readChartGround(part, box),
    { kind: 'chart', box, chart: withFrame(chart), part },
    ...readChartShapes(part, box, frame.depth),
  ]
}

/** The picture behind a chart: of fills, the engine's charts know colours only. */
export function readChartGround({ space, source }: ChartPart, box: Box): Figure[] {
  const fill = readFill(findFill(childElement(space, 'c:spPr')), source)
  return isPicture(fill) ? [{ kind: 'shape', box, outline: { type: 'rect' }, fill }] : []
}

/** What people have drawn over a chart, which moves and grows with it. */
export function readChartShapes({ space, source }: ChartPart, chart: Box, depth: number): Figure[] {
  const part = findPart(source, childElement(space, 'c:userShapes')?.attributes['r:id'])
  const anchors = part ? source.package.readXml(part) : undefined
  if (!part || !anchors) return []
  const shapeSource = { ...source, relationships: source.package.relationshipsOf(part) }
  return elements(anchors).flatMap(anchor => {
    const box = readAnchor(anchor, chart)
    return box ? readMembers(anchor, shapeSource, { box, depth: depth + 1 }) : []
  })
}

/** The first corner lies at a share of the chart; so does the second, or the shape has a size. */
function readAnchor(anchor: XmlElement, { left, top, width, height }: Box): Box | undefined {
  const corner = (name: string) => {
    const [x, y] = ['x', 'y'].map(axis => localChild(localChild(anchor, name), axis))
    return x && y && { x: Number(ownText(x)) * width, y: Number(ownText(y)) * height }
  }
  const [from, to] = [corner('from'), corner('to')]
  const size = localChild(anchor, 'ext')?.attributes
  if (!from || !(to || size)) return undefined
  const [across, down] = to ? [to.x - from.x, to.y - from.y] : [readPx(size!.cx), readPx(size!.cy)]
  return { ...uprightBox(across, down), left: left + from.x, top: top + from.y }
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

/** Placed in a room that begins at 0. */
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
