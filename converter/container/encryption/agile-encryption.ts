/*
 * Turns the XML description of an encryption into a pair of functions, `keyFor` and `decrypt`. Two
 * methods are read from it: that of `encryptedKey` works on the password, that of `keyData` on the
 * content. The password only unlocks a stored key, and this one decrypts the content, so `decrypt`
 * needs what `keyFor` returned.
 */
import { cbc } from '@noble/ciphers/aes.js'
import { sha1 } from '@noble/hashes/legacy.js'
import { sha256, sha384, sha512 } from '@noble/hashes/sha2.js'
import { concatBytes } from '@noble/hashes/utils.js'
import { base64Bytes } from '#common/base64-bytes.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { equalBytes } from '../equal-bytes.ts'
import { littleEndian } from '../little-endian.ts'
import { type Encryption, splitContent } from './encryption.ts'
import { type Hash, hashPassword } from './password-hash.ts'

const hashes: ReadonlyMap<string, Hash> = new Map([
  ['SHA1', sha1],
  ['SHA-1', sha1],
  ['SHA256', sha256],
  ['SHA384', sha384],
  ['SHA512', sha512],
])

/** Office programs use 100,000. */
const maximalRounds = 1_000_000

/** bytes */
const segmentLength = 4096
/**
 * Of AES, whose vectors for CBC have this length too.
 */
const blockLength = 16

/** Given by the format: with each, another key is made of the same password. */
const purposes = {
  verifierInput: Uint8Array.of(0xfe, 0xa7, 0xd2, 0x76, 0x3b, 0x4b, 0x9e, 0x79),
  verifierHash: Uint8Array.of(0xd7, 0xaa, 0x0f, 0x6d, 0x30, 0x61, 0x34, 0x4e),
  contentKey: Uint8Array.of(0x14, 0x6e, 0x0b, 0xe7, 0xab, 0xac, 0xd0, 0xd6),
}

/** The newer way, which names its methods. `description` is an XML text. */
export function readAgileEncryption(description: Uint8Array): Encryption {
  const root = parseXml(description)
  const keyData = descendant(root, 'keyData')
  // There may be several ways to get at the key. The first that takes a password is used.
  const encryptedKey = childrenNamed(descendant(root, 'keyEncryptors'), 'keyEncryptor')
    .map(encryptor => descendant(encryptor, 'password:encryptedKey'))
    .find(key => key !== undefined)
  if (!keyData || !encryptedKey) {
    throw new Error('The file opens with something else than a password.')
  }
  const content = readMethod(keyData)
  const method = readMethod(encryptedKey)
  const { attributes } = encryptedKey
  const rounds = Number(attributes.spinCount)
  // Written as a negation so that a missing or unreadable count, which is NaN, is refused as well.
  if (!(rounds >= 0 && rounds <= maximalRounds))
    throw new Error('The password is hashed too often.')

  return {
    keyFor(password) {
      // The slow part, done once. The three keys below each take just one more hash of it.
      const passwordHash = hashPassword(method.hash, method.salt, password, rounds)
      const read = (name: string, purpose: Uint8Array) => {
        const key = fitted(method.hash(concatBytes(passwordHash, purpose)), method.keyLength)
        return decryptBlocks(key, fitted(method.salt, blockLength), base64Bytes(attributes[name]))
      }
      const input = read('encryptedVerifierHashInput', purposes.verifierInput)
      // The password is right if the hash of the first decrypted value equals the second one.
      const expected = method.hash(input.subarray(0, method.salt.length))
      const found = read('encryptedVerifierHashValue', purposes.verifierHash)
      // Whole blocks are encrypted, so the value may be longer than the hash: 20 bytes of SHA-1
      // take up 32. Without the cut, a right password would fail.
      if (!equalBytes(found.subarray(0, expected.length), expected)) return null
      return read('encryptedKeyValue', purposes.contentKey).subarray(0, content.keyLength)
    },
    decrypt(bytes, key) {
      const { encrypted, length } = splitContent(bytes)
      const decrypted = new Uint8Array(encrypted.length)
      for (let at = 0; at < encrypted.length; at += segmentLength) {
        // Each segment is encrypted by itself, with a vector made of its number: the one at 8192
        // has number 2. So `at` has to move by whole segments.
        const vector = content.hash(concatBytes(content.salt, littleEndian(at / segmentLength)))
        const segment = encrypted.subarray(at, at + segmentLength)
        decrypted.set(decryptBlocks(key, fitted(vector, blockLength), segment), at)
      }
      // Cuts off what fills up the last block.
      return decrypted.subarray(0, length)
    },
  }
}

function readMethod({ attributes }: XmlElement) {
  const { cipherAlgorithm, cipherChaining, hashAlgorithm = '', keyBits, saltValue } = attributes
  const hash = hashes.get(hashAlgorithm)
  const keyLength = Number(keyBits) / 8
  // Without `keyBits` the length is NaN, which isn't in the list either.
  if (
    !hash ||
    cipherAlgorithm !== 'AES' ||
    cipherChaining !== 'ChainingModeCBC' ||
    ![16, 24, 32].includes(keyLength)
  ) {
    throw new Error(
      `The file is encrypted by ${cipherAlgorithm}, ${cipherChaining}, ${hashAlgorithm}.`,
    )
  }
  return { hash, keyLength, salt: base64Bytes(saltValue) }
}

function decryptBlocks(key: Uint8Array, vector: Uint8Array, bytes: Uint8Array): Uint8Array {
  // The padding isn't that which the library would check and remove. Callers cut the result to its
  // length themselves.
  return cbc(key, vector, { disablePadding: true }).decrypt(bytes)
}

/** Cut, or filled up with the byte that the format has for it. */
function fitted(bytes: Uint8Array, length: number): Uint8Array {
  const fitting = new Uint8Array(length).fill(0x36)
  fitting.set(bytes.subarray(0, length))
  return fitting
}
