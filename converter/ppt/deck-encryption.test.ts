/*
 * Encrypts a small presentation built in memory, then checks that its password alone opens it and
 * that its text comes back. `buildPpt` stores `info` in a plain file, `encrypt` replaces the parts
 * with the key that the same `info` gives for "hello", and the test reads the result the way a
 * real file is read. Password and `info` belong together, so neither can be changed alone.
 */
import { expect, it } from 'vitest'
import { CompoundFile } from '../container/compound-file.ts'
import { readStreamCipher } from '../container/encryption/stream-cipher.ts'
import { ReadingBudget } from '../container/reading-budget.ts'
import { EncryptedPackage } from '../encrypted-package.ts'
import { FileImages } from '../images/file-images.ts'
import { openOfficeFile } from '../open-office-file.ts'
import { convertPptx } from '../pptx/convert-pptx.ts'
import { textOf } from '../pptx/testing/convert-deck.ts'
import { packStreams } from '../testing/pack-streams.ts'
import { deckStream, SavedParts } from './saved-parts.ts'
import { buildPpt, text, u32 } from './testing/build-ppt.ts'

/**
 * Takes two digits at a time: 'b0be' gives 176 and 190.
 */
const hexBytes = (text: string) => text.match(/../g)!.map(byte => Number.parseInt(byte, 16))

/** What another program stored for the password "hello", with a key of 56 bits. */
const info = [
  ...u32(0x2_0002),
  ...[4, 32, 4, 0, 0x6801, 0x8004, 56, 1, 0, 0].flatMap(u32),
  ...u32(16),
  ...hexBytes('b0be70d8396e3650403db7e330ddec11d8543606997deab835678e0dd06f1d4e'),
  ...u32(20),
  ...hexBytes('9fbd37c2a20e0feb250398160666c39e3e283d15'),
]

/** Encrypting and decrypting are the same. */
function encrypt(file: CompoundFile): Uint8Array {
  const cipher = readStreamCipher(Uint8Array.from(info))
  const key = cipher.keyFor('hello')!
  const { stream, places, encryption } = new SavedParts(file)
  const bytes = stream.bytes.slice()
  for (const [number, at] of places) {
    // The head of 8 bytes is encrypted with its content, so the length comes from the plain
    // stream: 100 bytes of content make a part of 108.
    const part = stream.part(at, 8 + stream.u32(at + 4))
    // The part with `info` stays readable, as it is needed before there is a key.
    if (number !== encryption) bytes.set(cipher.decrypt(part.bytes, key, number), at)
  }
  return packStreams({ 'Current User': file.read('Current User')!, [deckStream]: bytes })
}

it('opens a presentation with its password alone', async () => {
  const slides = [{ shapes: [{ text: text(4, 'secret') }] }]
  const bytes = encrypt(new CompoundFile(buildPpt({ slides, encryption: info })))
  const file = EncryptedPackage.from(bytes)!
  // Neither an empty password nor one in other case will do.
  expect(['', 'Hello', 'hello'].map(password => file.opensWith(password))).toEqual([
    false,
    false,
    true,
  ])
  const opened = await openOfficeFile(file.decrypt('hello'), new ReadingBudget())
  const document = convertPptx(opened, new FileImages(opened)).content.data
  expect(textOf(document.content![2]!)).toBe('secret')
  // The same slides without `info` don't count as encrypted.
  expect(EncryptedPackage.from(buildPpt({ slides }))).toBeUndefined()
})
