/*
 * Checks that a single removal clears an item from each name it was added under, not just the
 * last.
 */
import { expect, it } from 'vitest'
import { UnknownRefBuckets } from './unknown-ref-buckets.ts'

it('lets go of an item under all names that it asked for', () => {
  const buckets = new UnknownRefBuckets<object>()
  const item = {}
  buckets.addItem('May', item)
  buckets.addItem('June', item)
  buckets.removeItem(item)
  expect([buckets.getByName('May'), buckets.getByName('June')]).toEqual([[], []])
})
