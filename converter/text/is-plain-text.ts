/** Bytes, in which files that are no texts show it. */
const looked = 4096

/** Texts have no mark at their beginning, but none of the signs that only other files have. */
export function isPlainText(bytes: Uint8Array): boolean {
  const start = bytes.subarray(0, looked)
  const isWide =
    (start[0] === 0xff && start[1] === 0xfe) || (start[0] === 0xfe && start[1] === 0xff)
  return start.length > 0 && (isWide || start.every(isWritten))
}

/** Letters, and white space from the tab to the carriage return */
const isWritten = (code: number) => code >= 32 || (code >= 9 && code <= 13)
