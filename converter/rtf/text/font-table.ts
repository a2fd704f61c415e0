import type { Destination } from '../destination.ts'

/** Character sets of fonts by the number that files have for them. */
const charsets: ReadonlyMap<number, string> = new Map([
  [77, 'macintosh'],
  [128, 'shift_jis'],
  [129, 'euc-kr'],
  [134, 'gbk'],
  [136, 'big5'],
  [161, 'windows-1253'],
  [162, 'windows-1254'],
  [163, 'windows-1258'],
  [177, 'windows-1255'],
  [178, 'windows-1256'],
  [186, 'windows-1257'],
  [204, 'windows-1251'],
  [222, 'windows-874'],
  [238, 'windows-1250'],
])

interface Font {
  name: string
  charset?: string | undefined
}

/** The fonts of a file, by the numbers that its text has for them. */
export class FontTable implements Destination {
  readonly #fonts = new Map<number, Font>()
  #current: Font = { name: '' }

  control(word: string, value = 0): void {
    if (word === 'f') {
      this.#current = { name: '' }
      this.#fonts.set(value, this.#current)
    } else if (word === 'fcharset') this.#current.charset = charsets.get(value)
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
