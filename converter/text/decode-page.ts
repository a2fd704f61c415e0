import { decodeMarkup, detectCharset } from '#common/charsets/charset.ts'

/** Web pages name their character set near the top; that of plain texts is found out. */
export function decodePage(bytes: Uint8Array): string {
  return decodeMarkup(charsetOf(bytes), bytes)
}

function charsetOf(bytes: Uint8Array): string {
  const detected = detectCharset(bytes)
  if (detected.startsWith('utf')) return detected
  const start = new TextDecoder('windows-1252').decode(bytes.subarray(0, 2048))
  const named = /<meta[^>]*charset\s*=\s*["']?([\w-]+)/i.exec(start)?.[1]
  try {
    return named ? new TextDecoder(named).encoding : detected
  } catch {
    return detected
  }
}
