import { fileSignatures } from '#sheet/formula/functions/function-signatures.ts'
import type { BlockSize } from '#sheet/model/workbook/snapshot.ts'
import { extractSheetName, toSheetPrefix } from '#sheet/syntax/labels.ts'
import {
  type CellReference,
  hasSeveralCells,
  intersect,
  isRelative,
  measureReference,
  wrapReference,
} from './cell-reference.ts'
import { anyBlock, fitBlock, oneCell } from './fit-block.ts'
import { type FormulaContext, type FormulaPlace, mostNestedNames } from './formula-context.ts'
import { cutIntoTokens, nameSheet, spellSheets, UncomputableFormula } from './formula-tokens.ts'
import { findCells, findSheetSpan, isIntersection, measureList } from './found-tokens.ts'
import { listFunctions } from './list-functions.ts'
import { plainFormula } from './plain-formula.ts'
import { spellUnions } from './range-unions.ts'
import { resolveTableReferences } from './table-references.ts'
import { calledValue, type Token, TokenFrames } from './token-frames.ts'

/** A part of a formula: text, or cells that are written anew for each cell that has the formula. */
export type Piece = string | CellReference

interface Surroundings {
  /** the cell that the formula was written for */
  readonly home: FormulaPlace
  readonly context: FormulaContext
  /** What an array formula was entered for. Others fill their own cell alone. */
  readonly block: BlockSize | undefined
  /** how many names lead here, each used by the one before */
  readonly depth: number
}

/** What a name may stand for without giving its cells: a range that grows with the data, or a list. */
const severalValues = /^\s*(?:\{|(?:OFFSET|INDIRECT)\()|:\s*(?:INDEX|OFFSET)\(/i

/** Stands for a list whose size only its formula tells. */
const someList: BlockSize = { height: 2, width: 2 }

/** Letters of all formulas that are written out in another one, in the place of "F2#". Each may hold others in turn. */
const mostSpelled = 500

/** Letters. People can type a fourth of them, but files write out in full what is typed in short. */
const longestFormula = 32_768

/** References and texts of a formula with all that its names stand for */
const mostPieces = 10_000

/** What each name stands for on a sheet; undefined where that can't be computed, or while it is read. */
const meaningsOf = new WeakMap<FormulaContext, Map<string, readonly Piece[] | undefined>>()

/** Throws `UncomputableFormula` for one that the engine can't compute. */
export function readPieces(formula: string, around: Surroundings): Piece[] {
  const { home, context, depth } = around
  if (formula.length > longestFormula || depth > mostNestedNames) throw new UncomputableFormula()
  const whole = resolveTableReferences(plainFormula(formula), context, home)
  if (whole === undefined) throw new UncomputableFormula()
  const tokens = spellUnions(spellSheets(cutIntoTokens(whole), context))
  return new PieceReader(tokens, around).read()
}

/**
 * What a name stands for, as it reads in the sheet's first cell. Names may use each other many times, so each is read
 * once.
 */
function readMeaning(
  definition: string,
  corner: FormulaPlace,
  context: FormulaContext,
  depth: number,
): readonly Piece[] {
  const meanings = meaningsOf.get(context) ?? new Map<string, readonly Piece[] | undefined>()
  meaningsOf.set(context, meanings)
  const key = `${corner.sheetName}!${definition}`
  if (!meanings.has(key)) {
    meanings.set(key, undefined)
    meanings.set(key, readPieces(definition, { home: corner, context, block: anyBlock, depth }))
  }
  const pieces = meanings.get(key)
  if (!pieces) throw new UncomputableFormula()
  return pieces
}

class PieceReader {
  readonly #tokens: readonly Token[]
  readonly #home: FormulaPlace
  readonly #context: FormulaContext
  readonly #depth: number
  /** what the formula may fill: its own cell alone, unless it is an array formula */
  readonly #block: BlockSize
  readonly #frames: TokenFrames
  readonly #pieces: Piece[] = []
  /** The names that the formula itself defines by LET and LAMBDA, in lower case */
  readonly #ownNames = new Set<string>()
  /** The size of what the formula gives, as far as its ranges and lists tell. */
  #result = { ...oneCell, isSure: true }
  #at = 0
  #spelled = 0
  /** Pairs of ranges whose common cells are still to be found */
  #intersections = 0

  constructor(tokens: readonly Token[], { home, context, block, depth }: Surroundings) {
    this.#tokens = tokens
    this.#home = home
    this.#context = context
    this.#depth = depth
    this.#block = block ?? oneCell
    this.#frames = new TokenFrames(tokens, block !== undefined)
  }

  read(): Piece[] {
    while (this.#at < this.#tokens.length) {
      if (this.#readSheets() || this.#readCells() || this.#readName() || this.#readSpill()) continue
      this.#readOther()
    }
    // The engine has no such operator.
    if (this.#intersections > 0) throw new UncomputableFormula()
    const around = fitBlock(this.#result, this.#block)
    return around ? [around[0], ...this.#pieces, around[1]] : this.#pieces
  }

  /** The same cells of several sheets are written one after the other. */
  #readSheets(): boolean {
    const span = findSheetSpan(this.#tokens, this.#at, this.#context)
    if (!span) return false
    const { sheetNames: names, findSheetName } = this.#context
    const ends = span.names
      .map(name => names.indexOf(findSheetName(name) ?? name))
      .sort((a, b) => a - b)
    const { opener = '' } = this.#frames
    this.#at += span.length
    const cells = this.#takeCells('')
    // Only a function can take the cells of each sheet as an argument of their own.
    if (ends[0] === -1 || !cells || !fileSignatures.has(opener)) {
      throw new UncomputableFormula()
    }
    for (const [index, name] of names.slice(ends[0], ends[1]! + 1).entries()) {
      if (index > 0) this.#pieces.push(',')
      this.#pieces.push({ ...cells, prefix: toSheetPrefix(name) })
    }
    return true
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
    const found = findCells(this.#tokens, this.#at)
    if (!found) return undefined
    this.#at += found.length
    return { prefix, parts: found.parts, isReduced: false }
  }

  #pushReference(reference: CellReference, start: number): void {
    const former = this.#pieces.at(-2)
    if (isIntersection(this.#tokens, start - 1) && typeof former === 'object') {
      this.#intersections--
      const common = intersect(former, reference, this.#home.sheetName)
      if (!common) throw new UncomputableFormula()
      this.#pieces.splice(-2, 2, common)
      return
    }
    const isReduced = hasSeveralCells(reference) && this.#wantsOneValue(start)
    if (!isReduced) this.#noteSize(measureReference(reference))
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
    if (this.#frames.isNamed(start)) this.#ownNames.add(name.toLowerCase())
    if (!sheet && this.#ownNames.has(name.toLowerCase())) {
      this.#pieces.push(name)
      return true
    }
    const table = sheet ? undefined : this.#context.tables.get(name.toLowerCase())
    const sheetName = sheet ? extractSheetName(sheet) : this.#home.sheetName
    const definition = table ? `${name}[]` : this.#context.definitionOf(name, sheetName)
    if (definition === undefined) {
      this.#pieces.push(sheet + name)
      return true
    }
    this.#pushMeaning(definition, start, { text: sheet + name, isTable: table !== undefined })
    return true
  }

  /** What a name stands for, or the name itself where the engine can take that. */
  #pushMeaning(
    definition: string,
    start: number,
    name: { readonly text: string; readonly isTable: boolean },
  ): void {
    const wantsOneValue = this.#wantsOneValue(start)
    if (severalValues.test(definition) && wantsOneValue) throw new UncomputableFormula()
    const corner = { ...this.#home, row: 0, col: 0 }
    const pieces = readMeaning(definition, corner, this.#context, this.#depth + 1)
    const [only] = pieces
    if (pieces.length === 1 && typeof only === 'object') {
      const isIntersected =
        isIntersection(this.#tokens, start - 1) || isIntersection(this.#tokens, this.#at)
      const isKept = !name.isTable && !isRelative(only) && !wantsOneValue && !isIntersected
      if (isKept) {
        this.#noteSize(measureReference(only))
        this.#pieces.push(name.text)
      } else {
        this.#pushReference(this.#moveHere(only), start)
      }
    } else if (pieces.some(piece => typeof piece === 'object' && isRelative(piece))) {
      if (this.#pieces.length + pieces.length > mostPieces) throw new UncomputableFormula()
      const here = pieces.map(piece => (typeof piece === 'string' ? piece : this.#moveHere(piece)))
      this.#pieces.push('(', ...here, ')')
    } else {
      this.#pieces.push(name.text)
    }
  }

  #moveHere(reference: CellReference): CellReference {
    return wrapReference(reference, { down: this.#home.row, right: this.#home.col })
  }

  #readOther(): void {
    const at = this.#at
    const { symbol, text } = this.#tokens[at]!
    this.#at++
    if (isIntersection(this.#tokens, at)) this.#intersections++
    if (symbol === 'FUNCTION') {
      this.#open(text.toUpperCase())
      return
    }
    const isCall = symbol === '(' && this.#tokens[at - 1]?.symbol === ')'
    if (isCall && !this.#frames.hasClosedLambda) throw new UncomputableFormula()
    if (symbol === '(') this.#frames.open(isCall ? calledValue : '', at)
    if (symbol === '{') {
      this.#noteSize(measureList(this.#tokens, at))
      this.#frames.open(symbol, at)
    }
    if (symbol === ')' || symbol === '}') this.#frames.close()
    // Several ranges as one: the engine has no such thing.
    if (symbol === 'COMMA' && !this.#frames.nextArgument()) throw new UncomputableFormula()
    const isAddress = symbol === 'STRING' && this.#frames.opener === 'INDIRECT'
    this.#pieces.push(isAddress ? this.#writeAddress(text) : text)
  }

  /** The engine knows no tables, which `INDIRECT("Sales[Amount]")` names. */
  #writeAddress(literal: string): string {
    const name = literal.slice(1, -1)
    const isTable = this.#context.tables.has(name.toLowerCase())
    if (!isTable && !name.includes('[')) return literal
    const isWhole = /^"[^"]*"$/.test(literal) && this.#frames.isFirstArgument(this.#at - 1)
    const address = isWhole
      ? resolveTableReferences(isTable ? `${name}[]` : name, this.#context, this.#home)
      : undefined
    if (address === undefined) throw new UncomputableFormula()
    return `"${address}"`
  }

  /** "F2#", in files `ANCHORARRAY(F2)`, is all that the formula in F2 fills. This formula is put in its place. */
  #readSpill(): boolean {
    // The name, "(", perhaps a sheet, the cell, and ")".
    const [opener, , ...rest] = this.#tokens.slice(this.#at, this.#at + 5)
    if (opener?.symbol !== 'FUNCTION' || opener.text.toUpperCase() !== 'ANCHORARRAY') return false
    const sheet = rest[0]?.symbol === 'SHEETNAME' ? rest.shift()!.text : ''
    const [cell, close] = rest
    if (cell?.symbol !== 'CELL' || close?.symbol !== ')') throw new UncomputableFormula()
    const sheetName = sheet ? extractSheetName(sheet) : this.#home.sheetName
    const formula = this.#context.spills
      .get(`${sheetName}!${cell.text.replaceAll('$', '').toUpperCase()}`)
      ?.writeHome()
    this.#spelled += formula?.length ?? 0
    if (formula === undefined || this.#spelled > mostSpelled) throw new UncomputableFormula()
    this.#at += sheet ? 5 : 4
    const isHere = sheetName === this.#home.sheetName
    this.#pieces.push(`(${isHere ? formula : nameSheet(formula, sheet)})`)
    return true
  }

  /** Writes the name of a function and the parenthesis behind it. */
  #open(name: string): void {
    const bracket = this.#at++
    // Written "@": the range's cell in this row or column.
    const isSingle = name === 'SINGLE'
    if (!isSingle && !fileSignatures.has(name) && !this.#isDefined(name)) {
      throw new UncomputableFormula()
    }
    if (listFunctions.has(name)) this.#noteSize(someList, false)
    this.#frames.open(name, bracket - 1, bracket)
    this.#pieces.push(isSingle ? '(' : `${name}(`)
  }

  /** Whether the formula or the workbook says what the function does. */
  #isDefined(name: string): boolean {
    if (this.#ownNames.has(name.toLowerCase())) return true
    const definition = this.#context.definitionOf(name, this.#home.sheetName)
    return definition !== undefined && /^LAMBDA\(/i.test(plainFormula(definition))
  }

  #wantsOneValue(start: number): boolean {
    return this.#frames.wantsOneValue(start, this.#at - 1)
  }

  #noteSize({ height, width }: BlockSize, isSure = true): void {
    if (height === 1 && width === 1) return
    const spreads = this.#frames.spreads()
    if (spreads === 'no') return
    this.#result = {
      height: Math.max(this.#result.height, height),
      width: Math.max(this.#result.width, width),
      isSure: this.#result.isSure && isSure && spreads === 'yes',
    }
  }
}
