import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { DrawnImages } from '../../container/office-package.ts'
import { escapeXml } from '../../images/metafile/svg-drawing.ts'
import { round } from '../../round.ts'
import type { ColorSource } from '../color/read-color.ts'
import { boxConfig, lineConfig, outlineConfig } from '../document/drawing-nodes.ts'
import { readBodyText } from '../document/read-body-text.ts'
import {
  type Box,
  type FigureText,
  type Fill,
  isLineOutline,
  isPicture,
  type ShapeFigure,
} from '../figure.ts'
import { paintOf } from '../read-fill.ts'
import { drawBlend } from './draw-fill.ts'
import { drawParagraphs } from './draw-paragraphs.ts'
import { fillingPicture } from './draw-picture.ts'

/** px, in the coordinates of the figures */
export interface DrawnArea {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export interface FiguresPicture {
  /** the name by which the page asks for it */
  readonly name: string
  readonly area: DrawnArea
}

/** What draws figures needs the pictures of the file, and the colours of its theme. */
export interface FigureSurroundings extends ColorSource {
  readonly images: DrawnImages
}

/**
 * One picture of figures, back to front, for documents that know no shapes. Stretched, it stretches the shapes
 * while upright texts keep the form of their letters and fill the lines that there is room for.
 */
export function drawFigures(
  figures: readonly ShapeFigure[],
  surroundings: FigureSurroundings,
): FiguresPicture | undefined {
  const drawn = figures.map(figure => ({ figure, info: geometryOf(figure) }))
  const areas = drawn.map(({ figure, info }) => areaOf(figure, info))
  const area = {
    left: Math.min(...areas.map(({ left }) => left)),
    top: Math.min(...areas.map(({ top }) => top)),
    right: Math.max(...areas.map(({ right }) => right)),
    bottom: Math.max(...areas.map(({ bottom }) => bottom)),
  }
  const [width, height] = [round(area.right - area.left), round(area.bottom - area.top)]
  if (!(width > 0 && height > 0)) return undefined
  const view = `viewBox="${round(area.left)} ${round(area.top)} ${width} ${height}" preserveAspectRatio="none"`
  const layers: string[] = []
  let shapes = ''
  for (const [at, { figure, info }] of drawn.entries()) {
    shapes += drawFigure(figure, info, surroundings, at)
    const text = drawUprightText(figure, info, surroundings, area)
    if (!text) continue
    layers.push(stretched(shapes, view), text)
    shapes = ''
  }
  const attributes = 'xmlns="http://www.w3.org/2000/svg" fill="none" fill-rule="evenodd"'
  const name = surroundings.images.nameOfDrawing(
    layers.length > 0
      ? `<svg ${attributes}>${layers.join('')}${shapes && stretched(shapes, view)}</svg>`
      : `<svg ${attributes} width="${width}" height="${height}" ${view}>${shapes}</svg>`,
  )
  return { name, area }
}

const stretched = (shapes: string, view: string) =>
  `<svg width="100%" height="100%" ${view}>${shapes}</svg>`

function geometryOf({ box, outline, line, fill }: ShapeFigure): DrawingGeometryInfo {
  const paint = paintOf(fill)
  return DrawingGeometryInfo.createFromShape({
    schema: isLineOutline(outline) ? 'connector' : 'shape',
    left: box.left,
    top: box.top,
    ...boxConfig(box),
    ...outlineConfig(outline),
    ...lineConfig(line),
    fill: paint?.color ?? 'none',
    'fill-opacity': paint?.opacity ?? 1,
    ...(line && line.start !== 'none' && { start_marker: 'arrow' }),
    ...(line && line.end !== 'none' && { end_marker: 'arrow' }),
  })!
}

/** What the figure covers as it is turned, with its line. */
function areaOf({ line }: ShapeFigure, info: DrawingGeometryInfo): DrawnArea {
  const { l, t, r, b } = info.getClientViewRect()
  const hasEnds = line && (line.start !== 'none' || line.end !== 'none')
  const margin = (line?.width ?? 0) * (hasEnds ? 3 : 0.5)
  return { left: l - margin, top: t - margin, right: r + margin, bottom: b + margin }
}

function drawFigure(
  figure: ShapeFigure,
  info: DrawingGeometryInfo,
  surroundings: FigureSurroundings,
  /** tells the paints of this figure from those of the others */
  at: number,
): string {
  const { box, fill, line, text, outline } = figure
  const [clip, ink] = [`c${at}`, `l${at}`]
  const inside = fill && drawFilling(fill, box, surroundings.images, `f${at}`)
  const image = inside
    ? outline.type === 'rect'
      ? inside
      : `<clipPath id="${clip}">${drawInside(info)}</clipPath><g clip-path="url(#${clip})">${inside}</g>`
    : ''
  const blend = line?.blend ? drawBlend(line.blend, box, ink) : ''
  const paths = info
    .drawPathAttrs(inside ? { fill: false } : {})
    .map(attrs => (blend && attrs.stroke ? { ...attrs, ...blendedStroke(ink) } : attrs))
    .map(attrs => `<path ${writeAttributes(attrs)}/>`)
  const shape = `<g transform="${info.renderTransform({ location: true })}">${image}${blend}${paths.join('')}</g>`
  if (!text || isUpright(box)) return shape
  const turned = info.renderTransform({ location: true, flipMode: 'vertical' })
  const { l, t, w, h } = info.getTextRect()
  const room = `x="${round(l)}" y="${round(t)}" width="${round(w)}" height="${round(h)}"`
  return `${shape}<g transform="${turned}">${drawText(text, room, surroundings)}</g>`
}

/** What fills the figure's box, to be cut out along its outline; undefined for a plain colour. */
function drawFilling(
  fill: NonNullable<Fill>,
  box: Box,
  images: DrawnImages,
  id: string,
): string | undefined {
  const size = `width="${round(Math.abs(box.width))}" height="${round(Math.abs(box.height))}"`
  if (isPicture(fill)) {
    return `<image href="${fillingPicture(fill, box, images)}" ${size} preserveAspectRatio="none"/>`
  }
  // A picture inside the picture would take a browser ten times as long.
  return 'blend' in fill
    ? `${drawBlend(fill.blend, box, id)}<rect ${size} fill="url(#${id})"/>`
    : undefined
}

const isUpright = ({ deg, flipH, flipV }: ShapeFigure['box']) => !deg && !flipH && !flipV

/** Its place is told in shares of the picture: so it moves with its shape and isn't stretched itself. */
function drawUprightText(
  { box, text }: ShapeFigure,
  info: DrawingGeometryInfo,
  surroundings: FigureSurroundings,
  area: DrawnArea,
): string {
  if (!text || !isUpright(box)) return ''
  const { l, t, w, h } = info.getTextRect()
  const across = (px: number) => `${round((100 * px) / (area.right - area.left))}%`
  const down = (px: number) => `${round((100 * px) / (area.bottom - area.top))}%`
  const room = `x="${across(box.left + l - area.left)}" y="${down(box.top + t - area.top)}" width="${across(w)}" height="${down(h)}"`
  return drawText(text, room, surroundings)
}

const drawInside = (info: DrawingGeometryInfo) =>
  info
    .getRawPaths()
    .filter(({ fill }) => fill !== 'none')
    .map(({ define }) => `<path d="${define}"/>`)
    .join('')

/** Its colours have their own opacity. */
const blendedStroke = (ink: string) => ({ stroke: `url(#${ink})`, 'stroke-opacity': 1 })

/** `room` are the attributes of its place. */
function drawText(
  { anchor, insets, color = '#000000', content }: FigureText,
  room: string,
  surroundings: FigureSurroundings,
): string {
  if (!('children' in content)) return ''
  const paragraphs = drawParagraphs(readBodyText(content, surroundings))
  const { left, top, right, bottom } = insets
  const justify = { t: 'flex-start', ctr: 'center', b: 'flex-end' }[anchor]
  const style = `box-sizing:border-box;height:100%;padding:${round(top)}px ${round(right)}px ${round(bottom)}px ${round(left)}px;display:flex;flex-direction:column;justify-content:${justify};font:11pt/1.2 sans-serif;color:${color}`
  return `<foreignObject ${room}><div xmlns="http://www.w3.org/1999/xhtml" style="${style}">${paragraphs}</div></foreignObject>`
}

function writeAttributes(attributes: object): string {
  return Object.entries(attributes)
    .map(([name, value]) => `${name}="${escapeXml(String(value))}"`)
    .join(' ')
}
