import type { Sheet } from '../../../model/cells/sheet.ts'
import type { CellJson, SheetSnapshot } from '../../../model/workbook/snapshot.ts'
import { createWorkbook } from '../../../model/workbook/testing/create-workbook.ts'
import type { Workbook } from '../../../model/workbook/workbook.ts'
import { labelToCoord } from '../../../syntax/coord-labels.ts'
import { isError } from '../../../syntax/error-values.ts'
import { asComputing } from '../../computing.ts'
import { allowAnyTime } from '../../evaluate/testing/allow-any-time.ts'
import { FormulaPlugin } from '../formula-plugin.ts'

/** By label. A text that begins with "=" is a formula. */
export type CellsByLabel = Readonly<Record<string, number | string | boolean | null>>

export interface FormulaWorkbook {
  readonly workbook: Workbook
  readonly sheet: Sheet
  /** What cells show, errors as their texts. A label may begin with a sheet's name and "!". */
  read(...labels: string[]): unknown[]
  /** Types a value into a cell; null empties it. */
  write(label: string, value: number | string | boolean | null): void
  /** Waits until nothing is left for the background. */
  settle(): Promise<unknown>
}

/** A workbook with formulas; the first sheet is "Sheet1" unless the titles are given. */
export function createFormulaWorkbook(
  cells: CellsByLabel,
  others: Readonly<Record<string, CellsByLabel>> = {},
  size: Pick<SheetSnapshot, 'rowCount' | 'colCount'> = {},
): FormulaWorkbook {
  const sheets = Object.entries({ Sheet1: cells, ...others }).map(([title, content]) => [
    title,
    { ...size, cells: toSnapshotCells(content) },
  ])
  const workbook = createWorkbook(Object.fromEntries(sheets), { plugins: [FormulaPlugin] })
  allowAnyTime(asComputing(workbook).getFormulaParser().context.clock)
  const sheet = workbook.getSheetById('sh_1')!
  const find = (label: string) => {
    const at = label.indexOf('!')
    const { row, col } = labelToCoord(label.slice(at + 1))
    const owner = at === -1 ? sheet : workbook.getSheetByName(label.slice(0, at))!
    return { owner, row: row!, col: col! }
  }
  return {
    workbook,
    sheet,
    read: (...labels) =>
      labels.map(label => {
        const { owner, row, col } = find(label)
        const value = owner.formula!.getCellValue(row, col)
        return isError(value) ? value.message : value
      }),
    write(label, value) {
      const { owner, row, col } = find(label)
      const old = owner.getDataAtCell(row, col)
      owner.setDataAtCell(row, col, value)
      owner.formula!.generateChangeDep([[row, col, old, value]])
    },
    settle: async () => asComputing(workbook).getAsyncCalculator().start(),
  }
}

export function toSnapshotCells(cells: CellsByLabel): Record<number, Record<number, CellJson>> {
  const rows: Record<number, Record<number, CellJson>> = {}
  for (const [label, v] of Object.entries(cells)) {
    const { row, col } = labelToCoord(label)
    const line = rows[row!] ?? {}
    rows[row!] = line
    line[col!] = { v }
  }
  return rows
}
