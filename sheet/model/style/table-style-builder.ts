import { StyleManager, type StyleParts } from './style-manager.ts'

const headerFill = { bg: '666666' }
const headerFont = { color: 'FFFFFF' }
const secondRowFill = { bg: 'F2F2F2' }

/** The styles of a table that the engine writes itself: a dark header, then rows in two shades. */
export class TableStyleBuilder {
  readonly #manager = new StyleManager()

  /** Row 0 is the header, whose format code doesn't count. The prefix keeps a text from becoming a formula. */
  getXfId(row: number, formatCode?: string | null, quotePrefix = false): number {
    const manager = this.#manager
    const style = manager.getDefaultStyle().clone()
    style.quotePrefix = quotePrefix
    if (row === 0) {
      style.fillId = manager.addFill(manager.createFill(headerFill))
      style.fontId = manager.addFont(manager.createFont(headerFont))
      return manager.addCellStyle(style)
    }
    if (row % 2 === 0) style.fillId = manager.addFill(manager.createFill(secondRowFill))
    if (formatCode) {
      style.nfId = manager.addNumberFormat(manager.createNumberFormat({ fc: formatCode }))
    }
    return manager.addCellStyle(style)
  }

  getStyles(): StyleParts {
    return this.#manager.getParts(this.#manager.getStyle('styles').keys())
  }
}
