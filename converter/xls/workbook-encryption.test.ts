/*
 * Checks that protected workbooks open with the right password and refuse wrong ones, for a stream
 * cipher and for the older XOR method. Each test builds a plain workbook, encrypts it itself and
 * looks at what comes back. The first borrows the reader's own cipher for this; the second runs
 * the reader's XOR steps backwards by hand.
 */
import { expect, it } from 'vitest'
import { CompoundFile } from '../container/compound-file.ts'
import { makeXorKey } from '../container/encryption/xor-key.ts'
import { ReadingBudget } from '../container/reading-budget.ts'
import type { StreamFile } from '../container/stream-file.ts'
import { EncryptedPackage } from '../encrypted-package.ts'
import { openOfficeFile } from '../open-office-file.ts'
import { packStreams } from '../testing/pack-streams.ts'
import { RecordType } from './records.ts'
import { cell, convertWorkbook, double, makeWorkbook, record, u16 } from './testing/build-xls.ts'
import { readWorkbookEncryption } from './workbook-encryption.ts'

const hexBytes = (text: string) => text.match(/../g)!.map(byte => Number.parseInt(byte, 16))

/** What another program stored for the password "hello". */
const streamInfo = hexBytes(
  '0100010001002f664c3722ef5fc5732ae02d02503581dad00c729c378b3041a4d053c2157b4631868d1536f29c6df1146eb15561d4b0',
)

/** Encrypting and decrypting are the same here; only the record of the password must stay. */
function encrypt(plain: Uint8Array): Uint8Array {
  const encryption = readWorkbookEncryption(new CompoundFile(packStreams({ Workbook: plain })))!
  const opened = encryption.open(encryption.keyFor('hello')!)
  const stream = opened.read('Workbook')!.slice()
  // Opening has blanked the type of this record, without which the file wouldn't count as
  // encrypted. It stands at byte 12, behind a start record of 4 + 8 bytes, so the password record
  // must come first in `globals`.
  stream.set(u16(RecordType.password), 12)
  return packStreams({ Workbook: stream })
}

it('opens a workbook with its password alone', async () => {
  const number = record(RecordType.number, ...cell(0, 0), ...double(42))
  const bytes = encrypt(makeWorkbook(number, [], record(RecordType.password, ...streamInfo)))
  const file = EncryptedPackage.from(bytes)!
  expect(['', 'Hello', 'hello'].map(password => file.opensWith(password))).toEqual([
    ...[false, false, true],
  ])
  const content = convertWorkbook(await openOfficeFile(file.decrypt('hello'), new ReadingBudget()))
  expect(content.sh_1!.cells[0]![0]!.v).toBe(42)
  expect(EncryptedPackage.from(packStreams({ Workbook: makeWorkbook(number) }))).toBeUndefined()
})

it.each([
  ['hello', 'hello', false],
  // What is only protected against changes needs no password.
  ['VelvetSweatshop', '', true],
])('opens one that is protected in the oldest way with %s', (word, password, isOpen) => {
  const { key, verifier, bytes: keyBytes } = makeXorKey(word, 2)
  const info = [...u16(0), ...u16(key), ...u16(verifier)]
  const number = record(RecordType.number, ...cell(0, 0), ...double(42))
  const stream = makeWorkbook(number, [], record(RecordType.password, ...info))
  const size = number.length - 4
  // Behind it come the ends of both sheets and the start of the second one.
  const at = stream.length - size - 20
  // Only the number's content is encrypted. Texts and sheet names stay plain here and get
  // scrambled by decrypting, so the test compares these bytes alone.
  for (let place = at; place < at + size; place++) {
    // The reader turns left by 3 bits and then applies the key, so here the key comes first and
    // the turn goes right. If the key leaves 1, 32 is stored, which the reader turns back into 1.
    const byte = stream[place]! ^ keyBytes[(place + size) % 16]!
    stream[place] = (byte >> 3) | (byte << 5)
  }
  const file = EncryptedPackage.from(packStreams({ Workbook: stream }), 'xls')!
  expect(file.opensWith('hullo')).toBe(false)
  expect(file.opensWith('')).toBe(isOpen)
  const opened = (file.decrypt(password) as StreamFile).read('Workbook')!
  expect([...opened.subarray(at, at + size)]).toEqual(number.slice(4))
})
