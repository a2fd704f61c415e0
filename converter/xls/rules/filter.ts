import { escapeXml } from '#common/markup/escape-xml.ts'
import { writeFormula } from '../formulas/formula-text.ts'
import { unpackNumber } from '../packed-number.ts'
import type { RecordReader } from '../record-reader.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'

/** The name that the program gives to the cells of a filter. */
const filterName = '\r'

/** `autoFilter` of a sheet, which is counted from 1. Undefined without a range. */
export function writeFilter(
  sheet: number,
  columns: readonly string[],
  globals: WorkbookGlobals,
): string | undefined {
  const name = globals.names.find(
    entry => entry?.isBuiltIn && entry.name === filterName && entry.sheet === sheet,
  )
  if (!name) return undefined
  const formula = { size: name.formulaSize, record: name.openFormula() }
  const range = writeFormula(formula, { row: 0, col: 0 }, globals)
  const ref = range.slice(range.lastIndexOf('!') + 1).replaceAll('$', '')
  return `<autoFilter ref="${escapeXml(ref)}">${columns.join('')}</autoFilter>`
}

const operators = [
  undefined,
  'lessThan',
  'equal',
  'lessThanOrEqual',
  'greaterThan',
  'notEqual',
  'greaterThanOrEqual',
]
const flag = { either: 1, isRank: 0x10 } as const
const kind = { packed: 2, number: 4, text: 6, blank: 12, filled: 14 } as const

/** A text is still to be read: those of both comparisons stand behind them. */
type Comparison =
  | { readonly operator: string; readonly value: string | number }
  | { readonly operator: string; readonly textLength: number }

/** What a filter shows of one column, as `filterColumn`. */
export function readFilterColumn(record: RecordReader): string {
  const column = record.u16()
  const flags = record.u16()
  const write = (content: string) => `<filterColumn colId="${column}">${content}</filterColumn>`
  // A filter for the highest or lowest cells: it needn't find them, as the rows that it hides are stored as hidden ones.
  // A filter by icons is shown in the same way, as one whose condition the engine doesn't know.
  if (flags & flag.isRank) return write('<iconFilter/>')
  const comparisons = [0, 1].flatMap(() => readComparison(record) ?? [])
  const conditions = comparisons.map(one => {
    const text = 'textLength' in one ? record.text(one.textLength) : String(one.value)
    return `<customFilter operator="${one.operator}" val="${escapeXml(text)}"/>`
  })
  const and = flags & flag.either ? 0 : 1
  return write(`<customFilters and="${and}">${conditions.join('')}</customFilters>`)
}

function readComparison(record: RecordReader): Comparison | undefined {
  const type = record.u8()
  const operator = operators[record.u8()] ?? 'equal'
  const value = record.clone()
  record.skip(8)
  if (type === kind.packed) return { operator, value: unpackNumber(value.u32()) }
  if (type === kind.number) return { operator, value: value.f64() }
  if (type === kind.blank) return { operator: 'equal', value: '' }
  if (type === kind.filled) return { operator: 'notEqual', value: '' }
  if (type !== kind.text) return undefined
  // unused
  value.skip(4)
  return { operator, textLength: value.u8() }
}
