import { LabelTexts } from './label-texts.ts'
import { fillPageArea } from './page-area.ts'
import type { PivotCalculation } from './pivot-calculation.ts'
import type { ResultCell } from './result-cell.ts'
import { ValueCells } from './value-cells.ts'

export interface PivotResult {
  /** the body, row by row */
  readonly cells: readonly (readonly ResultCell[])[]
  /** A row for each page field. */
  readonly pageArea: readonly (readonly ResultCell[])[]
}

/** Fills the cells of a table whose lines are up to date. */
export function fillResult(calculation: PivotCalculation): PivotResult {
  const layout = calculation.layOut()
  const { height, width, headerHeight, labelWidth } = layout
  const texts = new LabelTexts(calculation.table)
  const values = new ValueCells(calculation)
  const cells: ResultCell[][] = []
  for (let row = 0; row < height; row++) {
    const line: ResultCell[] = []
    for (let col = 0; col < width; col++) {
      const isValue = row >= headerHeight && col >= labelWidth
      line.push(
        isValue
          ? values.read(row - headerHeight, col - labelWidth)
          : texts.read(layout.findContent(row, col)),
      )
    }
    cells.push(line)
  }
  return { cells, pageArea: fillPageArea(calculation.table) }
}
