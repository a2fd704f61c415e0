import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { toNumber } from '../../../syntax/plain-values.ts'
import { anything, keepNull, omittable, type Plain, reference } from '../../evaluate/argument.ts'
import { callFunction } from '../../evaluate/call-function.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { EvalValue, type Matrix, type Scalar } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { toText } from '../../evaluate/to-text.ts'
import { readRows } from '../cell-area.ts'
import type { Criterion } from '../conditions/criterion.ts'
import { createFileCriterion } from './conditions.ts'

type FindFunction = (name: string) => FormulaFunction | undefined

/** What sums up one field of the records that are wanted */
const summaries = {
  DSUM: 'SUM',
  DCOUNT: 'COUNT',
  DCOUNTA: 'COUNTA',
  DAVERAGE: 'AVERAGE',
  DMAX: 'MAX',
  DMIN: 'MIN',
  DPRODUCT: 'PRODUCT',
  DSTDEV: 'STDEV.S',
  DSTDEVP: 'STDEV.P',
  DVAR: 'VAR.S',
  DVARP: 'VAR.P',
}

/** Functions of a table with a row of headers, and of a second one that has conditions below the same headers */
export function defineRecordFunctions(getFunction: FindFunction): FunctionFamily {
  const family = Object.entries(summaries).map(([name, summary]) => [
    name,
    defineForRecords((values, context) =>
      callFunction(getFunction(summary)!, [EvalValue.fromValue([values])], context),
    ),
  ])
  return {
    ...Object.fromEntries(family),
    DGET: defineForRecords(values =>
      values.length > 1 ? errors.num : (values[0] ?? errors.value),
    ),
  }
}

function defineForRecords(
  summarize: (values: readonly Scalar[], context: EvalContext) => EvalValue | Scalar,
): FormulaFunction {
  return defineFunction({
    args: [reference, omittable(keepNull(anything)), reference],
    hint: 'none',
    call(table, field, conditions) {
      const [headers = [], ...records] = readRows(table, this)
      const column = findColumn(headers, field)
      const isWanted = readConditions(headers, readRows(conditions, this), this)
      if (column === -1 || isError(isWanted)) return errors.value
      const wanted = records.filter(record => {
        this.budget.spend(headers.length)
        return isWanted(record)
      })
      // Without a field, it is the records that count.
      return summarize(
        wanted.map(record => (column === undefined ? 1 : record[column])),
        this,
      )
    },
  })
}

/** By its header or its number, from 1 on. -1 where there is none, undefined where none is asked for. */
function findColumn(headers: readonly Scalar[], field: Plain): number | undefined {
  if (field === null || field === undefined) return undefined
  if (typeof field === 'number') {
    const number = Math.floor(field)
    return number >= 1 && number <= headers.length ? number - 1 : -1
  }
  const name = toText(field).toLowerCase()
  return headers.findIndex(header => toText(header).toLowerCase() === name)
}

/** All conditions of any row must hold. */
function readConditions(
  headers: readonly Scalar[],
  [names = [], ...rows]: Matrix,
  context: EvalContext,
): ((record: readonly Scalar[]) => boolean) | ErrorValue {
  // Undefined below an empty header, where no condition may stand.
  const columns = names.map(name => findColumn(headers, name as Plain))
  const tests: { readonly column: number; readonly criterion: Criterion }[][] = []
  for (const row of rows) {
    const given = row.flatMap((condition, at) =>
      condition === null || condition === '' ? [] : [{ column: columns[at] ?? -1, condition }],
    )
    if (given.some(({ column }) => column === -1)) return errors.value
    tests.push(
      given.map(({ column, condition }) => ({
        column,
        criterion: createFileCriterion(readCondition(condition), context),
      })),
    )
  }
  return record =>
    tests.some(row => row.every(({ column, criterion }) => criterion.test(record[column])))
}

/** A mere word also means all that begin with it. */
function readCondition(condition: Scalar): Scalar {
  const isWord =
    typeof condition === 'string' && !/^[<>=]/.test(condition) && Number.isNaN(toNumber(condition))
  return isWord ? `${condition}*` : condition
}
