import { isDefined } from '#common/is-defined.ts'
import type { Coord } from '../range/coord.ts'
import { copyCoord, type LabelCoord, labelToCoord } from './coord-labels.ts'
import { extractSheetName } from './labels.ts'
import { FormulaLexer } from './lexer.ts'
import { isReferenceToken, type ReferenceToken } from './range-group-token.ts'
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
function partsToRange(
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

/** All that a formula refers to, in order. Without a list of tokens: workbooks have tens of thousands of formulas. */
export function getFormulaRanges(text: string): FormulaRef[] {
  const lexer = new FormulaLexer().setInput(text)
  const found: (FormulaRef | OpenRange)[] = []
  /** The last range of cells, as long as ":" and another cell may follow. */
  let range: OpenRange | undefined
  let followsColon = false
  let prefix: string | undefined
  while (!lexer.done) {
    const symbol = lexer.next()
    const sheetName = prefix && extractSheetName(prefix)
    prefix = symbol === 'SHEETNAME' ? lexer.yytext : undefined
    if (symbol === false) continue
    if (symbol === ':' && range && !followsColon) {
      followsColon = true
      continue
    }
    if (symbol === 'CELL') {
      const part = labelToCoord(lexer.yytext)
      if (range && followsColon) range.parts.push(part)
      else {
        range = { parts: [part], sheetName }
        found.push(range)
      }
    } else {
      range = undefined
      if (symbol === 'VARIABLE') found.push(new NameRef(lexer.yytext.toLowerCase(), sheetName))
      if (symbol === 'COLRANGECELL' || symbol === 'ROWRANGECELL') {
        found.push({ parts: lexer.yytext.split(':').map(labelToCoord), sheetName })
      }
    }
    followsColon = false
  }
  return found
    .map(one => ('parts' in one ? partsToRange(one.parts, one.sheetName) : one))
    .filter(isDefined)
}

interface OpenRange {
  readonly parts: LabelCoord[]
  readonly sheetName: string | undefined
}

/** What a formula refers to where it is copied to. The text is read once for all places. */
export class CopiedReferences {
  readonly #references: readonly {
    readonly parts: readonly LabelCoord[]
    readonly token: ReferenceToken
  }[]

  constructor(formula: string) {
    const tokens = tokenizeFormula(formula).getTokens().filter(isReferenceToken)
    this.#references = tokens.map(token => ({
      parts: token.isVariable() ? [] : getParts(token),
      token,
    }))
  }

  /** References that would leave the sheet are none. */
  at(offset: Coord): FormulaRef[] {
    const found: FormulaRef[] = []
    for (const { parts, token } of this.#references) {
      const copies = parts.map(part => copyCoord(part, offset)).filter(isDefined)
      if (copies.length < parts.length) continue
      const range = token.isVariable()
        ? tokenToRange(token)
        : partsToRange(copies, token.getSheetName())
      if (range) found.push(range)
    }
    return found
  }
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
