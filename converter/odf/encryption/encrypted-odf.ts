import { attempt } from '../../attempt.ts'
import { unpackEntry } from '../../container/unpack-entry.ts'
import { readZipDirectory } from '../../container/zip-directory.ts'
import { maximalPartSize, packedBytes, packing, type ZipEntry } from '../../container/zip-entry.ts'
import { decodeXml, parseXml } from '../../xml/parse-xml.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { type FileEncryption, readFileEncryption } from './file-encryption.ts'
import { packFiles } from './pack-files.ts'

const manifestName = 'META-INF/manifest.xml'
/** The single file that newer programs encrypt: an archive with the whole document. */
const wholeName = 'encrypted-package'
/** Macros have passwords of their own, which don't keep anybody from reading the document. */
const macroFolder = 'Basic/'

interface EncryptedFile {
  readonly encryption: FileEncryption
  /** bytes after unpacking */
  readonly size: number
}

/** An OpenDocument file that opens with a password: its archive holds encrypted files, or a single one with the whole document. */
export class EncryptedOdf {
  readonly #bytes: Uint8Array
  readonly #entries: readonly ZipEntry[]
  readonly #files: ReadonlyMap<string, EncryptedFile>

  private constructor(
    bytes: Uint8Array,
    entries: readonly ZipEntry[],
    files: ReadonlyMap<string, EncryptedFile>,
  ) {
    this.#bytes = bytes
    this.#entries = entries
    this.#files = files
  }

  /** Undefined for a file that isn't encrypted. Throws for an encryption that is unknown. */
  static from(bytes: Uint8Array): EncryptedOdf | undefined {
    const entries = readZipDirectory(bytes)
    const entry = entries.find(({ name }) => name === manifestName)
    const manifest = entry && attempt('The list of its parts', () => readManifest(bytes, entry))
    const files = manifest ? readEncryptedFiles(manifest) : new Map()
    return files.size > 0 ? new EncryptedOdf(bytes, entries, files) : undefined
  }

  /** Tries the password on the smallest file alone, which is fastest. */
  async opensWith(password: string): Promise<boolean> {
    const [smallest] = this.#entries
      .filter(({ name }) => this.#files.has(name))
      .sort((a, b) => a.packedSize - b.packedSize)
    return !smallest || (await this.#decryptEntry(smallest, password)) !== undefined
  }

  /** The same file without encryption. */
  async decrypt(password: string): Promise<Uint8Array> {
    const whole = this.#entries.find(({ name }) => name === wholeName)
    if (whole) return this.#open(whole, password)
    const files = []
    for (const entry of this.#entries) {
      const { name, method, size } = entry
      const encrypted = this.#files.get(name)
      const bytes = encrypted ? await this.#open(entry, password) : packedBytes(this.#bytes, entry)
      // Files are packed before they are encrypted, and the archive says "stored" of them.
      files.push({
        name,
        bytes,
        ...(encrypted ? { method: packing.deflated, size: encrypted.size } : { method, size }),
      })
    }
    return packFiles(files)
  }

  async #open(entry: ZipEntry, password: string): Promise<Uint8Array> {
    const bytes = await this.#decryptEntry(entry, password)
    if (!bytes) throw new Error('The password is wrong.')
    return bytes
  }

  async #decryptEntry(entry: ZipEntry, password: string): Promise<Uint8Array | undefined> {
    const bytes = packedBytes(this.#bytes, entry)
    return this.#files.get(entry.name)?.encryption.decrypt(bytes, password)
  }
}

function readManifest(bytes: Uint8Array, entry: ZipEntry): XmlElement {
  if (entry.size > maximalPartSize) throw new Error("The file's list of its parts is too long.")
  return parseXml(decodeXml(unpackEntry(bytes, entry).bytes))
}

function readEncryptedFiles(manifest: XmlElement): Map<string, EncryptedFile> {
  const files = new Map<string, EncryptedFile>()
  for (const file of childrenNamed(manifest, 'manifest:file-entry')) {
    const data = childElement(file, 'manifest:encryption-data')
    const name = file.attributes['manifest:full-path']
    if (!data || name === undefined || name.startsWith(macroFolder)) continue
    const size = Number(file.attributes['manifest:size'] ?? 0) || 0
    files.set(name, { encryption: readFileEncryption(data), size })
  }
  return files
}
