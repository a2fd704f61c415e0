import { firstOfficeDay, msPerDay } from '#common/days.ts'
import { labelToCoord } from '#sheet/syntax/coord-labels.ts'
import { extractSheetName } from '#sheet/syntax/labels.ts'
import { type DatePart, findDateOrder, localDateOrder, readDate } from '../../csv/field-values.ts'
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
/** Such as "$1,200.50" */
const amount = /^-?(?:\$\d+|\$?\d{1,3}(?:,\d{3})+)(?:\.\d+)?$/

/** These count numbers that are texts in the engine, and leave them out in spreadsheet programs. */
const calls =
  /(?<![\w.])(?:MAX|MIN|MEDIAN|LARGE|SMALL|(?:STDEV|VAR)(?:\.?[SP])?|MODE(?:\.SNGL)?|GEOMEAN|HARMEAN|DEVSQ|(?:PERCENTILE|QUARTILE)(?:\.(?:INC|EXC))?)\((?:[^()"]|"[^"]*")*\)/gi
const range = new RegExp(
  `(?<![\\w.$!'])(${sheet})?(?:(${cell}):(${cell})|(\\$?[A-Z]{1,3}):(\\$?[A-Z]{1,3})(?![\\w(]))`,
  'gu',
)
const numericText = /^\s*[-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?%?\s*$/i

/** letters of a column's texts that tell in which order its dates are written */
const sampleLength = 20_000

/** Has the engine take texts for numbers where spreadsheet programs do, and only there. */
export class TextNumbers {
  readonly #cellsOf: (sheetName: string) => CellTable | undefined
  /** The language of the program that wrote the file, as far as it is known. */
  readonly #home: string | undefined
  /** columns that have numbers as texts, by sheet */
  readonly #numeric = new Map<string, ReadonlySet<number>>()
  readonly #dateOrders = new Map<string, readonly DatePart[]>()

  constructor(cellsOf: (sheetName: string) => CellTable | undefined, home?: string) {
    this.#cellsOf = cellsOf
    this.#home = home
  }

  spell(formula: string, sheetName: string): string {
    return this.#leaveOut(this.#reckon(formula, sheetName), sheetName)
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
    const date = readDate(text, this.#dateOrderOf(sheetName, col))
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
      order = findDateOrder(sample) ?? localDateOrder(this.#home)
      this.#dateOrders.set(key, order)
    }
    return order
  }

  #leaveOut(formula: string, sheetName: string): string {
    return formula.replace(calls, call =>
      call.replace(range, (found, prefix?: string, ...labels: (string | undefined)[]) => {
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
