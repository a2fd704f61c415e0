import { firstOfficeDay, msPerDay } from '#common/days.ts'
import { labelToCoord } from '#sheet/syntax/coord-labels.ts'
import { extractSheetName } from '#sheet/syntax/labels.ts'
import {
  type DatePart,
  dayFirst,
  findDateOrder,
  localDateOrder,
  monthFirst,
  readDate,
} from '../../csv/field-values.ts'
import type { CellTable } from './read-cells.ts'

const sheet = /(?:'(?:[^']|'')*'|[\p{L}\p{N}_.]+)!/u.source
const cell = /\$?[A-Z]{1,3}\$?\d+/.source
/** A text, or a single cell */
const operand = new RegExp(
  `"(?:[^"]|"")*"|(?<![\\p{L}\\p{N}_.$:!'])(${sheet})?(${cell})(?![\\p{L}\\p{N}_.(:!])`,
  'gu',
)
const beside = { before: /[-+*/^]\s*$/, after: /^\s*[-+*/^]/ }

const day = /\d{4}-\d{1,2}-\d{1,2}|\d{1,2}[/.]\d{1,2}[/.]\d{4}/.source
const time = /\d{1,2}:\d{2}(?::\d{2})?(?:\s?[AP]M)?/.source
/** Dates, times and shares, which VALUE reads */
const readable = new RegExp(`^(?:${day})(?:[ T]${time})?$|^${time}$|^-?\\d+(?:\\.\\d+)?%$`, 'i')
/** Such as "$1,200.50", or "(50)" for -50 */
const amount = /^(?:-?(?:\$\d+|\$?\d{1,3}(?:,\d{3})+)(?:\.\d+)?|\(\$?\d[\d,]*(?:\.\d+)?\))$/

/** A text, or a call that counts numbers stored as texts in the engine, and leaves them out in spreadsheet programs */
const calls =
  /"(?:[^"]|"")*"|(?<![\w.])(?:MAX|MIN|MEDIAN|LARGE|SMALL|(?:STDEV|VAR)(?:\.?[SP])?|MODE(?:\.SNGL)?|GEOMEAN|HARMEAN|DEVSQ|(?:PERCENTILE|QUARTILE)(?:\.(?:INC|EXC))?)\((?:[^()"]|"[^"]*")*\)/gi
/** A text, or cells */
const range = new RegExp(
  `"(?:[^"]|"")*"|(?<![\\w.$!'])(${sheet})?(?:(${cell}):(${cell})|(\\$?[A-Z]{1,3}):(\\$?[A-Z]{1,3})(?![\\w(]))`,
  'gu',
)
const numericText = /^\s*[-+]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[-+]?\d+)?%?\s*$/i

/** letters of a column's texts that tell in which order its dates are written */
const sampleLength = 20_000

/** The days from a date in a cell until today */
const daysSince = new RegExp(`^TODAY\\(\\)-(${sheet})?(${cell})$`, 'iu')

/** Who wrote a workbook, and when, as far as it is known. */
export interface Origin {
  /** the language of the program */
  readonly home?: string | undefined
  /** the day, as cells count days */
  readonly savedDay?: number | undefined
}

/** Has the engine take texts for numbers where spreadsheet programs do, and only there. */
export class TextNumbers {
  readonly #cellsOf: (sheetName: string) => CellTable | undefined
  readonly #origin: Origin
  /** columns that have numbers as texts, by sheet */
  readonly #numeric = new Map<string, ReadonlySet<number>>()
  readonly #dateOrders = new Map<string, readonly DatePart[]>()

  constructor(cellsOf: (sheetName: string) => CellTable | undefined, origin: Origin = {}) {
    this.#cellsOf = cellsOf
    this.#origin = origin
  }

  /** `result` is what the formula gave when the file was stored. */
  spell(formula: string, sheetName: string, result?: unknown): string {
    if (typeof result === 'number') this.#learnOrder(formula, sheetName, result)
    return this.#leaveOut(this.#reckon(formula, sheetName), sheetName)
  }

  /** A date was so many days before the file was stored in one order alone. */
  #learnOrder(formula: string, sheetName: string, days: number): void {
    const { savedDay } = this.#origin
    const [, prefix, label] = daysSince.exec(formula) ?? []
    if (!label || savedDay === undefined) return
    const owner = prefix ? extractSheetName(prefix) : sheetName
    const { row = -1, col = -1 } = labelToCoord(label)
    const text = this.#cellsOf(owner)?.[row]?.[col]?.v
    if (typeof text !== 'string' || this.#dateOrders.has(`${owner}!${col}`)) return
    const isRight = (order: readonly DatePart[]) => {
      const day = readDate(text, order)?.value
      return day !== undefined && Math.abs(day + Math.floor(days) - savedDay) <= 1
    }
    const [order, other] = [dayFirst, monthFirst].filter(isRight)
    if (order && !other) this.#dateOrders.set(`${owner}!${col}`, order)
  }

  /**
   * The engine reckons with no texts but plain numbers, though its VALUE knows dates: `B2-B1` becomes
   * `VALUE(B2)-VALUE(B1)` where these cells hold such texts.
   */
  #reckon(formula: string, sheetName: string): string {
    if (!/[-+*/^]/.test(formula)) return formula
    return formula.replace(
      operand,
      (found, prefix: string | undefined, label: string | undefined, at) => {
        const isReckoned =
          beside.before.test(formula.slice(Math.max(0, at - 3), at)) ||
          beside.after.test(formula.slice(at + found.length, at + found.length + 3))
        if (!isReckoned) return found
        const { row = -1, col = -1 } = label ? labelToCoord(label) : {}
        const owner = prefix ? extractSheetName(prefix) : sheetName
        const value = label ? this.#cellsOf(owner)?.[row]?.[col]?.v : found.slice(1, -1)
        if (typeof value !== 'string') return found
        if (readable.test(value)) return this.#spellDate(value, owner, col) ?? `VALUE(${found})`
        if (!amount.test(value)) return found
        return `VALUE(SUBSTITUTE(SUBSTITUTE(${found},",",""),"$",""))`
      },
    )
  }

  /** In the form that is the same for readers of all countries. Undefined for what is no mere date. */
  #spellDate(text: string, sheetName: string, col: number): string | undefined {
    // Points stand between days and months, in this order.
    const order = /^\d+\./.test(text) ? dayFirst : this.#dateOrderOf(sheetName, col)
    const date = readDate(text, order)
    if (!date || !Number.isInteger(date.value)) return undefined
    const time = new Date(firstOfficeDay + date.value * msPerDay)
    return `VALUE("${time.toISOString().slice(0, 10)}")`
  }

  /** As the other dates of the column tell, or else the program that wrote them. */
  #dateOrderOf(sheetName: string, col: number): readonly DatePart[] {
    const key = `${sheetName}!${col}`
    let order = this.#dateOrders.get(key)
    if (!order) {
      let sample = ''
      for (const row of Object.values(this.#cellsOf(sheetName) ?? {})) {
        const value = row[col]?.v
        if (typeof value === 'string') sample += `${value.slice(0, 20)}\n`
        if (sample.length > sampleLength) break
      }
      order = findDateOrder(sample) ?? localDateOrder(this.#origin.home)
      this.#dateOrders.set(key, order)
    }
    return order
  }

  #leaveOut(formula: string, sheetName: string): string {
    return formula.replace(calls, call =>
      call.replace(range, (found, prefix?: string, ...labels: (string | undefined)[]) => {
        if (found.startsWith('"')) return found
        const [from = 0, to = from] = labels
          .slice(0, 4)
          .flatMap(label => (label ? (labelToCoord(label).col ?? []) : []))
        const numeric = this.#numericColumns(prefix ? extractSheetName(prefix) : sheetName)
        const hasAny = [...numeric].some(col => col >= from && col <= to)
        return hasAny ? `FLATTEN(IF(ISTEXT(${found}),"",${found}))` : found
      }),
    )
  }

  #numericColumns(sheetName: string): ReadonlySet<number> {
    const known = this.#numeric.get(sheetName)
    if (known) return known
    const columns = new Set<number>()
    for (const row of Object.values(this.#cellsOf(sheetName) ?? {})) {
      for (const [col, { v }] of Object.entries(row)) {
        if (typeof v === 'string' && numericText.test(v)) columns.add(Number(col))
      }
    }
    this.#numeric.set(sheetName, columns)
    return columns
  }
}
