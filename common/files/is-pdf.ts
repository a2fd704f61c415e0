/** Bytes. Blank ones may stand before the sign. */
const looked = 1024

export function isPdf(file: Uint8Array): boolean {
  return /^\s*%PDF-\d/.test(String.fromCharCode(...file.subarray(0, looked)))
}
