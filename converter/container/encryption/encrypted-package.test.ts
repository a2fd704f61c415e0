/*
 * Opens real encrypted files, fetched as assets, and checks that wrong passwords are told from the
 * right one, whose result is a readable package.
 */
import { expect, it } from 'vitest'
import { packParts } from '../../testing/make-package.ts'
import { openPackage } from '../open-package.ts'
import { EncryptedPackage } from './encrypted-package.ts'
import agileUrl from './testing/agile.docx?url'
import standardUrl from './testing/standard.docx?url'

// Both files were encrypted by another program.
it.each([
  ['agile', agileUrl],
  ['standard', standardUrl],
])('opens a file of %s encryption with its password alone', async (_, url) => {
  const bytes = new Uint8Array(await (await fetch(url)).arrayBuffer())
  const file = EncryptedPackage.from(bytes)!
  expect(file.opensWith('')).toBe(false)
  expect(file.opensWith('password')).toBe(false)
  // Differs from the try before in one letter outside ASCII, so it also depends on how the
  // password is turned into bytes.
  expect(file.opensWith('pässword')).toBe(true)
  const { mainPart } = openPackage(file.decrypt('pässword'))
  expect(mainPart).toBe('word/document.xml')
})

it('leaves files alone that are not encrypted', () => {
  expect(EncryptedPackage.from(packParts({ 'word/document.xml': '<w:document/>' }))).toBeUndefined()
})
