import { viewOf } from '#common/view-of.ts'
import { metafileHeadSize, metafileRecord, pictureIdSize, recordHeadSize } from '../art/records.ts'
import type { StreamEncryption } from '../container/encryption/encryption.ts'
import { readStreamCipher, type StreamCipher } from '../container/encryption/stream-cipher.ts'
import { type StreamFile, streamFileOf } from '../container/stream-file.ts'
import { deckFolder, deckStream, SavedParts } from './saved-parts.ts'

/** Bytes of the fields in a record's head */
const headFields = [2, 2, 4]
const offset = { instance: 0, type: 2, length: 4 } as const

/** Undefined for a presentation that opens without a password. */
export function readDeckEncryption(file: StreamFile): StreamEncryption | undefined {
  const encrypted = deckFolder(file)
  const parts = new SavedParts(encrypted)
  const info = parts.encryption === undefined ? undefined : parts.part(parts.encryption)
  if (!info) return undefined
  const cipher = readStreamCipher(info.content.bytes)
  return {
    keyFor: password => cipher.keyFor(password),
    open(key) {
      const pictures = encrypted.read('Pictures')
      return streamFileOf({
        'Current User': encrypted.read('Current User') ?? new Uint8Array(),
        [deckStream]: decryptParts(parts, key, cipher),
        ...(pictures && { Pictures: decryptPictures(pictures, key, cipher) }),
      })
    },
  }
}

/** Each part has a key of its own. Tables of places are never encrypted. */
function decryptParts(
  { stream, places, encryption }: SavedParts,
  key: Uint8Array,
  cipher: StreamCipher,
): Uint8Array {
  const decrypted = stream.bytes.slice()
  let rest = stream.length
  for (const [number, at] of places) {
    if (number === encryption || at + recordHeadSize > stream.length) continue
    const head = cipher.decrypt(stream.bytes.subarray(at, at + recordHeadSize), key, number)
    const part = stream.bytes.subarray(at, at + recordHeadSize + lengthOf(head))
    rest -= part.length
    if (rest < 0) throw new Error('The parts of the presentation overlap.')
    decrypted.set(cipher.decrypt(part, key, number), at)
  }
  return decrypted
}

/** bytes before the data of a picture that is no metafile */
const pictureHeadSize = 1
const metafiles: readonly number[] = Object.values(metafileRecord)

/** Each field of a picture is encrypted as if it stood alone. */
function decryptPictures(pictures: Uint8Array, key: Uint8Array, cipher: StreamCipher): Uint8Array {
  const decrypted = pictures.slice()
  const view = new DataView(decrypted.buffer)
  let at = 0
  const decryptField = (length: number) => {
    const end = Math.min(at + length, pictures.length)
    decrypted.set(cipher.decrypt(pictures.subarray(at, end), key, 0), at)
    at = end
  }
  while (at + recordHeadSize <= pictures.length) {
    const start = at
    for (const length of headFields) decryptField(length)
    const end = at + view.getUint32(start + offset.length, true)
    // The lowest bit of the instance, which stands above the four bits of the version, tells.
    const hasTwoIds = (view.getUint16(start + offset.instance, true) >> 4) & 1
    for (let count = hasTwoIds ? 2 : 1; count > 0; count--) decryptField(pictureIdSize)
    const isMetafile = metafiles.includes(view.getUint16(start + offset.type, true))
    decryptField(isMetafile ? metafileHeadSize : pictureHeadSize)
    decryptField(Math.max(0, end - at))
  }
  return decrypted
}

function lengthOf(head: Uint8Array): number {
  return viewOf(head).getUint32(offset.length, true)
}
