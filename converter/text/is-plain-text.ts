import { utf16ByMark } from '#common/charsets/utf16-mark.ts'

/** bytes at the start of the file that are looked at */
const looked = 4096

/** Texts are told by what they lack: control characters, which nearly all other files have near their start. */
export function isPlainText(bytes: Uint8Array): boolean {
  const start = bytes.subarray(0, looked)
  // UTF-16 has zeros among its letters.
  const isWide = utf16ByMark(start) !== undefined
  return start.length > 0 && (isWide || start.every(isWritten))
}

/** Letters, and white space from the tab to the carriage return */
const isWritten = (code: number) => code >= 32 || (code >= 9 && code <= 13)
