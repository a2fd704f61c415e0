import type {
  ChartConfigJson,
  ChartGroundJson,
  ChartSeriesJson,
} from '#office/drawing/chart/chart-json.ts'

/** What the engine reads. */
export type * from '#office/drawing/chart/chart-json.ts'

/** What a file's chart is read into. */
export interface ChartJson {
  /** The first row holds the categories, the first column the names of the series. */
  readonly data: (string | number | null)[][]
  readonly config: ChartConfigJson
  /** The column of each point, where there are more categories than the file names: those between its dates. */
  readonly columns?: readonly (number | null)[]
  /** How the chart stands on a page or slide. Sheets frame and fill charts by themselves. */
  readonly frame?: ChartGroundJson | undefined
}

/** How a series is drawn. */
export type SeriesLook = Partial<Omit<ChartSeriesJson, 'type' | 'label'>>
