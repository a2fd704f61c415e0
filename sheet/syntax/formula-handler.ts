import type { ErrorValue } from './error-values.ts'

export type Constant = number | string | boolean | ErrorValue

export type OperatorName =
  'invert' | 'plus' | '%' | '^' | '*' | '/' | '+' | '-' | '&' | '<>' | '<=' | '>=' | '=' | '<' | '>'

/** An argument that is evaluated when its function asks for it. */
export interface LazyArgument<Value> {
  /** Of an argument that is a name and nothing else */
  readonly name: string | undefined
  evaluate(): Value
}

/** Calls functions that choose which of their arguments are evaluated. */
export interface LazyCalls<Value> {
  isLazy(upperCaseName: string): boolean
  /** Takes the place of `enterFunction` and all that comes after it for the same call. */
  callLazily(upperCaseName: string, args: readonly LazyArgument<Value>[]): Value
}

/**
 * Gives the parts of a formula their values. The parser calls it from the inside out and from left to
 * right, so a construct's own call comes after those of its operands or arguments.
 */
export interface FormulaHandler<Value, Arguments> {
  /** Comes before any call for the function's arguments. */
  enterFunction(upperCaseName: string): void
  /** Comes after those, just before `callFunction`. */
  leaveFunction(nameAsWritten: string): void
  callFunction(upperCaseName: string, args: Arguments): Value
  /** Calls what LAMBDA gave, as in LAMBDA(x,x*2)(3). It is entered and left as another LAMBDA. */
  callValue(called: Value, args: Arguments): Value
  callOperator(name: OperatorName, operands: Value[]): Value

  /** Without it, all arguments of all functions are evaluated. */
  readonly lazyCalls?: LazyCalls<Value>

  createArgs(first?: Value): Arguments
  pushArgs(args: Arguments, value: Value): void

  /** Without a constant: an argument that was left out. */
  createExpr(constant?: Constant): Value
  createConstantArrayExpr(rows: Constant[][]): Value
  /** The prefix is as written, with "!". */
  createCellRefExpr(label: string, sheetPrefix?: string): Value
  createColRefExpr(label: string, sheetPrefix?: string): Value
  createRowRefExpr(label: string, sheetPrefix?: string): Value
  /** The left value takes in the right one, as in A1:B2. */
  addCellRef(left: Value, right: Value): void
  /** Here the prefix comes without its "!". */
  getVariableExpr(name: string, sheetPrefix?: string): Value

  getErrorFromText(upperCaseText: string): ErrorValue
  numberify(text: string): number
  extractString(literal: string): string
}
