import type { FormulaFunction, FunctionTable } from '../../evaluate/formula-function.ts'
import { functionTable } from '../function-table.ts'
import { defineSubtotal } from '../math/subtotal.ts'
import { defineAggregate } from './aggregate.ts'
import { fileAnnuities } from './annuities.ts'
import { fileArrays } from './arrays.ts'
import { fileBonds } from './bonds.ts'
import { fileByteTexts } from './byte-texts.ts'
import { fileClasses } from './classes.ts'
import { fileComplex } from './complex.ts'
import { fileConditions } from './conditions.ts'
import { fileCoupons } from './coupon-periods.ts'
import { fileDates } from './dates.ts'
import { fileDepreciation } from './depreciation.ts'
import { fileDiscounts } from './discounts.ts'
import { fileLambdas } from './lambdas.ts'
import { fileLetters } from './letters.ts'
import { fileLists } from './lists.ts'
import { fileLogic } from './logic.ts'
import { fileLookups } from './lookups.ts'
import { fileMatrices } from './matrices.ts'
import { fileNumbers } from './numbers.ts'
import { countNumbersAlone } from './numbers-alone.ts'
import { fileNumberTexts } from './numbers-as-texts.ts'
import { defineRecordFunctions } from './records.ts'
import { fileReferences } from './references.ts'
import { fileShapes } from './shapes.ts'
import { fileStatistics } from './statistics.ts'
import { readNumbersStrictly } from './strict-numbers.ts'
import { fileTexts } from './texts.ts'
import { fileTrends } from './trends.ts'
import { fileUnits } from './units.ts'

/*
 * What formulas of files mean. Other programs have more functions than ours, and some of the same name give something
 * else there. Which table a function belongs in:
 *
 * - What workbooks that are made here are promised stands in function-table.ts, and never changes for a file.
 * - What files need beside it, and what they mean otherwise, stands in the families below. Both are defined in the same
 *   way, and the kinds of their arguments are listed in function-signatures.ts.
 */

const families = [
  // The next family replaces some functions of this one, so the order matters.
  fileStatistics,
  countNumbersAlone(new Map([...functionTable, ...Object.entries(fileStatistics)])),
  fileLogic,
  fileLambdas,
  fileTexts,
  fileLetters,
  fileByteTexts,
  fileNumberTexts,
  fileNumbers,
  fileComplex,
  fileDates,
  fileArrays,
  fileShapes,
  fileMatrices,
  fileLookups,
  fileReferences,
  fileConditions,
  fileTrends,
  fileClasses,
  fileUnits,
  fileCoupons,
  fileBonds,
  fileDiscounts,
  fileDepreciation,
  { AGGREGATE: defineAggregate(getFileFunction), SUBTOTAL: defineSubtotal(getFileFunction) },
  fileAnnuities,
  fileLists,
  defineRecordFunctions(getFileFunction),
]

/** Only for calls: while the families are put together, the table isn't there yet. */
function getFileFunction(name: string): FormulaFunction | undefined {
  return fileFunctionTable.get(name)
}

/** The functions of files lie over all others. */
export const fileFunctionTable: FunctionTable = readNumbersStrictly(
  new Map([...functionTable, ...families.flatMap(family => Object.entries(family))]),
)
