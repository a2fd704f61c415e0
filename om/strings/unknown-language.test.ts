/*
 * Kept apart from the other lookup tests, because once a table has loaded, no later call can fail.
 */
import { expect, it } from 'vitest'
import { i18nText, loadStringTable } from './lookup.ts'

it('fails for a language without a table, and tries again with the next call', async () => {
  await expect(loadStringTable('ENU')).rejects.toThrow('no texts for the language "ENU"')
  expect(i18nText('toolbar', 'share')).toBe('toolbar:share')
  await loadStringTable('enu')
  expect(i18nText('toolbar', 'share')).toBe('Share')
})
