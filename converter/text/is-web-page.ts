/**
 * bytes at the start that are looked at; spaces, signs and the mark of a character set may stand before the first
 * tag.
 */
const looked = 100

/** Whether a text is markup, or a web page that was saved with all that belongs to it. */
export function isWebPage(bytes: Uint8Array): boolean {
  const start = new TextDecoder('windows-1252').decode(bytes.subarray(0, looked))
  return /^[^\w<]*(?:<|mime-version)/i.test(start)
}
