import type { CellValue } from '../chart-data.ts'
import { mostSeries } from '../chart-json.ts'
import { colorOr } from '../colors.ts'
import type { AxisConfig } from '../config/axis.ts'
import { paletteColor } from '../config/palette.ts'
import type { SeriesConfig } from '../config/series.ts'
import { BLANK_AS, DEFAULT } from '../config/vocabulary.ts'
import { type LinearGradient, toLinearGradient } from '../gradient.ts'
import type { ChartModel, FormatAxis } from '../model.ts'
import { writeNumber } from '../number-shape.ts'
import { ensureString, isEmpty, isNumber, isString } from '../values.ts'
import { cutName } from './cut-name.ts'
import type { ChartHabits } from './habits/chart-habits.ts'
import { hasMarker } from './marker.ts'
import { addNamePrefix } from './name-prefix.ts'
import { thinCategories } from './thin-categories.ts'

export interface PreparedSeries {
  readonly name: string
  readonly data: readonly unknown[]
}

/** Points without marks: there is no room to tell more apart, and each takes its time. */
const mostUnmarked = 10_000
/** Each takes twice as long as a point of a line, and covers a few of them. */
export const mostMarkers = 5000

/**
 * The data of a chart as they are drawn. Categories and series without content are left out; colours and settings go by
 * the place that a series had before. In converters, that is its `index`, and `position` its place among those that are
 * drawn; likewise for categories.
 */
export abstract class DrawnDataConverter {
  protected readonly model: ChartModel
  protected readonly habits: ChartHabits

  /** the source places of the categories and series that are drawn */
  protected categoryIndexes: readonly number[] = []
  protected seriesIndexes: readonly number[] = []
  protected categories: readonly unknown[] = []
  protected series: readonly PreparedSeries[] = []

  constructor(model: ChartModel, habits: ChartHabits) {
    this.model = model
    this.habits = habits
  }

  /** How many points are drawn at most, in all series together. */
  protected get mostPoints(): number {
    const hasMarkers = this.seriesIndexes.some(index => hasMarker(this.model.ensureSeries(index)))
    return hasMarkers ? mostMarkers : mostUnmarked
  }

  /**
   * Finds out which series and categories are drawn, and their values. The series come first: how many categories have
   * room goes by them (`mostPoints`, `thin`).
   */
  protected prepareData(): void {
    this.seriesIndexes = placesOfFalse(this.model.getEmptySeries()).slice(0, mostSeries)
    const labels = this.model.getSeriesCat()
    const series = this.model.calcSeriesData()
    this.categoryIndexes = this.thin(
      placesOfFalse(this.model.getEmptyCategory()),
      labels,
      this.seriesIndexes.map(index => series[index]!.data),
    )
    this.categories = this.prepareCategories(
      this.categoryIndexes.map(at => toShownName(labels[at] ?? null)),
    )
    this.series = this.seriesIndexes.map((index, position) => {
      const { name, data } = series[index]!
      const values = this.categoryIndexes.map(at => data[at] ?? null)
      return { name: addNamePrefix(cutName(name), position), data: this.prepareValues(values) }
    })
  }

  /** Leaves out categories that nobody would see. */
  protected thin(
    places: readonly number[],
    _labels: readonly CellValue[],
    series: readonly (readonly CellValue[])[],
  ): readonly number[] {
    return thinCategories(places, series, this.mostPoints)
  }

  protected prepareCategories(labels: readonly CellValue[]): unknown[] {
    return labels.map(label => (isEmpty(label) ? '' : label))
  }

  protected prepareValues(values: readonly CellValue[]): unknown[] {
    const isZero = this.model.ensurePlotArea().getBlankAs() === BLANK_AS.ZERO
    const missing = isZero && this.habits.fillsGaps ? 0 : null
    return values.map(value => (isNumber(value) ? value : missing))
  }

  protected format(value: unknown, axis: FormatAxis): string {
    return ensureString(this.model.dataFormatter ? this.model.dataFormatter(value, axis) : value)
  }

  /** A number of an axis, which may be in thousands. */
  protected writeStep(axis: AxisConfig, value: unknown, key: FormatAxis): string {
    const numbers = axis.ensureLabel().getNumbers()
    const inUnits = numbers?.factor ? writeNumber(value, numbers) : undefined
    return inUnits ?? this.format(value, key)
  }

  /** The colours of what is drawn, in its order. */
  protected getColors(): (string | LinearGradient)[] {
    return this.seriesIndexes.map(index => {
      return toLinearGradient(this.model.ensureSeries(index).getGradient()) ?? this.getColor(index)
    })
  }

  protected getColor(index: number): string {
    const { model } = this
    const color = paletteColor(model.getSeriesThemeColors(), index)
    return colorOr(color, model.getSeriesColor(index))
  }

  protected getBackground(): string {
    return colorOr(DEFAULT.BACKGROUND, this.model.ensureChart().getBackgroundColor())
  }

  /** The settings of the series that is drawn at this position. */
  protected getSeriesConfig(position: number): SeriesConfig {
    return this.model.ensureSeries(this.seriesIndexes[position]!)
  }
}

function toShownName(label: CellValue): CellValue {
  return isString(label) ? cutName(label) : label
}

function placesOfFalse(flags: readonly boolean[]): number[] {
  return flags.flatMap((flagged, at) => (flagged ? [] : [at]))
}
