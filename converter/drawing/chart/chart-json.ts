/** The part of a chart's JSON that files are read into. Sizes of texts and lines are px. */
export interface ChartJson {
  /** The first row holds the categories, the first column the names of the series. */
  readonly data: (string | number | null)[][]
  readonly config: ChartConfigJson
}

export type ChartKind = 'bar' | 'line' | 'area' | 'pie' | 'scatter'

export interface ChartConfigJson {
  readonly chartType: ChartKind | 'hybrid'
  readonly barDir?: 'col' | 'bar'
  readonly grouping?: 'standard' | 'stacked'
  /** between categories, in percent of a bar's width */
  readonly gapWidth?: number
  /** of neighbouring bars, in percent of their width */
  readonly overlap?: number
  /** The values are percentages of what stands in their category. */
  readonly showsShares?: boolean
  /** "#rrggbb" or "#rrggbbaa" */
  readonly backgroundColor: string
  readonly title?: ChartTitleJson
  readonly legend: { hidden?: boolean; position?: string; textStyle?: ChartTextStyle }
  readonly textStyle?: ChartTextStyle
  readonly plotArea: {
    xAxis?: ChartAxisJson
    yAxis?: ChartAxisJson
    yAxis2?: ChartAxisJson
    series: ChartSeriesJson[]
    /** the margins around the plot area and its labels, in centimetres */
    layout?: { enabled: boolean; top?: number; right?: number; bottom?: number; left?: number }
    blankAs?: 'gap' | 'span'
  }
}

export interface ChartTextStyle {
  fontFamily?: string
  fontSize?: number
  italic?: boolean
  bold?: boolean
  color?: string
}

export interface ChartTitleJson {
  text: string
  textStyle?: ChartTextStyle
}

export interface ChartAxisJson {
  title?: ChartTitleJson
  label: { hidden?: boolean; rotate?: number; textStyle?: ChartTextStyle }
  scaling: { min?: number; max?: number; orientation?: 'minMax' | 'maxMin'; logBase?: number }
  majorGridLines: { hidden?: boolean; color?: string }
  tickNumber?: number
  lineColor?: string
  tickMark?: 'in' | 'out'
  /** where it crosses the other axis: at an end, or at a value */
  crosses?: 'min' | 'max' | number
  /** the end of the other axis at which the labels stand, when it isn't where the axes cross */
  labelPlace?: 'low' | 'high'
  /** where it isn't that of the cells */
  numberFormat?: string
}

export interface ChartSeriesJson {
  type?: ChartKind
  color?: string
  axis2?: boolean
  smooth?: boolean
  opacity?: number
  holeSize?: number
  pieColors?: string[]
  pieBorderColor?: string
  /** of single bars; null for those in the colour of the series */
  pointColors?: (string | null)[]
  /** of bubbles: shares of the usual diameter of the largest; null where a category has no point */
  pointSizes?: (number | null)[]
  marker?: { symbol: string; size?: number }
  lineStyle?: { type: 'solid' | 'dash' | 'dot'; width: number }
  label: {
    hidden?: boolean
    position?: string
    showVal?: boolean
    showCat?: boolean
    showPercent?: boolean
    textStyle?: ChartTextStyle
  }
}
