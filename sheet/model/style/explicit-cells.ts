import type { Axis } from '../../range/coord.ts'
import type { Worksheet } from '../cells/worksheet.ts'
import type { StyleValue } from './cell-style-setters.ts'
import type { CellStyleRow } from './style-changes.ts'

/** Cells with their new values, each once; those that were named come first and keep theirs. */
export class ExplicitCells {
  readonly rows: CellStyleRow[]
  readonly #known: Set<string>

  constructor(cells: readonly CellStyleRow[] | null | undefined) {
    this.rows = [...(cells ?? [])]
    this.#known = new Set(this.rows.map(([row, col]) => `${row},${col}`))
  }

  add(row: number, col: number, value: StyleValue): void {
    const key = `${row},${col}`
    if (this.#known.has(key)) return
    this.#known.add(key)
    this.rows.push([row, col, value])
  }

  /** Cells of the line that exist, and places where a crossing line with a style of its own decides the look. */
  addLine(worksheet: Worksheet, axis: Axis, index: number, value: StyleValue): void {
    if (axis === 'row') {
      worksheet.getRow(index)?.forEach((_, col) => {
        if (col < worksheet.colCount) this.add(index, col, value)
      })
      worksheet.colInfos.forEach((info, col) => {
        if (info?.s !== undefined && col < worksheet.colCount) this.add(index, col, value)
      })
      return
    }
    worksheet.cellCollections.forEach((row, at) => {
      if (row?.getCell(index) && at < worksheet.rowCount) this.add(at, index, value)
    })
    worksheet.rowInfos.forEach((info, row) => {
      if (info?.s !== undefined && row < worksheet.rowCount) this.add(row, index, value)
    })
  }
}
