/**
 * Replaces numeric references and the five named entities in a single pass, so "&amp;lt;" gives
 * "&lt;" and not "<". Other entities stay as they are.
 */
const characters = /&(?:#[xX]([\da-fA-F]+)|#(\d+)|(lt|gt|amp|quot|apos));/g
const named: Readonly<Record<string, string>> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" }

/** The text with the characters that its entities stand for. */
export function decodeEntities(text: string): string {
  if (!text.includes('&')) return text
  return text.replace(characters, (_, hex?: string, decimal?: string, name?: string) => {
    if (name) return named[name]!
    const point = hex ? Number.parseInt(hex, 16) : Number(decimal)
    // Zero, surrogates and numbers above 0x10ffff become U+FFFD.
    const isCharacter = point > 0 && point <= 0x10ffff && (point < 0xd800 || point > 0xdfff)
    return isCharacter ? String.fromCodePoint(point) : '\ufffd'
  })
}
