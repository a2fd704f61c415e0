/** A multiple of three, so that the pieces join without padding. */
const pieceLength = 24_576

/** The bytes as an address, under a media type. */
export function dataUrl(bytes: Uint8Array, type: string): string {
  let text = `data:${type};base64,`
  for (let at = 0; at < bytes.length; at += pieceLength) {
    text += btoa(String.fromCharCode(...bytes.subarray(at, at + pieceLength)))
  }
  return text
}

const typesByExtension = new Map([
  ['jpg', 'image/jpeg'],
  ['svg', 'image/svg+xml'],
])

/** The ending comes from the file and ends up in markup. */
export function imageTypeOf(part: string): string {
  const [extension] = /(?<=\.)[a-z\d]+$/.exec(part.toLowerCase()) ?? []
  if (!extension) return 'application/octet-stream'
  return typesByExtension.get(extension) ?? `image/${extension}`
}
