import type { FormulaFunction } from '../evaluate/formula-function.ts'
import { annuityFunctions } from './annuities.ts'
import { arrayFunctions } from './arrays.ts'
import { averageFunctions } from './averages.ts'
import { cashFlowFunctions } from './cash-flows.ts'
import { complexFunctions } from './complex.ts'
import { conditionalFunctions } from './conditional.ts'
import { continuousDistributions } from './continuous-distributions.ts'
import { dateFunctions } from './dates.ts'
import { dayCountFunctions } from './day-counts.ts'
import { depreciationFunctions } from './depreciation.ts'
import { discreteDistributions } from './discrete-distributions.ts'
import { dispersionFunctions } from './dispersion.ts'
import { engineeringFunctions } from './engineering.ts'
import { generatingFunctions } from './generated-values.ts'
import { hypothesisTests } from './hypothesis-tests.ts'
import { informationFunctions } from './information.ts'
import { interestFunctions } from './interest.ts'
import { linkFunctions } from './links.ts'
import { logicalFunctions } from './logical.ts'
import { lookupFunctions } from './lookup.ts'
import { numberBaseFunctions } from './number-bases.ts'
import { numberTheoryFunctions } from './number-theory.ts'
import { numeralFunctions } from './numerals.ts'
import { pairFunctions } from './pairs.ts'
import { powerFunctions } from './powers.ts'
import { rankFunctions } from './ranks.ts'
import { referenceFunctions } from './references.ts'
import { roundingFunctions } from './rounding.ts'
import { defineSubtotal } from './subtotal.ts'
import { sumFunctions } from './sums.ts'
import { textFunctions } from './text.ts'
import { textConversionFunctions } from './text-conversion.ts'
import { trigonometricFunctions } from './trigonometry.ts'
import { weekFunctions } from './weeks.ts'
import { workdayFunctions } from './workdays.ts'

/*
 * To add a function, add a record to its family's file, as in logical.ts and information.ts:
 *
 *   ROUND: defineFunction({
 *     args: [number, optional(integer)],
 *     call: (value, digits = 0) => …,
 *   })
 *
 * `args` says how each argument is read and converted, and so what `call` receives; argument.ts in
 * evaluate/ explains the kinds. `repeat` is for further arguments, `hint` for the number format. Errors
 * are returned, never thrown. Inside `call(…) { … }`, `this` is the context: the locale, the formula's
 * own cell, the sheets, and the budget that loops spend. Sizes that arguments ask for are bounded by
 * limits.ts.
 *
 * To test it, add a row to the table in the family's test: a formula and what it gives.
 */

/** All functions by their names in capitals. */
export const functionTable: ReadonlyMap<string, FormulaFunction> = new Map(
  [
    annuityFunctions,
    cashFlowFunctions,
    dateFunctions,
    dayCountFunctions,
    depreciationFunctions,
    generatingFunctions,
    informationFunctions,
    interestFunctions,
    logicalFunctions,
    numberTheoryFunctions,
    numeralFunctions,
    powerFunctions,
    roundingFunctions,
    sumFunctions,
    textConversionFunctions,
    textFunctions,
    trigonometricFunctions,
    weekFunctions,
    workdayFunctions,
    arrayFunctions,
    conditionalFunctions,
    linkFunctions,
    lookupFunctions,
    referenceFunctions,
    { SUBTOTAL: defineSubtotal(name => functionTable.get(name)) },
    averageFunctions,
    complexFunctions,
    continuousDistributions,
    discreteDistributions,
    dispersionFunctions,
    engineeringFunctions,
    hypothesisTests,
    numberBaseFunctions,
    pairFunctions,
    rankFunctions,
  ].flatMap(family => Object.entries(family)),
)
