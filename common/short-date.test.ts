/*
 * `es-PR` is listed by its full name, `es-MX` and `de-AT` by their language, and `en-US` is left
 * to the browser.
 */
import { expect, it } from 'vitest'
import { shortDateOf } from './short-date.ts'

it.each([
  ['es-MX', 'dd/mm/yyyy'],
  ['es-PR', 'mm/dd/yyyy'],
  ['de-AT', 'dd.mm.yyyy'],
  ['en-US', 'm/d/yyyy'],
])('writes days in %s as people there do', (language, format) => {
  expect(shortDateOf(language)).toBe(format)
})
