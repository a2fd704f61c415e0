import { isSymbolFont, symbolText } from '../../fonts/symbol-fonts.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import { type CellContent, looksLikeFormula } from './cell-values.ts'
import type { CellTable } from './read-cells.ts'

/**
 * Shows texts in a font of symbols as the signs that it draws, as other devices lack the font. The cell keeps its
 * letters, which formulas and rules look for, and shows the signs by its number format. No sign is a quote, which
 * would end the text in it.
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
