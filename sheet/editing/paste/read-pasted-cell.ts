/*
 * Turns one pasted cell into the value to store, at times with a number format beside it. R1C1
 * formulas are rewritten for the target cell, and sheet values only have their text cleaned.
 * Everything else is text, which is trimmed and then read by the rules of the locale.
 */
import type { CellValue } from '../../model/cells/cell-model.ts'
import { getInputParser } from '../../model/locale/input-parser.ts'
import { getLocaleConverter } from '../../model/locale/locale-converter.ts'
import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { isRichText } from '../../model/style/rich-text.ts'
import type { Coord } from '../../range/coord.ts'
import { isGeneralFormat } from '../../shared/format-code.ts'
import { cleanInputText } from '../../shared/input-text.ts'
import { fromR1C1ToA1 } from '../../syntax/r1c1.ts'
import { type PastedCell, PasteValueKind } from './pasted-cells.ts'

interface ReadCell {
  readonly value: CellValue
  /** The number format that shows the value as it was written */
  readonly code?: string | undefined
}

export function cleanText(text: string): string {
  return cleanInputText(text).trim()
}

/** What the cell at the place gets, under the number format that it will have. */
export function readPastedCell(
  cell: PastedCell,
  { row, col }: Coord,
  format: string | null,
  locale: LocaleHelper,
): ReadCell {
  if (cell.type === PasteValueKind.R1C1) return { value: fromR1C1ToA1(cell.value, row, col) }
  if (cell.type === PasteValueKind.SheetValue) return { value: cleanValue(cell.value) }
  const text = cleanText(cell.value)
  if (text === '') return { value: null }
  // Must come before the check for formulas: in a text cell `=A1` stays the text it is.
  if (format === '@') return { value: text }
  if (text.startsWith('=')) return { value: getLocaleConverter(locale).normalizeFormula(text) }
  const parsed = getInputParser(locale).parse(text)
  if (!parsed) return { value: text }
  // The parser's format is passed on only where the cell has a general one, so a format that was
  // chosen beforehand stays.
  return { value: parsed.v, code: isGeneralFormat(format) ? parsed.fc : undefined }
}

function cleanValue(value: CellValue): CellValue {
  if (typeof value === 'string') return cleanInputText(value)
  if (!isRichText(value)) return value
  const cleaned = value.clone()
  // Rewrites the runs in place, hence the clone above.
  for (const run of cleaned.v) run.tx = cleanInputText(run.tx)
  return cleaned
}
