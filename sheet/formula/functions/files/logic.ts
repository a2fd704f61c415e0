/*
 * Chooses between arguments that arrive unevaluated, so that a branch not taken costs nothing and
 * can't cause an error or a circle. SWITCH reads its cases one by one, and LET settles each value
 * and puts it among the local names before it goes on to the next pair. IFERROR and IFNA also have
 * to know which argument wins before the size of their result is clear. AND, OR and XOR choose
 * nothing and share one way of collecting truth values.
 */
import { getFirstValue } from '../../../shared/first-value.ts'
import { isErrorLike, isErrorOf } from '../../../syntax/error-like.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import {
  anything,
  branch,
  countConstants,
  filled,
  keepNull,
  optional,
  type Plain,
} from '../../evaluate/argument.ts'
import { Comparator } from '../../evaluate/comparator.ts'
import { toBoolean } from '../../evaluate/converters.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { EvalValue } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { LazyValue } from '../../evaluate/lazy-value.ts'
import { measureAll } from '../../evaluate/measure.ts'
import { keepNullReading } from '../../evaluate/reading-options.ts'
import { flatten } from '../../evaluate/value-lists.ts'
import { handedOn, logicalFunctions } from '../logic/logical.ts'
import { referenceFunctions } from '../lookup/references.ts'

type Branch = EvalValue | Plain | ErrorValue

/** Functions that choose between their arguments evaluate only what they chose. */
export const fileLogic: FunctionFamily = {
  IF: { ...logicalFunctions.IF!, isLazy: true },
  IFS: { ...logicalFunctions.IFS!, isLazy: true },
  CHOOSE: { ...referenceFunctions.CHOOSE!, isLazy: true },
  AND: defineConnective(values => values.every(Boolean)),
  OR: defineConnective(values => values.some(Boolean)),
  XOR: defineConnective(values => values.filter(Boolean).length % 2 === 1),

  IFERROR: defineRescue(isErrorLike),
  IFNA: defineRescue(value => isErrorOf(value, errors.na)),

  SWITCH: defineFunction({
    args: [keepNull(anything), branch, branch],
    repeat: [branch],
    size: 'evaluate',
    isLazy: true,
    // Cases come in pairs of a wanted value and its result. An odd one at the end is the default:
    // with 1,"one",2,"two","other" the loop looks at places 0 and 2, and "other" is left over.
    call(value, ...cases) {
      for (let at = 0; at + 1 < cases.length; at += 2) {
        const wanted = readBranch(cases[at], this)
        // An error among the wanted values ends the search, but only if no earlier one matched.
        if (isError(wanted)) return wanted
        // The result is handed on unread, so it can still be a range: SUM(SWITCH(1,1,A1:A3)) adds
        // all three cells.
        if (Comparator.equal(value, wanted)) return cases[at + 1]
      }
      return cases.length % 2 === 1 ? cases.at(-1) : errors.na
    },
  }),

  /** Names and their values take turns, and what is made of them comes last, as in LET(x, 2, x * x). */
  LET: defineFunction({
    args: [branch, branch, branch],
    repeat: [branch, branch],
    size: 'evaluate',
    isLazy: true,
    call(...parts) {
      const values = new Map<string, EvalValue>()
      const { names } = this.evaluation
      // The map is handed over while empty and filled inside, which lets each value use the names
      // before it.
      return names.withLocals({ values, outer: names.locals }, () => {
        for (let at = 0; at + 1 < parts.length; at += 2) {
          const part = parts[at]
          const name = part instanceof LazyValue ? part.name : undefined
          if (name === undefined) return errors.name
          // The value is settled before its name enters the map, and just once, so x-x is 0 for a
          // random x. Lower case makes "A" and "a" one name.
          values.set(name.toLowerCase(), (parts[at + 1] as EvalValue).settle())
        }
        // This has to be settled inside the callback too, where the local names apply.
        return (parts.at(-1) as EvalValue).settle()
      })
    },
  }),
}

/** Of cells, only numbers and truth values count. At least one must be there. */
function defineConnective(holds: (values: readonly Plain[]) => boolean): FormulaFunction {
  const values = countConstants(filled(anything), readTruth)
  return defineFunction({
    args: [values],
    repeat: [values],
    hint: 'none',
    call(...areas) {
      const counted = flatten<Plain>(areas).filter(one => one !== null && typeof one !== 'string')
      // Without this check AND of nothing but texts and empty cells would be TRUE, as every() is
      // for an empty list.
      return counted.length > 0 ? holds(counted) : errors.value
    },
  })
}

/** A constant in the formula itself must be a number, TRUE or FALSE, or one of these words as a text. */
function readTruth(constant: unknown): boolean | null | ErrorValue {
  return constant === null ? null : toBoolean(constant)
}

function defineRescue(isFailure: (value: unknown) => boolean): FormulaFunction {
  return defineFunction({
    args: [handedOn, optional(branch)],
    valuedForSize: 1,
    size(args, context) {
      const [tried, instead] = args
      const size = tried!.resolveDimension(context)
      // Each element of a list chooses for itself.
      if (size.height > 1 || size.width > 1) return measureAll(args, context)
      // A single value is tried here already: IFERROR(1/0,{1,2}) takes the two cells of its
      // replacement, while IFERROR(A1,A1:A2) takes one if A1 is no error.
      const needsOther = isFailure(getFirstValue(tried!.resolve(context, keepNullReading)))
      return needsOther && instead ? instead.resolveDimension(context) : size
    },
    isLazy: true,
    call: (value, instead) => (isFailure(value) ? instead : value),
  })
}

function readBranch(one: Branch, context: EvalContext): unknown {
  return one instanceof EvalValue ? one.resolve(context, keepNullReading) : one
}
