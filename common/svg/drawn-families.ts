import { genericFamilies } from '../fonts/font-figures.ts'
import { findFont } from '../fonts/font-table.ts'
import '../fonts/script-fonts.ts'

/**
 * A list of fonts that ends with one of the browser's own. Drawing programs name only the author's, such as "ArialMT",
 * and where that is missing browsers draw letters with serifs.
 */
export function drawnFamilies(families: string): string {
  const last = families.slice(families.lastIndexOf(',') + 1).replace(/["']/g, '')
  const font = findFont(last.trim())
  return font ? `${families},${genericFamilies[font.kind]}` : families
}
