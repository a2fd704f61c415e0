/** bytes at the start of the file that are looked at */
const looked = 4096

/** Texts are told by what they lack: control characters, which nearly all other files have near their start. */
export function isPlainText(bytes: Uint8Array): boolean {
  const start = bytes.subarray(0, looked)
  // A byte order mark: the text is UTF-16, which has zeros among its letters.
  const isWide =
    (start[0] === 0xff && start[1] === 0xfe) || (start[0] === 0xfe && start[1] === 0xff)
  return start.length > 0 && (isWide || start.every(isWritten))
}

/** Letters, and white space from the tab to the carriage return */
const isWritten = (code: number) => code >= 32 || (code >= 9 && code <= 13)
