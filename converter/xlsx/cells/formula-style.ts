import type { CellStyles } from '../styles/cell-styles.ts'

/** Shows numbers as a cell without a number format does. */
const plainNumbers = 'General;-General'

/** Of a text that only looks like a formula. */
export function quoted(styles: CellStyles, id: number): number {
  return styles.change(id, 'quoted', format => ({ ...format, quotePrefix: true }))
}

/** The apostrophe before a text stays with its cell when a formula takes the text's place. */
export function unquoted(styles: CellStyles, id: number): number {
  if (!styles.formatOf(id).quotePrefix) return id
  return styles.change(id, 'unquoted', ({ quotePrefix: _, ...format }) => format)
}

/** A cell without a number format would take over that of the cells which its formula reads. */
export function withOwnFormat(styles: CellStyles, id: number): number {
  return styles.change(unquoted(styles, id), 'own format', format =>
    format.numberFormat ? format : { ...format, numberFormat: plainNumbers },
  )
}

/** Of an error, which stands in the middle of its cell. */
export function centered(styles: CellStyles, id: number): number {
  return styles.change(unquoted(styles, id), 'centered', format => ({
    ...format,
    alignment: { h: 'center', ...format.alignment },
  }))
}
