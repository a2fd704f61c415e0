import { decodeMarkup, detectCharset } from '#common/charsets/charset.ts'

/** Web pages name their character set near the top; that of plain texts is found out. */
export function decodePage(bytes: Uint8Array): string {
  return decodeMarkup(charsetOf(bytes), bytes)
}

/** Bytes at the top of a page that may name its character set */
const topLength = 2048

function charsetOf(bytes: Uint8Array): string {
  const detected = detectCharset(bytes)
  if (detected.startsWith('utf')) return detected
  const start = new TextDecoder('windows-1252').decode(bytes.subarray(0, topLength))
  const named = /<meta[^>]*charset\s*=\s*["']?([\w-]+)/i.exec(start)?.[1]
  try {
    const encoding = named ? new TextDecoder(named).encoding : detected
    // In UTF-16 the name couldn't have been found: some programs leave it in pages that they store in single bytes.
    return encoding.startsWith('utf-16') ? detected : encoding
  } catch {
    return detected
  }
}
