import { keepNull, reference, withErrors } from '../../evaluate/argument.ts'
import { callFunction } from '../../evaluate/call-function.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { EvalValue } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { readRows } from '../cell-area.ts'
import { arrayFunctions } from '../lookup/arrays.ts'
import { countFunctions } from '../statistics/counts.ts'

const { FILTER, FLATTEN, SORTBY, TRANSPOSE, UNIQUE } = arrayFunctions

/** Lists in which empty cells stay such, and large and small letters are alike. */
export const fileLists: FunctionFamily = {
  /** An empty cell among the conditions leaves out its row or column, as FALSE does. */
  FILTER: withEmptyCells(FILTER!),
  FLATTEN: withEmptyCells(FLATTEN!),
  TRANSPOSE: withEmptyCells(TRANSPOSE!),
  /** Of a range only the cells with a value count, of an array all elements. */
  COUNTA: defineFunction({
    args: [withErrors(reference)],
    repeat: [withErrors(reference)],
    hint: 'none',
    call(...lists) {
      const filled = lists.map(one => fillList(one, this))
      return callFunction(countFunctions.COUNTA!, filled, this)
    },
  }),
  UNIQUE: {
    ...withEmptyCells(UNIQUE!),
    call(list, ...options) {
      return UNIQUE!.call.apply(this, [spellAlike(list), ...options])
    },
  },
  /** Rows whose first keys differ in letter case alone are sorted by the next key. */
  SORTBY: {
    ...SORTBY!,
    call(list, ...keys) {
      return SORTBY!.call.apply(this, [list, ...keys.map(spellAlike)])
    },
  },
}

/** An empty element of an array is a 0. */
function fillList(list: EvalValue, context: EvalContext): EvalValue {
  if (!list.isArray()) return list
  return EvalValue.fromValue(readRows(list, context).map(row => row.map(value => value ?? 0)))
}

function withEmptyCells(target: FormulaFunction): FormulaFunction {
  return { ...target, args: target.args.map(keepNull), repeat: target.repeat.map(keepNull) }
}

/** Texts that differ in large and small letters alone are all spelled as the first of them. */
function spellAlike(list: unknown): unknown {
  if (!Array.isArray(list)) return list
  const spellings = new Map<string, string>()
  return list.map((row: readonly unknown[]) =>
    row.map(value => {
      if (typeof value !== 'string') return value
      const letters = value.toLowerCase()
      const known = spellings.get(letters)
      if (known === undefined) spellings.set(letters, value)
      return known ?? value
    }),
  )
}
