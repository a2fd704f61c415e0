import { charsetDecoder } from './charset-decoder.ts'
import { likeliestLegacy } from './legacy-charset.ts'
import { utf16ByMark } from './utf16-mark.ts'

/**
 * Finds the character set of a text file that doesn't name one. Gives a name for `decodeText`.
 */
export function detectCharset(bytes: Uint8Array): string {
  const named = markedCharset(bytes) ?? utf16WithoutMark(bytes)
  if (named) return named
  const firstForeign = bytes.findIndex(byte => byte >= 0x80)
  if (firstForeign < 0) return hasJapaneseEscapes(bytes) ? 'iso-2022-jp' : 'utf-8'
  const sample = bytes.subarray(firstForeign, firstForeign + sampleSize)
  const isCut = firstForeign + sampleSize < bytes.length
  return readsAsUtf8(sample, isCut) ? 'utf-8' : likeliestLegacy(withWordBefore(bytes, firstForeign))
}

/** Bytes that aren't of the character set become replacement characters. */
export function decodeText(charset: string, bytes: Uint8Array): string {
  const text = charsetDecoder(charset).decode(bytes)
  if (charset === 'utf-8' && text.includes(replacement)) return withOlderLines(text, bytes)
  const sign = ownBackslashes.get(charset)
  return sign ? text.replace(currency, sign) : text
}

/** Like `decodeText`, for a web page, whose tags, styles and scripts mean backslashes as such. */
export function decodeMarkup(charset: string, bytes: Uint8Array): string {
  const text = charsetDecoder(charset).decode(bytes)
  const sign = ownBackslashes.get(charset)
  return sign ? text.replace(markupOrCurrency, found => (found === '\\' ? sign : found)) : text
}

/** What stands for bytes that mean nothing in a character set. */
const replacement = '\ufffd'
const lineFeed = 10
const utf8Mark = [0xef, 0xbb, 0xbf]

/** Lines that another program has added to a UTF-8 text are in a character set of their own. */
function withOlderLines(text: string, bytes: Uint8Array): string {
  const lines = text.split('\n')
  const older = new Map<number, Uint8Array>()
  // Decoders leave out the byte order mark.
  let start = hasUtf8Mark(bytes) ? utf8Mark.length : 0
  for (const [number, line] of lines.entries()) {
    const isLast = number === lines.length - 1
    const end = isLast ? bytes.length : bytes.indexOf(lineFeed, start)
    // The last letter of a text may be cut in two.
    const isCut = isLast && line.indexOf(replacement) === line.length - 1
    const hasUtf8Letters = /[\x80-\ufffc]/.test(line)
    if (line.includes(replacement) && !isCut && !hasUtf8Letters) {
      const stored = bytes.subarray(start, end)
      // A replacement character may be in the file itself, from a program that couldn't read the text either.
      if (new TextEncoder().encode(line).length !== stored.length) older.set(number, stored)
    }
    start = end + 1
  }
  if (older.size === 0) return text
  const decoder = charsetDecoder(likeliestLegacy(joinLines(older.values())))
  for (const [number, stored] of older) lines[number] = decoder.decode(stored)
  return lines.join('\n')
}

/** As much of them as tells the character set. */
function joinLines(lines: Iterable<Uint8Array>): Uint8Array {
  const joined = new Uint8Array(sampleSize).fill(lineFeed)
  let end = 0
  for (const line of lines) {
    joined.set(line.subarray(0, sampleSize - end), end)
    end += line.length + 1
    if (end >= sampleSize) break
  }
  return joined.subarray(0, end)
}

/** A backslash that stands for the sign of the currency: before an amount, not as in "\0022" or a path. */
const currency = /(?<![\w\\/:])\\(?=\d)(?!0\d)/g
const markupOrCurrency = new RegExp(
  `<(style|script)\\b.*?(?:</\\1|$)|<[^<>]*>|${currency.source}`,
  'gis',
)

/** Character sets in which a backslash may be the sign of the currency. */
const ownBackslashes: ReadonlyMap<string, string> = new Map([
  ['shift_jis', '¥'],
  ['euc-kr', '₩'],
])

const sampleSize = 65_536

/** By the byte order mark that a text may begin with */
function markedCharset(bytes: Uint8Array): string | undefined {
  return hasUtf8Mark(bytes) ? 'utf-8' : utf16ByMark(bytes)
}

const hasUtf8Mark = (bytes: Uint8Array): boolean => utf8Mark.every((byte, at) => bytes[at] === byte)

/** Half the bytes of a western text are zero in UTF-16, and none in any other character set. */
function utf16WithoutMark(bytes: Uint8Array): string | null {
  const sample = bytes.subarray(0, 1024)
  const zeros = [0, 0]
  sample.forEach((byte, index) => {
    if (byte === 0) zeros[index % 2]! += 1
  })
  const [even, odd] = zeros as [number, number]
  if (Math.max(even, odd) <= sample.length / 4) return null
  return odd > even ? 'utf-16le' : 'utf-16be'
}

/** Mail programs of Japan begin Japanese letters with "ESC $ B" or "ESC $ @", and write them in the bytes of ASCII. */
function hasJapaneseEscapes(bytes: Uint8Array): boolean {
  const at = bytes.indexOf(0x1b)
  return at >= 0 && bytes[at + 1] === 0x24 && (bytes[at + 2] === 0x42 || bytes[at + 2] === 0x40)
}

/** A few broken bytes don't make a UTF-8 text something else: texts in other character sets hardly read as its letters. */
function readsAsUtf8(sample: Uint8Array, isCut: boolean): boolean {
  const foreign = foreignCharacters(new TextDecoder('utf-8').decode(sample, { stream: isCut }))
  const replaced = foreign.split(replacement).length - 1
  return replaced <= foreign.length / 3
}

/** bytes that hold the beginning of a usual word */
const wordSize = 100

/** The sample with the beginning of its first word, which tells more than the rest of it. */
function withWordBefore(bytes: Uint8Array, firstForeign: number): Uint8Array {
  return bytes.subarray(Math.max(0, firstForeign - wordSize), firstForeign + sampleSize)
}

function foreignCharacters(text: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are exactly the ASCII characters
  return text.replace(/[\x00-\x7f]+/g, '')
}
