import { BoundedCache } from '#common/bounded-cache.ts'
import { compileFormula } from './compile.ts'
import type { FormulaHandler } from './formula-handler.ts'
import { type FormulaProgram, runProgram } from './program.ts'

export interface FormulaParser<Value> {
  /** The formula's value. Throws a `FormulaSyntaxError`, before any call, when the text is none. */
  parse(text: string): Value
}

// For names and rules, whose formulas are read for many cells in a row. A larger one makes long columns of
// formulas half as slow again: programs that live on for a while cost more than compiling them anew.
const programs = new BoundedCache<string, FormulaProgram>(256)

/** Parses may be nested: a handler that meets a defined name parses the formula behind it. */
export function createFormulaParser<Value, Arguments>(
  handler: FormulaHandler<Value, Arguments>,
): FormulaParser<Value> {
  return { parse: text => runProgram(getProgram(text), handler) }
}

function getProgram(text: string): FormulaProgram {
  let program = programs.get(text)
  if (!program) {
    program = compileFormula(text)
    programs.set(text, program)
  }
  return program
}
