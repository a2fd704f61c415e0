import type {
  ChartConfigJson,
  ChartGroundJson,
  ChartSeriesJson,
} from '#office/drawing/chart/chart-json.ts'

/** The stored form of charts, which the engine reads. */
export type * from '#office/drawing/chart/chart-json.ts'

/** What a file's chart is read into. */
export interface ChartJson {
  /** The first row holds the categories, the first column the names of the series. */
  readonly data: (string | number | null)[][]
  readonly config: ChartConfigJson
  /**
   * Only for points that stand as far apart as their dates, so that days between them have columns, too: the column of
   * `data` for each category of the file, from 0 and without the names of the series; null for one that isn't shown.
   */
  readonly columns?: readonly (number | null)[]
  /** How the chart stands on a page or slide. Sheets frame and fill charts by themselves. */
  readonly frame?: ChartGroundJson | undefined
}

/** How a series is drawn. */
export type SeriesLook = Partial<Omit<ChartSeriesJson, 'type' | 'label'>>
