import * as errors from '../../syntax/error-values.ts'
import type { FormulaHandler } from '../../syntax/formula-handler.ts'
import { createFormulaParser } from '../../syntax/parser.ts'
import { getArguments } from './call-function.ts'
import type { FunctionTable } from './formula-function.ts'

/** A part of a formula, by what its text alone tells. */
interface Part {
  canBeArray: boolean
}

/** Tells by a formula's text whether it can give an array. Most of a sheet can't, and need not be measured. */
export function createArrayCheck(context: {
  readonly functions: FunctionTable
}): (formula: string) => boolean {
  const handler: FormulaHandler<Part, Part[]> = {
    createExpr: () => ({ canBeArray: false }),
    createCellRefExpr: () => ({ canBeArray: false }),
    createConstantArrayExpr: () => ({ canBeArray: true }),
    createColRefExpr: () => ({ canBeArray: true }),
    createRowRefExpr: () => ({ canBeArray: true }),
    getVariableExpr: () => ({ canBeArray: true }),
    addCellRef(left) {
      left.canBeArray = true
    },

    callOperator: (_name, operands) => ({ canBeArray: operands.some(one => one.canBeArray) }),
    callFunction(name, args) {
      // Not kept: the functions may come later.
      const target = context.functions.get(name)
      if (!target) return { canBeArray: false }
      if (target.size === 'evaluate') return { canBeArray: true }
      const rules = getArguments(target, args.length)
      const isMeasured = typeof target.size === 'function'
      return {
        canBeArray: args.some(
          (one, at) => one.canBeArray && (isMeasured || rules[at]?.scope === 'element'),
        ),
      }
    },
    callValue: () => ({ canBeArray: true }),
    enterFunction() {},
    leaveFunction() {},
    createArgs: (...first: Part[]) => first,
    pushArgs: (args, value) => args.push(value),

    // Any value will do: it is only asked whether a part can be an array.
    getErrorFromText: () => errors.na,
    numberify: () => 0,
    extractString: () => '',
  }
  const parser = createFormulaParser(handler)
  return formula => {
    try {
      return parser.parse(formula).canBeArray
    } catch {
      // The text is no formula.
      return false
    }
  }
}
