import { ecb } from '@noble/ciphers/aes.js'
import { sha1 } from '@noble/hashes/legacy.js'
import { concatBytes } from '@noble/hashes/utils.js'
import { viewOf } from '#common/view-of.ts'
import { equalBytes } from '#converter/container/equal-bytes.ts'
import { type Encryption, splitContent } from './encryption.ts'
import { hashPassword, littleEndian } from './password-hash.ts'

const rounds = 50_000

/** The older way, with fixed methods. `info` is the stream that describes the encryption. */
export function readStandardEncryption(info: Uint8Array): Encryption {
  const view = viewOf(info)
  const keyLength = view.getUint32(28, true) / 8
  if (![16, 24, 32].includes(keyLength)) throw new Error('The file is not encrypted with AES.')
  const verifier = 12 + view.getUint32(8, true)
  const salt = info.subarray(verifier + 4, verifier + 20)
  const encryptedInput = info.subarray(verifier + 20, verifier + 36)
  const encryptedHash = info.subarray(verifier + 40, verifier + 72)

  return {
    keyFor(password) {
      const hash = sha1(concatBytes(hashPassword(sha1, salt, password, rounds), littleEndian(0)))
      const key = concatBytes(filledHash(hash, 0x36), filledHash(hash, 0x5c)).subarray(0, keyLength)
      const input = decryptBlocks(key, encryptedInput)
      const expected = decryptBlocks(key, encryptedHash).subarray(0, 20)
      return equalBytes(sha1(input), expected) ? key : null
    },
    decrypt(content, key) {
      const { encrypted, length } = splitContent(content)
      return decryptBlocks(key, encrypted).subarray(0, length)
    },
  }
}

function filledHash(hash: Uint8Array, filling: number): Uint8Array {
  const block = new Uint8Array(64).fill(filling)
  hash.forEach((byte, index) => {
    block[index]! ^= byte
  })
  return sha1(block)
}

function decryptBlocks(key: Uint8Array, bytes: Uint8Array): Uint8Array {
  return ecb(key, { disablePadding: true }).decrypt(bytes)
}
