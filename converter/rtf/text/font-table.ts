import { type CharsetDecoder, charsetDecoder } from '#common/charsets/charset-decoder.ts'
import { fontCharset, signsCharset, signsIn } from '../../fonts/charsets.ts'
import { isSymbolFont } from '../../fonts/symbol-fonts.ts'
import type { Destination } from '../destination.ts'
import { longestName } from './longest-name.ts'

interface Font {
  name: string
  /** the number of its character set */
  charset?: number
}

const signDecoder: CharsetDecoder = {
  decode: bytes => (bytes instanceof Uint8Array ? signsIn(bytes) : ''),
}

/**
 * The number that fonts have for Western European letters, if the document itself is in a character set of Windows. In
 * documents from other systems it stands for the document's own character set.
 */
const westernCharset = 0

const ofWindows = /^(?:windows|gbk|big5|shift_jis|euc-kr)/

/** The fonts of a file, by the numbers that its text has for them. */
export class FontTable implements Destination {
  /** of text that names none */
  usual = 0
  readonly #fonts = new Map<number, Font>()
  #current: Font = { name: '' }

  control(word: string, value = 0): void {
    if (word === 'f') {
      this.#current = { name: '' }
      this.#fonts.set(value, this.#current)
    } else if (word === 'fcharset') this.#current.charset = value
  }

  /** The name of a font is written in the character set that the font is for. */
  get charset(): string | undefined {
    return charsetOf(this.#current)
  }

  text(text: string): void {
    this.#current.name = (this.#current.name + text).slice(0, longestName)
  }

  nameOf(font: number): string | undefined {
    return this.#fonts.get(font)?.name.replace(/;.*$/s, '').trim() || undefined
  }

  /** `charset` is that of the document, which counts where the font has none of its own. */
  decoderFor(font: number, charset: string): CharsetDecoder {
    const found = this.#fonts.get(font)
    const own = found?.charset
    if (own === signsCharset && isSymbolFont(this.nameOf(font))) return signDecoder
    const isWestern = own === westernCharset && ofWindows.test(charset)
    return charsetDecoder(isWestern ? 'windows-1252' : (charsetOf(found) ?? charset))
  }
}

const charsetOf = (font: Font | undefined): string | undefined =>
  font?.charset === undefined ? undefined : fontCharset(font.charset)
