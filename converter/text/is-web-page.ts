/** Whether a text is markup, or a web page that was saved with all that belongs to it. */
export function isWebPage(bytes: Uint8Array): boolean {
  const start = new TextDecoder('windows-1252').decode(bytes.subarray(0, 100))
  return /^[^\w<]*(?:<|mime-version)/i.test(start)
}
