import { ConditionDependency, type RuleOwner } from '../../formula/depend/rule-items.ts'
import { isFormulaAbsolute } from '../../syntax/absolute-references.ts'
import { isError } from '../../syntax/error-values.ts'
import { getFormulaRanges } from '../../syntax/formula-ranges.ts'
import { quoteFormulaString } from '../../syntax/string-literal.ts'
import { tokenizeFormula } from '../../syntax/token-list.ts'
import { PairToken } from '../../syntax/tokens.ts'

/** What averages, ranks and shares of whole ranges are computed with. All give the same wherever they stand. */
const rangeFunctions: ReadonlySet<string> = new Set(
  `AVERAGE COUNT COUNTA INT LARGE MAX MEDIAN MIN PERCENTILE PERCENTILE.EXC PERCENTILE.INC QUARTILE
  QUARTILE.EXC QUARTILE.INC ROUND SMALL STDEV STDEV.P STDEV.S STDEVP SUM VAR VAR.P VAR.S VARP`.split(
    /\s+/,
  ),
)

/** A formula in pieces. */
interface Piece {
  readonly text: string
  /** A call that means the same for all cells of a rule. */
  readonly isShared: boolean
}

/**
 * Puts values in place of the calls that are the same for all cells of a rule. Otherwise a rule for the ten
 * highest values would sort the column once for each cell.
 */
export class SharedCalls {
  readonly #owner: RuleOwner
  /** Tells the owner when a value is no longer right. */
  readonly #dependency: ConditionDependency
  #formula = ''
  #resolved: string | undefined

  constructor(owner: RuleOwner) {
    this.#owner = owner
    this.#dependency = new ConditionDependency(owner)
  }

  resolve(formula: string): string {
    if (formula !== this.#formula || this.#resolved === undefined) {
      this.#formula = formula
      this.#resolved = this.#evaluate(splitFormula(formula))
    }
    return this.#resolved
  }

  clear(): void {
    this.#resolved = undefined
    this.#dependency.unregister()
  }

  #evaluate(pieces: readonly Piece[]): string {
    const calls = pieces.filter(piece => piece.isShared)
    const { formula } = this.#owner.getSheet()
    const refs = calls.flatMap(call => getFormulaRanges(call.text))
    if (!formula || calls.length === 0 || formula.checkCrossRefError(refs) !== undefined) {
      return this.#formula
    }
    this.#dependency.register(formula.mapFormulaRange(refs))
    return pieces.map(({ text, isShared }) => (isShared ? this.#readValue(text) : text)).join('')
  }

  /** The value of a call as a formula writes it, or the call itself where it has no single value, or none yet. */
  #readValue(call: string): string {
    const { sheetId, workbook } = this.#owner.getSheet()
    if (!workbook.canCompute()) return call
    const { error, result, delayCalc } = workbook.getFormulaParser().exec(call, { sheetId })
    const value = error ?? result
    if (delayCalc || Array.isArray(value)) return call
    if (isError(value)) return value.message
    return typeof value === 'string' ? quoteFormulaString(value) : `(${String(value ?? 0)})`
  }
}

function splitFormula(formula: string): Piece[] {
  const tokens = tokenizeFormula(formula).getTokens()
  const pieces: Piece[] = []
  for (let at = 0; at < tokens.length; at++) {
    const open = tokens[at + 1]
    const close = tokens[at]!.isFunction() && open instanceof PairToken ? open.getPair() : null
    const call = close ? tokens.slice(at, tokens.indexOf(close, at) + 1) : []
    const text = call.map(token => token.getText()).join('')
    const isShared =
      call.some(token => token.isRange()) &&
      isFormulaAbsolute(text) &&
      call.every(token => !token.isVariable()) &&
      call.every(token => !token.isFunction() || rangeFunctions.has(token.getText().toUpperCase()))
    pieces.push({ text: isShared ? text : tokens[at]!.getText(), isShared })
    if (isShared) at += call.length - 1
  }
  return pieces
}
