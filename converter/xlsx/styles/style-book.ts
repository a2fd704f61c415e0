/*
 * Turns whole cell formats into small ids and back, so that equal looks are stored once. `idOf`
 * numbers the parts of a format, each kind in its own list, and then numbers the row of those ids
 * as a style. `formatOf` leads from a style's id back to its format, and `json` hands out the
 * lists that the ids point into.
 */
import type { StyleSnapshot } from '#sheet/model/workbook/snapshot.ts'
import type { AlignmentJson, Borders, CellFormat, Diagonals, FontJson } from './cell-format.ts'
import { FewFonts } from './few-fonts.ts'

/** Gathers the looks that cells have, each once. Ids count from 1; 0 is the engine's own default. */
export class StyleBook {
  readonly #few: FewFonts
  readonly #fonts = new Parts<FontJson>()
  readonly #fills = new Parts<{ readonly bg: string }>()
  readonly #alignments = new Parts<AlignmentJson>()
  readonly #borders = new Parts<{ readonly b?: Borders; readonly d?: Diagonals }>()
  readonly #numberFormats = new Parts<{ readonly fc: string }>()
  readonly #styles = new Parts<StyleSnapshot['styles'][number]>()
  readonly #formats: CellFormat[] = []

  constructor(few = new FewFonts()) {
    this.#few = few
  }

  /**
   * Font and alignment get an id even when they are empty, other parts only when they are there.
   * In a new book, a format with nothing set becomes [0, 1, 0, 1, 0, 0, 0] and gets id 1.
   */
  idOf(format: CellFormat): number {
    const { font, fill, alignment, border, diagonals, numberFormat, quotePrefix } = format
    const lines = { ...(border && { b: border }), ...(diagonals && { d: diagonals }) }
    // In the order of `CellStyleJson`, where the first number is always 0
    const id = this.#styles.idOf([
      0,
      this.#fonts.idOf(this.#few.take(font)),
      fill ? this.#fills.idOf({ bg: fill }) : 0,
      this.#alignments.idOf(alignment),
      border || diagonals ? this.#borders.idOf(lines) : 0,
      numberFormat ? this.#numberFormats.idOf({ fc: numberFormat }) : 0,
      quotePrefix ? 1 : 0,
    ])
    // The first format with an id stays; later ones that come to the same parts don't replace it.
    this.#formats[id] ??= format
    return id
  }

  /**
   * Needs an id that `idOf` has returned: nothing is kept under 0.
   */
  formatOf(id: number): CellFormat {
    return this.#formats[id]!
  }

  get json() {
    return {
      styles: this.#styles.list,
      fonts: this.#fonts.list,
      fills: this.#fills.list,
      alignments: this.#alignments.list,
      borders: this.#borders.list,
      numberFormats: this.#numberFormats.list,
    }
  }
}

class Parts<Part> {
  readonly list: Part[] = []
  readonly #ids = new Map<string, number>()

  /**
   * Parts are the same when their JSON is, so the order of their keys counts. `push` returns the
   * new length, which makes the first id 1 and puts the part with id n at `list[n - 1]`.
   */
  idOf(part: Part): number {
    const key = JSON.stringify(part)
    const known = this.#ids.get(key)
    if (known !== undefined) return known
    const id = this.list.push(part)
    this.#ids.set(key, id)
    return id
  }
}
