import type { XAXisComponentOption, YAXisComponentOption } from 'echarts'
import type {
  BarSeriesOption,
  CustomSeriesOption,
  LineSeriesOption,
  PieSeriesOption,
  RadarSeriesOption,
  ScatterSeriesOption,
} from 'echarts/charts'
import type {
  GridComponentOption,
  LegendComponentOption,
  RadarComponentOption,
  TitleComponentOption,
  TooltipComponentOption,
} from 'echarts/components'
import type { LinearGradient, RadialGradient } from '../gradient.ts'
import type { TextOptions } from './text-options.ts'

/** The library's lists may be written to; ours aren't. */
type Unchanging<T> = T extends (infer Item)[] ? readonly Item[] : T

type KeysOf<Kinds> = Kinds extends unknown ? keyof Kinds : never
type ValueOf<Kinds, Key> = Kinds extends unknown
  ? Key extends keyof Kinds
    ? Kinds[Key]
    : never
  : never

/** All that any of several kinds knows: which kind it becomes is decided step by step. */
type AnyOf<Kinds> = { readonly [Key in KeysOf<Kinds>]?: Unchanging<ValueOf<Kinds, Key>> }

type AnySeries = AnyOf<
  | BarSeriesOption
  | CustomSeriesOption
  | LineSeriesOption
  | PieSeriesOption
  | RadarSeriesOption
  | ScatterSeriesOption
>

type AnyAxis = AnyOf<XAXisComponentOption | YAXisComponentOption>

export type ItemStyle = NonNullable<BarSeriesOption['itemStyle']>
type LibraryLabel = NonNullable<LineSeriesOption['label']>
export type LabelPlace = LibraryLabel['position'] & string

/** What the library tells of the value that it asks a text for. */
export interface ShownValue {
  readonly name: string
  readonly seriesName?: string
  readonly value: unknown
  readonly color?: unknown
  readonly dataIndex: number
  /** of a line in a radar chart: the place of the category */
  readonly dimensionIndex?: number
  /** of a pie's slice */
  readonly percent?: number
}

export interface LabelOptions extends Omit<LibraryLabel, 'formatter' | 'position'> {
  /** "outside": of bars, beyond the end of each, whichever way it points */
  readonly position?: LibraryLabel['position'] | 'outside'
  readonly formatter?: (shown: ShownValue) => string
}

/** Labels that write their texts themselves. */
export interface WrittenLabels extends LabelOptions {
  readonly formatter: (shown: ShownValue) => string
}

/** A series, with hints of our own for `drawCurves` and `arrangeSeries`, which go through all of them at the end. */
export interface SeriesOptions extends Omit<AnySeries, 'data' | 'label'> {
  readonly data?: readonly unknown[]
  readonly label?: LabelOptions
  /** Its places may lie between two categories, so it needs an axis of numbers (`curves.ts`). */
  readonly isFree?: boolean
  /** Of spans alone: the position of the series in the middle of whose bars they stand, -1 for none. */
  readonly standsOn?: number
}

/** An axis that stands apart from the edge where the chart library draws it, by values of the other one. */
export interface Crossing {
  readonly value: number
  readonly edge: number
  /** The labels stay at the edge. */
  readonly keepsLabels: boolean
}

/** The names or numbers of an axis: of all that the library can be told about them, what charts here have to say. */
export interface AxisLabels extends Partial<Omit<TextOptions, 'color'>> {
  readonly color?: string | ((value?: string | number) => string)
  readonly show?: boolean
  /** degrees, against the clock */
  readonly rotate?: number
  /** px from the axis */
  readonly margin?: number
  /** px at which longer names are cut */
  readonly width?: number | undefined
  readonly overflow?: 'truncate'
  /** how many names are left out after each; a function tells of each place whether its name is written */
  readonly interval?: number | ((place: number, name: string) => boolean)
  /** the places of the only names that are written */
  readonly customValues?: number[] | undefined
  /** Names that would overlap others are left out. */
  readonly hideOverlap?: boolean
  /** Where the first two names overlap, the second one is left out, not the first. */
  readonly showMinLabel?: boolean
  readonly formatter?: (shown: unknown) => string
}

export interface AxisOptions extends Omit<AnyAxis, 'data' | 'min' | 'max' | 'axisLabel'> {
  readonly axisLabel?: AxisLabels
  readonly data?: readonly unknown[]
  readonly min?: number | null
  readonly max?: number | null
  /** It has to be moved there once the chart is drawn. */
  readonly crossing?: Crossing
}

/** What the chart library is given to draw a whole chart. */
export type ChartOptions = {
  readonly title?: TitleComponentOption
  readonly legend?: LegendComponentOption
  readonly series: readonly SeriesOptions[]
  readonly grid?: GridComponentOption | readonly GridComponentOption[]
  readonly xAxis?: AxisOptions | readonly AxisOptions[]
  readonly yAxis?: AxisOptions | readonly AxisOptions[]
  readonly radar?: RadarComponentOption | readonly RadarComponentOption[]
  readonly color?: (string | LinearGradient)[]
  readonly backgroundColor?: string | LinearGradient | RadialGradient
  readonly textStyle?: TextOptions
  readonly tooltip?: TooltipComponentOption
  readonly animation?: boolean
}
