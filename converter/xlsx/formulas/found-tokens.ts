import type { BlockSize } from '#sheet/model/workbook/snapshot.ts'
import { labelToCoord } from '#sheet/syntax/coord-labels.ts'
import { extractSheetName } from '#sheet/syntax/labels.ts'
import type { TokenSymbol } from '#sheet/syntax/token-kinds.ts'
import type { CellReference } from './cell-reference.ts'
import type { FormulaContext } from './formula-context.ts'
import type { Token } from './token-frames.ts'

/*
 * What the tokens of a formula say from a place on, where it takes several of them. `length` counts these.
 */

/** One cell, two with a colon between, or whole rows or columns; undefined where none is named. */
export function findCells(
  tokens: readonly Token[],
  at: number,
): { readonly parts: CellReference['parts']; readonly length: number } | undefined {
  const first = tokens[at]
  if (first?.symbol === 'COLRANGECELL' || first?.symbol === 'ROWRANGECELL') {
    return { parts: first.text.split(':').map(labelToCoord), length: 1 }
  }
  if (first?.symbol !== 'CELL') return undefined
  const [colon, last] = [tokens[at + 1], tokens[at + 2]]
  const isRange = colon?.symbol === ':' && last?.symbol === 'CELL'
  const labels = isRange ? [first.text, last.text] : [first.text]
  return { parts: labels.map(labelToCoord), length: isRange ? 3 : 1 }
}

/** The first and the last of several sheets: "Jan:Mar!", or "'Jan 1:Mar 3'!" in one token. */
export function findSheetSpan(
  tokens: readonly Token[],
  at: number,
  { findSheetName }: Pick<FormulaContext, 'findSheetName'>,
): { readonly names: readonly string[]; readonly length: number } | undefined {
  const [first, colon, last] = [tokens[at], tokens[at + 1], tokens[at + 2]]
  if (first?.symbol === 'SHEETNAME') {
    const names = extractSheetName(first.text).split(':')
    return names.length === 2 ? { names, length: 1 } : undefined
  }
  if (!first || colon?.symbol !== ':' || last?.symbol !== 'SHEETNAME') return undefined
  const isSheet = findSheetName(first.text) !== undefined
  return isSheet ? { names: [first.text, extractSheetName(last.text)], length: 3 } : undefined
}

const cells = ['CELL', 'COLRANGECELL', 'ROWRANGECELL', 'VARIABLE'] as const
const rangeEnds: ReadonlySet<TokenSymbol | undefined> = new Set([...cells, ')' as const])
const rangeStarts: ReadonlySet<TokenSymbol | undefined> = new Set([
  ...cells,
  ...(['SHEETNAME', 'FUNCTION'] as const),
])

/** Whether white space stands there between two ranges, and so for the cells that they have in common. */
export function isIntersection(tokens: readonly Token[], at: number): boolean {
  const isSpace = tokens[at]?.symbol === false
  return isSpace && rangeEnds.has(tokens[at - 1]?.symbol) && rangeStarts.has(tokens[at + 1]?.symbol)
}

/** The size of the list in braces that opens there. */
export function measureList(tokens: readonly Token[], start: number): BlockSize {
  let height = 1
  let commas = 0
  for (let at = start; at < tokens.length; at++) {
    const { symbol } = tokens[at]!
    if (symbol === '}') break
    if (symbol === 'SEMICOLON') height++
    if (symbol === 'COMMA') commas++
  }
  return { height, width: commas / height + 1 }
}
