import { ecb } from '@noble/ciphers/aes.js'
import { sha1 } from '@noble/hashes/legacy.js'
import { concatBytes } from '@noble/hashes/utils.js'
import { equalBytes } from '../equal-bytes.ts'
import { littleEndian } from '../little-endian.ts'
import { type Encryption, splitContent } from './encryption.ts'
import { readEncryptionInfo } from './encryption-info.ts'
import { hashPassword } from './password-hash.ts'

const rounds = 50_000
/** What the hash is mixed with to make the first and the second half of the longest key */
const keyFillings = [0x36, 0x5c] as const
/** bytes; encrypted, it is filled up to whole blocks */
const hashSize = 20

/** The older way, with fixed methods. `info` is the stream that describes the encryption. */
export function readStandardEncryption(info: Uint8Array): Encryption {
  const { keySize, salt, encryptedInput, encryptedHash } = readEncryptionInfo(info)
  const keyLength = keySize / 8
  if (![16, 24, 32].includes(keyLength)) throw new Error('The file is not encrypted with AES.')

  return {
    keyFor(password) {
      // Keys are numbered by the block of the file that they are for. There is one for all of it, with number 0.
      const hash = sha1(concatBytes(hashPassword(sha1, salt, password, rounds), littleEndian(0)))
      // One hash has 20 bytes, and a key up to 32.
      const halves = keyFillings.map(filling => filledHash(hash, filling))
      const key = concatBytes(...halves).subarray(0, keyLength)
      const input = decryptAes(key, encryptedInput)
      const expected = decryptAes(key, encryptedHash.subarray(0, 32)).subarray(0, hashSize)
      return equalBytes(sha1(input), expected) ? key : null
    },
    decrypt(content, key) {
      const { encrypted, length } = splitContent(content)
      return decryptAes(key, encrypted).subarray(0, length)
    },
  }
}

/** Hashes a block of 64 bytes of `filling`, the first of which are mixed with `hash`. */
function filledHash(hash: Uint8Array, filling: number): Uint8Array {
  const block = new Uint8Array(64).fill(filling)
  hash.forEach((byte, index) => {
    block[index]! ^= byte
  })
  return sha1(block)
}

function decryptAes(key: Uint8Array, bytes: Uint8Array): Uint8Array {
  return ecb(key, { disablePadding: true }).decrypt(bytes)
}
