/** A text whose characters are stored without their upper byte, which is 0. */
export function narrowText(bytes: Uint8Array): string {
  let text = ''
  for (const byte of bytes) text += String.fromCharCode(byte)
  return text
}
