import { partKey } from './part-name.ts'
import { readZipDirectory } from './zip-directory.ts'
import { maximalPartSize, packedBytes, packing, type ZipEntry } from './zip-entry.ts'

interface UnpackedPart {
  /** as `partKey` gives it */
  readonly key: string
  readonly bytes: Uint8Array
}

/** By archive. Only the last part is kept of each: nobody needs two. */
const unpacked = new WeakMap<Uint8Array, UnpackedPart>()

/**
 * Has the browser unpack a long part, which takes it a fraction of the time that we need. Whatever goes wrong is
 * left to who reads the part.
 */
export async function unpackAhead(archive: Uint8Array, part: string): Promise<void> {
  try {
    const key = partKey(part)
    const entries = readZipDirectory(archive)
    const entry = entries.findLast(({ name }) => partKey(name) === key)
    if (entry?.method !== packing.deflated || entry.size > maximalPartSize) return
    const bytes = await inflate(archive, entry)
    if (bytes) unpacked.set(archive, { key, bytes })
  } catch {
    // Older browsers can't, and damaged parts are reported when they are read.
  }
}

/** Undefined for a part that nobody has unpacked. */
export function unpackedPart(archive: Uint8Array, part: string): Uint8Array | undefined {
  const known = unpacked.get(archive)
  return known?.key === partKey(part) ? known.bytes : undefined
}

/** To be called once the part has been read for good: it may be large. */
export function forgetUnpacked(archive: Uint8Array): void {
  unpacked.delete(archive)
}

/** Undefined when it isn't as long as the archive says. */
async function inflate(archive: Uint8Array, entry: ZipEntry): Promise<Uint8Array | undefined> {
  const packed = new Blob([packedBytes(archive, entry) as Uint8Array<ArrayBuffer>])
  const reader = packed.stream().pipeThrough(new DecompressionStream('deflate-raw')).getReader()
  const bytes = new Uint8Array(entry.size)
  let length = 0
  for (;;) {
    const { done, value } = await reader.read()
    if (done) return length === entry.size ? bytes : undefined
    if (length + value.length > entry.size) {
      await reader.cancel()
      return undefined
    }
    bytes.set(value, length)
    length += value.length
  }
}
