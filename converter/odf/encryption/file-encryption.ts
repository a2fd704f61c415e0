import { cbc, gcm } from '@noble/ciphers/aes.js'
import { argon2id } from '@noble/hashes/argon2.js'
import { sha1 } from '@noble/hashes/legacy.js'
import { pbkdf2 } from '@noble/hashes/pbkdf2.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { base64Bytes } from '#common/base64-bytes.ts'
import { equalBytes } from '../../container/equal-bytes.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { decryptBlowfish } from './blowfish.ts'

/** How one file inside the archive is encrypted (`manifest:encryption-data`). */
export interface FileEncryption {
  /** Undefined where the password is wrong, as far as the file can tell. Takes up to a second. */
  decrypt(bytes: Uint8Array, password: string): Promise<Uint8Array | undefined>
}

/** More would take minutes, and no program writes so many. */
const mostRounds = 2_000_000
/** KiB */
const mostMemory = 256 * 1024
/** KiB, each counted as often as it is gone over. Usual files take a tenth of it, which is half a second. */
const mostWork = 2 ** 21
/** bytes that a checksum is made of, where its name says so */
const checkedLength = 1024

/** Throws for a method that is unknown. */
export function readFileEncryption(data: XmlElement): FileEncryption {
  const part = (name: string) => childElement(data, `manifest:${name}`)?.attributes ?? {}
  const algorithm = part('algorithm')
  const method = algorithm['manifest:algorithm-name'] ?? ''
  const vector = base64Bytes(algorithm['manifest:initialisation-vector'])
  const decryptBytes = findCipher(method)
  const deriveKey = readKeyDerivation(part('key-derivation'))
  const hashPassword = hashNamed(
    part('start-key-generation')['manifest:start-key-generation-name'] ?? 'SHA1',
  )
  const checksum = base64Bytes(data.attributes['manifest:checksum'])
  const checksumType = data.attributes['manifest:checksum-type'] ?? 'SHA1'
  const hashContent = checksum.length > 0 ? hashNamed(checksumType) : undefined

  return {
    async decrypt(bytes, password) {
      const key = await deriveKey(hashPassword(new TextEncoder().encode(password)))
      const decrypted = decryptBytes(key, vector, bytes)
      if (!decrypted || !hashContent) return decrypted
      const checked = /1k$/i.test(checksumType) ? decrypted.subarray(0, checkedLength) : decrypted
      return equalBytes(hashContent(checked), checksum) ? decrypted : undefined
    },
  }
}

function hashNamed(name: string): typeof sha1 | typeof sha256 {
  if (/sha-?256/i.test(name)) return sha256
  if (/sha-?1(?!\d)/i.test(name)) return sha1
  throw new Error(`The file is encrypted with the hash ${name}.`)
}

type Cipher = (key: Uint8Array, vector: Uint8Array, bytes: Uint8Array) => Uint8Array | undefined

function findCipher(method: string): Cipher {
  if (/blowfish/i.test(method)) return decryptBlowfish
  if (/aes\d+-cbc/.test(method)) {
    return (key, vector, bytes) => {
      const padded = cbc(key, vector, { disablePadding: true }).decrypt(bytes)
      // The last byte says how many bytes of padding there are. The others of these may have any value.
      return padded.subarray(0, Math.max(0, padded.length - (padded.at(-1) ?? 0)))
    }
  }
  if (/aes\d+-gcm/.test(method)) {
    return (key, vector, bytes) => {
      // Some files have the vector before the encrypted bytes, too.
      const isRepeated = equalBytes(bytes.subarray(0, vector.length), vector)
      try {
        return gcm(key, vector).decrypt(isRepeated ? bytes.subarray(vector.length) : bytes)
      } catch {
        return undefined // This cipher has a checksum of its own, which only the right password passes.
      }
    }
  }
  throw new Error(`The file is encrypted by ${method}.`)
}

function readKeyDerivation(
  attributes: XmlElement['attributes'],
): (start: Uint8Array) => Promise<Uint8Array> {
  const name = attributes['manifest:key-derivation-name'] ?? 'PBKDF2'
  const salt = base64Bytes(attributes['manifest:salt'])
  const keyLength = Math.min(Number(attributes['manifest:key-size'] ?? 16) || 16, 32)
  const count = (key: string, usual: number, most: number) => {
    const value = Number(attributes[key] ?? usual)
    if (!(value > 0 && value <= most)) throw new Error(`The key is made with ${key} "${value}".`)
    return value
  }
  if (/argon2id/i.test(name)) {
    // The usual counts are those that RFC 9106 advises where memory is short. The greatest ones, and what they take together,
    // keep a hostile file from holding up the viewer for long.
    const t = count('loext:argon2-iterations', 3, 100)
    const m = count('loext:argon2-memory', 65_536, mostMemory)
    const p = count('loext:argon2-lanes', 4, 64)
    if (t * m > mostWork) throw new Error(`The key is made by going ${t} times over ${m} KiB.`)
    return async start => argon2id(start, salt, { t, m, p, dkLen: keyLength })
  }
  if (!/pbkdf2/i.test(name)) throw new Error(`The key is made by ${name}.`)
  const rounds = count('manifest:iteration-count', 1024, mostRounds)
  return start => derivePbkdf2(start, salt, rounds, keyLength)
}

/** The browser's own is much faster, but only pages from secure addresses (https) have it. */
async function derivePbkdf2(
  start: Uint8Array,
  salt: Uint8Array,
  rounds: number,
  keyLength: number,
): Promise<Uint8Array> {
  const { subtle } = globalThis.crypto ?? {}
  if (!subtle) return pbkdf2(sha1, start, salt, { c: rounds, dkLen: keyLength })
  const key = await subtle.importKey('raw', start.slice(), 'PBKDF2', false, ['deriveBits'])
  const method = { name: 'PBKDF2', hash: 'SHA-1', salt: salt.slice(), iterations: rounds }
  return new Uint8Array(await subtle.deriveBits(method, key, keyLength * 8))
}
