/*
 * Checks that prices keep Latin digits when the default locale is Arabic, by putting in place of
 * Intl a formatter that uses "ar-EG" whatever locale is asked for.
 */
import { expect, it, vi } from 'vitest'
import { findUsualFormat } from './usual-format.ts'

it('writes the format of prices with the digits of codes, whichever the reader has', () => {
  const { NumberFormat } = Intl
  class Arabic extends NumberFormat {
    constructor(_: string | undefined, options: Intl.NumberFormatOptions) {
      super('ar-EG', options)
    }
  }
  vi.stubGlobal('Intl', { NumberFormat: Arabic })
  const attributes = { 'office:value-type': 'currency', 'office:currency': 'EGP' }
  expect(findUsualFormat(attributes, 1)).toContain('#,##0.00')
  vi.unstubAllGlobals()
})
