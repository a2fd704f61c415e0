import type { DrawingParts } from '../drawing/drawing-parts.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { ChartCells } from './chart-cells.ts'

/** What the series of a chart are written with. */
export interface SeriesSource {
  readonly styles: OdfStyles
  readonly parts: DrawingParts
  readonly cells: ChartCells
  /** the range that names the categories */
  readonly categories: string | undefined
  /** The cells that tell how far across points stand, for series that have none of their own. */
  readonly sharedDomain: string | undefined
  /** the number format of their axis */
  readonly categoryFormat: string | undefined
  /** How the lines run of series that say nothing of it. */
  readonly interpolation: string | undefined
}
