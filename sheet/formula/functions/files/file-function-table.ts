import type { FunctionTable } from '../../evaluate/formula-function.ts'
import { functionTable } from '../function-table.ts'
import { choosingFunctions } from './logic.ts'

/*
 * What formulas of files mean. Other programs have more functions than ours, and some of the same name give something
 * else there. Which table a function belongs in:
 *
 * - What a workbook of our own promises, by name and result, stands in function-table.ts, and never changes for a file.
 * - What files need beside it, and what they mean otherwise, stands in the families below. They are defined in the same
 *   way, and their kinds of arguments are listed in function-signatures.ts.
 */

/** The functions of files lie over all others. */
export const fileFunctionTable: FunctionTable = new Map([
  ...functionTable,
  ...[choosingFunctions].flatMap(family => Object.entries(family)),
])
