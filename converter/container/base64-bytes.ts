/** Of a text in an XML file. Throws for any other. */
export function base64Bytes(text = ''): Uint8Array {
  return Uint8Array.from(atob(text), character => character.charCodeAt(0))
}
