import type { PagesInView } from './api.ts'
import { isCompoundFile } from './container/compound-file.ts'
import type { StreamFile } from './container/stream-file.ts'
import type { EncryptedPackage } from './encrypted-package.ts'
import type { EncryptedOdf } from './odf/encryption/encrypted-odf.ts'
import { isOdf } from './odf/is-odf.ts'

/** A file that the worker was given, and how it opens. */
export class InputFile {
  readonly bytes: Uint8Array
  /** the file with the type that its server names */
  readonly sent: Blob | undefined
  /** The slides that somebody looks at, of a deck whose top is shown */
  inView: PagesInView | undefined
  /** Read with the first question about it. It remembers the key that opened the file. */
  #encryption: ReturnType<typeof readEncryption> | undefined
  /** Whether it needs no password. The page asks twice, and trying a password takes a while. */
  #opensFreely: boolean | Promise<boolean> | undefined

  constructor(bytes: Uint8Array, sent?: Blob) {
    this.bytes = bytes
    this.sent = sent
  }

  /** Whether the password doesn't open it. `extension` is the ending of its name. */
  async isLocked(extension: string, password: string): Promise<boolean> {
    const encryption = await this.#readEncryption(extension)
    if (!encryption) return false
    if (password) return !(await encryption.opensWith(password))
    this.#opensFreely ??= encryption.opensWith('')
    return !(await this.#opensFreely)
  }

  /** The office file itself. */
  async decrypt(extension: string, password: string): Promise<Uint8Array | StreamFile> {
    const encryption = await this.#readEncryption(extension)
    return (await encryption?.decrypt(password)) ?? this.bytes
  }

  #readEncryption(extension: string): ReturnType<typeof readEncryption> {
    this.#encryption ??= readEncryption(this.bytes, extension)
    return this.#encryption
  }
}

/** Undefined for a file that isn't encrypted. */
async function readEncryption(
  bytes: Uint8Array,
  extension: string,
): Promise<EncryptedPackage | EncryptedOdf | undefined> {
  if (isCompoundFile(bytes)) {
    const { EncryptedPackage } = await import('./encrypted-package.ts')
    return EncryptedPackage.from(bytes, extension)
  }
  if (!isOdf(bytes)) return undefined
  const { EncryptedOdf } = await import('./odf/encryption/encrypted-odf.ts')
  return EncryptedOdf.from(bytes)
}
