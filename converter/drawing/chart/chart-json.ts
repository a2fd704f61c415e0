/** The part of a chart's JSON that files are read into. Sizes of texts and lines are px. */
export interface ChartJson {
  /** The first row holds the categories, the first column the names of the series. */
  readonly data: (string | number | null)[][]
  readonly config: ChartConfigJson
  /** There are more categories than the file names: those between its dates. */
  readonly isSpread?: boolean
  /** How the chart stands on a page or slide. Sheets frame and fill charts by themselves. */
  readonly frame?: ChartGroundJson | undefined
}

export interface ChartBorderJson {
  readonly borderColor: string
  /** px */
  readonly borderWidth: number
}

export type ChartKind = 'bar' | 'line' | 'area' | 'pie' | 'scatter'

export interface ChartGroundJson extends Partial<ChartBorderJson> {
  readonly backgroundColor?: string
  /** instead of the plain colour that comes nearest */
  readonly backgroundGradient?: ChartGradientJson
}

export interface ChartConfigJson extends Partial<ChartBorderJson> {
  readonly chartType: ChartKind | 'hybrid'
  readonly barDir?: 'col' | 'bar'
  readonly grouping?: 'standard' | 'stacked'
  /** The values are percentages of what stands in their category. */
  readonly showsShares?: boolean
  /** The categories of lines or areas stand around a middle. */
  readonly isRound?: boolean
  /** between categories, in percent of a bar's width */
  readonly gapWidth?: number
  /** of neighbouring bars, in percent of their width */
  readonly overlap?: number
  /** of the bars on the second axis, where they differ */
  readonly gapWidth2?: number
  readonly overlap2?: number
  /** It is drawn as office programs do where they have other habits than the engine. */
  readonly isImported: true
  /** "#rrggbb" or "#rrggbbaa" */
  readonly backgroundColor?: string
  readonly backgroundGradient?: ChartGradientJson
  readonly title?: ChartTitleJson
  readonly legend: ChartGroundJson & {
    hidden?: boolean
    position?: string
    /** in the middle of its side, not at the top */
    isCentered?: boolean
    /** where the file has put it, in shares of the chart */
    place?: { left: number; top: number; width?: number }
    /** the places of its series, where they aren't listed one after the other */
    order?: number[]
    /** the places of the series or slices that it doesn't name */
    leftOut?: number[]
    textStyle?: ChartTextStyle
  }
  readonly textStyle?: ChartTextStyle
  readonly plotArea: ChartGroundJson & {
    xAxis?: ChartAxisJson
    /** at the other end of the values */
    xAxis2?: ChartAxisJson
    yAxis?: ChartAxisJson
    yAxis2?: ChartAxisJson
    series: ChartSeriesJson[]
    /** the margins around the plot area and its labels, in centimetres */
    layout?: {
      enabled: boolean
      top?: number
      right?: number
      bottom?: number
      left?: number
      /** The labels stand in the margins. */
      isInner?: boolean
    }
    blankAs?: 'gap' | 'span'
    spans?: ChartSpansJson[]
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
  label: {
    hidden?: boolean
    rotate?: number
    textStyle?: ChartTextStyle
    numbers?: NumberShapeJson
    /** of an axis of values, step by step, where they aren't written as numbers */
    texts?: string[]
  }
  scaling: { min?: number; max?: number; orientation?: 'minMax' | 'maxMin'; logBase?: number }
  majorGridLines: { hidden?: boolean; color?: string } & Partial<LineStyleJson>
  /** Without one there are no lines between the major ones. */
  minorLineColor?: string
  minorMarks?: boolean
  /** in how many parts minor marks and lines divide a step */
  minorSteps?: number
  tickNumber?: number
  /** between two labels, where the file gives it: of numbers their distance, else how many names */
  step?: number
  lineColor?: string
  tickMark?: 'in' | 'out'
  /** where it crosses the other axis: at an end, or at a value */
  crosses?: 'min' | 'max' | number
  /** The first and the last category stand at the very ends. */
  reachesEnds?: boolean
  /** the end of the other axis at which the labels stand, when it isn't where the axes cross */
  labelPlace?: 'low' | 'high'
  /** where it isn't that of the cells */
  numberFormat?: string
}

export interface ChartSeriesJson {
  type?: ChartKind
  axis2?: boolean
  /** on the others of its kind, in a chart where not all are */
  stacked?: boolean
  color?: string
  /** drawn instead of the colour, which is the nearest plain one */
  gradient?: ChartGradientJson
  opacity?: number
  /** of bars, areas, bubbles and slices */
  borderWidth?: number
  borderColor?: string
  smooth?: boolean
  /** of single bars and of the marks on lines; null for those in the colour of the series */
  pointColors?: (string | null)[]
  /** of single bars and slices */
  pointGradients?: (ChartGradientJson | null)[]
  /** of bubbles: shares of the usual diameter of the largest; null where a category has no point */
  pointSizes?: (number | null)[]
  holeSize?: number
  pieColors?: string[]
  pieBorderColor?: string
  /** degrees from the top to where the first slice begins, clockwise */
  firstAngle?: number
  /** The slices follow each other against the clock. */
  isBackwards?: boolean
  /** how far slices stand off, in percent of the radius */
  explosion?: number
  /** by category, when not all do */
  explodedSlices?: number[]
  marker?: {
    symbol: string
    size?: number
    /** inside, where it isn't that of the series */
    color?: string
    borderColor?: string
    /** px */
    borderWidth?: number
  }
  lineStyle?: LineStyleJson
  label: {
    hidden?: boolean
    position?: string
    showVal?: boolean
    showCat?: boolean
    showPercent?: boolean
    /** of slices, between what their labels show */
    separator?: string
    textStyle?: ChartTextStyle
    numbers?: NumberShapeJson
    /** by category, where they don't just show their value */
    texts?: LabelTextJson[]
  }
}

/**
 * What is written at a point: a text, none where that is empty, or a number in the format of the labels
 * where another one is drawn. Null stands for the value that is drawn; words may come before either.
 */
export type LabelTextJson = string | number | null | [before: string, value: number | null]

export interface LineStyleJson {
  type: 'solid' | 'dash' | 'dot'
  /** px */
  width: number
  cap?: 'round'
}

/** Lines, or boxes, that stand between two values each. */
export interface ChartSpansJson extends ChartGroundJson {
  /** The place is a number on the horizontal axis, of categories counted from 0. */
  readonly ranges: (readonly [place: number, from: number, to: number])[]
  readonly axis2?: boolean
  /** Short lines cross both ends. */
  readonly hasEnds?: boolean
  /** of boxes, in shares of the room of a category */
  readonly boxWidth?: number
  /** the place of the series that they belong to, in the middle of whose bars they stand */
  readonly series?: number
}

/** Colours that follow a line across a bar or slice. */
export interface ChartGradientJson {
  /** clockwise; 0 runs to the right */
  deg: number
  /** `at` is 0 at the line's start and 1 at its end */
  stops: { at: number; color: string }[]
}

/** How numbers are written. */
export interface NumberShapeJson {
  /** at least and at most */
  decimals: [least: number, most: number]
  /** Thousands stand apart. */
  isGrouped?: boolean
  /** 100 for percentages, 0.001 for thousands */
  factor?: number
  /** the texts before and after the digits; null shows nothing */
  positive: [string, string] | null
  /** where they aren't like the positive ones, with a minus */
  negative?: [string, string] | null
  zero?: [string, string] | null
}
