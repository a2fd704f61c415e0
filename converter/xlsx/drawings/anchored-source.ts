/*
 * Holds types alone: the shape of a drawing as a sheet's snapshot stores it, and two bundles of
 * read-only inputs, one for a whole workbook and one for a single sheet, which both carry images
 * and number formats.
 */
import type { FeatureJson } from '#sheet/model/workbook/snapshot.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import type { Affordable } from '../../drawing/affordable-figure.ts'
import type { ChartConfigJson } from '../../drawing/chart/chart-json.ts'
import type { DrawingSource } from '../../drawing/drawing-source.ts'
import type { Theme } from '../../drawing/theme.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import type { NumberFormatCodes } from '../styles/number-format-codes.ts'
import type { ChartCells } from './chart-cells.ts'
import type { LinkedCells } from './linked-text.ts'
import type { Position } from './position.ts'
import type { SheetGrid } from './sheet-grid.ts'
import type { SheetPaint } from './sheet-paint.ts'
import type { ShownPlaces } from './shown-places.ts'
import type { SheetSlicers } from './slicers.ts'

export interface SheetDrawing extends FeatureJson {
  /**
   * `addDrawings` tests for `to` first, then `from`, and otherwise takes `left` and `top` in px.
   * From column 2 with a width of 100 px, it asks for 2 + 2 + 2 = 6 columns.
   */
  readonly pos: Position
  /**
   * Absent on pictures in cells, which have a `path` instead.
   */
  readonly chartObj?: Affordable<ChartConfigJson>
}

/** What the drawings of a workbook's sheets share. */
export interface SheetDrawingSource extends ChartCells {
  readonly file: OfficePackage
  readonly images: DrawnImages
  readonly theme: Theme
  readonly numberFormats: NumberFormatCodes
}

/** What the drawings of one sheet share. */
export interface AnchoredSource extends DrawingSource, LinkedCells {
  readonly grid: SheetGrid
  readonly places: ShownPlaces
  readonly paint: SheetPaint
  readonly slicers: SheetSlicers
  readonly images: DrawnImages
  readonly numberFormats: NumberFormatCodes
}
