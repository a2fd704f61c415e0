/*
 * Times one shared formatter over 100,000 numbers or dates per run, with codes from General to
 * accounting, next to toFixed and an Intl.NumberFormat built once. A code is read at its first
 * value and then kept, so the runs measure writing more than reading.
 */
import { bench, describe } from 'vitest'
import { NumberFormatter } from './number-formatter.ts'

const count = 100_000
const values = Float64Array.from({ length: count }, (_, at) => (at * 7919.123) % 1_000_000)
/**
 * Serials from 40,000 to below 45,000, with changing times of day.
 */
const dates = Float64Array.from({ length: count }, (_, at) => 40_000 + ((at * 0.377) % 5000))

describe('100,000 values', () => {
  const formatter = new NumberFormatter()
  const grouped = new Intl.NumberFormat('en-US', { minimumFractionDigits: 2 })
  const show = (code: string, list: Float64Array) => {
    for (const value of list) formatter.format(code, value)
  }

  bench('toFixed', () => {
    for (const value of values) value.toFixed(2)
  })
  bench('a kept Intl.NumberFormat', () => {
    for (const value of values) grouped.format(value)
  })
  bench('General', () => show('General', values))
  bench('0.00', () => show('0.00', values))
  bench('#,##0.00', () => show('#,##0.00', values))
  bench('accounting', () => show('_(* #,##0.00_);_(* \\(#,##0.00\\);_(* "-"??_);_(@_)', values))
  bench('m/d/yyyy h:mm', () => show('m/d/yyyy h:mm', dates))
})
