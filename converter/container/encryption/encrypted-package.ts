/*
 * Finds out how an office file is encrypted and opens it with a password. `from` picks a reader by
 * the streams in the file, and each reader gives an `Encryption` that makes keys and decrypts.
 * `opensWith` and `decrypt` both get their key through `#keyFor`, so decrypting after a successful
 * check doesn't derive it again.
 */
import { readDocEncryption } from '../../doc/doc-encryption.ts'
import { readDeckEncryption } from '../../ppt/deck-encryption.ts'
import { deckStream } from '../../ppt/saved-parts.ts'
import { readWorkbookEncryption } from '../../xls/workbook-encryption.ts'
import { CompoundFile, isCompoundFile } from '../compound-file.ts'
import { readAgileEncryption } from './agile-encryption.ts'
import type { Encryption } from './encryption.ts'
import { readStandardEncryption } from './standard-encryption.ts'

/** An office file that opens with a password. */
export class EncryptedPackage {
  /**
   * The encrypted stream alone, or the whole file for the older formats.
   */
  readonly #content: Uint8Array
  readonly #encryption: Encryption
  /** What opened the file last: deriving a key takes long. */
  #unlocked: { readonly password: string; readonly key: Uint8Array } | undefined

  private constructor(content: Uint8Array, encryption: Encryption) {
    this.#content = content
    this.#encryption = encryption
  }

  /** Undefined for a file that isn't encrypted. Throws for an encryption that is unknown. */
  static from(bytes: Uint8Array): EncryptedPackage | undefined {
    if (!isCompoundFile(bytes)) return undefined
    const file = new CompoundFile(bytes)
    const info = file.read('EncryptionInfo')
    const content = file.read('EncryptedPackage')
    if (info && content) return new EncryptedPackage(content, readEncryption(info))
    // Only reached if one of the two streams is missing.
    const older = readOlderEncryption(file)
    return older && new EncryptedPackage(bytes, older)
  }

  opensWith(password: string): boolean {
    return this.#keyFor(password) !== null
  }

  /** The office file itself. */
  decrypt(password: string): Uint8Array {
    const key = this.#keyFor(password)
    if (!key) throw new Error('The password is wrong.')
    return this.#encryption.decrypt(this.#content, key)
  }

  #keyFor(password: string): Uint8Array | null {
    // Only a right password is kept. A wrong one leaves the last key in place and is derived anew
    // each time.
    if (this.#unlocked?.password === password) return this.#unlocked.key
    const key = this.#encryption.keyFor(password)
    if (key) this.#unlocked = { password, key }
    return key
  }
}

/** Of files from before 2007, whose streams are encrypted each. */
function readOlderEncryption(file: CompoundFile): Encryption | undefined {
  if (file.hasOwn(deckStream)) return readDeckEncryption(file)
  if (file.hasOwn('WordDocument')) return readDocEncryption(file)
  // Whatever is neither a deck nor a text document is tried as a workbook.
  return readWorkbookEncryption(file)
}

function readEncryption(info: Uint8Array): Encryption {
  // The bytes may be a piece of a larger buffer, so the view needs their offset.
  const view = new DataView(info.buffer, info.byteOffset, info.byteLength)
  const [major, minor] = [view.getUint16(0, true), view.getUint16(2, true)]
  // 4.4 has to be asked for first, by both numbers. Its XML begins behind 8 bytes, while the other
  // reader gets them all.
  if (major === 4 && minor === 4) return readAgileEncryption(info.subarray(8))
  if (minor === 2) return readStandardEncryption(info)
  throw new Error(`The encryption version ${major}.${minor} is unknown.`)
}
