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
  /** those that were read of the table */
  readonly #rows = new Map<KnownFont, string>()
  readonly #metRows = new Set<string>()
  #findRow: FindRow | undefined

  /** From here on, the fonts of this table are known, too. */
  useTable(findRow: FindRow): void {
    this.#findRow = findRow
  }

  get hasTable(): boolean {
    return this.#findRow !== undefined
  }

  /** The rows of the table that somebody has asked for since `forgetMet`. */
  get metRows(): Iterable<string> {
    return this.#metRows
  }

  forgetMet(): void {
    this.#metRows.clear()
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
    const known = this.#read.get(key)
    const row = known ? this.#rows.get(known) : this.#findRow?.(key)
    if (row) this.#metRows.add(row)
    if (known || !row) return known !== undefined
    const font = readFontRow(row)
    this.#rows.set(font, row)
    this.add(font)
    return true
  }
}
