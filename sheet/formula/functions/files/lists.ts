import { keepNull } from '../../evaluate/argument.ts'
import type { FunctionFamily } from '../../evaluate/formula-function.ts'
import { arrayFunctions } from '../lookup/arrays.ts'

const { FILTER, SORTBY, UNIQUE } = arrayFunctions

/** Lists in which large and small letters are alike. */
export const fileLists: FunctionFamily = {
  /** An empty cell says no. */
  FILTER: {
    ...FILTER!,
    args: FILTER!.args.map((argument, at) => (at === 1 ? keepNull(argument) : argument)),
  },
  UNIQUE: {
    ...UNIQUE!,
    call(list, ...options) {
      return UNIQUE!.call.apply(this, [spellAlike(list), ...options])
    },
  },
  /** What is alike by its first key is sorted by the next one. */
  SORTBY: {
    ...SORTBY!,
    call(list, ...keys) {
      return SORTBY!.call.apply(this, [list, ...keys.map(spellAlike)])
    },
  },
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
