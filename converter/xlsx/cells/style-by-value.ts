import type { CellStyles } from '../styles/cell-styles.ts'
import { hideZero } from '../styles/hide-zero.ts'

/** Shows numbers as a cell without a number format does. */
const plainNumbers = 'General;-General'

/** The style of a text that only looks like a formula. */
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

/** The style of an error, which stands in the middle of its cell. */
export function centered(styles: CellStyles, id: number): number {
  return styles.change(unquoted(styles, id), 'centered', format => ({
    ...format,
    alignment: { h: 'center', ...format.alignment },
  }))
}

/** With a number format of the value's own, where the cell has none. */
export function shownAs(styles: CellStyles, id: number, numberFormat: string): number {
  return styles.change(id, `shown as ${numberFormat}`, format => ({
    ...format,
    numberFormat: format.numberFormat || numberFormat,
  }))
}

export function withoutZero(styles: CellStyles, id: number): number {
  return styles.change(id, 'no zero', format => ({
    ...format,
    numberFormat: hideZero(format.numberFormat),
  }))
}

/** A number stays in one line, whatever its cell says of texts, unless its format has several. */
export function inOneLine(styles: CellStyles, id: number): number {
  const { alignment, numberFormat } = styles.formatOf(id)
  if (!alignment.w || numberFormat.includes('\n')) return id
  return styles.change(id, 'one line', format => {
    const { w: _, ...alignment } = format.alignment
    return { ...format, alignment }
  })
}
