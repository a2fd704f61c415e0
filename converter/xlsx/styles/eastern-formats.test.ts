/*
 * Checks which Chinese `findAuthorLanguage` picks from the reader's locale when there's no style
 * sheet.
 */
import { expect, it } from 'vitest'
import { findAuthorLanguage } from './eastern-formats.ts'

it.each([
  ['zh-HK', 'zh-TW'],
  ['zh-Hans-HK', 'zh-CN'],
])('takes the Chinese of a reader in %s for that of the author', (reader, author) => {
  expect(findAuthorLanguage(undefined, reader)).toBe(author)
})
