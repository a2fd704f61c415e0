import type { LabelCoord } from './coord-labels.ts'
import { isReferenceToken } from './range-group-token.ts'
import {
  CellRangeRef,
  ColRangeRef,
  type FormulaRef,
  NameRef,
  type PlacedRef,
  RowRangeRef,
} from './references.ts'
import { getParts } from './rewrite-references.ts'
import { tokenizeFormula } from './token-list.ts'
import type { FormulaToken } from './tokens.ts'

/** What a token names, or null when it names nothing. */
export function tokenToRange(token: FormulaToken): FormulaRef | null {
  if (!isReferenceToken(token)) return null
  const sheetName = token.getSheetName()
  if (token.isVariable()) return new NameRef(token.getValue().toLowerCase(), sheetName)
  return partsToRange(getParts(token), sheetName)
}

/** The smallest range around the places, which are all cells, all rows or all columns. */
export function partsToRange(
  parts: readonly LabelCoord[],
  sheetName: string | undefined,
): PlacedRef | null {
  let [top, left] = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY]
  let [bottom, right] = [Number.NEGATIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const { row, col } of parts) {
    if (row !== undefined) {
      top = Math.min(top, row)
      bottom = Math.max(bottom, row)
    }
    if (col !== undefined) {
      left = Math.min(left, col)
      right = Math.max(right, col)
    }
  }
  const [hasRows, hasCols] = [top <= bottom, left <= right]
  if (hasRows && hasCols) {
    return new CellRangeRef({ row: top, col: left }, { row: bottom, col: right }, sheetName)
  }
  if (hasRows) return new RowRangeRef(top, bottom, sheetName)
  return hasCols ? new ColRangeRef(left, right, sheetName) : null
}

/** The range when the text is that and nothing more; names don't count. */
export function getSingleFormulaRange(text: string): PlacedRef | null {
  const tokens = tokenizeFormula(text)
  const range = tokens.size() === 1 ? tokenToRange(tokens.get(0)!) : null
  return range instanceof NameRef ? null : range
}

// Names in quotes are bounded, or a list of open quotes would be read to its end for each item.
const sheetPrefix = /^(?:'(?:[^']|''){1,1000}'!|[^!,]*!)/

/** Cuts a list of ranges at its commas, but not at those in a sheet's name. */
export function splitRangeList(text: string): string[] {
  const items: string[] = []
  let rest = text.trim()
  while (rest !== '') {
    const prefix = sheetPrefix.exec(rest)?.[0] ?? ''
    const comma = rest.indexOf(',', prefix.length)
    if (comma === -1) {
      items.push(rest)
      break
    }
    items.push(rest.slice(0, comma).trim())
    rest = rest.slice(comma + 1).trim()
  }
  return items
}
