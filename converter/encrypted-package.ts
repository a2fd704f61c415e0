import { formatOfEnding, type OfficeKind } from '#common/files/office-endings.ts'
import { viewOf } from '#common/view-of.ts'
import { CompoundFile, isCompoundFile } from './container/compound-file.ts'
import { readAgileEncryption } from './container/encryption/agile-encryption.ts'
import type { Encryption, Lock, StreamEncryption } from './container/encryption/encryption.ts'
import { readStandardEncryption } from './container/encryption/standard-encryption.ts'
import type { StreamFile } from './container/stream-file.ts'
import { readDocEncryption } from './doc/doc-encryption.ts'
import { readDeckEncryption } from './ppt/deck-encryption.ts'
import { deckStream } from './ppt/saved-parts.ts'
import { readWorkbookEncryption } from './xls/workbook-encryption.ts'

/**
 * Files that are only protected against changes are encrypted, too, with a word that is part of their format. They open
 * like any other.
 */
const openWords: Readonly<Record<OfficeKind, string>> = {
  docx: '',
  xlsx: 'VelvetSweatshop',
  pptx: '/01Hannes Ruescher/01',
}

/** An office file that opens with a password. */
export class EncryptedPackage {
  readonly #lock: Lock
  readonly #openWord: string
  readonly #open: (key: Uint8Array) => Uint8Array | StreamFile
  /** What opened the file last: deriving a key takes long. */
  #unlocked: { readonly password: string; readonly key: Uint8Array } | undefined

  private constructor(
    lock: Lock,
    extension: string,
    open: (key: Uint8Array) => Uint8Array | StreamFile,
  ) {
    this.#lock = lock
    this.#openWord = openWords[formatOfEnding(extension)?.kind ?? 'docx']
    this.#open = open
  }

  /** Undefined for a file that isn't encrypted. Throws for an encryption that is unknown. */
  static from(bytes: Uint8Array, extension = ''): EncryptedPackage | undefined {
    if (!isCompoundFile(bytes)) return undefined
    const file = new CompoundFile(bytes)
    const info = file.read('EncryptionInfo')
    const content = file.read('EncryptedPackage')
    if (info && content) {
      const encryption = readEncryption(info)
      return new EncryptedPackage(encryption, extension, key => encryption.decrypt(content, key))
    }
    const older = readOlderEncryption(file)
    return older && new EncryptedPackage(older, extension, key => older.open(key))
  }

  /** An empty password stands for the word that opens files which are only protected against changes. */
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
    const key = this.#lock.keyFor(password || this.#openWord)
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

/** Bytes of the version and its flags, before the XML */
const versionSize = 8

function readEncryption(info: Uint8Array): Encryption {
  const view = viewOf(info)
  const [major, minor] = [view.getUint16(0, true), view.getUint16(2, true)]
  if (major === 4 && minor === 4) return readAgileEncryption(info.subarray(versionSize))
  if (minor === 2) return readStandardEncryption(info)
  throw new Error(`The encryption version ${major}.${minor} is unknown.`)
}
