import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import type { Affordable } from '../../drawing/affordable-figure.ts'
import type { ChartConfigJson } from '../../drawing/chart/chart-json.ts'
import type { DrawingSource } from '../../drawing/drawing-source.ts'
import {
  type Box,
  type ChartFigure,
  type Figure,
  isPicture,
  type ShapeFigure,
} from '../../drawing/figure.ts'
import { drawFigures } from '../../drawing/picture/draw-figures.ts'
import { fillingPicture } from '../../drawing/picture/draw-picture.ts'
import { readPictureBehindChart } from '../../drawing/picture-behind-chart.ts'
import { readChartShapes, readFigures } from '../../drawing/read-figures.ts'
import { readFlag } from '../../drawing/read-values.ts'
import type { Theme } from '../../drawing/theme.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { localChild, localName } from '../../xml/local-name.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { FeatureJson } from '../sheet-json.ts'
import type { NumberFormatCodes } from '../styles/number-format-codes.ts'
import { readControlPictures } from './control-pictures.ts'
import { areaOf, boxAt, frameAsDrawn, ownBox, stretchArea } from './drawing-boxes.ts'
import type { ChartCells } from './fill-caches.ts'
import { fillLinkedText, type LinkedCells } from './linked-text.ts'
import { findNewerChart } from './newer-charts/find-newer-chart.ts'
import { isFolded, type Position, readPosition, widen } from './position.ts'
import { openSheetChart, readSheetChart } from './sheet-chart.ts'
import { SheetGrid } from './sheet-grid.ts'
import { SheetPaint } from './sheet-paint.ts'
import { ShownPlaces } from './shown-places.ts'
import { findSlicer, SheetSlicers } from './slicers.ts'

export interface SheetDrawing extends FeatureJson {
  readonly pos: Position
  readonly chartObj?: Affordable<ChartConfigJson>
}

/** What the drawings of a workbook's sheets share. */
export interface SheetDrawingSource extends ChartCells {
  readonly file: OfficePackage
  readonly images: DrawnImages
  readonly theme: Theme
  readonly numberFormats: NumberFormatCodes
}

interface AnchoredSource extends DrawingSource, LinkedCells {
  readonly grid: SheetGrid
  readonly places: ShownPlaces
  readonly paint: SheetPaint
  readonly slicers: SheetSlicers
  readonly images: DrawnImages
  readonly numberFormats: NumberFormatCodes
}

/** The pictures, charts and shapes of a sheet, of which `sheet` has the cells. */
export function readDrawings(
  sheetPart: string,
  sheet: SheetSnapshot,
  shared: SheetDrawingSource,
): SheetDrawing[] {
  const { file } = shared
  const grid = new SheetGrid(sheet)
  const paint = new SheetPaint(sheetPart, sheet)
  const slicers = new SheetSlicers({ ...shared, package: file, sheetPart })
  const parts = [...file.relationshipsOf(sheetPart).values()].flatMap(one => {
    const isDrawing = !one.external && /^(?:vmlD|d)rawing$/.test(one.type)
    const root = isDrawing ? file.readXml(one.target) : undefined
    return root ? [{ ...one, root }] : []
  })
  const pictures = parts.flatMap(({ root }) => elements(root).filter(holdsPicture))
  const places = new ShownPlaces(
    grid,
    pictures.flatMap(anchor => readPosition(anchor) ?? []),
  )
  return parts
    .flatMap(({ type, target, root }): SheetDrawing[] => {
      const source = {
        ...shared,
        ownCells: sheet.cells ?? {},
        grid,
        places,
        paint,
        slicers,
        package: file,
        relationships: file.relationshipsOf(target),
      }
      return type === 'drawing'
        ? elements(root).flatMap(anchor => readAnchored(anchor, source))
        : readControlPictures(root, source).map(({ pos, ...control }) => ({
            ...control,
            pos: places.place(pos),
          }))
    })
    .map((drawing, index) => ({ id: `d${index + 1}`, ...drawing }))
}

const holdsPicture = (anchor: XmlElement): boolean =>
  elements(anchor).some(content => localName(content) === 'pic')

const holdsLine = (anchor: XmlElement): boolean =>
  elements(anchor).some(content => {
    const geometry = childElement(localChild(content, 'spPr'), 'a:prstGeom')
    return /^line$|Connector\d$/.test(geometry?.attributes.prst ?? '')
  })

function readAnchored(anchor: XmlElement, source: AnchoredSource): SheetDrawing[] {
  const stored = readPosition(anchor)
  if (!stored) return []
  const { places } = source
  const pos = holdsLine(anchor) ? places.placeLines(stored) : places.place(stored)
  for (const content of elements(anchor)) {
    const newer = findNewerChart(content)
    const part = openSheetChart(newer ?? content, source)
    const chart = part && readSheetChart(part, source)
    if (chart) {
      const box = boxAt(pos, source.grid)
      const draw = (figures: readonly Figure[]) => drawShapes(figures, box, pos, source) ?? []
      const drawing = drawChart(chart, box, pos, source)
      if (drawing.length === 0) return []
      // From back to front.
      return [
        draw(readPictureBehindChart(part, box)),
        drawing,
        draw(readChartShapes(part, box, 0)),
      ].flat()
    }
    // Else it would be replaced by words about the program that can show it.
    if (newer) return []
    const drawings = readSheetFigures(content, pos, source)
    if (drawings.length) return drawings
  }
  return []
}

/** What one anchor holds: its shapes as one picture, and the charts among them. */
function readSheetFigures(
  content: XmlElement,
  pos: Position,
  source: AnchoredSource,
): SheetDrawing[] {
  // The first element of each drawing has its name, and says whether it is hidden.
  const name = localChild(elements(content)[0], 'cNvPr')
  if (readFlag(name?.attributes.hidden)) return []
  const shown = boxAt(pos, source.grid)
  const slicer = findSlicer(content)
  if (slicer) {
    const shapes = source.slicers.makeShapes(slicer, shown)
    const figures = shapes.flatMap(shape => readFigures(shape, source, { depth: 0 }))
    const drawing = drawShapes(figures, shown, pos, source)
    return drawing ? [drawing] : []
  }
  // Type 1: it begins at a cell, but has a size of its own.
  const frame = pos.type === 1 ? frameAsDrawn(content, shown) : shown
  const box = isFolded(pos, source.grid) ? undefined : ownBox(content, frame)
  const all = readFigures(fillLinkedText(content, source), source, {
    depth: 0,
    ...(box && { box }),
  })
  return splitAtCharts(all).flatMap(part => {
    if (Array.isArray(part)) return drawShapes(part, box && frame, pos, source) ?? []
    const area = stretchArea(areaOf(part.box), frame, shown)
    const place = widen(pos, { frame: areaOf(shown), area }, source.grid)
    const chart = readSheetChart(part.part, source)
    return chart ? drawChart(chart, part.box, place, source) : []
  })
}

function drawChart(
  chart: ChartConfigJson,
  box: Box,
  pos: Position,
  { paint }: AnchoredSource,
): SheetDrawing[] {
  const chartObj = paint.admit(chart, box, pos)
  return chartObj ? [{ type: 'chart', chartObj, pos }] : []
}

/** Shapes become one picture, except where a chart lies between them. */
function splitAtCharts(figures: readonly Figure[]): (ShapeFigure[] | ChartFigure)[] {
  const parts: (ShapeFigure[] | ChartFigure)[] = []
  for (const figure of figures) {
    const last = parts.at(-1)
    if (figure.kind === 'chart') parts.push(figure)
    else if (Array.isArray(last)) last.push(figure)
    else parts.push([figure])
  }
  return parts
}

/**
 * Makes one picture of the shapes. `frame` is the box that they were laid out for, which is stretched to the cells at
 * `pos`. Without it the picture fills these cells.
 */
function drawShapes(
  all: readonly Figure[],
  frame: Box | undefined,
  pos: Position,
  source: AnchoredSource,
): SheetDrawing | undefined {
  if (!source.paint.addDrawing(pos)) return undefined
  const figures = all
    .filter(figure => figure.kind === 'shape')
    .map(figure => source.paint.reduce(figure, pos))
    .filter(({ outline, text }) => text || outline.definition?.pathList?.length !== 0)
  const [only] = figures
  if (!only) return undefined
  if (figures.length === 1 && isPicture(only.fill) && isPlain(only)) {
    const fill = only.fill.darkens ? { ...only.fill, opacity: markerOpacity } : only.fill
    return { type: 'img', path: fillingPicture(fill, only.box, source.images), pos }
  }
  const shown = boxAt(pos, source.grid)
  const stretchesTexts = frame !== undefined && frame.width > shown.width
  const picture = drawFigures(figures, { ...source, stretchesTexts, drawsShadows: true })
  if (!picture) return undefined
  const area = frame && stretchArea(picture.area, frame, shown)
  const place = area ? widen(pos, { frame: areaOf(shown), area }, source.grid) : pos
  return { type: 'img', path: picture.name, pos: place }
}

/** Of strokes that darken what they cover: cells are painted apart, so they have to shine through instead. */
const markerOpacity = 0.5

const isPlain = ({ box, line, outline, shadow, softEdge }: ShapeFigure): boolean =>
  outline.type === 'rect' && !(box.deg || box.flipH || box.flipV || line || shadow || softEdge)
