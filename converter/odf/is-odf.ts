import { contentTypesPart } from '../container/part-name.ts'
import { isZip, readZipDirectory } from '../container/zip-directory.ts'

/** The name of the archive's first file and its content, which is never packed and follows at once */
const start = 'mimetypeapplication/vnd.oasis.opendocument.'
/** where the first name of any archive stands */
const nameAt = 30

/** The kind stands at the beginning of the archive, unless another program packed the file anew. */
export function isOdf(bytes: Uint8Array): boolean {
  if (String.fromCharCode(...bytes.subarray(nameAt, nameAt + start.length)) === start) return true
  return isZip(bytes) && holdsContent(bytes)
}

/** One that stands behind something else, or has lost its beginning. */
export function isBrokenOdf(bytes: Uint8Array): boolean {
  return !isZip(bytes) && holdsContent(bytes)
}

function holdsContent(bytes: Uint8Array): boolean {
  try {
    const names = new Set(readZipDirectory(bytes).map(({ name }) => name))
    return names.has('content.xml') && !names.has(contentTypesPart)
  } catch {
    return false // Whoever opens it tells what is wrong with it.
  }
}
