import { viewOf } from '#common/view-of.ts'
import { CompoundFile, isCompoundFile } from './container/compound-file.ts'
import { readAgileEncryption } from './container/encryption/agile-encryption.ts'
import type { Encryption, StreamEncryption } from './container/encryption/encryption.ts'
import { readStandardEncryption } from './container/encryption/standard-encryption.ts'
import type { StreamFile } from './container/stream-file.ts'
import { readDocEncryption } from './doc/doc-encryption.ts'
import { readDeckEncryption } from './ppt/deck-encryption.ts'
import { deckStream } from './ppt/saved-parts.ts'
import { readWorkbookEncryption } from './xls/workbook-encryption.ts'

type Keys = Pick<Encryption, 'keyFor'>

/** An office file that opens with a password. */
export class EncryptedPackage {
  readonly #keys: Keys
  readonly #open: (key: Uint8Array) => Uint8Array | StreamFile
  /** What opened the file last: deriving a key takes long. */
  #unlocked: { readonly password: string; readonly key: Uint8Array } | undefined

  private constructor(keys: Keys, open: (key: Uint8Array) => Uint8Array | StreamFile) {
    this.#keys = keys
    this.#open = open
  }

  /** Undefined for a file that isn't encrypted. Throws for an encryption that is unknown. */
  static from(bytes: Uint8Array): EncryptedPackage | undefined {
    if (!isCompoundFile(bytes)) return undefined
    const file = new CompoundFile(bytes)
    const info = file.read('EncryptionInfo')
    const content = file.read('EncryptedPackage')
    if (info && content) {
      const encryption = readEncryption(info)
      return new EncryptedPackage(encryption, key => encryption.decrypt(content, key))
    }
    const older = readOlderEncryption(file)
    return older && new EncryptedPackage(older, key => older.open(key))
  }

  opensWith(password: string): boolean {
    return this.#keyFor(password) !== null
  }

  /** The office file itself. */
  decrypt(password: string): Uint8Array | StreamFile {
    const key = this.#keyFor(password)
    if (!key) throw new Error('The password is wrong.')
    return this.#open(key)
  }

  #keyFor(password: string): Uint8Array | null {
    if (this.#unlocked?.password === password) return this.#unlocked.key
    const key = this.#keys.keyFor(password)
    if (key) this.#unlocked = { password, key }
    return key
  }
}

/** Of files from before 2007, whose streams are encrypted each. */
function readOlderEncryption(file: StreamFile): StreamEncryption | undefined {
  if (file.hasOwn(deckStream)) return readDeckEncryption(file)
  if (file.hasOwn('WordDocument')) return readDocEncryption(file)
  return readWorkbookEncryption(file)
}

function readEncryption(info: Uint8Array): Encryption {
  const view = viewOf(info)
  const [major, minor] = [view.getUint16(0, true), view.getUint16(2, true)]
  if (major === 4 && minor === 4) return readAgileEncryption(info.subarray(8))
  if (minor === 2) return readStandardEncryption(info)
  throw new Error(`The encryption version ${major}.${minor} is unknown.`)
}
