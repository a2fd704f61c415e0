import { type FontFigures, readFontRow } from './font-figures.ts'
import { fontNameKey } from './font-names.ts'
import type { FindRow } from './rows-by-name.ts'

export interface KnownFont {
  /** all of them */
  readonly names: readonly string[]
  readonly figures: FontFigures
}

/** Fonts by their names, as `fontNameKey` writes them. Those of a table are only read when somebody asks for them. */
export class KnownFonts {
  readonly #read = new Map<string, KnownFont>()
  readonly #metRows: string[] = []
  #findRow: FindRow | undefined

  /** From here on, the fonts of this table are known, too. */
  useTable(findRow: FindRow): void {
    this.#findRow = findRow
  }

  get hasTable(): boolean {
    return this.#findRow !== undefined
  }

  /** The rows of the table that were read so far. */
  get metRows(): readonly string[] {
    return this.#metRows
  }

  add(font: KnownFont): void {
    for (const name of font.names) this.#read.set(fontNameKey(name), font)
  }

  /** Of those that are read by now. */
  get(key: string): KnownFont | undefined {
    return this.#read.get(key)
  }

  /** Whether there is such a font. From here on, `get` gives it. */
  meet(key: string): boolean {
    if (this.#read.has(key)) return true
    const row = this.#findRow?.(key)
    if (!row) return false
    this.#metRows.push(row)
    this.add(readFontRow(row))
    return true
  }
}
