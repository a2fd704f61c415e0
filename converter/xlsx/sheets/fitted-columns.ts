import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import type { Area } from '../area.ts'
import type { CellReader } from '../cells/read-cells.ts'
import type { ColSpanJson } from '../sheet-json.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import type { StoredColumns } from './columns.ts'
import { air, type FittedColumn, mergeWidths } from './merge-widths.ts'

/** Only so many rows with cells are measured, so that widths stay when the rest of a sheet is read after its top. */
const measuredRows = 100
/** No column is made wider than for so many digits: the words in a number's format may be of any length. */
const mostDigits = 30

/**
 * In formats of dates and times that are written as in the reader's country. Where such a text is too long for the column
 * that its author made, the engine shortens it (`sheet/paint/shorter-dates.ts`).
 */
const readersWay = /\[\$-(?:F[48]00|x-sys)/i

/** A Wednesday in September, which is as long as dates get where these are written out */
const longDay = 45_560

interface UsualSize {
  /** px of a digit of the workbook's first font */
  readonly digitWidth: number
  readonly fontSize: number
  /** px of columns that have no width of their own */
  readonly columnWidth: number
}

/**
 * The columns of a sheet, those without a stored width as wide as their dates and numbers. Office programs store such
 * widths, scripts don't, and people would see number signs. Some scripts fit columns to their texts, but measure dates
 * and numbers without their formats: such columns are widened, too.
 */
export function fitColumns(
  reader: Pick<CellReader, 'cells' | 'settled' | 'colCount'>,
  columns: readonly StoredColumns[],
  merged: readonly Area[],
  styles: CellStyles,
  usual: UsualSize,
): ColSpanJson[] {
  const isOpen = ({ span: { w, hidden }, isFitted }: StoredColumns) =>
    !hidden && (w === undefined || isFitted)
  const kept = columns.filter(column => !isOpen(column)).map(({ span }) => span)
  const open = columns.filter(isOpen).map(({ span }) => span)
  const isKept = markColumns(kept, reader.colCount)
  const hasWidth = markColumns(
    open.filter(({ w }) => w !== undefined),
    reader.colCount,
  )
  const fitted = [...measureColumns(reader, merged, styles, usual, hasWidth)]
    .map(([col, w]): FittedColumn => ({ number: col + 1, w }))
    .filter(({ number, w }) => !isKept[number] && (w > usual.columnWidth || hasWidth[number]))
    .sort((one, other) => one.number - other.number)
  return [
    ...kept,
    ...mergeWidths(
      open.sort((a, b) => a.start - b.start),
      fitted,
    ),
  ]
}

/** px that the numbers and dates of each column need. `hasWidth` tells which ones have a width, by their numbers. */
function measureColumns(
  { cells, settled }: Pick<CellReader, 'cells' | 'settled'>,
  merged: readonly Area[],
  styles: CellStyles,
  { digitWidth, fontSize }: UsualSize,
  hasWidth: Uint8Array,
): ReadonlyMap<number, number> {
  const formatter = new NumberFormatter()
  const widths = new Map<number, number>()
  const wide = new Set(merged.filter(({ left, right }) => right > left).map(keyOf))
  const measure = (row: number, col: number, style: number, value: number) => {
    const { numberFormat, font, alignment } = styles.formatOf(style)
    // Numbers without a format are shown with fewer decimals where they lack room.
    if (!numberFormat || wide.has(keyOf({ top: row, left: col }))) return
    // Texts that run upwards or shrink need no room.
    if (alignment.t !== undefined || alignment.s) return
    if (hasWidth[col + 1] && readersWay.test(numberFormat)) return
    const text = String(formatter.render(numberFormat, value))
    const size = (font.sz ?? fontSize) / fontSize
    const width = Math.ceil(countDigits(text) * digitWidth * size) + air
    widths.set(col, Math.max(widths.get(col) ?? 0, width))
  }
  const rows = Object.keys(cells).slice(0, measuredRows).map(Number)
  for (const row of rows) {
    for (const [col, { s, v, r }] of Object.entries(cells[row]!)) {
      const value = r ?? v
      if (typeof value === 'number') measure(row, Number(col), s, value)
    }
  }
  // Formulas whose result the file lacks, or has as 0. How long a number gets isn't known, but dates are all about as long.
  const lastRow = rows.at(-1) ?? -1
  for (const { row, col, entry, hasResult, isZero } of settled) {
    if (row > lastRow) break
    if (hasResult && !isZero) continue
    const { numberFormat } = styles.formatOf(entry.s)
    if (NumberFormatter.isDate(numberFormat)) measure(row, col, entry.s, longDay)
  }
  return widths
}

/** 1 for each column that is in a span, by its number from 1 to `count`. Spans of damaged files may lie over each other. */
function markColumns(spans: readonly ColSpanJson[], count: number): Uint8Array {
  const changes = new Int32Array(count + 1)
  for (const { start, end } of spans) {
    if (start > count) continue
    changes[start]! += 1
    if (end < count) changes[end + 1]! -= 1
  }
  let open = 0
  return Uint8Array.from(changes, change => {
    open += change
    return open > 0 ? 1 : 0
  })
}

const keyOf = ({ top, left }: Pick<Area, 'top' | 'left'>) => `${top} ${left}`

/** Points and the like take half the room. */
function countDigits(text: string): number {
  const narrow = text.match(/[.,:;/ ()'-]/g)?.length ?? 0
  return Math.min(text.length - narrow / 2, mostDigits)
}
