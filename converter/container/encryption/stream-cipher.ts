import { md5, sha1 } from '@noble/hashes/legacy.js'
import { concatBytes } from '@noble/hashes/utils.js'
import { viewOf } from '#common/view-of.ts'
import { equalBytes } from '../equal-bytes.ts'
import { littleEndian, utf16Bytes } from '../little-endian.ts'
import { readEncryptionInfo } from './encryption-info.ts'
import { hashPassword } from './password-hash.ts'

/** How files of 1997 to 2003 are encrypted: each of their parts with a key of its own. */
export interface StreamCipher {
  /** What all keys are made from, or null when the password is wrong. */
  keyFor(password: string): Uint8Array | null
  /** `part` is the number under which the file keeps the bytes. */
  decrypt(bytes: Uint8Array, key: Uint8Array, part: number): Uint8Array
}

/** Begins the description of the encryption of 1997. */
const firstVersion = 0x1_0001
/** The number of the method (RC4), which is the same in all later descriptions */
const keyStreamMethod = 0x6801
/** Bytes that are stored to tell the right password: random ones, and their hash */
const [verifierSize, hashSize] = [16, 20]
/** Bytes of a key of 40 bits, and of the longest one */
const shortKey = 5
const longestKey = 16

/** `info` describes the encryption. Throws for another one. */
export function readStreamCipher(info: Uint8Array): StreamCipher {
  if (viewOf(info).getUint32(0, true) === firstVersion) return readFirstCipher(info.subarray(4))
  const { method, keySize, salt, encryptedInput, encryptedHash } = readEncryptionInfo(info)
  // Without a size, keys are short.
  const keyLength = keySize ? keySize / 8 : shortKey
  if (method !== keyStreamMethod || keyLength > longestKey) {
    throw new Error(`The encryption ${method} with keys of ${keyLength} bytes is unknown.`)
  }
  const check = concatBytes(encryptedInput, encryptedHash.subarray(0, hashSize))

  const decrypt = (bytes: Uint8Array, key: Uint8Array, part: number) => {
    const own = sha1(concatBytes(key, littleEndian(part))).subarray(0, keyLength)
    // Short keys are filled up with zeros.
    const filling = new Uint8Array(keyLength === shortKey ? longestKey - shortKey : 0)
    return applyKeyStream(concatBytes(own, filling), bytes)
  }
  return {
    keyFor(password) {
      // Hashed once: only newer encryptions have further rounds.
      const key = hashPassword(sha1, salt, password, 0)
      const found = decrypt(check, key, 0)
      const expected = sha1(found.subarray(0, verifierSize))
      return equalBytes(found.subarray(verifierSize), expected) ? key : null
    },
    decrypt,
  }
}

/** The encryption of 1997, whose keys have 40 bits. */
function readFirstCipher(info: Uint8Array): StreamCipher {
  // 16 bytes each: the salt, then the verifier and its hash, which are encrypted
  const salt = info.subarray(0, 16)
  const check = info.subarray(16, 48)
  const shorten = (hash: Uint8Array) => hash.subarray(0, shortKey)
  const decrypt = (bytes: Uint8Array, key: Uint8Array, part: number) =>
    applyKeyStream(md5(concatBytes(key, littleEndian(part))), bytes)
  return {
    keyFor(password) {
      const salted = concatBytes(shorten(md5(utf16Bytes(password))), salt)
      const key = shorten(md5(concatBytes(...new Array<Uint8Array>(16).fill(salted))))
      const found = decrypt(check, key, 0)
      const expected = md5(found.subarray(0, verifierSize))
      return equalBytes(found.subarray(verifierSize), expected) ? key : null
    },
    decrypt,
  }
}

/** Decrypts a stream whose blocks are the parts: the first has number 0. */
export function decryptBlocks(
  bytes: Uint8Array,
  blockSize: number,
  key: Uint8Array,
  cipher: StreamCipher,
): Uint8Array<ArrayBuffer> {
  const decrypted = new Uint8Array(bytes.length)
  for (let at = 0; at < bytes.length; at += blockSize) {
    decrypted.set(cipher.decrypt(bytes.subarray(at, at + blockSize), key, at / blockSize), at)
  }
  return decrypted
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
