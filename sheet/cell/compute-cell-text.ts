import { toEffective } from '#common/number-format/effective-number.ts'
import type { FormulaItem } from '../formula/depend/formula-item.ts'
import { getNumberFormatByHint } from '../formula/evaluate/number-format-hint.ts'
import type { CellModel } from '../model/cells/cell-model.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import { getStoredResult } from '../model/cells/stored-value.ts'
import type { CellStyle } from '../model/style/cell-style.ts'
import { isRichText } from '../model/style/rich-text.ts'
import { isEmptyValue } from '../shared/empty-value.ts'
import { isGeneralFormat } from '../shared/format-code.ts'
import { isFormulaInput } from '../shared/input-text.ts'
import { isError } from '../syntax/error-values.ts'
import { CellTextDesc } from './cell-text-desc.ts'

/** What a cell shows: its value, the result of its formula, or what a formula elsewhere puts there. */
export function computeCellText(sheet: Sheet, row: number, col: number): CellTextDesc {
  const cell = sheet.getCellModel(row, col)
  const style = sheet.getComputedCellStyle(row, col)
  const desc = new CellTextDesc()
  desc.l = Boolean(cell?.getProperty('link'))
  const { value, hint } = isEmptyValue(cell?.value)
    ? readSpilled(sheet, row, col)
    : readCell(sheet, cell!, row, col, style, desc)
  writeText(desc, sheet, value, style, hint)
  return desc
}

interface ShownValue {
  readonly value: unknown
  /** The number format that suits a formula's result. */
  readonly hint?: number | undefined
}

function readSpilled(sheet: Sheet, row: number, col: number): ShownValue {
  const item = sheet.formula?.getSpillItem(row, col)
  if (!item) return { value: '' }
  return { value: toShown(sheet.formula!.getCellValue(row, col)), hint: item.nfId }
}

/** Also notes in `desc` where a formula links to. */
function readCell(
  sheet: Sheet,
  cell: CellModel,
  row: number,
  col: number,
  style: CellStyle,
  desc: CellTextDesc,
): ShownValue {
  const { value } = cell
  if (typeof value !== 'string' || !isFormulaInput(value, style)) return { value }
  // Until there are formulas, the cell shows what its file stores.
  if (!sheet.formula) return { value: toShown(getStoredResult(cell)) }
  // Computing the value makes the item where the cell has none yet.
  const result = sheet.formula.getCellValue(row, col)
  const item = cell.getFormulaItem() as FormulaItem | undefined
  if (item?.href !== undefined) {
    desc.l = true
    desc.e = item.href
  }
  return { value: toShown(result), hint: item?.nfId }
}

function toShown(value: unknown): unknown {
  if (isError(value)) return value.message
  return value ?? ''
}

function writeText(
  desc: CellTextDesc,
  sheet: Sheet,
  value: unknown,
  style: CellStyle,
  hint: number | undefined,
): void {
  if (isRichText(value)) {
    desc.richTextRenderer(value)
    return
  }
  const format = style.getNumberFormat()
  if (format.isText()) {
    // Whole numbers keep all their digits: in text cells they may be account or card numbers.
    const isFraction = typeof value === 'number' && !Number.isInteger(value)
    desc.textRenderer(isFraction ? toEffective(value) : value)
    return
  }
  const workbook = sheet.getWorkbook()
  // The format that suits a formula's result only shows where the cell has none of its own.
  const usesHint = hint && isGeneralFormat(format.fc)
  const code = usesHint ? getNumberFormatByHint(workbook, hint) : (format.fc ?? '')
  desc.generalRenderer(workbook.getLocale().getSSF(), value, code)
}
