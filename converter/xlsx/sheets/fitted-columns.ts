import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import type { Area } from '../area.ts'
import type { CellTable } from '../cells/read-cells.ts'
import type { ColSpanJson } from '../sheet-json.ts'
import type { CellStyles } from '../styles/cell-styles.ts'

/** Rows: the same for the top of a sheet and for the whole. */
const measured = 100
/** digits */
const mostDigits = 30
/** px beside a number */
const air = 7

interface UsualSize {
  /** px of a digit of the workbook's first font */
  readonly digitWidth: number
  readonly fontSize: number
  /** px of columns that have no width of their own */
  readonly columnWidth: number
}

/**
 * The columns of a sheet, those without a stored width as wide as their dates and numbers. Office programs store such
 * widths, scripts don't, and people would see number signs.
 */
export function fitColumns(
  cells: CellTable,
  spans: readonly ColSpanJson[],
  merged: readonly Area[],
  styles: CellStyles,
  { digitWidth, fontSize, columnWidth }: UsualSize,
): ColSpanJson[] {
  const formatter = new NumberFormatter()
  const widths = new Map<number, number>()
  const wide = new Set(merged.filter(({ left, right }) => right > left).map(keyOf))
  for (const row of Object.keys(cells).slice(0, measured)) {
    for (const [col, { s, v, r }] of Object.entries(cells[Number(row)]!)) {
      const value = r ?? v
      if (typeof value !== 'number' || wide.has(keyOf({ top: Number(row), left: Number(col) }))) {
        continue
      }
      const { numberFormat, font } = styles.formatOf(s)
      // Others are shown with fewer decimals.
      if (!numberFormat) continue
      const text = String(formatter.render(numberFormat, value))
      const size = (font.sz ?? fontSize) / fontSize
      const width = Math.ceil(countDigits(text) * digitWidth * size) + air
      widths.set(Number(col), Math.max(widths.get(Number(col)) ?? 0, width))
    }
  }
  const fitted = [...widths]
    .filter(([, w]) => w > columnWidth)
    .sort(([one], [other]) => one - other)
  const isStored = ({ w, hidden }: ColSpanJson) => w !== undefined || hidden
  const widthless = spans.filter(span => !isStored(span))
  const stored = spans.filter(isStored)
  const free = fitted.filter(([col]) => !stored.some(span => covers(span, col)))
  return [
    ...stored,
    ...widthless.flatMap(span => splitAt(span, free)),
    ...free.flatMap(([col, w]) =>
      widthless.some(span => covers(span, col)) ? [] : { start: col + 1, end: col + 1, w },
    ),
  ]
}

const covers = ({ start, end }: ColSpanJson, col: number) => start <= col + 1 && end >= col + 1

/** The same columns, those that were measured with their widths. */
function splitAt(
  span: ColSpanJson,
  widths: readonly (readonly [col: number, w: number])[],
): ColSpanJson[] {
  const pieces: ColSpanJson[] = []
  let { start } = span
  for (const [col, w] of widths.filter(([one]) => covers(span, one))) {
    if (col + 1 > start) pieces.push({ ...span, start, end: col })
    pieces.push({ ...span, start: col + 1, end: col + 1, w })
    start = col + 2
  }
  return start > span.end ? pieces : [...pieces, { ...span, start }]
}

const keyOf = ({ top, left }: Pick<Area, 'top' | 'left'>) => `${top} ${left}`

/** Points and the like take half the room. */
function countDigits(text: string): number {
  const narrow = text.match(/[.,:;/ ()'-]/g)?.length ?? 0
  return Math.min(text.length - narrow / 2, mostDigits)
}
