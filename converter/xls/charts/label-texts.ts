import { type ChartRecord, ChartRecordType, findAll, findFirst } from './chart-records.ts'
import { labelFlag, type PointLabel } from './labels.ts'
import { readStoredText } from './series.ts'
import { openAtFlags, textFlag, textTarget } from './text-records.ts'

/** Labels that are stored as texts of the chart: those of a whole series as well as those of single points. */
export class LabelTexts {
  /** by the series that they belong to: a chart may have thousands */
  readonly #texts = new Map<number, { readonly text: ChartRecord; readonly point: number }[]>()

  /** `records` are those of the chart. */
  constructor(records: readonly ChartRecord[]) {
    for (const text of findAll(records, ChartRecordType.text)) {
      const target = findFirst(text.children, ChartRecordType.textTarget)?.open()
      // Each `u16` reads on: the kind of the target comes first, then its series and its point.
      if (target?.u16() !== textTarget.series) continue
      const series = target.u16()
      const texts = this.#texts.get(series) ?? []
      texts.push({ text, point: target.u16() })
      this.#texts.set(series, texts)
    }
  }

  listOf(series: number): PointLabel[] {
    const texts = this.#texts.get(series) ?? []
    return texts.map(({ text, point }) => {
      const shown = openAtFlags(text).u16()
      if (shown & textFlag.deleted) return { point, flags: 0, isDeleted: true }
      return {
        point,
        flags: toLabelFlags(shown),
        words: shown & textFlag.automatic ? undefined : readStoredText(text.children),
      }
    })
  }
}

/** Texts and labels have different bits for the same parts of a point. */
function toLabelFlags(textFlags: number): number {
  const parts = ['value', 'nameAndPercent', 'percent', 'size', 'name'] as const
  return parts.reduce((all, part) => (textFlags & textFlag[part] ? all | labelFlag[part] : all), 0)
}
