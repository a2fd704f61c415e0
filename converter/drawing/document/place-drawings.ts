import { layoutCosts } from '#common/painting/costs.ts'
import type { Size } from '#common/size.ts'
import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { DrawingJson, NodeJson } from '../../document-json.ts'
import { configOf } from '../../node-attrs.ts'
import { toThousandths } from '../../round.ts'
import { childElement } from '../../xml/xml-element.ts'
import { type AffordableFigure, admitChart, reduceFigure } from '../affordable-figure.ts'
import { frameSize, isLying, sizedBox } from '../box.ts'
import { transparent } from '../chart/chart-paint.ts'
import { type Box, type ChartFigure, type Figure, isPicture, type Sides } from '../figure.ts'
import {
  type DrawingAnchor,
  type DrawingSurroundings,
  overlayWidth,
  type PlacedDrawing,
} from '../placed-drawing.ts'
import { findFill, paintOf } from '../read-fill.ts'
import type { Theme } from '../theme.ts'
import { type DrawnNode, toNodes } from './drawing-nodes.ts'
import { figuresInBox } from './figures-in-box.ts'
import { type Frame, moveInto, moveOver, stack } from './stack-drawings.ts'

/** A drawing that text flows around is drawn twice: once more when its place is known. */
const timesOfObstacle = 2

/** Below this opacity, what lies behind a shape decides how dark it is. */
const halfOpaque = 0.5

/**
 * Notes for the text of a figure which colour is behind it: the figure's own, or `behind`, on which the figure lies.
 */
function withGround(figure: AffordableFigure, behind: string | undefined): AffordableFigure {
  const { text, fill } = figure
  if (!text || isPicture(fill)) return figure
  const paint = paintOf(fill)
  const isSeen = paint && paint.opacity >= halfOpaque
  return { ...figure, text: { ...text, ground: isSeen ? paint.color : behind } }
}

/**
 * Makes the document's drawings of the figures in one frame. `frame` is its box before it is turned; `reach` says how far
 * lines and shadows stand out of it, in px.
 */
export function placeDrawings(
  figures: readonly Figure[],
  frame: Box,
  anchor: DrawingAnchor | undefined,
  surroundings: DrawingSurroundings,
  reach?: Sides,
): PlacedDrawing[] {
  const times = anchor?.overlapsText ? 1 : timesOfObstacle
  if (anchor && !surroundings.paint.layOut('drawings', times * layoutCosts.box)) return []
  // Nobody knows yet what a drawing beside the text will cover.
  const nodes = drawNodes(figures, anchor ? undefined : surroundings.ground, surroundings)
  const [first, ...over] = nodes
  if (first?.node.type === 'chart' && over.length) {
    return [{ ...drawOver(first, over, frame), ...roundSize(frameSize(first.box)), anchor }]
  }
  // Each other chart is a drawing by itself.
  const charts = nodes
    .filter(({ node }) => node.type === 'chart')
    .map(({ node, box }) => ({ node, ...roundSize(frameSize(box)), anchor }))
  const drawings = nodes.filter(({ node }) => node.type !== 'chart')
  if (!drawings.length) return charts
  const isStack = drawings.length > 1
  const room = anchor
    ? anchoredFrame(frame)
    : widened(turnedFrame(frame), frame, isStack ? reach : undefined)
  const [node, ...overlays] = isStack
    ? stack(drawings, room)
    : drawings.map(({ node, box }) =>
        moveInto(node, box, room, anchor ? {} : aroundLine(node, reach)),
      )
  const size = roundSize(room)
  return [{ node: node!, ...(overlays.length && { overlays }), ...size, anchor }, ...charts]
}

/** The nodes of those figures that the page's budget admits. `behind` is the colour that they lie on. */
function drawNodes(
  figures: readonly Figure[],
  behind: string | undefined,
  surroundings: DrawingSurroundings,
): DrawnNode[] {
  const { paint, theme, isInBox } = surroundings
  const all = isInBox ? figuresInBox(figures, surroundings) : figures
  const shown = all.filter(() => paint.layOut('shapes', layoutCosts.shape))
  return shown.flatMap(figure => {
    const admitted =
      figure.kind === 'shape'
        ? withGround(reduceFigure(figure, paint), behind)
        : admitChart(onPaper(figure, theme), paint)
    return admitted ? toNodes(admitted, surroundings) : []
  })
}

/** In texts, a chart that names no background has that of white paper. On slides it is transparent. */
function onPaper(figure: ChartFigure, theme: Theme): ChartFigure {
  const { chart, part } = figure
  const { backgroundColor } = chart.config
  if (findFill(childElement(part.space, 'c:spPr')) || backgroundColor !== transparent) return figure
  const paper = theme.colors.get('lt1') ?? '#ffffff'
  return { ...figure, chart: { ...chart, config: { ...chart.config, backgroundColor: paper } } }
}

/** Shapes that were drawn over a chart follow it in its line, without taking room there. */
function drawOver(
  { node, box }: DrawnNode,
  over: readonly DrawnNode[],
  frame: Frame,
): Pick<PlacedDrawing, 'node' | 'overlays'> {
  const width = toThousandths(Math.max(overlayWidth, box.width - over.length * overlayWidth))
  return {
    node: { ...node, attrs: { ...node.attrs, width: `${width}px` } },
    overlays: over.map((one, index) =>
      moveOver(one, frame, { start: width + index * overlayWidth, width: overlayWidth }),
    ),
  }
}

const roundSize = ({ width, height }: Size) => ({
  width: toThousandths(width),
  height: toThousandths(height),
})

/** Office programs anchor a drawing that was turned on its side by the frame that it then fills. */
function anchoredFrame(box: Box): Frame {
  return isLying(box.deg) ? sizedBox(box, { width: box.height, height: box.width }) : box
}

/** Widens the frame of a stack in a line by what shadows and lines need. A single drawing has paddings for that. */
function widened(room: Frame, frame: Box, reach: Sides | undefined): Frame {
  if (!reach) return room
  const left = Math.min(room.left, frame.left - reach.left)
  const top = Math.min(room.top, frame.top - reach.top)
  const right = Math.max(room.left + room.width, frame.left + frame.width + reach.right)
  const bottom = Math.max(room.top + room.height, frame.top + frame.height + reach.bottom)
  return { left, top, width: right - left, height: bottom - top }
}

const turnedFrame = (box: Box): Frame => sizedBox(box, frameSize(box))

/** px. Frames that were rounded to whole ones leave less than this beyond a drawing. */
const leastReach = 1

/**
 * What shadows and reflections take of the page above and below a drawing in a line, beyond the outline, which the engine
 * knows. At its sides they reach over its neighbours.
 */
function aroundLine(node: NodeJson, reach: Sides | undefined): DrawingJson {
  if (!reach) return {}
  const info = DrawingGeometryInfo.createFromShape({ ...configOf(node), schema: node.type })
  const own = info?.getStrokeWidth() ?? 0
  const [paddingTop, paddingBottom] = [reach.top - own, reach.bottom - own].map(toThousandths)
  return {
    ...(paddingTop! > leastReach && { paddingTop }),
    ...(paddingBottom! > leastReach && { paddingBottom }),
  }
}
