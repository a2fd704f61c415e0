import { fontCharset } from '../../fonts/charsets.ts'
import type { Destination } from '../destination.ts'

interface Font {
  name: string
  charset?: string | undefined
}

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
    } else if (word === 'fcharset') this.#current.charset = fontCharset(value)
  }

  text(text: string): void {
    this.#current.name += text
  }

  nameOf(font: number): string | undefined {
    return this.#fonts.get(font)?.name.replace(/;.*$/s, '').trim() || undefined
  }

  /** Undefined where that of the document counts. */
  charsetOf(font: number): string | undefined {
    return this.#fonts.get(font)?.charset
  }
}
