import { isErrorLike, isErrorOf } from '../../../syntax/error-like.ts'
import { type ErrorValue, isError, na, name as nameError } from '../../../syntax/error-values.ts'
import {
  anything,
  branch,
  keepNull,
  optional,
  type Plain,
  withErrors,
} from '../../evaluate/argument.ts'
import { Comparator } from '../../evaluate/comparator.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { EvalValue } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { LazyValue } from '../../evaluate/lazy-value.ts'
import { keepNullReading } from '../../evaluate/reading-options.ts'
import { logicalFunctions } from '../logic/logical.ts'
import { referenceFunctions } from '../lookup/references.ts'

type Branch = EvalValue | Plain | ErrorValue

/** An empty cell is still one behind it. */
const handedOn = keepNull(withErrors(anything))

/** They evaluate what they choose, and nothing else. */
export const choosingFunctions: FunctionFamily = {
  IF: { ...logicalFunctions.IF!, isLazy: true },
  IFS: { ...logicalFunctions.IFS!, isLazy: true },
  CHOOSE: { ...referenceFunctions.CHOOSE!, isLazy: true },
  IFERROR: defineRescue(isErrorLike),
  IFNA: defineRescue(value => isErrorOf(value, na)),

  SWITCH: defineFunction({
    args: [keepNull(anything), branch, branch],
    repeat: [branch],
    size: 'evaluate',
    isLazy: true,
    call(value, ...cases) {
      for (let at = 0; at + 1 < cases.length; at += 2) {
        const wanted = readBranch(cases[at], this)
        if (isError(wanted)) return wanted
        if (Comparator.equal(value, wanted)) return cases[at + 1]
      }
      return cases.length % 2 === 1 ? cases.at(-1) : na
    },
  }),

  /** Names and their values take turns, and what is made of them comes last. */
  LET: defineFunction({
    args: [branch, branch, branch],
    repeat: [branch, branch],
    size: 'evaluate',
    isLazy: true,
    call(...parts) {
      const values = new Map<string, EvalValue>()
      return this.withLocals(values, () => {
        for (let at = 0; at + 1 < parts.length; at += 2) {
          const part = parts[at]
          const name = part instanceof LazyValue ? part.name : undefined
          if (name === undefined) return nameError
          values.set(name.toLowerCase(), (parts[at + 1] as EvalValue).settle())
        }
        return (parts.at(-1) as EvalValue).settle()
      })
    },
  }),
}

function defineRescue(isFailure: (value: unknown) => boolean): FormulaFunction {
  return defineFunction({
    args: [handedOn, optional(branch)],
    isLazy: true,
    call: (value, instead) => (isFailure(value) ? instead : value),
  })
}

function readBranch(one: Branch, context: EvalContext): unknown {
  return one instanceof EvalValue ? one.resolve(context, keepNullReading) : one
}
