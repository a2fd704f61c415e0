import { isSymbolFont, symbolText } from '../../fonts/symbol-fonts.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import { type CellContent, looksLikeFormula } from './cell-values.ts'
import type { CellTable } from './read-cells.ts'

/**
 * Shows the signs of texts whose cells have a font that draws such, which other devices lack. The cell keeps its
 * letters, as formulas and rules look for these: the signs are its number format. None of them is a quote.
 */
export function showSigns(cells: CellTable, styles: CellStyles): void {
  if (!styles.hasSigns) return
  for (const line of Object.values(cells)) {
    for (const entry of Object.values(line)) {
      const font = styles.formatOf(entry.s).font.n
      const { v } = entry
      if (!font || !isSymbolFont(font) || !isText(v) || looksLikeFormula(v)) continue
      const signs = typeof v === 'string' ? symbolText(font, v) : ''
      if (typeof v === 'object') {
        // Parts without a look have that of their cell.
        entry.v = { ...v, v: v.v.map(run => (run.s ? run : { tx: symbolText(font, run.tx) })) }
      }
      entry.s = styles.change(entry.s, `signs ${signs}`, format => {
        const { n: _, ...look } = format.font
        return { ...format, font: look, ...(signs && { numberFormat: `;;;"${signs}"` }) }
      })
    }
  }
}

const isText = (content: CellContent | undefined) =>
  typeof content === 'string' || typeof content === 'object'
