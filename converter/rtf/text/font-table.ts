import { type CharsetDecoder, charsetDecoder } from '#common/charsets/charset-decoder.ts'
import { fontCharset, signsCharset, signsIn } from '../../fonts/charsets.ts'
import { isSymbolFont } from '../../fonts/symbol-fonts.ts'
import type { Destination } from '../destination.ts'

interface Font {
  name: string
  /** the number of its character set */
  charset?: number
}

const signDecoder: CharsetDecoder = {
  decode: bytes => (bytes instanceof Uint8Array ? signsIn(bytes) : ''),
}

/** The letters of Western Europe, whatever the language of the author's computer was */
const westernCharset = 0

/** Character sets in which fonts may have letters of their own. */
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

  /** That of the current font's name: fonts made for other letters have theirs in these. */
  get charset(): string | undefined {
    return fontCharset(this.#current.charset ?? -1)
  }

  text(text: string): void {
    this.#current.name += text
  }

  nameOf(font: number): string | undefined {
    return this.#fonts.get(font)?.name.replace(/;.*$/s, '').trim() || undefined
  }

  /** `charset` is that of the document, which counts where the font has none of its own. */
  decoderFor(font: number, charset: string): CharsetDecoder {
    const own = this.#fonts.get(font)?.charset ?? -1
    if (own === signsCharset && isSymbolFont(this.nameOf(font))) return signDecoder
    const isWestern = own === westernCharset && ofWindows.test(charset)
    return charsetDecoder(isWestern ? 'windows-1252' : (fontCharset(own) ?? charset))
  }
}
