import type { TableLook } from './table-look.ts'

/** The rows and columns that a part of the style covers, both ends included. */
export interface Region {
  readonly top: number
  readonly bottom: number
  readonly left: number
  readonly right: number
}

/** A cell in one row. Of a merged cell, that is the part which stands there. */
export interface CellPlace {
  readonly row: number
  /** the first and the last column that it covers */
  readonly left: number
  readonly right: number
}

/** How many rows or columns of a table look alike before the next ones look different */
export interface BandSizes {
  readonly rows: number
  readonly columns: number
}

/** The parts of a style that a cell belongs to. Later ones win over earlier ones. */
export function* regionsAt(
  { row, left: column, right: lastColumn }: CellPlace,
  look: TableLook,
  whole: Region,
  bands: BandSizes,
): Iterable<[name: string, region: Region]> {
  yield ['wholeTable', whole]
  const isFirstRow = look.firstRow && row === whole.top
  const isLastRow = look.lastRow && row === whole.bottom
  const isFirstColumn = look.firstColumn && column === whole.left
  const isLastColumn = look.lastColumn && lastColumn === whole.right
  if (look.columnBands && !isFirstColumn && !isLastColumn) {
    const from = whole.left + (look.firstColumn ? 1 : 0)
    const band = Math.floor((column - from) / bands.columns)
    const left = from + band * bands.columns
    const region = { ...whole, left, right: left + bands.columns - 1 }
    yield [band % 2 === 0 ? 'band1Vert' : 'band2Vert', region]
  }
  if (look.rowBands && !isFirstRow && !isLastRow) {
    const from = whole.top + (look.firstRow ? 1 : 0)
    const band = Math.floor((row - from) / bands.rows)
    const top = from + band * bands.rows
    const region = { ...whole, top, bottom: top + bands.rows - 1 }
    yield [band % 2 === 0 ? 'band1Horz' : 'band2Horz', region]
  }
  if (isFirstColumn) yield ['firstCol', { ...whole, right: column }]
  if (isLastColumn) yield ['lastCol', { ...whole, left: lastColumn }]
  if (isFirstRow) yield ['firstRow', { ...whole, bottom: row }]
  if (isLastRow) yield ['lastRow', { ...whole, top: row }]
  const corner = { top: row, bottom: row, left: column, right: lastColumn }
  if (isFirstRow && isFirstColumn) yield ['nwCell', corner]
  if (isFirstRow && isLastColumn) yield ['neCell', corner]
  if (isLastRow && isFirstColumn) yield ['swCell', corner]
  if (isLastRow && isLastColumn) yield ['seCell', corner]
}
