import { utf16ByMark } from './utf16-mark.ts'

/** The character set of an XML text: told by a mark, by the "<" that all of them begin with, or by the first line. */
export function charsetOfXml(bytes: Uint8Array): string {
  const marked = utf16ByMark(bytes)
  if (marked) return marked
  const [first, second] = bytes
  if (first === 0x3c && second === 0) return 'utf-16le'
  if (first === 0 && second === 0x3c) return 'utf-16be'
  return declaredCharset(bytes) ?? 'utf-8'
}

/** bytes of the first line, as far as it names the character set */
const longestDeclaration = 200

function declaredCharset(bytes: Uint8Array): string | undefined {
  const start = String.fromCharCode(...bytes.subarray(0, longestDeclaration))
  const name = /^\s*<\?xml[^>]*?\sencoding\s*=\s*["']([\w.:-]+)/.exec(start)?.[1]
  if (!name) return undefined
  try {
    const { encoding } = new TextDecoder(name)
    // The line could be read byte by byte, so the text isn't in UTF-16, even if it says so.
    return encoding.startsWith('utf-16') ? undefined : encoding
  } catch {
    // A name that browsers don't know
    return undefined
  }
}
