import type { FunctionTable } from '../evaluate/formula-function.ts'
import { conditionalFunctions } from './conditions/conditional.ts'
import { dateFunctions } from './dates/dates.ts'
import { dayCountFunctions } from './dates/day-counts.ts'
import { weekFunctions } from './dates/weeks.ts'
import { workdayFunctions } from './dates/workdays.ts'
import { bitFunctions } from './engineering/bits.ts'
import { complexFunctions } from './engineering/complex.ts'
import { curveFunctions } from './engineering/curves.ts'
import { numberBaseFunctions } from './engineering/number-bases.ts'
import { informationFunctions } from './logic/information.ts'
import { logicalFunctions } from './logic/logical.ts'
import { arrayFunctions } from './lookup/arrays.ts'
import { linkFunctions } from './lookup/links.ts'
import { lookupFunctions } from './lookup/lookup.ts'
import { referenceFunctions } from './lookup/references.ts'
import { generatingFunctions } from './math/generated-values.ts'
import { numberTheoryFunctions } from './math/number-theory.ts'
import { numeralFunctions } from './math/numerals.ts'
import { powerFunctions } from './math/powers.ts'
import { roundingFunctions } from './math/rounding.ts'
import { defineSubtotal } from './math/subtotal.ts'
import { sumFunctions } from './math/sums.ts'
import { trigonometricFunctions } from './math/trigonometry.ts'
import { annuityFunctions } from './money/annuities.ts'
import { cashFlowFunctions } from './money/cash-flows.ts'
import { depreciationFunctions } from './money/depreciation.ts'
import { interestFunctions } from './money/interest.ts'
import { averageFunctions } from './statistics/averages.ts'
import { continuousDistributions } from './statistics/continuous-distributions.ts'
import { countFunctions } from './statistics/counts.ts'
import { discreteDistributions } from './statistics/discrete-distributions.ts'
import { dispersionFunctions } from './statistics/dispersion.ts'
import { extremeFunctions } from './statistics/extremes.ts'
import { hypothesisTests } from './statistics/hypothesis-tests.ts'
import { pairFunctions } from './statistics/pairs.ts'
import { rankFunctions } from './statistics/ranks.ts'
import { textFunctions } from './text/text.ts'
import { textConversionFunctions } from './text/text-conversion.ts'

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
 * limits.ts. Its name, with the kinds of its arguments, also stands in function-signatures.ts.
 *
 * Workbooks that are made here rely on what a function gives, so that never changes. Where formulas in files of other
 * programs mean something else by the same name, files/ has a function for them, which takes this one's place there.
 *
 * To test it, add a row to the table in the family's test: a formula and what it gives.
 */

/** All functions by their names in capitals. */
export const functionTable: FunctionTable = new Map(
  [
    conditionalFunctions,
    dateFunctions,
    dayCountFunctions,
    weekFunctions,
    workdayFunctions,
    bitFunctions,
    complexFunctions,
    curveFunctions,
    numberBaseFunctions,
    informationFunctions,
    logicalFunctions,
    arrayFunctions,
    linkFunctions,
    lookupFunctions,
    referenceFunctions,
    generatingFunctions,
    numberTheoryFunctions,
    numeralFunctions,
    powerFunctions,
    roundingFunctions,
    { SUBTOTAL: defineSubtotal(name => functionTable.get(name)) },
    sumFunctions,
    trigonometricFunctions,
    annuityFunctions,
    cashFlowFunctions,
    depreciationFunctions,
    interestFunctions,
    averageFunctions,
    countFunctions,
    extremeFunctions,
    continuousDistributions,
    discreteDistributions,
    dispersionFunctions,
    hypothesisTests,
    pairFunctions,
    rankFunctions,
    textFunctions,
    textConversionFunctions,
  ].flatMap(family => Object.entries(family)),
)
