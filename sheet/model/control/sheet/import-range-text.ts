import { quoteSheetName } from '../../../syntax/labels.ts'
import { tokenizeFormula } from '../../../syntax/token-list.ts'
import type { FormulaToken } from '../../../syntax/tokens.ts'

/** Addresses of workbooks have "/oo/r/ID" in them, or "d/s/ID/ID", where both parts together are the id. */
const workbookLink = /\/oo\/r\/(\w+)|d\/s\/(\w+\/[\w-]+)/

/**
 * People paste the address of a workbook into IMPORTRANGE and write its sheets' names as they are. The
 * formula is stored with the workbook's id and with quotes around the sheet's name.
 */
export function normalizeImportRange(formula: string): string {
  if (!formula.toUpperCase().includes('IMPORTRANGE(')) return formula
  const tokens = tokenizeFormula(formula).getTokens()
  const texts = tokens.map(token => token.getText())
  for (const [at, token] of tokens.entries()) {
    const isCall =
      token.isFunction() &&
      token.getText().toUpperCase() === 'IMPORTRANGE' &&
      tokens[at + 1]?.isLeftParenthesis()
    if (!isCall) continue
    const [link, range] = findArguments(tokens, at + 2)
    if (link !== undefined) texts[link] = toLinkId(texts[link]!)
    if (range !== undefined) texts[range] = quoteSheetOfRange(texts[range]!)
  }
  return texts.join('')
}

/** Where the first two arguments stand, each only if it is a text and nothing more. */
function findArguments(tokens: readonly FormulaToken[], start: number): (number | undefined)[] {
  const found: [number[], number[]] = [[], []]
  let argument: 0 | 1 = 0
  let depth = 0
  for (let at = start; at < tokens.length && depth >= 0; at++) {
    const token = tokens[at]!
    if (token.isWhitespace()) continue
    if (token.isLeftParenthesis()) depth++
    else if (token.isRightParenthesis()) depth--
    else if (!token.isComma() || depth > 0) found[argument].push(at)
    else if (argument === 1) break
    else argument = 1
  }
  return found.map(places =>
    places.length === 1 && tokens[places[0]!]!.isString() ? places[0] : undefined,
  )
}

function toLinkId(literal: string): string {
  const [, workbook, document] = workbookLink.exec(literal) ?? []
  const id = workbook ?? document
  return id === undefined ? literal : `"${id}"`
}

function quoteSheetOfRange(literal: string): string {
  const text = literal.slice(1, -1)
  const end = text.lastIndexOf('!')
  const name = text.slice(0, end)
  if (end <= 0 || (name.startsWith("'") && name.endsWith("'"))) return literal
  const quoted = `${quoteSheetName(name)}${text.slice(end)}`
  const tokens = tokenizeFormula(quoted)
  return tokens.size() === 1 && tokens.get(0)!.isRange() ? `"${quoted}"` : literal
}
