/*
 * Runs encrypted files through the whole path, from recognising them and telling the right
 * password from wrong ones to decrypting and opening the result as an office file. A plain package
 * has to be turned away with undefined.
 */
import { expect, it } from 'vitest'
import agileUrl from './container/encryption/testing/agile.docx?url'
import standardUrl from './container/encryption/testing/standard.docx?url'
import { ReadingBudget } from './container/reading-budget.ts'
import { EncryptedPackage } from './encrypted-package.ts'
import { openOfficeFile } from './open-office-file.ts'
import { packParts } from './testing/make-package.ts'

// Both files were encrypted by another program.
it.each([
  ['agile', agileUrl],
  ['standard', standardUrl],
])('opens a file of %s encryption with its password alone', async (_, url) => {
  const bytes = new Uint8Array(await (await fetch(url)).arrayBuffer())
  const file = EncryptedPackage.from(bytes)!
  expect(file.opensWith('')).toBe(false)
  expect(file.opensWith('password')).toBe(false)
  // The "ä" lies outside ASCII, so this also covers how a password's characters become bytes.
  expect(file.opensWith('pässword')).toBe(true)
  // The key found by the check above is kept for this password, so decrypting doesn't derive it
  // again.
  const { mainPart } = await openOfficeFile(file.decrypt('pässword'), new ReadingBudget())
  expect(mainPart).toBe('word/document.xml')
})

it('leaves files alone that are not encrypted', () => {
  expect(EncryptedPackage.from(packParts({ 'word/document.xml': '<w:document/>' }))).toBeUndefined()
})
