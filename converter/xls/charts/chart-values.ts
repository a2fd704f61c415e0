import { mostSeries } from '#office/drawing/chart/chart-json.ts'
import { makePoint } from '../../drawing/chart/make-point.ts'
import { NumberFormatCodes } from '../../xlsx/styles/number-format-codes.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { writeFormula } from '../formulas/formula-text.ts'
import type { RecordReader } from '../record-reader.ts'
import { RecordType } from '../records.ts'
import { makeNumberFormats } from '../styles-part.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { type ChartRecord, ChartRecordType } from './chart-records.ts'

/** What a series takes from cells, by the number that the chart has for it */
export const seriesPart = { name: 0, values: 1, categories: 2, sizes: 3 } as const
export type SeriesPart = (typeof seriesPart)[keyof typeof seriesPart]

/** By their places, which damaged files may leave wide apart: a list would be as long as the last of them says. */
type CachedPoints = Map<number, string | number>

/** The copy that a chart keeps of the cells it shows. */
export class ChartValues {
  readonly #globals: WorkbookGlobals
  /** by the number of the `SeriesPart` and that of the series, as in "1 0" */
  readonly #points = new Map<string, CachedPoints>()
  readonly #formats: NumberFormatCodes

  constructor(records: readonly ChartRecord[], globals: WorkbookGlobals) {
    this.#globals = globals
    this.#formats = new NumberFormatCodes(
      makeElement('s:styleSheet', {}, [makeNumberFormats(globals)]),
      // Charts name the reader's own short date as English has it: "m/d/yyyy".
      { language: 'en-US' },
    )
    let part = 0
    for (const { type, open } of records) {
      if (type === ChartRecordType.cacheKind) part = open().u16()
      if (type !== RecordType.number && type !== RecordType.label) continue
      const record = open()
      const [point, series] = [record.u16(), record.u16()]
      // the style
      record.skip(2)
      if (series >= mostSeries) continue
      const key = `${part} ${series}`
      const points: CachedPoints = this.#points.get(key) ?? new Map()
      this.#points.set(key, points)
      points.set(point, type === RecordType.number ? record.f64() : record.text(record.u16()))
    }
  }

  /** 0 for what the chart keeps no copy of. */
  countPoints(part: SeriesPart, series: number): number {
    return countPlaces(this.#pointsOf(part, series))
  }

  #pointsOf(part: SeriesPart, series: number): CachedPoints {
    return this.#points.get(`${part} ${series}`) ?? new Map()
  }

  /** An element such as `c:val`. Undefined for what the series doesn't have. */
  reference(
    name: string,
    series: number,
    part: SeriesPart,
    sources: readonly ChartRecord[],
  ): XmlElement | undefined {
    const source = sources.map(({ open }) => open()).find(record => record.u8() === part)
    if (!source) return undefined
    // whether it names cells, and whether the format is its own
    source.skip(3)
    const format = source.u16()
    const formula = this.#readFormula(source)
    const points = this.#pointsOf(part, series)
    const isText =
      part === seriesPart.name ||
      (part === seriesPart.categories &&
        [...points.values()].some(point => typeof point === 'string'))
    const kind = isText ? 'str' : 'num'
    if (formula === undefined) {
      return points.size > 0
        ? makeElement(name, {}, [this.#cache(`c:${kind}Lit`, points, format)])
        : undefined
    }
    // Without a copy the cells themselves tell the values.
    const cache = points.size > 0 ? this.#cache(`c:${kind}Cache`, points, format) : undefined
    return makeElement(name, {}, [
      makeElement(`c:${kind}Ref`, {}, [makeElement('c:f', {}, [formula]), cache]),
    ])
  }

  /** Empty for the general format. */
  formatCode(id: number): string {
    return this.#formats.get(id)
  }

  #readFormula(source: RecordReader): string | undefined {
    const size = source.u16()
    if (size === 0) return undefined
    try {
      return writeFormula({ size, record: source }, { row: 0, col: 0 }, this.#globals)
    } catch {
      // Cells of another workbook, for example: the chart shows its own copy then.
      return undefined
    }
  }

  #cache(name: string, points: CachedPoints, format: number): XmlElement {
    const code = this.formatCode(format)
    return makeElement(name, {}, [
      code ? makeElement('c:formatCode', {}, [code]) : undefined,
      makeElement('c:ptCount', { val: countPlaces(points) }),
      ...Array.from(points, ([place, point]) => makePoint(place, point)),
    ])
  }
}

/** The places up to the last point, also those without one. */
function countPlaces(points: CachedPoints): number {
  let count = 0
  for (const place of points.keys()) count = Math.max(count, place + 1)
  return count
}
