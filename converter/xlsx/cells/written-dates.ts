import { labelToCoord } from '#sheet/syntax/coord-labels.ts'
import { extractSheetName } from '#sheet/syntax/labels.ts'
import {
  type DatePart,
  dayFirst,
  findDateOrder,
  localDateOrder,
  monthFirst,
  readDate,
} from '../../csv/field-dates.ts'
import type { CellTable } from './read-cells.ts'

/** The days from a date in a cell until today */
const daysSince = /^TODAY\(\)-((?:'(?:[^']|'')*'|[\p{L}\p{N}_.]+)!)?(\$?[A-Z]{1,3}\$?\d+)$/iu

/** Texts that are looked at */
const mostSampled = 100_000

/** Who wrote a workbook, and when, as far as it is known. */
export interface Origin {
  /** the language of the program */
  readonly language?: string | undefined
  /** the day, as cells count days */
  readonly savedDay?: number | undefined
}

/** Finds out whether texts of a workbook mean the 3rd of February by "3/2/2026", or the 2nd of March. */
export class WrittenDates {
  /** by the names of the sheets */
  readonly #cells: ReadonlyMap<string, CellTable>
  readonly #origin: Origin
  #learned: readonly DatePart[] | undefined

  constructor(cells: ReadonlyMap<string, CellTable>, origin: Origin = {}) {
    this.#cells = cells
    this.#origin = origin
  }

  /**
   * Learns from a formula such as "TODAY()-B3" and the `days` that it gave when the file was stored: the date in B3
   * lies that long before the day of storing. Where only one order of day and month agrees, it is the workbook's.
   */
  learn(formula: string, sheetName: string, days: unknown): void {
    const { savedDay } = this.#origin
    if (this.#learned || savedDay === undefined || typeof days !== 'number') return
    const [, prefix, label] = daysSince.exec(formula) ?? []
    if (!label) return
    const { row = -1, col = -1 } = labelToCoord(label)
    const text = this.#cells.get(prefix ? extractSheetName(prefix) : sheetName)?.[row]?.[col]?.v
    if (typeof text !== 'string') return
    const isRight = (order: readonly DatePart[]) => {
      const day = readDate(text, order)?.value
      // The time of storing is told in UTC: where the author was, it may have been the day before or after.
      return day !== undefined && Math.abs(day + Math.floor(days) - savedDay) <= 1
    }
    const [order, other] = [dayFirst, monthFirst].filter(isRight)
    if (order && !other) this.#learned = order
  }

  /** To be asked after `learn` has seen all formulas. */
  isDayFirst(): boolean {
    const order = this.#learned ?? this.#findOrder() ?? localDateOrder(this.#origin.language)
    return order.indexOf('day') < order.indexOf('month')
  }

  /** As the first date tells whose day is beyond the 12th. */
  #findOrder(): readonly DatePart[] | undefined {
    let count = 0
    for (const rows of this.#cells.values()) {
      for (const row of Object.values(rows)) {
        for (const { v } of Object.values(row)) {
          if (typeof v !== 'string') continue
          const order = /^\d/.test(v) ? findDateOrder(v) : undefined
          if (order || ++count > mostSampled) return order
        }
      }
    }
    return undefined
  }
}
