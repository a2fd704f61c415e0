import type { DataTable } from './chart-data.ts'
import type {
  BarDirection,
  BlankAs,
  ChartType,
  Grouping,
  LabelPosition,
  LegendPosition,
  LineDash,
  MarkerSymbol,
  Orientation,
} from './config/vocabulary.ts'
import type { ChartGradient } from './gradient.ts'
import type { NumberShape } from './number-shape.ts'

export type { ChartGradient, LabelPosition, LegendPosition, MarkerSymbol, NumberShape }

/*
 * What a chart's configuration is stored as, for those who write it and for the items in `config/`, which read it.
 * Writers give all that isn't optional; readers count on none of it. Sizes of texts and lines are px.
 */

/** Office programs draw no more, and the chart library takes a millisecond for each. */
export const mostSeries = 255

/** Values in all series: far more than a picture can tell apart. */
export const mostValues = 500_000

export interface ChartBorderJson {
  readonly borderColor: string
  readonly borderWidth: number
}

export interface ChartGroundJson extends Partial<ChartBorderJson> {
  readonly backgroundColor?: string
  /** instead of the plain colour that comes nearest */
  readonly backgroundGradient?: ChartGradient
}

export interface ChartConfigJson extends ChartGroundJson {
  readonly chartType: ChartType
  readonly barDir?: BarDirection
  readonly grouping?: Grouping
  /** Lines or areas make a radar chart, with the categories around its middle. */
  readonly isRound?: boolean
  /** between categories, in percent of a bar's width */
  readonly gapWidth?: number
  /** of neighbouring bars, in percent of their width */
  readonly overlap?: number
  /** of the bars on the second axis, where they differ */
  readonly gapWidth2?: number
  readonly overlap2?: number
  /** It comes from an office file, and is drawn as office programs do where they have other habits. */
  readonly isImported?: boolean
  readonly title?: ChartTitleJson
  readonly subtitle?: ChartTitleJson
  readonly legend: ChartLegendJson
  readonly textStyle?: ChartTextStyle
  readonly plotArea: ChartPlotAreaJson

  // Only charts in sheets know these.

  /** the cells that it shows */
  readonly displayRange?: string
  /** the cell that has its title */
  readonly titleCell?: string
  /** what is shown instead of cells, by a chart whose series no display range can name */
  readonly ownData?: DataTable
  /** the column of `ownData` for each cell of a series, where others lie between: those of days without a cell */
  readonly ownColumns?: readonly (number | null)[]
  /** Each value counts as its percentage of what all series have in its category. */
  readonly showsShares?: boolean
  /** Also what stands in hidden rows and columns. */
  readonly showsHidden?: boolean
  /** The series are in the reverse order of the file, as horizontal bars are drawn from the bottom up. */
  readonly isTurned?: boolean
}

/** What a single series can be drawn as. */
export type ChartKind = Exclude<ChartType, 'hybrid'>

export interface ChartLegendJson extends ChartGroundJson {
  hidden?: boolean
  position?: LegendPosition
  /** in the middle of its side, not at the top */
  isCentered?: boolean
  /** its own place, in shares of the chart */
  place?: ChartPlaceJson
  /** It lies over the plot area, which leaves it no room. */
  isOver?: boolean
  /** the places of its series, where they aren't listed one after the other */
  order?: number[]
  /** It names the bars of a single series, which have colours of their own. */
  listsBars?: boolean
  /** the places of the series or slices that it doesn't name */
  leftOut?: number[]
  textStyle?: ChartTextStyle
}

export interface ChartPlaceJson {
  left: number
  top: number
  width?: number
  height?: number
}

/** The values of a chart, written below its plot area in columns under their categories. */
export interface ChartValueTableJson {
  /** The colours of the series stand beside their names. */
  hasKeys?: boolean
  hasRowLines?: boolean
  hasColumnLines?: boolean
  /** a line around it */
  hasOutline?: boolean
  lineColor?: string
  /** the places of the series that it lists, in its own order; all where it names none */
  series?: number[]
  textStyle?: ChartTextStyle
}

/** The place of a plot area, in shares of the chart. */
export interface ChartPlotPlaceJson extends ChartPlaceJson {
  width: number
  height: number
  /** The labels and titles of its axes stand beside it, not inside. */
  isInner?: boolean
}

export interface ChartPlotAreaJson extends ChartGroundJson {
  xAxis?: ChartAxisJson
  /** at the other end of the values */
  xAxis2?: ChartAxisJson
  yAxis?: ChartAxisJson
  yAxis2?: ChartAxisJson
  series: ChartSeriesJson[]
  layout?: ChartLayoutJson
  /** the one that a file gives it; a layout counts before it */
  place?: ChartPlotPlaceJson
  valueTable?: ChartValueTableJson
  blankAs?: BlankAs
  spans?: ChartSpansJson[]
  /** The first row holds the categories, or where columns are series, their names. */
  useRowHeader?: boolean
  /** The first column holds the names of the series, or where columns are series, the categories. */
  useColumnHeader?: boolean
  /** The other way round: columns are series. */
  switchRowColumn?: boolean
}

/** The margins around the plot area and its labels, in centimetres. */
export interface ChartLayoutJson {
  enabled: boolean
  top?: number
  right?: number
  bottom?: number
  left?: number
  /** The labels stand in the margins. */
  isInner?: boolean
}

export interface ChartTextStyle {
  fontFamily?: string
  fontSize?: number
  italic?: boolean
  bold?: boolean
  underline?: boolean
  color?: string
}

export interface ChartTitleJson extends ChartGroundJson {
  hidden?: boolean
  text: string
  textStyle?: ChartTextStyle
  /** It isn't turned with its axis. */
  isLevel?: boolean
  /** where a title begins that the file has moved, in shares of the chart's height: the chart's own, or a level one */
  top?: number
  /** where a title above or below the plot area begins that the file has moved, in shares of the chart's width */
  left?: number
}

export interface ChartAxisJson {
  title?: ChartTitleJson
  label: ChartLabelJson
  scaling: ChartScalingJson
  majorGridLines: ChartGridLinesJson
  /** Numbers on a horizontal axis are names like any other. */
  treatAsText?: boolean
  /** It has a scale of numbers, though the axis that it faces has names. */
  facesNames?: boolean
  /** Without one there are no lines between the major ones. */
  minorLineColor?: string
  minorMarks?: boolean
  /** in how many parts minor marks and lines divide a step */
  minorSteps?: number
  /** about how many steps it has */
  tickNumber?: number
  /** between two labels, where the file gives it: of numbers their distance, else how many names */
  step?: number
  /** the places of the categories whose names are written, where these aren't at equal distances */
  named?: number[]
  lineColor?: string
  tickMark?: 'in' | 'out'
  /** where it crosses the other axis: at an end, or at a value */
  crosses?: 'min' | 'max' | number
  /** The first and the last category stand at the very ends. */
  reachesEnds?: boolean
  /** the end of the other axis at which the labels stand, when it isn't where the axes cross */
  labelPlace?: 'low' | 'high'
  /** in sheets, where it isn't that of the cells */
  numberFormat?: string
}

export interface ChartScalingJson {
  min?: number
  max?: number
  /** the ends that were worked out from the values, and change with them */
  openEnds?: readonly ('min' | 'max')[]
  orientation?: Orientation
  logBase?: number
}

export interface ChartGridLinesJson extends Partial<LineStyleJson> {
  hidden?: boolean
  color?: string
}

export interface LineStyleJson {
  type: LineDash
  width: number
  cap?: 'round'
}

/** What a line looks like on its way to a point. */
export interface LinePieceJson extends LineStyleJson {
  readonly color?: string
}

export interface ChartLabelJson extends ChartGroundJson {
  hidden?: boolean
  position?: LabelPosition
  /** degrees, against the clock */
  rotate?: number
  showVal?: boolean
  showCat?: boolean
  showPercent?: boolean
  /** of slices, between what their labels show */
  separator?: string
  textStyle?: ChartTextStyle
  numbers?: NumberShape
  /** By category, where they don't just show their value. */
  texts?: LabelTextJson[]
  /** By category, where single labels look otherwise than the others. */
  ownStyles?: (OwnLabelJson | null)[]
}

export type OwnLabelJson = ChartTextStyle & ChartGroundJson

/**
 * What is written at a point: a text, none where that is empty, or a number in the format of the labels
 * where another one is drawn. Null stands for the value that is drawn; words may come before either.
 */
export type LabelTextJson = string | number | null | [before: string, value: number | null]

export interface ChartSeriesJson {
  type?: ChartKind
  axis2?: boolean
  /** It stands on the others of its type, in a chart where not all series do. */
  stacked?: boolean
  color?: string
  /** drawn instead of the colour, which is the nearest plain one */
  gradient?: ChartGradient
  opacity?: number
  /** of bars, areas, bubbles and slices */
  borderWidth?: number
  borderColor?: string
  smooth?: boolean
  /** Its line goes on where it lacks a value. */
  joinsGaps?: boolean
  /** of single bars and of the marks on lines; null for those in the colour of the series */
  pointColors?: (string | null)[]
  /** of bars below zero that have no colour of their own */
  negativeColor?: string
  /** of single points on a line that are marked in another way; null for the others */
  pointMarkers?: (ChartMarkerJson | null)[]
  /** of single bars and slices */
  pointGradients?: (ChartGradient | null)[]
  /** of bubbles: shares of the usual diameter of the largest; null where a category has no point */
  pointSizes?: (number | null)[]
  /** the diameter of the hole of a ring, in percent of the ring's */
  holeSize?: number
  pieColors?: string[]
  pieBorderColor?: string
  /** of slices, by category; null for those with the border of all */
  sliceBorders?: (ChartBorderJson | null)[]
  /** degrees from the top to where the first slice begins, clockwise */
  firstAngle?: number
  /** The slices follow each other against the clock. */
  isBackwards?: boolean
  /** how far slices stand off, in percent of the radius */
  explosion?: number
  /** by category, when not all do */
  explodedSlices?: number[]
  marker?: ChartMarkerJson
  lineStyle?: LineStyleJson
  /** by category, null where the line is as everywhere */
  linePieces?: (LinePieceJson | null)[]
  /** drawn instead of its values; a place counts categories from 0, and may lie between or beyond them */
  curve?: (readonly [place: number, value: number])[]
  label: ChartLabelJson
  /** how the table of values writes them */
  tableNumbers?: NumberShape
  /** by category: what it shows where the chart draws shares */
  tableValues?: (number | null)[]

  // In sheets: the cells of its name, its categories and its values.
  tx?: string
  cat?: string
  val?: string
}

export interface ChartMarkerJson {
  symbol: MarkerSymbol
  size?: number
  /** inside, where it isn't that of the series */
  color?: string
  borderColor?: string
  borderWidth?: number
}

/** Lines or boxes that each stand between two values: error bars, high-low lines, up and down bars, series lines. */
export interface ChartSpansJson extends ChartGroundJson {
  /** The place is a number on the horizontal axis, of categories counted from 0. */
  readonly ranges: (readonly [place: number, from: number, to: number])[]
  readonly axis2?: boolean
  readonly type?: LineDash
  /** In scatter charts: places are numbers on the vertical axis, and the lines are horizontal. */
  readonly isAcross?: boolean
  /** Their places among the categories may lie between two of them. */
  readonly isFree?: boolean
  /** Short lines cross both ends. */
  readonly hasEnds?: boolean
  /** of boxes, in shares of the room of a category */
  readonly boxWidth?: number
  /** Series lines: each leads from one bar of that width to the next one, from the first value to the second. */
  readonly isBridge?: boolean
  /** the place of the series that they belong to, in the middle of whose bars they stand */
  readonly series?: number
}
