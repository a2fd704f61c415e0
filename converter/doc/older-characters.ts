import type { BinaryView } from '../container/binary-view.ts'
import type { DocumentHead } from './document-head.ts'
import { fontIn, readFontCharsets } from './font-names.ts'
import type { TextRuns } from './format-runs.ts'
import type { Styles } from './styles.ts'

/** Reads text before 1997, which stands in the character sets of its fonts. */
export class OlderCharacters {
  readonly #main: BinaryView
  /** where the font doesn't tell */
  readonly #usual: string
  readonly #charsets: readonly (string | undefined)[]
  readonly #styles: Styles
  readonly #runs: TextRuns

  constructor(head: DocumentHead, styles: Styles, runs: TextRuns) {
    this.#main = head.main
    this.#usual = head.charset
    this.#charsets = readFontCharsets(head)
    this.#styles = styles
    this.#runs = runs
  }

  /** As many characters from the place on, each of `size` bytes. */
  read(place: number, length: number, size: 1 | 2): string {
    const end = place + length * size
    let text = ''
    for (let at = place; at < end; ) {
      const { charset, to } = this.#charsetAt(at)
      // A format ends within a character in damaged files only.
      const count = Math.max(1, Math.ceil((Math.min(to, end) - at) / size))
      const { bytes } = this.#main.part(at, count * size)
      text += size === 2 ? decodePairs(bytes, charset) : decodeBytes(bytes, charset)
      at += bytes.length
    }
    return text
  }

  /** That of the character there, and the place up to which it holds. */
  #charsetAt(place: number): { charset: string; to: number } {
    const { format, to } = this.#runs.characters.at(place)
    const paragraph = this.#runs.paragraphs.at(place)
    const style = paragraph.format.length >= 2 ? paragraph.format.u16(0) : 0
    const font = fontIn(format) ?? this.#styles.fontOf(style)
    const own = font === undefined ? undefined : this.#charsets[font]
    return { charset: own ?? this.#usual, to: Math.min(to, paragraph.to) }
  }
}

/** Every byte is a character, so sets in which some have two can't be meant. */
function decodeBytes(bytes: Uint8Array, charset: string): string {
  const isNarrow = /^(?:windows|macintosh)/.test(charset)
  return decoderOf(isNarrow ? charset : 'windows-1252').decode(bytes)
}

/** Most characters need one of their two bytes; the other one is then anything below a blank. */
function decodePairs(bytes: Uint8Array, charset: string): string {
  const decoder = decoderOf(charset)
  let text = ''
  for (let at = 0; at < bytes.length; at += 2) {
    if (bytes[at + 1] === 0 && bytes[at]! < 0x80) text += String.fromCharCode(bytes[at]!)
    else {
      const decoded = decoder.decode(bytes.subarray(at, at + 2))
      text += decoded.split('').find(sign => sign >= ' ') ?? decoded[0]!
    }
  }
  return text
}

const decoders = new Map<string, TextDecoder>()

function decoderOf(charset: string): TextDecoder {
  const decoder = decoders.get(charset) ?? new TextDecoder(charset)
  decoders.set(charset, decoder)
  return decoder
}
