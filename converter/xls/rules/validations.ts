import { escapeXml } from '#common/markup/escape-xml.ts'
import { quoteFormulaString } from '#sheet/syntax/string-literal.ts'
import { writeFormula } from '../formulas/formula-text.ts'
import type { RecordReader } from '../record-reader.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { readRanges } from './cell-ranges.ts'
import { comparisons } from './comparisons.ts'

const types = ['none', 'whole', 'decimal', 'list', 'date', 'time', 'textLength', 'custom']
const errorStyles = ['stop', 'warning', 'information']
/** places of numbers among the flags */
const errorStyleShift = 4
const operatorShift = 20
const flag = {
  ownList: 0x80,
  hidesArrow: 0x200,
  showsPrompt: 0x4_0000,
  showsError: 0x8_0000,
} as const

/** What cells may hold, as `dataValidation`. */
export function readValidation(record: RecordReader, globals: WorkbookGlobals): string | undefined {
  const flags = record.u32()
  // Empty texts are stored as a single null character.
  const readText = () => record.text(record.u16()).replaceAll('\0', '')
  // The titles of the prompt and the error come first, then the texts of both.
  const [promptTitle, , prompt] = [readText(), readText(), readText(), readText()] as const
  const stored = [readFormula(record), readFormula(record)]
  const cells = readRanges(record)
  const type = types[flags & 15]
  if (!cells || !type || type === 'none') return undefined
  const formulas = stored
    .filter(({ size }) => size > 0)
    .map(formula =>
      flags & flag.ownList ? readList(formula.record) : writeFormula(formula, cells.first, globals),
    )
  const attributes = {
    sqref: cells.ranges,
    type,
    operator: comparisons[(flags >> operatorShift) & 15] ?? 'between',
    errorStyle: errorStyles[(flags >> errorStyleShift) & 7] ?? 'stop',
    // Despite its name, this attribute hides the arrow.
    showDropDown: flags & flag.hidesArrow ? '1' : '0',
    showInputMessage: flags & flag.showsPrompt ? '1' : '0',
    showErrorMessage: flags & flag.showsError ? '1' : '0',
    promptTitle,
    prompt,
  }
  const written = Object.entries(attributes).map(([name, value]) => `${name}="${escapeXml(value)}"`)
  const content = formulas.map(
    (formula, at) => `<formula${at + 1}>${escapeXml(formula)}</formula${at + 1}>`,
  )
  return `<dataValidation ${written.join(' ')}>${content.join('')}</dataValidation>`
}

/** Finds a formula that can't be written yet: it counts from the validated cells, which stand behind it. */
function readFormula(record: RecordReader): {
  readonly size: number
  readonly record: RecordReader
} {
  const size = record.u16()
  // unused
  record.skip(2)
  const formula = { size, record: record.clone() }
  record.skip(size)
  return formula
}

/** A text with null characters between its entries. */
function readList(record: RecordReader): string {
  // the token for texts
  record.skip(1)
  const text = record.text(record.u8())
  return quoteFormulaString(text.replaceAll('\0', ','))
}
