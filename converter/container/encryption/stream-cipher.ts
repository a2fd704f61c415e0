import { sha1 } from '@noble/hashes/legacy.js'
import { concatBytes } from '@noble/hashes/utils.js'
import { equalBytes, hashPassword, littleEndian } from './password-hash.ts'

/** How files of 2002 and 2003 are encrypted: each of their parts with a key of its own. */
export interface StreamCipher {
  /** What all keys are made from, or null when the password is wrong. */
  keyFor(password: string): Uint8Array | null
  /** `part` is the number under which the file keeps the bytes. */
  decrypt(bytes: Uint8Array, key: Uint8Array, part: number): Uint8Array
}

const streamCipher = 0x6801
const verifierSize = 16

/** `info` describes the encryption. Throws for another one. */
export function readStreamCipher(info: Uint8Array): StreamCipher {
  const view = new DataView(info.buffer, info.byteOffset, info.byteLength)
  const method = view.getUint32(20, true)
  const keyLength = (view.getUint32(28, true) || 40) / 8
  if (method !== streamCipher || keyLength > 16) {
    throw new Error(`The encryption ${method} with keys of ${keyLength} bytes is unknown.`)
  }
  const verifier = 12 + view.getUint32(8, true)
  const salt = info.subarray(verifier + 4, verifier + 20)
  const input = info.subarray(verifier + 20, verifier + 36)
  const hash = info.subarray(verifier + 40, verifier + 60)

  const decrypt = (bytes: Uint8Array, key: Uint8Array, part: number) => {
    const own = sha1(concatBytes(key, littleEndian(part))).subarray(0, keyLength)
    // Keys of five bytes are filled up.
    return applyKeyStream(keyLength === 5 ? concatBytes(own, new Uint8Array(11)) : own, bytes)
  }
  return {
    keyFor(password) {
      const key = hashPassword(sha1, salt, password, 0)
      const found = decrypt(concatBytes(input, hash), key, 0)
      const expected = sha1(found.subarray(0, verifierSize))
      return equalBytes(found.subarray(verifierSize), expected) ? key : null
    },
    decrypt,
  }
}

/** RC4: the key shuffles 256 bytes, and each byte that is drawn from them changes one of the text. */
function applyKeyStream(key: Uint8Array, bytes: Uint8Array): Uint8Array {
  const state = Uint8Array.from({ length: 256 }, (_, index) => index)
  const swap = (a: number, b: number) => {
    const value = state[a]!
    state[a] = state[b]!
    state[b] = value
  }
  for (let i = 0, j = 0; i < 256; i++) {
    j = (j + state[i]! + key[i % key.length]!) & 255
    swap(i, j)
  }
  let [i, j] = [0, 0]
  return bytes.map(byte => {
    i = (i + 1) & 255
    j = (j + state[i]!) & 255
    swap(i, j)
    return byte ^ state[(state[i]! + state[j]!) & 255]!
  })
}
