import type { CellStyles } from './cell-styles.ts'

const writeFormat = (sign: string) => `General;-General;General;"${sign}"`

/**
 * A cell's check box is its number format, so that formulas find TRUE and FALSE as they are. The box stands in the section
 * for texts, by which these two are written as well.
 */
export const checkBox = { empty: writeFormat('☐'), ticked: writeFormat('☑') }

/** For a cell that holds TRUE. */
export function withTick(styles: CellStyles, id: number): number {
  if (styles.formatOf(id).numberFormat !== checkBox.empty) return id
  return styles.change(id, 'ticked', format => ({ ...format, numberFormat: checkBox.ticked }))
}
