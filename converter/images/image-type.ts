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
