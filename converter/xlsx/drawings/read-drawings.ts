import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import type { ChartConfigJson } from '../../drawing/chart/chart-json.ts'
import type { Box, ChartFigure, Figure, ShapeFigure } from '../../drawing/figure.ts'
import { readPictureBehindChart } from '../../drawing/picture-behind-chart.ts'
import { readChartShapes, readFigures } from '../../drawing/read-figures.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { localChild, localName } from '../../xml/local-name.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { AnchoredSource, SheetDrawing, SheetDrawingSource } from './anchored-source.ts'
import { readControlPictures } from './control-pictures.ts'
import { drawShapes } from './draw-shapes.ts'
import { areaOf, boxAt, frameAsDrawn, ownBox, stretchArea } from './drawing-boxes.ts'
import { fillLinkedText } from './linked-text.ts'
import { readAnchors } from './lost-anchors.ts'
import { findNewerChart } from './newer-charts/find-newer-chart.ts'
import { isFolded, type Position, readPosition, widen } from './position.ts'
import { openSheetChart, readSheetChart } from './sheet-chart.ts'
import { SheetGrid } from './sheet-grid.ts'
import { SheetPaint } from './sheet-paint.ts'
import { ShownPlaces } from './shown-places.ts'
import { findSlicer, SheetSlicers } from './slicers.ts'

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
    const { type, target, external } = one
    if (external || !/^(?:vmlD|d)rawing$/.test(type)) return []
    const root = type === 'drawing' ? readAnchors(file, target, sheet) : file.readXml(target)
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
