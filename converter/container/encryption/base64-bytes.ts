/** Of an attribute that says how a file is encrypted. */
export function base64Bytes(text = ''): Uint8Array {
  return Uint8Array.from(atob(text), character => character.charCodeAt(0))
}
