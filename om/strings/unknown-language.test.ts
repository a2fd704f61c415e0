import { expect, it } from 'vitest'
import { i18nText, loadStringTable } from './lookup.ts'

it('fails for a language without a table, and stays failed', async () => {
  await expect(loadStringTable('ENU')).rejects.toThrow('no texts for the language "ENU"')
  await expect(loadStringTable('enu')).rejects.toThrow('no texts for the language "ENU"')
  expect(i18nText('toolbar', 'share')).toBe('toolbar:share')
})
