import { sum } from 'es-toolkit'
import type { CellValue } from '../chart-data.ts'
import type { LinearGradient } from '../gradient.ts'
import { ensureString } from '../values.ts'
import { ChartOptionConverter } from './converter.ts'
import { getPointGradient } from './filling.ts'
import { joinSlices } from './join-slices.ts'
import type { LegendEntry } from './legend.ts'
import { addNamePrefix } from './name-prefix.ts'

/** Up to so many slices are drawn as they are. */
export const mostSlices = 1000
/** Of a pie with more. There is no room for the labels of narrower slices, and each is measured. */
const leastLabelledShare = 1 / 200

/** A category of a series, by its name with the prefix. */
export interface PieSlice {
  readonly name: string
  readonly value: number | null
}

export const sizesOf = (slices: readonly PieSlice[]): number[] =>
  slices.map(({ value }) => Number(value) || 0)

/** Makes a slice of each category. Where there are too many, some stand for several. */
export abstract class SliceOptionConverter extends ChartOptionConverter {
  /** the sizes of the slices by source place, where some stand for several */
  protected joined: ReadonlyMap<number, number> = new Map()
  /** the size of the smallest of those that may have a label */
  protected leastLabelled = 0

  protected override prepareData(): void {
    super.prepareData()
    this.series = this.series.slice(0, this.mostRings)
  }

  protected override thin(
    places: readonly number[],
    _labels: readonly CellValue[],
    series: readonly (readonly CellValue[])[],
  ): readonly number[] {
    if (places.length <= mostSlices || !series[0]) return places
    this.joined = joinSlices(places, series[0])
    this.leastLabelled = leastLabelledShare * sum([...this.joined.values()])
    return [...this.joined.keys()]
  }

  protected override prepareCategories(labels: readonly CellValue[]): string[] {
    return labels.map((label, position) => addNamePrefix(ensureString(label), position))
  }

  /** They stay as they are: `getSlices` makes slices of them. */
  protected override prepareValues(values: readonly CellValue[]): unknown[] {
    return [...values]
  }

  /** How many series are drawn: as rings around each other, with a pie inside or over them. */
  protected get mostRings(): number {
    return 1
  }

  /** The values of a series as slices, which have no sign. */
  protected getSlices(position: number): readonly PieSlice[] {
    const values = this.series[position]?.data ?? []
    return values.map((value, at) => ({
      name: ensureString(this.categories[at]),
      value:
        this.joined.get(this.categoryIndexes[at]!) ??
        (value === null ? null : Math.abs(Number(value))),
    }))
  }

  protected override getColors(): (string | LinearGradient)[] {
    const settings = this.model.ensurePieSeries()
    return this.categoryIndexes.map(index => {
      return getPointGradient(settings, index) ?? this.getColor(index)
    })
  }

  protected override getLegendEntries(): LegendEntry[] {
    return this.categories.map((name, at) => {
      const index = this.categoryIndexes[at]!
      return { name: ensureString(name), icon: 'rect', color: this.getColor(index), index }
    })
  }
}
