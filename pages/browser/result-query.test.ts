/*
 * Pins down what `readResult` returns for whole, empty and broken queries.
 */
import { expect, it } from 'vitest'
import { readResult } from './result-query.ts'

// `a%2526b` becomes `a%26b`, then `a&b`; `50%` can't be decoded and stays.
it.each([
  ['', undefined],
  ['?', undefined],
  ['?code=42', { code: '42' }],
  ['?message=a%2526b', { message: 'a&b' }],
  ['?message=1+1&error', { message: '1+1' }],
  ['?error=a=b', { error: 'a' }],
  ['?code=&message=%253Cb%253E', { message: '<b>' }],
  ['?code=1&code=2&other=3', { code: '2' }],
  ['?message=100%25&error=100%2525', { message: '100%', error: '100%' }],
  ['?error=50%', { error: '50%' }],
])('reads %s', (query, result) => {
  // `toEqual` ignores keys that are undefined.
  expect(readResult(query)).toEqual(result)
})
