/** For the numbers in a stretch of bytes, which may be a part of a longer one. */
export const viewOf = (bytes: Uint8Array): DataView =>
  new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
