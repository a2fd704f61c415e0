import { BinaryView } from '../container/binary-view.ts'
import type { StreamEncryption } from '../container/encryption/encryption.ts'
import { decryptBlocks, readStreamCipher } from '../container/encryption/stream-cipher.ts'
import { makeXorKey } from '../container/encryption/xor-key.ts'
import { type StreamFile, streamFileOf } from '../container/stream-file.ts'
import { recordHeadSize as headSize } from './record-heads.ts'
import { RecordType, version1997 } from './records.ts'

/** bytes that are encrypted with the same key, by the ciphers since 1997 */
const blockSize = 1024
/** What the record of the encryption begins with since 1997 where it is the old one, by XOR; else it is a stream cipher. */
const xorMethod = 0
/** bytes of the place where a sheet begins, the first of its record */
const sheetPlaceSize = 4
/** bits that each byte of an old key is turned by */
const keyTurn = 2

/** Records that tell who else works on the file, and who has locked it. */
const sharingRecords = {
  interface: 0xe1,
  firstRevision: 0x138,
  exclusiveUse: 0x194,
  lock: 0x195,
  revision: 0x196,
}

/** What programs must know before they ask for the password. */
const openRecords: ReadonlySet<number> = new Set([
  RecordType.start,
  RecordType.password,
  ...Object.values(sharingRecords),
])

export const workbookStreams = ['Workbook', 'Book'] as const

/** Undefined for a workbook of 1995 to 2003 that opens without a password. */
export function readWorkbookEncryption(file: StreamFile): StreamEncryption | undefined {
  const name = workbookStreams.find(stream => file.hasOwn(stream))
  const stream = name && new BinaryView(file.read(name) ?? new Uint8Array())
  const info = stream && findInfo(stream)
  if (!info) return undefined
  const fileOf = (decrypted: Uint8Array) =>
    streamFileOf({ [name]: keepOpenParts(stream, decrypted) })
  const isOld = stream.u16(headSize) < version1997
  if (isOld || info.u16(0) === xorMethod) {
    const check = info.from(isOld ? 0 : 2)
    return {
      keyFor(password) {
        const { key, verifier, bytes } = makeXorKey(password, keyTurn)
        return check.u16(0) === key && check.u16(2) === verifier ? bytes : null
      },
      open: key => fileOf(applyXor(stream, key)),
    }
  }
  const cipher = readStreamCipher(info.from(2).bytes)
  return {
    keyFor: password => cipher.keyFor(password),
    open: key => fileOf(decryptBlocks(stream.bytes, blockSize, key, cipher)),
  }
}

/** What the workbook says of its encryption, which stands among its first records. */
function findInfo(stream: BinaryView): BinaryView | undefined {
  for (const { type, at, size } of listHeads(stream)) {
    if (type === RecordType.password) return stream.part(at, size)
    if (type === RecordType.endOfPart) return undefined
  }
  return undefined
}

interface RecordHead {
  readonly type: number
  /** where its content begins */
  readonly at: number
  readonly size: number
}

function* listHeads(stream: BinaryView): Generator<RecordHead> {
  for (let at = headSize; at <= stream.length; ) {
    const size = Math.min(stream.u16(at - 2), stream.length - at)
    yield { type: stream.u16(at - headSize), at, size }
    at += size + headSize
  }
}

/** The heads of records are never encrypted, nor is the place of a sheet. */
function keepOpenParts(stream: BinaryView, decrypted: Uint8Array): Uint8Array {
  for (const { type, at, size } of listHeads(stream)) {
    const openSize = openRecords.has(type) ? size : type === RecordType.sheet ? sheetPlaceSize : 0
    decrypted.set(stream.bytes.subarray(at - headSize, at + openSize), at - headSize)
    // The result mustn't ask for a password: this record becomes one without a meaning.
    if (type === RecordType.password) decrypted.fill(0, at - headSize, at - 2)
  }
  return decrypted
}

function applyXor(stream: BinaryView, key: Uint8Array): Uint8Array {
  const decrypted = stream.bytes.slice()
  for (const { at, size } of listHeads(stream)) {
    // Each byte is turned by 3 bits, and meets a byte of the key that depends on its place and the record's size.
    for (let place = at; place < at + size; place++) {
      const byte = decrypted[place]!
      decrypted[place] = ((byte << 3) | (byte >> 5)) ^ key[(place + size) % key.length]!
    }
  }
  return decrypted
}
