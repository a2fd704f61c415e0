/*
 * Holds the function descriptions against the formula engine. Their argument counts must match the
 * function table, and the results that their examples promise must match what a workbook
 * calculates. The descriptions are loaded once, before the tests are declared, and one workbook
 * serves all examples.
 */
import { expect, it } from 'vitest'
import { firstOfficeDay, msPerDay } from '#common/days.ts'
import { functionTable } from '../functions/function-table.ts'
import { TestWorkbook } from '../functions/testing/test-workbook.ts'
import { loadFunctionDescriptions } from './function-description.ts'

const descriptions = await loadFunctionDescriptions()
const workbook = new TestWorkbook({})

/** Files may give them one argument more, which makes no difference. */
const withSpare = new Set(['ACCRINT', 'FDIST', 'INDEX'])

it('describes each function with as many arguments as it takes', () => {
  const described = [...descriptions].map(([name, one]) => {
    const required = one.arguments.filter(argument => argument.required !== false).length
    const most =
      one.variadic > 0
        ? Number.POSITIVE_INFINITY
        : one.arguments.length + Number(withSpare.has(name))
    return [name, required, most, one.variadic]
  })
  const taken = [...functionTable].map(([name, { args, repeat }]) => {
    const required = args.filter(argument => !argument.isOptional).length
    const most = repeat.length > 0 ? Number.POSITIVE_INFINITY : args.length
    return [name, required, most, repeat.length]
  })
  // Sets make the order of the functions irrelevant, while a function that only one side has still
  // fails.
  expect(new Set(described)).toEqual(new Set(taken))
})

/** As people read it: dates as such, and numbers with as many digits as the text has. */
function write(value: unknown, expected: string): string {
  if (Array.isArray(value)) {
    // A single cell loses its braces: [[5]] is written 5, but [[5,6]] is written {5,6}.
    if (value.length === 1 && value[0].length === 1) return write(value[0][0], expected)
    const rows = value.map(row => row.map((one: unknown) => write(one, '')).join(','))
    return `{${rows.join(';')}}`
  }
  if (typeof value === 'boolean') return String(value).toUpperCase()
  if (typeof value !== 'number') return String(value)
  // The expected text decides: 45351 becomes 2024-02-29 only where a date is expected.
  if (/^\d+-\d\d-/.test(expected)) {
    return new Date(firstOfficeDay + value * msPerDay).toISOString().slice(0, 10)
  }
  const digits = expected.split('.')[1]
  // For 0.9817 the value is rounded to four digits. Without a decimal point, nine places remain,
  // so 2.4 doesn't pass for 2.
  return digits ? value.toFixed(digits.length) : String(Math.round(value * 1e9) / 1e9)
}

it('gives examples that are true', () => {
  const wrong = [...descriptions.values()].flatMap(({ example }) =>
    example.flatMap(({ formula, description }) => {
      // Examples described in other words promise no value to compare, so they are skipped.
      const expected = /^Gives (.+)$/.exec(description)?.[1]
      if (expected === undefined) return []
      const result = write(workbook.calculate(formula).value, expected)
      // Failures are collected, so that one run names them all.
      return result === expected ? [] : `${formula} gives ${result}, not ${expected}`
    }),
  )
  expect(wrong).toEqual([])
})

it('has notes with lists and tables', () => {
  expect(descriptions.get('TYPE')!.notes).toEqual([
    'These are the kinds:',
    expect.arrayContaining([
      ['Value', 'Result'],
      ['A text', 2],
    ]),
  ])
  expect(descriptions.get('XLOOKUP')!.notes).toHaveLength(4)
})
