/*
 * Checks the lookup against the real string tables. The order of the tests matters: lookup.ts
 * keeps its table in module state, so only the first test can see the time before a language is
 * loaded.
 */
import { expect, it } from 'vitest'
import { i18nText, loadStringTable } from './lookup.ts'

it('shows section and key until a language is loaded, then its texts for the life of the page', async () => {
  expect(i18nText('toolbar', 'share')).toBe('toolbar:share')
  await loadStringTable('enu')
  await loadStringTable('ger')
  expect(i18nText('toolbar', 'share')).toBe('Share')
})

it('fills placeholders by number and leaves the arguments as they are', async () => {
  await loadStringTable('enu')
  expect(i18nText('toolbar', 'search_result', 3, 10)).toBe('3 of 10')
  // Arguments are put in literally: "$&" isn't read as a replacement pattern, nor is an inserted
  // "{0}" filled again.
  expect(i18nText('toolbar', 'search_result', '$&', '{0}')).toBe('$& of {0}')
  expect(i18nText('toolbar', 'search_result')).toBe('{0} of {1}')
  expect(i18nText('toolbar', 'share', 3)).toBe('Share')
})

it.each([
  ['toolbar', 'zoom'],
  ['zoo', 'zoom'],
  ['file_type', 'constructor'],
])('has no text for %s, %s', async (section, key) => {
  await loadStringTable('enu')
  expect(i18nText(section, key, 1)).toBe(`${section}:${key}`)
})
