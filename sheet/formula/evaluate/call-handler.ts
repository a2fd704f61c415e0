/*
 * Answers the parser's callbacks with values instead of building a tree. References and constants
 * become an EvalValue, a defined name has its formula parsed by the same handler, and functions
 * and operators go on to `callFunction` in call-function.ts. Branch arguments of a lazy function
 * are wrapped in a LazyValue rather than evaluated beforehand. Local names, the budget and the
 * depth of lazy calls live in the context, which nested parses share. Subclasses replace single
 * callbacks, so the methods here reach one another through `this`.
 */
import * as errors from '../../syntax/error-values.ts'
import { type ErrorValue, errorsByText } from '../../syntax/error-values.ts'
import type {
  Constant,
  FormulaHandler,
  LazyArgument,
  LazyCalls,
  OperatorName,
} from '../../syntax/formula-handler.ts'
import { extractSheetName } from '../../syntax/labels.ts'
import { createFormulaParser } from '../../syntax/parser.ts'
import { toNumber } from '../../syntax/plain-values.ts'
import { extractString } from '../../syntax/string-literal.ts'
import { callFunction, getArguments } from './call-function.ts'
import type { EvalContext } from './eval-context.ts'
import { EvalValue } from './eval-value.ts'
import { LambdaValue } from './lambda-value.ts'
import { LazyValue } from './lazy-value.ts'
import { maxLazyDepth } from './limits.ts'
import { RefValue } from './ref-value.ts'

/** What a name costs: its formula is evaluated again at each place, which may double at each level. */
const nameSteps = 100

/** Evaluates a formula as its parts are read. */
export class FunctionCallHandler
  implements FormulaHandler<EvalValue, EvalValue[]>, LazyCalls<EvalValue>
{
  /**
   * The handler answers for lazy calls itself, so a subclass's overrides hold for them too.
   */
  readonly lazyCalls: LazyCalls<EvalValue> = this
  protected readonly context: EvalContext

  constructor(context: EvalContext) {
    this.context = context
  }

  getErrorFromText(text: string): ErrorValue {
    return errorsByText.get(text) ?? errors.error
  }

  numberify(text: string): number {
    return toNumber(text)
  }

  extractString(literal: string): string {
    return extractString(literal)
  }

  createExpr(constant?: Constant): EvalValue {
    return EvalValue.fromValue(constant)
  }

  /**
   * Expects at least one row. Rows of unequal length, as in {1,2;3}, give #VALUE!, and a single
   * constant such as {5} becomes plain 5 instead of an array.
   */
  createConstantArrayExpr(rows: Constant[][]): EvalValue {
    const { length } = rows[0]!
    if (rows.some(row => row.length !== length)) return EvalValue.fromValue(errors.value)
    return EvalValue.fromValue(rows.length === 1 && length === 1 ? rows[0]![0] : rows)
  }

  createCellRefExpr(label: string, sheetPrefix?: string): EvalValue {
    return RefValue.createCellRef(label, toSheetName(sheetPrefix))
  }

  createColRefExpr(label: string, sheetPrefix?: string): EvalValue {
    return RefValue.createColRef(label, toSheetName(sheetPrefix))
  }

  createRowRefExpr(label: string, sheetPrefix?: string): EvalValue {
    return RefValue.createRowRef(label, toSheetName(sheetPrefix))
  }

  addCellRef(left: EvalValue, right: EvalValue): void {
    left.addCellRef(right)
  }

  getVariableExpr(name: string, sheetPrefix?: string): EvalValue {
    const { context } = this
    const local = sheetPrefix === undefined ? context.evaluation.names.findLocal(name) : undefined
    // A copy, since calls such as `addCellRef` change a value in place.
    if (local) return local.copy()
    const formula = context.getVariable(name, sheetPrefix)
    if (!formula) return this.#refuseUnknownName()
    // Paid at each use, before parsing. Where Total is Part+Part and Part is Item+Item, one use of
    // Total reads 1 + 2 + 4 = 7 formulas and costs 700.
    context.budget.spend(nameSteps)
    // Parsing with `this` carries a subclass's overrides into the name's formula.
    // CopiedFormulaHandler hands names to a plain handler for that reason.
    const parser = createFormulaParser(this)
    const value = context.evaluation.names.expand(formula, () => parser.parse(formula))
    // It may become one end of a range, as in A1:Total. No text names the cells between, so reading them has to tell that
    // the formula depends on them.
    if (value instanceof RefValue) value.setImplicit()
    return value ?? EvalValue.fromValue(errors.ref)
  }

  /**
   * Does nothing here. DimensionCallHandler overrides it, together with `leaveFunction`, to know
   * which functions surround an argument.
   */
  enterFunction(_upperCaseName: string): void {}

  leaveFunction(_name: string): void {}

  createArgs(...first: EvalValue[]): EvalValue[] {
    return first
  }

  pushArgs(args: EvalValue[], value: EvalValue): void {
    args.push(value)
  }

  callFunction(upperCaseName: string, args: EvalValue[]): EvalValue {
    const target = this.context.functions.get(upperCaseName)
    if (target) return callFunction(target, args, this.context)
    return this.callNamed(upperCaseName, args) ?? this.#refuseUnknownName()
  }

  /** Calls a function that stands behind a name. Undefined where there is none. */
  protected callNamed(name: string, args: readonly EvalValue[]): EvalValue | undefined {
    const { context } = this
    // Where formulas can't define functions, no name stands for one.
    if (!context.functions.has('LAMBDA')) return undefined
    // Tested first, because `getVariableExpr` would mark an unknown name as beyond the engine and
    // return an error, while undefined lets the caller decide.
    if (!context.evaluation.names.findLocal(name) && !context.getVariable(name)) return undefined
    const value = this.getVariableExpr(name)
    return value instanceof LambdaValue ? value.call(args, context) : undefined
  }

  callValue(called: EvalValue, args: EvalValue[]): EvalValue {
    if (called.isError()) return called
    return called instanceof LambdaValue
      ? called.call(args, this.context)
      : EvalValue.fromValue(errors.value)
  }

  callOperator(name: OperatorName, operands: EvalValue[]): EvalValue {
    return callFunction(this.context.language.operators[name], operands, this.context)
  }

  /** A call whose arguments are evaluated late stays on the stack meanwhile, so `maxLazyDepth` limits how many do. */
  isLazy(upperCaseName: string): boolean {
    const { functions, evaluation } = this.context
    // At the limit a lazy function is reported as not lazy, and so is a name that the function
    // table lacks.
    return (functions.get(upperCaseName)?.isLazy ?? false) && evaluation.lazyDepth < maxLazyDepth
  }

  callLazily(upperCaseName: string, given: readonly LazyArgument<EvalValue>[]): EvalValue {
    // Relies on the name being in the function table, as `isLazy` requires.
    const takes = getArguments(this.context.functions.get(upperCaseName)!, given.length)
    return this.context.evaluation.callLazily(() => {
      // Has to precede the arguments: overrides count them and look at the functions entered so
      // far to decide what needs a real value.
      this.enterFunction(upperCaseName)
      const args = this.createArgs()
      for (const [at, one] of given.entries()) {
        this.pushArgs(args, takes[at]?.scope === 'branch' ? new LazyValue(one) : one.evaluate())
      }
      const value = this.callFunction(upperCaseName, args)
      this.leaveFunction(upperCaseName)
      return value
    })
  }

  #refuseUnknownName(): EvalValue {
    this.context.evaluation.isBeyondEngine = true
    return EvalValue.fromValue(errors.name)
  }
}

function toSheetName(prefix: string | undefined): string | undefined {
  return prefix === undefined ? undefined : extractSheetName(prefix)
}
