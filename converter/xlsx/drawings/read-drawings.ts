import type { DrawnImages, OfficePackage } from '../../container/office-package.ts'
import { readChart } from '../../drawing/chart/read-chart.ts'
import { type DrawingSource, findPart } from '../../drawing/drawing-source.ts'
import type { PictureSource, ShapeFigure } from '../../drawing/figure.ts'
import { isPicture } from '../../drawing/figure.ts'
import { localChild, localName } from '../../drawing/names.ts'
import { readFigures } from '../../drawing/read-figures.ts'
import { readLength } from '../../drawing/read-values.ts'
import type { Theme } from '../../drawing/theme.ts'
import { fillingPicture } from '../../pptx/objects/draw-picture.ts'
import { descendant, elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { FeatureJson } from '../sheet-json.ts'
import { readSeriesReferences } from './chart-references.ts'

/** A corner of a drawing: a cell, and px from its own corner. */
interface Anchor {
  readonly row: number
  readonly col: number
  readonly rowOffset: number
  readonly colOffset: number
}

type Position =
  | { readonly type: 0; top: number; left: number; width: number; height: number }
  | { readonly type: 1; readonly from: Anchor; readonly width: number; readonly height: number }
  | { readonly type: 2; readonly from: Anchor; readonly to: Anchor }

export interface SheetDrawing extends FeatureJson {
  readonly pos: Position
}

/** Pictures and charts of a sheet. */
export function readDrawings(
  file: OfficePackage,
  sheetPart: string,
  theme: Theme,
  images: DrawnImages,
): SheetDrawing[] {
  const drawings = [...file.relationshipsOf(sheetPart).values()].filter(
    ({ type, external }) => type === 'drawing' && !external,
  )
  return drawings
    .flatMap(({ target }) => {
      const root = file.readXml(target)
      const source = { package: file, relationships: file.relationshipsOf(target), images, theme }
      return root ? elements(root).flatMap(anchor => readAnchored(anchor, source, images)) : []
    })
    .map((drawing, index) => ({ id: `d${index + 1}`, ...drawing }))
}

function readAnchored(
  anchor: XmlElement,
  source: DrawingSource,
  images: DrawnImages,
): SheetDrawing[] {
  const pos = readPosition(anchor)
  if (!pos) return []
  for (const content of elements(anchor)) {
    const chart = readSheetChart(content, source)
    if (chart) return [{ type: 'chart', chartObj: chart, pos }]
    const [figure] = /^(?:pic|AlternateContent)$/.test(localName(content))
      ? readFigures(content, source, { depth: 0 })
      : []
    if (figure?.kind === 'shape' && isPicture(figure.fill)) {
      return [{ type: 'img', path: pictureName(figure, figure.fill, images), pos }]
    }
  }
  return []
}

function pictureName({ box }: ShapeFigure, picture: PictureSource, images: DrawnImages): string {
  return fillingPicture(picture, box, images)
}

function readPosition(anchor: XmlElement): Position | undefined {
  const from = readCorner(localChild(anchor, 'from'))
  const to = readCorner(localChild(anchor, 'to'))
  const extent = localChild(anchor, 'ext')?.attributes
  const size = { width: readLength(extent?.cx), height: readLength(extent?.cy) }
  switch (localName(anchor)) {
    case 'twoCellAnchor':
      return from && to && { type: 2, from, to }
    case 'oneCellAnchor':
      return from && { type: 1, from, ...size }
    case 'absoluteAnchor': {
      const place = localChild(anchor, 'pos')?.attributes
      return { type: 0, top: readLength(place?.y), left: readLength(place?.x), ...size }
    }
    default:
      return undefined
  }
}

function readCorner(corner: XmlElement | undefined): Anchor | undefined {
  if (!corner) return undefined
  const text = (name: string) => {
    const element = localChild(corner, name)
    return element && ownText(element)
  }
  return {
    row: Math.max(0, Math.min(Number(text('row')) || 0, 1_048_575)),
    col: Math.max(0, Math.min(Number(text('col')) || 0, 16_383)),
    rowOffset: readLength(text('rowOff')),
    colOffset: readLength(text('colOff')),
  }
}

/** A chart whose values stand in cells: it follows them. */
function readSheetChart(frame: XmlElement, source: DrawingSource): FeatureJson | undefined {
  if (localName(frame) !== 'graphicFrame') return undefined
  const chart = descendant(frame, 'a:graphic', 'a:graphicData', 'c:chart')
  const part = findPart(source, chart?.attributes['r:id'])
  const space = part ? source.package.readXml(part) : undefined
  const config = space && readChart(space, source)?.config
  if (!config) return undefined
  const references = readSeriesReferences(space)
  const series = config.plotArea.series.map((one, at) => ({ ...one, ...references[at] }))
  return { ...config, plotArea: { ...config.plotArea, series } }
}
