/*
 * Checks that password-protected Word files open with their password alone, in each of the three
 * ways listed. No protected file is stored: a document is built in the clear, then encrypted with
 * the very code under test, which works because applying the key twice gives back the original.
 * The stored check values come from elsewhere, so key derivation is tested independently.
 */
import { expect, it } from 'vitest'
import { CompoundFile } from '../container/compound-file.ts'
import { ReadingBudget } from '../container/reading-budget.ts'
import type { StreamFile } from '../container/stream-file.ts'
import { convertDocx } from '../docx/convert-docx.ts'
import { rootPart, textOf } from '../docx/testing/convert-body.ts'
import { EncryptedPackage } from '../encrypted-package.ts'
import { openOfficeFile } from '../open-office-file.ts'
import { packStreams } from '../testing/pack-streams.ts'
import { readDocEncryption } from './doc-encryption.ts'
import { buildDoc, u16, u32 } from './testing/build-doc.ts'

const hexBytes = (text: string) => text.match(/../g)!.map(byte => Number.parseInt(byte, 16))

/** What other programs stored for the password "hello". */
const ways = {
  'the encryption of 1997': hexBytes(
    '01000100484fb479f4b6cce5651da320cd3587372fc233e3a25926346fafd8fbbe917a7cf8bd786f88cb1a32f379449fa8ead0f5',
  ),
  'that of 2002': [
    ...u32(0x2_0002),
    ...[4, 32, 4, 0, 0x6801, 0x8004, 56, 1, 0, 0].flatMap(u32),
    ...u32(16),
    ...hexBytes('b0be70d8396e3650403db7e330ddec11d8543606997deab835678e0dd06f1d4e'),
    ...u32(20),
    ...hexBytes('9fbd37c2a20e0feb250398160666c39e3e283d15'),
  ],
  'the oldest way': undefined,
}

/** Encrypting and decrypting are the same, except for what is stored in the clear. */
function encrypt(clear: Uint8Array, info: readonly number[] | undefined): Uint8Array {
  const flags = info ? 0x100 : 0x8100
  // Without a description, this is compared with `key * 0x1_0000 + verifier`: the upper half is
  // the key, the lower half the verifier.
  const check = info ? info.length : 0xd26e_c74a
  const pack = (file: StreamFile) => {
    const [main, tables] = [file.read('WordDocument')!.slice(), file.read('0Table')!.slice()]
    main.set(u16(flags), 0x0a)
    main.set(u32(check), 0x0e)
    // The description has to be readable before there is a key, so it overwrites the start of the
    // tables.
    tables.set(info ?? [])
    return packStreams({ WordDocument: main, '0Table': tables })
  }
  // Marked first, as `readDocEncryption` returns undefined without the flag.
  const marked = pack(new CompoundFile(clear))
  const encryption = readDocEncryption(new CompoundFile(marked))!
  // `open` clears the flags and runs the description through the cipher too, so both are written
  // again.
  return pack(encryption.open(encryption.keyFor('hello')!))
}

it.each(Object.entries(ways))('opens a file with its password alone: %s', async (_, info) => {
  const clear = buildDoc({ paragraphs: [{ runs: [['secret\r']] }], tablesFrom: info?.length })
  expect(EncryptedPackage.from(clear)).toBeUndefined()
  const file = EncryptedPackage.from(encrypt(clear, info))!
  // Upper and lower case count.
  expect(['', 'Hello', 'hello'].map(password => file.opensWith(password))).toEqual([
    false,
    false,
    true,
  ])
  const opened = await openOfficeFile(file.decrypt('hello'), new ReadingBudget())
  const payload = convertDocx(opened, { nameOf: part => part, nameOfDrawing: svg => svg })
  expect(textOf(rootPart(payload, 'edit_area').content!)).toBe('secret|')
})
