import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { SheetConstants } from '#sheet/shared/constants.ts'
import type { StyleBook } from '../xlsx/styles/style-book.ts'

/** A workbook in which nothing is computed. */
export interface TextWorkbook {
  readonly index: object
  /** Workbooks of other formats have their sheets in it. Here, these stand beside `index`, each under its id. */
  readonly content?: undefined
  readonly [key: string]: unknown
}

export function makeTextWorkbook(
  sheets: readonly SheetSnapshot[],
  styles: StyleBook,
  names: readonly (string | undefined)[] = [],
): TextWorkbook {
  const ids = sheets.map((_, index) => `sh_${index + 1}`)
  return {
    index: {
      order: ids,
      sheets: Object.fromEntries(
        ids.map((id, index) => [id, { title: names[index] || `Sheet${index + 1}` }]),
      ),
      maxIndex: ids.length,
      schemaVersion: SheetConstants.SCHEMA_VERSION,
      needsFormulas: false,
    },
    style: styles.json,
    ...Object.fromEntries(sheets.map((sheet, index) => [ids[index], sheet])),
  }
}
