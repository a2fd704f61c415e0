import { getSortOrder } from '../../formula/functions/lookup/sort-order.ts'
import type { CellValue } from '../../model/cells/cell-model.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { SortCommands } from '../../model/plugin/editing-plugins.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { copyFormula } from './copied-formula.ts'

export interface SortKey {
  readonly col: number
  readonly descending?: boolean
}

export interface SortSettings {
  /** The first row stays where it is. */
  readonly hasHeader?: boolean
}

export interface RowOrder {
  /** The new place of each row of the range, counted from its top; empty where nothing moves. */
  readonly rowOrder: readonly number[]
  readonly range: SheetRange
}

type SavedFormula = readonly [row: number, col: number, formula: string]

interface MovedCell {
  readonly row: number
  readonly col: number
  readonly value: CellValue
  readonly xfId: number
  readonly note: string | undefined
  /** The formula as it was, where its references changed: moving it back may not restore them. */
  readonly former: SavedFormula | undefined
}

/** Sorts the rows of a range by what some of its columns hold. */
export class SortPlugin extends SheetPlugin implements SortCommands {
  constructor(sheet: Sheet) {
    super(sheet, 'orliSort')
  }

  /** Null where there are no rows, or nothing to sort them by. */
  getRowOrder(
    given: SheetRange,
    keys: readonly SortKey[],
    { hasHeader = false }: SortSettings = {},
  ): RowOrder | null {
    const [first, left, bottom, right] = given.toArray()
    const top = hasHeader ? first + 1 : first
    if (top > bottom || keys.length === 0) return null
    const { sheet } = this
    const rowOrder = Array.from({ length: bottom - top + 1 }, (_, at) => at)
    // What a filter hides stays hidden, and in its place.
    const shown = rowOrder.filter(at => !sheet.isFilteredRow(top + at))
    const values = shown.map(at =>
      keys.map(({ col }) => sheet.formula?.getCellValue(top + at, col) ?? null),
    )
    const places = getSortOrder(
      {
        itemCount: values.length,
        keyCount: keys.length,
        getKey: (item, key) => values[item]?.[key],
        isAscending: key => !keys[key]?.descending,
      },
      sheet.getWorkbook().getLocale().getCollator(),
    )
    for (const [at, place] of places.entries()) rowOrder[shown[at]!] = shown[place]!
    const isSorted = rowOrder.every((place, row) => place === row)
    return { rowOrder: isSorted ? [] : rowOrder, range: new SheetRange(top, left, bottom, right) }
  }

  /** An undo gives `saved`, the formulas that the sort had changed, as they were before it. */
  applyRowOrder(order: readonly number[], given: SheetRange | RangeJson, saved?: unknown): void {
    const range = given instanceof SheetRange ? given : SheetRange.fromArray(given)
    const { sheet } = this
    const cells = sheet.getDataModel()
    const moved = this.#readMoved(order, range)
    const changes = moved.map(({ row, col, value, xfId, note }) => {
      const old = sheet.getDataAtCell(row, col)
      const hasOwnLook = xfId !== cells.getEmptyXf(row, col)
      const isStored = value !== null || hasOwnLook || note !== undefined
      if (isStored || sheet.getCellModel(row, col)) {
        sheet.setCellXf(row, col, xfId)
        sheet.setCellNote(row, col, note)
        sheet.setDataAtCell(row, col, value)
      }
      return [row, col, old, value] as const
    })
    for (const [row, col, formula] of (saved as readonly SavedFormula[] | undefined) ?? []) {
      sheet.setDataAtCell(row, col, formula)
    }
    sheet.getHyperlinkModel().sort(order, range)
    sheet.formula?.generateChangeDep(changes, 'renew')
    const formulas = moved.flatMap(({ former }) => (former ? [former] : []))
    sheet.runHooks('afterSort', order, range, formulas, saved)
  }

  /** The cells of all rows that move, each at its new place */
  #readMoved(order: readonly number[], range: SheetRange): MovedCell[] {
    const { row: top } = range.getTopLeftCorner()
    const cols = range.listCols()
    return order.flatMap((place, from) =>
      place === from
        ? []
        : cols.map((col): MovedCell => {
            const old = { row: top + from, col }
            const cell = this.sheet.getCellModel(old.row, col)
            const value = cell?.value ?? null
            const copied = copyFormula(value, old, { row: top + place, col })
            const former = copied === value ? undefined : ([old.row, col, value as string] as const)
            // Without a cell its row, its column or the sheet gives the look, which goes along.
            const { xfId = this.sheet.getDataModel().getEmptyXf(old.row, col), note } = cell ?? {}
            return { row: top + place, col, value: copied, xfId, note, former }
          }),
    )
  }
}
