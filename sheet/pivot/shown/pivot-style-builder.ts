import type { PivotStyle } from '../../cell/pivot-cell-meta.ts'
import type { BorderList } from '../../model/style/part-records.ts'
import {
  DEFAULT_PIVOT_PART_STYLES,
  type PivotPartStyles,
  PivotStylePart,
} from '../../paint/pivot-styles.ts'

const subtotalRows = [
  PivotStylePart.FirstSubtotalRow,
  PivotStylePart.SecondSubtotalRow,
  PivotStylePart.ThirdSubtotalRow,
] as const
const columnSubheadings = [
  PivotStylePart.FirstColumnSubheading,
  PivotStylePart.SecondColumnSubheading,
  PivotStylePart.ThirdColumnSubheading,
] as const

/** Levels run from 1. After the first, the second and the third part take turns. */
function partOfLevel<Part>(parts: readonly [Part, Part, Part], level: number): Part {
  if (level === 1) return parts[0]
  return level % 2 === 0 ? parts[1] : parts[2]
}

/** The parts of a pivot table, in rows and columns */
interface PivotTableParts {
  /** columns of row labels */
  readonly rowHeaderWidth: number
  /** rows of column headers */
  readonly colHeaderHeight: number
  /** rows below the column headers, those of grand totals included */
  readonly rowItemCount: number
  /** rows of grand totals, at the end of the table */
  readonly grandRowCount: number
}

/** Dresses the cells of a pivot table. Rows and columns count from the table's own corner. */
export class PivotStyleBuilder {
  readonly rowHeaderWidth: number
  readonly colHeaderHeight: number
  readonly height: number
  readonly grandRowCount: number
  readonly tableStyle: PivotPartStyles
  /** By the rows below the column headers. */
  readonly rowSubtotal: ({ readonly col: number; readonly level: number } | undefined)[] = []

  constructor(
    { rowHeaderWidth, colHeaderHeight, rowItemCount, grandRowCount }: PivotTableParts,
    tableStyle: PivotPartStyles = DEFAULT_PIVOT_PART_STYLES,
  ) {
    this.rowHeaderWidth = rowHeaderWidth
    this.colHeaderHeight = colHeaderHeight
    this.height = rowItemCount + colHeaderHeight
    this.grandRowCount = grandRowCount
    this.tableStyle = tableStyle
  }

  /** From this column on, the row has the subtotals of the level. */
  addRowSubtotal(row: number, col: number, level: number): void {
    this.rowSubtotal[row - this.colHeaderHeight] = { col, level }
  }

  /** The level is that of a column's subheading, 0 for other cells. */
  createStyle(row: number, col: number, level = 0): PivotStyle | undefined {
    const { tableStyle } = this
    let style: PivotStyle | undefined
    const add = (part: PivotStylePart, options?: MergeOptions): void => {
      style = mergeStyleJSON(style, tableStyle[part], options)
    }
    const isLabel = col < this.rowHeaderWidth
    const isHeader = row < this.colHeaderHeight
    if (isLabel) add(PivotStylePart.FirstColumn)
    if (isHeader) add(PivotStylePart.HeaderRow)
    if (isLabel && isHeader) add(PivotStylePart.FirstHeaderCell)
    const subtotal = this.rowSubtotal[row - this.colHeaderHeight]
    if (subtotal && subtotal.col <= col) add(partOfLevel(subtotalRows, subtotal.level))
    if (level > 0) add(partOfLevel(columnSubheadings, level))
    const firstGrandRow = this.height - this.grandRowCount
    if (row >= firstGrandRow) add(PivotStylePart.TotalRow, { firstRow: row === firstGrandRow })
    return style
  }
}

interface MergeOptions {
  /** The row is the first of its part: only there a line at the top shows. */
  readonly firstRow?: boolean
}

/** Lays the style of a part over what a cell has already. */
function mergeStyleJSON(
  target: PivotStyle | undefined,
  part: PivotStyle | undefined,
  { firstRow = false }: MergeOptions = {},
): PivotStyle | undefined {
  if (!part) return target
  const border = part.border?.b
  return {
    ...target,
    ...(part.font && { font: { ...target?.font, ...part.font } }),
    ...(part.fill && { fill: { ...target?.fill, ...part.fill } }),
    ...(border && { border: { b: mergeSides(target?.border?.b, border, firstRow) } }),
  }
}

function mergeSides(
  below: BorderList | null | undefined,
  [top, right, bottom, left]: BorderList,
  hasTop: boolean,
): BorderList {
  return [
    (hasTop && top) || below?.[0] || null,
    right || below?.[1] || null,
    bottom || below?.[2] || null,
    left || below?.[3] || null,
  ]
}
