import { toEffective } from '#common/number-format/effective-number.ts'
import { SheetConstants } from '../../../shared/constants.ts'
import { isGeneralFormat, isPercentFormat } from '../../../shared/format-code.ts'
import type { Sheet } from '../../cells/sheet.ts'
import { type ChangeRow, isChangeEffective } from '../../cells/value-change.ts'
import { getInputParser, type ParsedInput } from '../../locale/input-parser.ts'
import { getLocaleConverter } from '../../locale/locale-converter.ts'
import type { FontRecord, FontValues, NumberFormatRecord } from '../../style/part-records.ts'
import { isRichText } from '../../style/rich-text.ts'
import type { CellStyleRow } from '../../style/style-changes.ts'
import { normalizeImportRange } from './import-range-text.ts'

/** What a typed text changes in the look of its cell. */
export interface InputStyles {
  readonly formats: readonly CellStyleRow<string | null>[]
  readonly quotePrefixes: readonly CellStyleRow<boolean>[]
  readonly fonts: readonly CellStyleRow<Partial<FontValues> | null>[]
}

const typedSources = new Set([
  'edit',
  'format',
  'applyLink',
  'removeLink',
  'validation',
  'removeValue',
])
/** From these sources, 50 in a cell with percentages means 50 %. */
const percentSources = new Set(['edit', 'applyLink', 'removeLink'])

/** Undefined leaves the cell's number format; null makes it General. */
type FormatDecision = string | null | undefined

/**
 * Makes values of what was typed: "1/2/2021" is a date, and an apostrophe marks a text. Changes the rows
 * in place and drops those that change nothing. Other sources mean their values as they are: then the
 * result is nothing.
 */
export function normalizeInput(
  sheet: Sheet,
  rows: (ChangeRow | null)[],
  source: string | undefined,
): InputStyles | undefined {
  if (!source || !typedSources.has(source)) return undefined
  const decisions = rows.map(row => readInput(sheet, row!, source))
  // Validation puts null in place of what it refuses.
  sheet.runHooks('beforeChangeForValid', rows, source)

  const formats: CellStyleRow<string | null>[] = []
  const quotePrefixes: CellStyleRow<boolean>[] = []
  const fonts: CellStyleRow<Partial<FontValues> | null>[] = []
  let kept = 0
  for (const [at, row] of rows.entries()) {
    if (!row) continue
    const [line, col, , now, wasQuoted, isQuoted] = row
    // Without the two marks that `readInput` has added
    row.length = 4
    if (wasQuoted !== isQuoted) quotePrefixes.push([line, col, isQuoted as boolean])
    const format = decisions[at]
    if (format !== undefined) formats.push([line, col, format])
    if (isRichText(now) && now.v.length === 1) {
      const { tx, s } = now.v[0]!
      row[3] = tx
      fonts.push([line, col, toCellFont(s)])
    }
    if (isChangeEffective(row)) rows[kept++] = row
  }
  rows.length = kept
  return { formats, quotePrefixes, fonts }
}

/** Replaces the row's new value, and adds whether the cell was and will be marked as text. */
function readInput(sheet: Sheet, row: ChangeRow, source: string): FormatDecision {
  const [line, col, , now] = row
  const style = sheet.getComputedCellStyle(line, col)
  const format = style.getNumberFormat()
  const text = getTypedText(now)
  const isQuoted = text?.startsWith("'") ?? false
  row.push(style.getQuotePrefix(), isQuoted)
  if (text === undefined) return undefined
  if (isQuoted) {
    row[3] = isRichText(now) ? now.clone().removeFirstChar() : text.slice(1)
    return format.isDefault() ? undefined : null
  }
  const locale = sheet.getWorkbook().getLocale()
  if (text.startsWith('=')) {
    row[3] = normalizeImportRange(getLocaleConverter(locale).normalizeFormula(text))
    return undefined
  }
  if (format.isText()) return undefined

  const parsed = getInputParser(locale).parse(text)
  if (parsed) {
    const isPercentage = percentSources.has(source) && parsed.numeric && isPercentFormat(format.fc)
    row[3] = isPercentage ? toEffective(Number(parsed.v) / 100) : parsed.v
  }
  return chooseFormat(format, parsed, source)
}

function getTypedText(value: unknown): string | undefined {
  if (typeof value === 'string') return value
  return isRichText(value) ? value.getText() : undefined
}

function chooseFormat(
  format: NumberFormatRecord,
  parsed: ParsedInput | null,
  source: string,
): FormatDecision {
  const code = parsed?.fc ?? null
  if (source === 'validation') return isGeneralFormat(format.fc) ? code : undefined
  return isShownBy(format, parsed) ? undefined : code
}

/** Whether the format shows the value as what it was typed as. */
function isShownBy(format: NumberFormatRecord, parsed: ParsedInput | null): boolean {
  if (format.isDate()) return parsed?.d ?? false
  if (format.isTime()) return parsed?.t ?? false
  if (format.isDateTime()) return parsed?.datetime ?? false
  const isNumber = !format.isDefault() && parsed?.numeric
  return isNumber || isGeneralFormat(parsed?.fc)
}

/** The font of a text that has one for all its letters becomes that of the cell. */
function toCellFont(font: FontRecord | null): Partial<FontValues> | null {
  if (!font) return null
  const { DEFAULT_FONT_NAME, DEFAULT_FONT_SIZE, DEFAULT_FONT_COLOR } = SheetConstants
  const own = font.clone().remove({
    name: DEFAULT_FONT_NAME,
    size: DEFAULT_FONT_SIZE,
    color: DEFAULT_FONT_COLOR,
  })
  const values = own.toJSON()
  return Object.keys(values).length > 0 ? values : null
}
