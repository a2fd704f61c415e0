/** The kind of UTF-16 that a text is in, by the byte order mark that it begins with. Undefined for one without that mark. */
export function utf16ByMark([first, second]: Uint8Array): 'utf-16le' | 'utf-16be' | undefined {
  if (first === 0xff && second === 0xfe) return 'utf-16le'
  return first === 0xfe && second === 0xff ? 'utf-16be' : undefined
}
