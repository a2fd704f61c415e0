const start = 'mimetypeapplication/vnd.oasis.opendocument.'
/** Of the archive's first file, which is never packed. */
const nameAt = 30

/** The kind stands at the beginning of the archive. */
export function isOdf(bytes: Uint8Array): boolean {
  return String.fromCharCode(...bytes.subarray(nameAt, nameAt + start.length)) === start
}
