import type { HtmlTableFormat, MergedCell } from '../../model/paste/html-table-parser.ts'
import type { BorderList } from '../../model/style/part-records.ts'
import type { BlockSize, RangeJson } from '../../model/workbook/snapshot.ts'
import { createMatrix, type Matrix, transposeMatrix } from '../../shared/matrix.ts'
import { fromA1ToR1C1, transposeR1C1 } from '../../syntax/r1c1.ts'
import type { LinkParts } from '../editor/detect-url.ts'
import type { CopiedBlock, CopiedRule } from '../plugins/copied-block.ts'
import type { CopiedPivotTables } from './copied-pivot-tables.ts'
import {
  type PastedCell,
  type PastedCells,
  type PastedRows,
  PasteValueKind,
} from './pasted-cells.ts'

export type PasteFormat = CopiedBlock['format']

/** A block to be pasted, wherever it comes from. All that it has is as wide and as high as the block. */
export interface PasteSource {
  readonly height: number
  readonly width: number
  readonly data?: Matrix<PastedCell | null>
  readonly format?: PasteFormat
  readonly notes?: Matrix<string | null>
  readonly links?: Matrix<LinkParts | null>
  readonly validation?: readonly CopiedRule[]
  readonly cf?: readonly CopiedRule[]
  readonly pivotTables?: CopiedPivotTables
}

/** What the clipboard itself has, with empty cells behind it up to a size. */
export function fromPastedCells(cells: PastedCells, least?: BlockSize): PasteSource {
  const width = Math.max(cells.width, least?.width ?? 0)
  const height = Math.max(cells.data.length, least?.height ?? 0)
  const fill = <Value, Filled>(rows: PastedRows<Value>, convert: (value: Value) => Filled) =>
    createMatrix(height, width, (row, col) => {
      const value = rows[row]?.[col]
      return value === null || value === undefined ? null : convert(value)
    })
  const same = <Value>(value: Value) => value
  const format = cells.readFormat?.()
  return {
    height,
    width,
    data: fill(cells.data, same),
    notes: fill(cells.notes ?? [], same),
    links: fill(cells.links ?? [], href => ({ display: href, location: href })),
    ...(format && {
      format: {
        font: fill(format.font, same),
        fill: fill(format.fill, same),
        alignment: fill(format.alignment, same),
        border: fill(spreadMergedBorders(format), same),
        numberFormat: fill(format.numberFormat, same),
        quotePrefix: fill(format.quotePrefix, same),
        mergeCells: fill(format.mergeCells, ([rows, cols]) => [rows, cols] as const),
      },
    }),
  }
}

/** A table has one cell where a sheet has several, whose outer lines together are those of that cell. */
function spreadMergedBorders({
  border,
  mergeCells,
}: HtmlTableFormat): PastedRows<{ b: BorderList }> {
  const rows = border.map(line => [...line])
  const draw = (row: number, col: number, [height, width, borders]: MergedCell) => {
    const [top, right, bottom, left] = borders ?? []
    for (let y = 0; y < height; y++) {
      for (let x = 0; x < width; x++) {
        const b = [
          (y === 0 && top) || null,
          (x === width - 1 && right) || null,
          (y === height - 1 && bottom) || null,
          (x === 0 && left) || null,
        ] as const
        const line = rows[row + y]
        if (line) line[col + x] = b.some(Boolean) ? { b } : null
      }
    }
  }
  for (const [row, line] of mergeCells.entries()) {
    for (const [col, merged] of line.entries()) if (merged) draw(row, col, merged)
  }
  return rows
}

/** What the copied cells hold, which is more than a clipboard can carry. */
export function fromCopiedBlock(block: CopiedBlock): PasteSource {
  const { rows, left, format, notes, hyperlink, validation, cf } = block
  const data = block.data.map((line, y) =>
    line.map((value, x): PastedCell | null => {
      if (value === null) return null
      const isPlain = typeof value !== 'string' || !value.startsWith('=')
      if (isPlain || format.quotePrefix?.[y]?.[x]) return { type: PasteValueKind.SheetValue, value }
      const formula = fromA1ToR1C1(value, rows[y]!, left + x)
      return { type: PasteValueKind.R1C1, value: formula }
    }),
  )
  return {
    height: data.length,
    width: data[0]?.length ?? 0,
    data,
    format,
    notes,
    links: hyperlink,
    validation,
    cf,
  }
}

/** The block with its rows as columns. By convention, the lines of a cell stay at their sides: one above it is still above it. */
export function transpose(source: PasteSource): PasteSource {
  const { height, width, data, format, notes, links, validation, cf } = source
  const turnRule = (rule: CopiedRule): CopiedRule => ({
    ...rule,
    ranges: rule.ranges.map(([top, left, bottom, right]): RangeJson => [left, top, right, bottom]),
  })
  const turned = data?.map(row =>
    row.map(cell =>
      cell?.type === PasteValueKind.R1C1 ? { ...cell, value: transposeR1C1(cell.value) } : cell,
    ),
  )
  const mergeCells = format?.mergeCells?.map(row => row.map(size => size && swap(size)))
  const formats = format && { ...format, ...(mergeCells && { mergeCells }) }
  return {
    height: width,
    width: height,
    ...(turned && { data: transposeMatrix(turned) }),
    ...(formats && { format: mapFormat(formats, transposeMatrix) }),
    ...(notes && { notes: transposeMatrix(notes) }),
    ...(links && { links: transposeMatrix(links) }),
    ...(validation && { validation: validation.map(turnRule) }),
    ...(cf && { cf: cf.map(turnRule) }),
  }
}

const swap = ([rows, cols]: readonly [number, number]) => [cols, rows] as const

/** Each part of the look is a grid of its own. */
export function mapFormat(
  format: PasteFormat,
  map: (rows: Matrix<unknown>, part: keyof PasteFormat) => Matrix<unknown>,
): PasteFormat {
  const parts = Object.entries(format) as [keyof PasteFormat, Matrix<unknown>][]
  return Object.fromEntries(parts.map(([part, rows]) => [part, map(rows, part)]))
}

/** Whether the block is one cell, perhaps merged from several. */
export function isOneCellSource({ height, width, format }: PasteSource): boolean {
  const [rows, cols] = format?.mergeCells?.[0]?.[0] ?? [1, 1]
  return rows === height && cols === width
}
