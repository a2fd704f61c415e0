import { isSymbolFont } from '../../fonts/symbol-fonts.ts'
import type { CellFormat } from './cell-format.ts'
import { StyleBook } from './style-book.ts'

/** Gives the ids that the looks of cells, which a file numbers, have among the styles of the workbook's JSON. */
export class CellStyles {
  readonly #formats: readonly CellFormat[]
  readonly #book: StyleBook
  readonly #ids = new Map<string, number>()
  readonly #changed = new Map<string, number>()

  constructor(formats: readonly CellFormat[], book: StyleBook) {
    this.#formats = formats
    this.#book = book
  }

  /**
   * For the top of a sheet, which is shown ahead of its workbook: the same looks, whose ids count anew, so that `json` has
   * only those that the top asks for.
   */
  startAnew(): CellStyles {
    return new CellStyles(this.#formats, new StyleBook())
  }

  /** Whether any cell may share the room of those beside it. */
  get spreadsAcross(): boolean {
    return this.#formats.some(({ alignment }) => alignment.across || alignment.f)
  }

  /** Whether any cell may have signs in place of letters. */
  get hasSigns(): boolean {
    return this.#formats.some(({ font }) => isSymbolFont(font.n))
  }

  /** `index` is the number by which a cell names its look, as the file writes it. */
  idOf(index = '0'): number {
    let id = this.#ids.get(index)
    if (id === undefined) {
      id = this.#book.idOf(this.#formats[Number(index)] ?? this.#formats[0]!)
      this.#ids.set(index, id)
    }
    return id
  }

  /** All styles whose ids were asked for, as the engine reads them */
  get json() {
    return this.#book.json
  }

  formatOf(id: number): CellFormat {
    return this.#book.formatOf(id)
  }

  /** The id of a look with a change; `name` tells the changes apart. */
  change(id: number, name: string, change: (format: CellFormat) => CellFormat): number {
    const key = `${id} ${name}`
    let changed = this.#changed.get(key)
    if (changed === undefined) {
      changed = this.#book.idOf(change(this.#book.formatOf(id)))
      this.#changed.set(key, changed)
    }
    return changed
  }
}
