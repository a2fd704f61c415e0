/** Told by the first bytes; some programs put the mark of UTF-8 before them. */
export function isRtf(bytes: Uint8Array): boolean {
  const start = bytes[0] === 0xef ? 3 : 0
  return String.fromCharCode(...bytes.subarray(start, start + 5)) === '{\\rtf'
}
