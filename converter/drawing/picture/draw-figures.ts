import { escapeXml } from '#common/markup/escape-xml.ts'
import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { round } from '../../round.ts'
import type { AffordableFigure } from '../affordable-figure.ts'
import { toArrowShape } from '../arrows/arrow-shape.ts'
import { uprightBox } from '../box.ts'
import type { ColorSource } from '../color/read-color.ts'
import { boxConfig, lineConfig, outlineConfig } from '../document/drawing-config.ts'
import { type Box, isArrowhead, isLineOutline, type ShapeFigure } from '../figure.ts'
import { paintOf } from '../read-fill.ts'
import { drawBlend, drawFilling } from './draw-fill.ts'
import { castShadow, type DrawnShadows, drawInnerShadow, withShadow } from './draw-shadow.ts'
import { drawText } from './draw-text.ts'
import { areaAround, type DrawnArea, uniteAreas } from './drawn-area.ts'
import { placeText } from './place-text.ts'
import { reachOfText } from './text-reach.ts'

export const boxOfArea = ({ left, top, right, bottom }: DrawnArea): Box => ({
  ...uprightBox(right - left, bottom - top),
  left,
  top,
})

export interface FiguresPicture {
  /** the name by which the page asks for it */
  readonly name: string
  readonly area: DrawnArea
}

/** What it takes to draw figures: the pictures of the file, and the colours of its theme. */
export interface FigureSurroundings extends ColorSource {
  readonly images: DrawnImages
  /** Texts, too, are stretched with the picture. */
  readonly stretchesTexts?: boolean
  /** Whether the picture has the shadows of its figures: "alone" for nothing but these. */
  readonly drawsShadows?: false | DrawnShadows
}

/**
 * One picture of figures, back to front, for documents that know no shapes. Stretched, it stretches the shapes
 * while texts keep the form of their letters, unless they are to follow.
 */
export function drawFigures(
  figures: readonly AffordableFigure[],
  surroundings: FigureSurroundings,
): FiguresPicture | undefined {
  const drawn = figures.map(whole => {
    const figure = toArrowShape(whole) ?? whole
    const info = geometryOf(figure)
    const own = areaOf(figure, info)
    const seen = surroundings.drawsShadows ? withShadow(own, figure) : own
    return { figure, info, seen, text: placeText(figure, info, surroundings) }
  })
  const area = uniteAreas(
    drawn.flatMap(({ seen, text }) => [seen, ...(text ? reachOfText(text) : [])]),
  )
  const [width, height] = [round(area.right - area.left), round(area.bottom - area.top)]
  if (!(width > 0 && height > 0)) return undefined
  const view = `viewBox="${round(area.left)} ${round(area.top)} ${width} ${height}" preserveAspectRatio="none"`
  // Texts aren't stretched with the shapes, so each text ends one layer of shapes, and begins another.
  const layers: string[] = []
  let shapes = ''
  for (const [at, { figure, info, seen, text }] of drawn.entries()) {
    const shape = drawFigure(figure, info, at)
    const { drawsShadows } = surroundings
    shapes += drawsShadows ? castShadow(shape, figure, seen, `s${at}`, drawsShadows) : shape
    if (!text) continue
    layers.push(stretched(shapes, view), drawText(text, area))
    shapes = ''
  }
  const attributes = 'xmlns="http://www.w3.org/2000/svg" fill="none" fill-rule="evenodd"'
  const space = surroundings.stretchesTexts
    ? ` viewBox="0 0 ${width} ${height}" preserveAspectRatio="none"`
    : ''
  const name = surroundings.images.nameOfDrawing(
    layers.length > 0
      ? `<svg ${attributes}${space}>${layers.join('')}${shapes && stretched(shapes, view)}</svg>`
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
    ...(isArrowhead(line?.start) && { start_marker: 'arrow' }),
    ...(isArrowhead(line?.end) && { end_marker: 'arrow' }),
  })!
}

/** widths of the line that the largest heads of arrows reach beyond it */
const reachOfHeads = 3

/** What the figure covers as it is turned and mirrored, with its line. Outlines may leave the box at one side. */
function areaOf({ line }: ShapeFigure, info: DrawingGeometryInfo): DrawnArea {
  const { l, t, r, b } = info.getDisplayRect()
  const place = info.computeViewMatrix({ location: true })
  const corners = [l, r].flatMap(x => [t, b].map(y => place.apply({ x, y })))
  const { left, top, right, bottom } = areaAround(corners)
  const hasEnds = line && (line.start !== 'none' || line.end !== 'none')
  const margin = (line?.width ?? 0) * (hasEnds ? reachOfHeads : 0.5)
  return {
    left: left - margin,
    top: top - margin,
    right: right + margin,
    bottom: bottom + margin,
  }
}

function drawFigure(
  { box, fill, line, outline, softEdge, innerShadow }: ShapeFigure,
  info: DrawingGeometryInfo,
  /** tells the paints of this figure from those of the others */
  at: number,
): string {
  const ink = `l${at}`
  const inside = fill && drawFilling(fill, box, `f${at}`)
  const isWhole = outline.type === 'rect'
  const image = inside && !isWhole ? cutOut(inside, info, `c${at}`) : (inside ?? '')
  const blend = line?.blend ? drawBlend(line.blend, box, ink) : ''
  const paths = info
    .drawPathAttrs(inside ? { fill: false } : {})
    .map(attrs => (blend && attrs.stroke ? { ...attrs, ...blendedStroke(ink) } : attrs))
    .map(attrs => `<path ${writeAttributes(attrs)}/>`)
  const shade = innerShadow ? drawInnerShadow(innerShadow, drawInside(info), `i${at}`) : ''
  const whole = `${image}${blend}${paths.join('')}${shade}`
  const drawn = fadeEdges(whole, softEdge, info, `m${at}`)
  return `<g transform="${info.renderTransform({ location: true })}">${drawn}</g>`
}

const cutOut = (filling: string, info: DrawingGeometryInfo, id: string) =>
  `<clipPath id="${id}">${drawInside(info)}</clipPath><g clip-path="url(#${id})">${filling}</g>`

function fadeEdges(
  drawn: string,
  softEdge: ShapeFigure['softEdge'],
  info: DrawingGeometryInfo,
  id: string,
): string {
  const inside = softEdge ? drawInside(info) : ''
  if (!softEdge || !inside) return drawn
  // Half of the black line lies inside the outline, `softEdge` px wide. A blur reaches about three times its deviation to
  // both sides, so the figure fades in from its outline to twice that depth.
  const blur = `<filter id="${id}-blur" color-interpolation-filters="sRGB"><feGaussianBlur stdDeviation="${round(softEdge / 3)}"/></filter>`
  const shown = `<g fill="#fff" stroke="#000" stroke-width="${round(2 * softEdge)}" filter="url(#${id}-blur)">${inside}</g>`
  return `${blur}<mask id="${id}">${shown}</mask><g mask="url(#${id})">${drawn}</g>`
}

const drawInside = (info: DrawingGeometryInfo) =>
  info
    .getRawPaths()
    .filter(({ fill }) => fill !== 'none')
    .map(({ define }) => `<path d="${define}"/>`)
    .join('')

/** The colours of a gradient or pattern have their own opacity. */
const blendedStroke = (ink: string) => ({ stroke: `url(#${ink})`, 'stroke-opacity': 1 })

function writeAttributes(attributes: object): string {
  return Object.entries(attributes)
    .map(([name, value]) => `${name}="${escapeXml(String(value))}"`)
    .join(' ')
}
