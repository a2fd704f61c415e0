/** Throws for a text that isn't base64. */
export function base64Bytes(text = ''): Uint8Array {
  return Uint8Array.from(atob(text), character => character.charCodeAt(0))
}
