import { viewOf } from '#common/view-of.ts'
import { BinaryView } from '../container/binary-view.ts'
import type { StreamEncryption } from '../container/encryption/encryption.ts'
import { decryptBlocks, readStreamCipher } from '../container/encryption/stream-cipher.ts'
import { makeXorKey } from '../container/encryption/xor-key.ts'
import { type StreamFile, streamFileOf } from '../container/stream-file.ts'
import {
  encryptedFlag,
  headPlaces,
  olderSignatures,
  signature,
  tablesStream,
} from './document-head.ts'

/** Set beside `encryptedFlag` in files that are protected in the oldest way. */
const xorFlag = 0x8000

/** Bytes at the beginning of the main stream that are never encrypted */
const openSize = 0x44
const olderOpenSize = 0x34

/** Bytes that share a key */
const blockSize = 512
/** Bits by which Word files turn each byte of the oldest kind of key. */
const keyTurn = 7

/** Undefined for a Word file of 1993 to 2003 that opens without a password. */
export function readDocEncryption(file: StreamFile): StreamEncryption | undefined {
  const main = new BinaryView(file.read('WordDocument') ?? new Uint8Array())
  const flags = main.u16(headPlaces.flags)
  const isOlder = olderSignatures.has(main.u16(0))
  // A damaged head may say anything.
  const isWhole = isOlder || main.u16(0) === signature
  if (!isWhole || !(flags & encryptedFlag)) return undefined
  const check = main.u32(headPlaces.check)
  if (isOlder || flags & xorFlag) {
    return {
      keyFor(password) {
        const { key, verifier, bytes } = makeXorKey(password, keyTurn)
        return check === key * 0x1_0000 + verifier ? bytes : null
      },
      open: key =>
        openStreams(file, isOlder ? olderOpenSize : openSize, stream => applyXor(stream, key)),
    }
  }
  // The tables begin with what tells the encryption; its length stands where the older check did.
  const tables = new BinaryView(file.read(tablesStream(flags)) ?? new Uint8Array())
  const cipher = readStreamCipher(tables.part(0, check).bytes)
  return {
    keyFor: password => cipher.keyFor(password),
    open: key =>
      openStreams(file, openSize, stream => decryptBlocks(stream, blockSize, key, cipher)),
  }
}

/** A file that has the same streams in the clear. */
function openStreams(
  file: StreamFile,
  openLength: number,
  decrypt: (stream: Uint8Array) => Uint8Array,
): StreamFile {
  const encrypted = file.read('WordDocument')!
  const main = decrypt(encrypted)
  main.set(encrypted.subarray(0, openLength))
  const view = viewOf(main)
  const flags = view.getUint16(headPlaces.flags, true)
  view.setUint16(headPlaces.flags, flags & ~(encryptedFlag | xorFlag), true)
  const streams = [tablesStream(flags), 'Data'].flatMap(name => {
    const stream = file.read(name)
    return stream ? [[name, decrypt(stream)] as const] : []
  })
  return streamFileOf({ WordDocument: main, ...Object.fromEntries(streams) })
}

/** Zeros stay as they are, and so does what would become one. */
function applyXor(stream: Uint8Array, key: Uint8Array): Uint8Array {
  return stream.map((byte, index) => {
    const changed = byte ^ key[index % key.length]!
    return byte && changed ? changed : byte
  })
}
