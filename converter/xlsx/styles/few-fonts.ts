import { findFont } from '#common/fonts/font-table.ts'
import '#common/fonts/script-fonts.ts'
import type { FontJson } from './cell-format.ts'

/**
 * Names, sizes and cuts. Each new one takes a browser some milliseconds, and more than it remembers it looks for again
 * with every text. People's workbooks have up to fifty.
 */
const mostFonts = 200

/** The next larger size is this much larger: a handful of them serves all that texts may have. */
const step = 1.5

/** The fonts of a workbook's cells and texts. Of too many, further ones look alike. */
export class FewFonts {
  readonly #known = new Set<string>()

  take(font: FontJson): FontJson {
    const { n, sz, b, i } = font
    const key = [n, sz, b, i].join()
    if (this.#known.has(key)) return font
    if (this.#known.size < mostFonts) {
      this.#known.add(key)
      // The page gets the figures of all fonts that were looked up while the file was read.
      if (n) findFont(n)
      return font
    }
    const { n: _, ...unnamed } = font
    return sz ? { ...unnamed, sz: step ** Math.round(Math.log(sz) / Math.log(step)) } : unnamed
  }
}
