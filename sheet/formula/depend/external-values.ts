import type { Workbook } from '../../model/workbook/workbook.ts'
import { getFirstValue } from '../../shared/first-value.ts'
import * as errors from '../../syntax/error-values.ts'
import { isError } from '../../syntax/error-values.ts'
import { quoteFormulaString } from '../../syntax/string-literal.ts'
import { tokenizeFormula } from '../../syntax/token-list.ts'
import type { FormulaToken } from '../../syntax/tokens.ts'
import { asComputing } from '../computing.ts'
import type { EvalItem } from '../evaluate/workbook-access.ts'
import { FormulaItem } from './formula-item.ts'
import { FormulaItemBase } from './formula-item-base.ts'

/** Learns which linked workbook a formula reads. */
class LinkedFormulaItem extends FormulaItemBase {
  #linkId: string | undefined

  getLinkId(): string | undefined {
    return this.#linkId
  }

  setLinkId(linkId: string): void {
    this.#linkId = linkId
  }
}

/** What a linked workbook has in a range, as far as it is known. */
export function readExternalValue(
  workbook: Workbook,
  linkId: string,
  range: string,
  item: EvalItem | undefined,
): unknown {
  if (item instanceof LinkedFormulaItem) item.setLinkId(linkId)
  // A workbook that can't be changed has only the values that it was saved with.
  if (!workbook.canChange()) return workbook.storedLinks?.getValue(linkId, range) ?? errors.loading
  const links = workbook.getExternalManager()
  // No cell would show the value once it is there, so nothing asks for it.
  if (!item && !links.hasExternalValue(linkId, range)) return errors.loading
  const source = links.getExternalValue(linkId, range)
  if (item instanceof FormulaItem) {
    item.addExternalRef(source)
    if (source.isLoading()) workbook.getNotifier()?.onExternalRequest(linkId)
  }
  return source.getValue()
}

export function callsImportRange(formula: string): boolean {
  // The plain text is searched first, which is fast: few formulas call it, and a sheet may have a hundred thousand.
  return /importrange/i.test(formula) && tokenizeFormula(formula).getTokens().some(isImportRange)
}

function isImportRange(token: FormulaToken): boolean {
  return token.isFunction() && token.getText().toUpperCase() === 'IMPORTRANGE'
}

/** The texts of a call of IMPORTRANGE, as far as it is read, or of all that stands outside of such calls */
interface Frame {
  readonly texts: string[]
  /** Parentheses in it that aren't closed yet */
  openCount: number
}

/** The formula with the present values in place of what it reads from these workbooks. */
export function getUnlinkedFormula(item: FormulaItem, linkIds: readonly string[]): string {
  const outer: Frame = { texts: [], openCount: 0 }
  const frames = [outer]
  for (const token of tokenizeFormula(item.formula)) {
    if (isImportRange(token)) frames.push({ texts: [], openCount: 0 })
    const frame = frames.at(-1)!
    frame.texts.push(token.getText())
    if (token.isLeftParenthesis()) frame.openCount++
    if (!token.isRightParenthesis()) continue
    frame.openCount--
    if (frame === outer || frame.openCount !== 0) continue
    frames.pop()
    frames.at(-1)!.texts.push(unlinkCall(frame.texts.join(''), item, linkIds))
  }
  // Calls that were left open stay as they are.
  return frames.flatMap(frame => frame.texts).join('')
}

function unlinkCall(call: string, { sheet }: FormulaItem, linkIds: readonly string[]): string {
  const item = new LinkedFormulaItem()
  const engine = asComputing(sheet.getWorkbook()).getFormulaParser()
  const { error, result } = engine.exec(call, { sheetId: sheet.sheetId, item })
  const linkId = item.getLinkId()
  if (linkId === undefined || !linkIds.includes(linkId)) return call
  return toConstant(error === errors.loading ? errors.ref : (error ?? result))
}

/** The value as a formula writes it. */
function toConstant(value: unknown): string {
  if (Array.isArray(value)) {
    const rows = value.map(row => (Array.isArray(row) ? row : [row]))
    return `{${rows.map(row => row.map(one => toConstant(getFirstValue(one))).join(', ')).join('; ')}}`
  }
  if (isError(value)) return value.message
  // Formulas take these in any case. Apps know them written so.
  if (typeof value === 'boolean') return value ? 'True' : 'False'
  if (typeof value === 'number') return String(value)
  return quoteFormulaString(String(value ?? ''))
}
