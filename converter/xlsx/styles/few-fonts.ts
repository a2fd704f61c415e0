import { findFont } from '#common/fonts/font-table.ts'
// Tells `findFont` of the fonts that are made for other scripts.
import '#common/fonts/script-fonts.ts'
import type { FontJson } from './cell-format.ts'

/**
 * Fonts that differ in name, size, or in being bold or italic. A browser takes some milliseconds to find each of them, and
 * it remembers only so many: with more, it would look for them again at every text. People's workbooks have up to fifty.
 */
const mostFonts = 200

/** Further fonts get the nearest of a few sizes, each of which is so many times the one below it. */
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
