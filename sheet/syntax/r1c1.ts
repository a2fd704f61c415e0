import type { Axis, Coord } from '../range/coord.ts'
import { type LabelCoord, labelToCoord } from './coord-labels.ts'
import { FormulaLexer } from './lexer.ts'
import { lostReference, writeParts } from './rewrite-references.ts'
import type { Notation, TokenSymbol } from './token-kinds.ts'

// The last ones that a formula in A1 form can name, 9999999 and ZZZ.
const maxRow = 9_999_998
const maxCol = 26 ** 3 + 26 ** 2 + 26 - 1

/** As the lexer cuts them: a range of cells is two cells and ":". */
interface LexedToken {
  readonly symbol: TokenSymbol
  readonly text: string
}

/** The formula with its references relative to the cell, each distance in square brackets. */
export function fromA1ToR1C1(formula: string, row: number, col: number): string {
  const anchor = { row, col }
  return readTokens(formula, 'A1')
    .map(({ symbol, text }) => {
      if (!isReference(symbol)) return text
      return text
        .split(':')
        .map(part => writeRelative(labelToCoord(part), anchor))
        .join(':')
    })
    .join('')
}

/** The formula as the cell has it. A reference that leaves the sheet becomes "#REF!". */
export function fromR1C1ToA1(formula: string, row: number, col: number): string {
  const anchor = { row, col }
  const tokens = readTokens(formula, 'R1C1')
  let result = ''
  for (let at = 0; at < tokens.length; at++) {
    const { symbol, text } = tokens[at]!
    if (!isReference(symbol)) {
      result += text
      continue
    }
    const parts = text.split(':').map(part => readRelative(part, anchor))
    const isLost = parts.some(
      ({ row = 0, col = 0 }) => !isOnSheet(row, maxRow) || !isOnSheet(col, maxCol),
    )
    result += isLost ? lostReference : writeParts(parts)
    // A range is lost with its first cell.
    while (isLost && tokens[at + 1]?.symbol === ':' && tokens[at + 2]?.symbol === 'CELL') at += 2
  }
  return result
}

/** The formula in R1C1 form with rows for columns. */
export function transposeR1C1(formula: string): string {
  return readTokens(formula, 'R1C1')
    .map(({ symbol, text }) => {
      if (symbol === 'COLRANGECELL') return text.replace(/C/gi, 'R')
      if (symbol === 'ROWRANGECELL') return text.replace(/R/gi, 'C')
      return symbol === 'CELL' ? text.replace(/^R(.*)C(.*)$/i, 'R$2C$1') : text
    })
    .join('')
}

/**
 * How near the references of the formulas come to the sheet's start. In A1 form it is the first relative
 * row and column; in R1C1 form, which all callers here have, how far they reach above the cell and to its left.
 */
export function getFormulaBound(formulas: readonly unknown[], isR1C1: boolean): Partial<Coord> {
  let bound: Partial<Coord> = {}
  const add = (axis: Axis, line: number | undefined) => {
    if (line === undefined) return
    const found = bound[axis] ?? line
    // A cell has to stand as far from the start as the farthest of its references reaches back.
    bound[axis] = isR1C1 ? Math.max(found, line) : Math.min(found, line)
  }

  for (const formula of formulas) {
    if (typeof formula !== 'string') continue
    for (const { symbol, text } of readTokens(formula, isR1C1 ? 'R1C1' : 'A1')) {
      // A formula that can't be read makes the whole rule compute nothing: what was found so far doesn't count.
      if (symbol === 'error') bound = {}
      if (!isReference(symbol)) continue
      for (const part of text.split(':')) {
        if (isR1C1) {
          add('row', getDistanceBack(part, 'row'))
          add('col', getDistanceBack(part, 'col'))
          continue
        }
        const { row, col, isRowAbs, isColAbs } = labelToCoord(part)
        if (!isRowAbs) add('row', row)
        if (!isColAbs) add('col', col)
      }
    }
  }
  return bound
}

/** How many rows above and columns left of a cell the two formulas in R1C1 form reach. */
export function getFormulaBoundCoord(formula1: unknown, formula2: unknown): Coord {
  return { row: 0, col: 0, ...getFormulaBound([formula1, formula2], true) }
}

function readTokens(formula: string, notation: Notation): LexedToken[] {
  const lexer = new FormulaLexer(notation).setInput(formula)
  const tokens: LexedToken[] = []
  while (!lexer.done) tokens.push({ symbol: lexer.next(), text: lexer.yytext })
  return tokens
}

function isReference(symbol: TokenSymbol): boolean {
  return symbol === 'CELL' || symbol === 'COLRANGECELL' || symbol === 'ROWRANGECELL'
}

function writeRelative(part: LabelCoord, anchor: Coord): string {
  const write = (axis: Axis, isAbsolute: boolean | undefined): string => {
    const line = part[axis]
    if (line === undefined) return ''
    const letter = axis === 'row' ? 'R' : 'C'
    return isAbsolute ? `${letter}${line + 1}` : `${letter}[${line - anchor[axis]}]`
  }
  return write('row', part.isRowAbs) + write('col', part.isColAbs)
}

/** A letter, then a distance in brackets, a number from 1, or nothing for the cell's own line. */
const relativePart = /([RC])(?:\[(-?\d+)\]|(\d+))?/gi

function readRelative(part: string, anchor: Coord): LabelCoord {
  const coord: LabelCoord = {}
  for (const [, letter, distance, number] of part.matchAll(relativePart)) {
    const isRow = letter!.toUpperCase() === 'R'
    const own = isRow ? anchor.row : anchor.col
    const line = number === undefined ? own + Number(distance ?? 0) : Number(number) - 1
    if (isRow) {
      coord.row = line
      coord.isRowAbs = number !== undefined
    } else {
      coord.col = line
      coord.isColAbs = number !== undefined
    }
  }
  return coord
}

function isOnSheet(line: number, max: number): boolean {
  return 0 <= line && line <= max
}

const distanceBack = { row: /R\[-(\d+)\]/i, col: /C\[-(\d+)\]/i }

function getDistanceBack(part: string, axis: Axis): number | undefined {
  const distance = Number(distanceBack[axis].exec(part)?.[1] ?? 0)
  return distance > 0 ? distance : undefined
}
