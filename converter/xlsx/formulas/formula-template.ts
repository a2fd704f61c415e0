import { functionNames } from '#sheet/formula/functions/function-names.ts'
import { labelToCoord } from '#sheet/formula/syntax/coord-labels.ts'
import { escapeSheetName, extractSheetName } from '#sheet/formula/syntax/labels.ts'
import { FormulaLexer } from '#sheet/formula/syntax/lexer.ts'
import type { TokenSymbol } from '#sheet/formula/syntax/token-kinds.ts'
import { arrayFunctions, takesOneValue } from './argument-kinds.ts'
import {
  type CellReference,
  hasSeveralCells,
  intersect,
  isRelative,
  wrapReference,
  writeReference,
} from './cell-reference.ts'
import type { FormulaContext, FormulaPlace } from './formula-context.ts'
import { plainFormula } from './plain-formula.ts'
import { resolveTableReferences } from './table-references.ts'

/** Its stored result is shown instead. */
class UncomputableFormula extends Error {}

interface Token {
  readonly symbol: TokenSymbol
  readonly text: string
}

type Piece = string | CellReference

interface Frame {
  /** In capitals; empty for mere parentheses, "{" for lists. */
  readonly opener: string
  argument: number
  /** Inside, operators work on whole ranges. */
  readonly isArray: boolean
}

/** What a name may stand for without giving its cells: a range that grows with the data, or a list. */
const severalValues = /^\s*(?:\{|(?:OFFSET|INDIRECT)\()|:\s*(?:INDEX|OFFSET)\(/i

/** Names that stand for names come from damaged files. */
const mostNested = 8

/** A formula of the file, to be written for its cell and for those that share it. */
export class FormulaTemplate {
  readonly #pieces: readonly Piece[]
  readonly #home: FormulaPlace

  private constructor(pieces: readonly Piece[], home: FormulaPlace) {
    this.#pieces = pieces
    this.#home = home
  }

  /**
   * Undefined for a formula that the engine can't compute. `isArray` tells that it was entered for a
   * block of cells, where ranges are computed whole.
   */
  static read(
    formula: string,
    home: FormulaPlace,
    context: FormulaContext,
    isArray = false,
  ): FormulaTemplate | undefined {
    try {
      return new FormulaTemplate(readPieces(formula, home, context, isArray, 0), home)
    } catch (error) {
      if (error instanceof UncomputableFormula) return undefined
      throw error
    }
  }

  /** Without "=". Undefined in a cell for which a range has no single value. */
  write(row: number, col: number): string | undefined {
    const distance = { down: row - this.#home.row, right: col - this.#home.col }
    let text = ''
    for (const piece of this.#pieces) {
      const written = typeof piece === 'string' ? piece : writeReference(piece, distance, row, col)
      if (written === undefined) return undefined
      text += written
    }
    return text
  }
}

function readPieces(
  formula: string,
  home: FormulaPlace,
  context: FormulaContext,
  isArray: boolean,
  depth: number,
): Piece[] {
  const text = resolveTableReferences(plainFormula(formula), context, home)
  if (text === undefined || depth > mostNested) throw new UncomputableFormula()
  return new PieceReader(cutIntoTokens(text), home, context, isArray, depth).read()
}

function cutIntoTokens(text: string): Token[] {
  const lexer = new FormulaLexer().setInput(text)
  const tokens: Token[] = []
  for (let symbol = lexer.next(); symbol !== 'EOF'; symbol = lexer.next()) {
    if (symbol === 'error') throw new UncomputableFormula()
    tokens.push({ symbol, text: lexer.yytext })
  }
  return tokens
}

const operators: ReadonlySet<TokenSymbol | undefined> = new Set([
  ...(['+', '-', '*', '/', '^', '&', '%', '=', '<', '>', '<=', '>=', '<>'] as const),
])

class PieceReader {
  readonly #tokens: readonly Token[]
  readonly #home: FormulaPlace
  readonly #context: FormulaContext
  readonly #isArray: boolean
  readonly #depth: number
  readonly #frames: Frame[] = []
  readonly #pieces: Piece[] = []
  #at = 0

  constructor(
    tokens: readonly Token[],
    home: FormulaPlace,
    context: FormulaContext,
    isArray: boolean,
    depth: number,
  ) {
    this.#tokens = tokens
    this.#home = home
    this.#context = context
    this.#isArray = isArray
    this.#depth = depth
  }

  read(): Piece[] {
    while (this.#at < this.#tokens.length) {
      if (this.#readSheets() || this.#readCells() || this.#readName()) continue
      this.#readOther()
    }
    return this.#pieces
  }

  /** The same cells of several sheets are written one after the other. */
  #readSheets(): boolean {
    const span = this.#findSheetSpan()
    if (!span) return false
    const names = this.#context.sheetNames
    const ends = span.names.map(name => names.indexOf(name)).sort((a, b) => a - b)
    const frame = this.#frames.at(-1)
    this.#at += span.length
    const cells = this.#takeCells('')
    if (ends[0] === -1 || !cells || !frame || !functionNames.has(frame.opener)) {
      throw new UncomputableFormula()
    }
    for (const [index, name] of names.slice(ends[0], ends[1]! + 1).entries()) {
      if (index > 0) this.#pieces.push(',')
      this.#pieces.push({ ...cells, prefix: `${escapeSheetName(name)}!` })
    }
    return true
  }

  /** "Jan:Mar!", or "'Jan 1:Mar 3'!" in one token. */
  #findSheetSpan(): { names: readonly string[]; length: number } | undefined {
    const [first, colon, last] = this.#tokens.slice(this.#at, this.#at + 3)
    if (first?.symbol === 'SHEETNAME') {
      const names = extractSheetName(first.text).split(':')
      return names.length === 2 ? { names, length: 1 } : undefined
    }
    if (!first || colon?.symbol !== ':' || last?.symbol !== 'SHEETNAME') return undefined
    const isSheet = this.#context.sheetNames.includes(first.text)
    return isSheet ? { names: [first.text, extractSheetName(last.text)], length: 3 } : undefined
  }

  #readCells(): boolean {
    const start = this.#at
    const prefix = this.#tokens[start]?.symbol === 'SHEETNAME' ? this.#tokens[start].text : ''
    if (prefix) this.#at++
    const cells = this.#takeCells(prefix)
    if (!cells) {
      this.#at = start
      return false
    }
    this.#pushReference(cells, start)
    return true
  }

  #takeCells(prefix: string): CellReference | undefined {
    const first = this.#tokens[this.#at]
    if (first?.symbol === 'COLRANGECELL' || first?.symbol === 'ROWRANGECELL') {
      this.#at++
      return { prefix, parts: first.text.split(':').map(labelToCoord), isReduced: false }
    }
    if (first?.symbol !== 'CELL') return undefined
    const [colon, last] = this.#tokens.slice(this.#at + 1, this.#at + 3)
    const isRange = colon?.symbol === ':' && last?.symbol === 'CELL'
    this.#at += isRange ? 3 : 1
    const labels = isRange ? [first.text, last.text] : [first.text]
    return { prefix, parts: labels.map(labelToCoord), isReduced: false }
  }

  #pushReference(reference: CellReference, start: number): void {
    const [former, space] = this.#pieces.slice(-2)
    const isIntersected =
      typeof former === 'object' && typeof space === 'string' && /^\s+$/.test(space)
    if (isIntersected) {
      const common = intersect(former, reference)
      if (!common) throw new UncomputableFormula()
      this.#pieces.splice(-2, 2, common)
      return
    }
    const isReduced = hasSeveralCells(reference) && this.#wantsOneValue(start)
    this.#pieces.push(isReduced ? { ...reference, isReduced } : reference)
  }

  /** A name that means other cells in each cell is written out, and so is a range used as one value. */
  #readName(): boolean {
    const start = this.#at
    const sheet = this.#tokens[start]?.symbol === 'SHEETNAME' ? this.#tokens[start].text : ''
    const nameToken = this.#tokens[sheet ? start + 1 : start]
    if (nameToken?.symbol !== 'VARIABLE') return false
    const name = nameToken.text
    this.#at += sheet ? 2 : 1
    const table = sheet ? undefined : this.#context.tables.get(name.toLowerCase())
    const sheetName = sheet ? extractSheetName(sheet) : this.#home.sheetName
    const definition = table ? `${name}[]` : this.#context.definitionOf(name, sheetName)
    if (definition === undefined) {
      this.#pieces.push(sheet + name)
      return true
    }
    if (severalValues.test(definition) && this.#wantsOneValue(start)) {
      throw new UncomputableFormula()
    }
    const corner = { ...this.#home, row: 0, col: 0 }
    const pieces = readPieces(definition, corner, this.#context, true, this.#depth + 1)
    const [only] = pieces
    if (pieces.length === 1 && typeof only === 'object') {
      const isKept = !table && !isRelative(only) && !this.#wantsOneValue(start)
      if (isKept) this.#pieces.push(sheet + name)
      else this.#pushReference(this.#moveHere(only), start)
    } else if (pieces.some(piece => typeof piece === 'object' && isRelative(piece))) {
      const here = pieces.map(piece => (typeof piece === 'string' ? piece : this.#moveHere(piece)))
      this.#pieces.push('(', ...here, ')')
    } else {
      this.#pieces.push(sheet + name)
    }
    return true
  }

  #moveHere(reference: CellReference): CellReference {
    return wrapReference(reference, this.#home.row, this.#home.col)
  }

  #readOther(): void {
    const { symbol, text } = this.#tokens[this.#at]!
    this.#at++
    const frame = this.#frames.at(-1)
    if (symbol === 'FUNCTION') {
      this.#open(text.toUpperCase())
      return
    }
    if (symbol === '(' || symbol === '{') this.#push(symbol === '(' ? '' : symbol)
    if (symbol === ')' || symbol === '}') this.#frames.pop()
    if (symbol === 'COMMA' && frame) {
      // Several ranges as one: the engine has no such thing.
      if (!frame.opener) throw new UncomputableFormula()
      frame.argument++
    }
    this.#pieces.push(text)
  }

  /** Takes the parenthesis, too. */
  #open(name: string): void {
    this.#at++
    // Written "@": the range's cell in this row or column.
    const isSingle = name === 'SINGLE'
    if (!isSingle && !functionNames.has(name)) throw new UncomputableFormula()
    this.#push(name)
    this.#pieces.push(isSingle ? '(' : `${name}(`)
  }

  #push(opener: string): void {
    const isArray = (this.#frames.at(-1)?.isArray ?? false) || arrayFunctions.has(opener)
    this.#frames.push({ opener, argument: 0, isArray })
  }

  /** Whether what stands from `start` to here is used as one value. */
  #wantsOneValue(start: number): boolean {
    const frame = this.#frames.at(-1)
    if (frame?.opener === 'SINGLE') return true
    if (this.#isArray || frame?.isArray) return false
    if (operators.has(this.#symbolBeside(start, -1))) return true
    if (operators.has(this.#symbolBeside(this.#at - 1, 1))) return true
    return !frame || takesOneValue(frame.opener, frame.argument)
  }

  #symbolBeside(at: number, step: 1 | -1): TokenSymbol | undefined {
    let beside = at + step
    while (this.#tokens[beside]?.symbol === false) beside += step
    return this.#tokens[beside]?.symbol
  }
}
