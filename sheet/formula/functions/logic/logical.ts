import type { Size } from '#common/size.ts'
import { isErrorLike, isErrorOf } from '../../../syntax/error-like.ts'
import * as errors from '../../../syntax/error-values.ts'
import { isError } from '../../../syntax/error-values.ts'
import {
  type Argument,
  anything,
  boolean,
  branch,
  filled,
  keepNull,
  optional,
  type Plain,
  type Whole,
  whole,
  withErrors,
} from '../../evaluate/argument.ts'
import { toBoolean } from '../../evaluate/converters.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { EvalValue } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { noSize } from '../../evaluate/matrix.ts'
import { measureAll } from '../../evaluate/measure.ts'
import { keepNullReading } from '../../evaluate/reading-options.ts'
import { flatten } from '../../evaluate/value-lists.ts'

const test = keepNull(boolean)
/** An empty cell stays one, and doesn't become an empty text. */
export const handedOn = keepNull(withErrors(anything))

export const logicalFunctions: FunctionFamily = {
  TRUE: defineFunction({ args: [], call: () => true }),
  FALSE: defineFunction({ args: [], call: () => false }),

  NOT: defineFunction({ args: [test], hint: 'none', call: value => !value }),
  // An empty cell counts as false. That can change what AND gives, so only AND reads the empty cells of a range.
  AND: defineConnective(whole(anything), values => values.every(Boolean)),
  OR: defineConnective(filled(anything), values => values.some(Boolean)),
  XOR: defineConnective(filled(anything), values => values.filter(Boolean).length % 2 === 1),

  IF: defineFunction({
    args: [test, branch, optional(branch)],
    size: measureChosen,
    valuedForSize: 1,
    call: (holds, whenTrue, whenFalse = false) => (holds ? whenTrue : whenFalse),
  }),
  IFS: defineFunction({
    args: [withErrors(test), branch],
    repeat: [withErrors(test), branch],
    size: measureChosen,
    valuedForSize: Number.POSITIVE_INFINITY,
    call(...pairs) {
      for (let at = 0; at < pairs.length; at += 2) {
        const holds = pairs[at]
        if (isError(holds)) return holds
        if (holds) return pairs[at + 1]
      }
      return errors.na
    },
  }),

  IFERROR: defineFunction({
    args: [handedOn, optional(handedOn)],
    call: (value, instead) => (isErrorLike(value) ? instead : value),
  }),
  IFNA: defineFunction({
    args: [handedOn, handedOn],
    call: (value, instead) => (isErrorOf(value, errors.na) ? instead : value),
  }),
}

/** The values of ranges count one by one, texts as true unless they are empty. */
function defineConnective(
  argument: Argument<Whole<Plain>>,
  holds: (values: readonly Plain[]) => boolean,
): FormulaFunction {
  return defineFunction({
    args: [argument],
    repeat: [argument],
    hint: 'none',
    call: (...values) => holds(flatten<Plain>(values)),
  })
}

/** Tests and their values take turns; a last value without a test is for when none holds. */
function measureChosen(args: readonly EvalValue[], context: EvalContext): Size {
  const pairCount = Math.floor(args.length / 2)
  for (let at = 0; at < pairCount; at++) {
    const { height, width } = args[2 * at]!.resolveDimension(context)
    // Each cell of such a test chooses for itself, so that any value may be needed.
    if (height > 1 || width > 1) return measureAll(args, context)
  }
  for (let at = 0; at < pairCount; at++) {
    const holds = toBoolean(args[2 * at]!.resolve(context, keepNullReading))
    if (isError(holds)) return noSize
    if (holds) return args[2 * at + 1]!.resolveDimension(context)
  }
  return args.length % 2 === 1 ? args.at(-1)!.resolveDimension(context) : noSize
}
