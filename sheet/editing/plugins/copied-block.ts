import type { CellValue } from '../../model/cells/cell-model.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { isUnstyled } from '../../model/control/sheet/range-format.ts'
import type { CopiedFormat, FillData } from '../../model/plugin/editing-plugins.ts'
import type { CellStyle } from '../../model/style/cell-style.ts'
import type { StyleValues } from '../../model/style/cell-style-setters.ts'
import type { StyleRecord } from '../../model/style/style-record.ts'
import type { SheetCommentJson } from '../../model/workbook/sheet-comment.ts'
import type { FeatureJson, HyperlinkJson, RangeJson } from '../../model/workbook/snapshot.ts'
import type { Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { Matrix } from '../../shared/matrix.ts'
import { lowerBound, upperBound } from '../../shared/sorted-search.ts'

/** A rule, and what it covers of the block */
export interface CopiedRule {
  readonly id: string
  readonly json: FeatureJson
  /** Counted from the corner of the block. */
  readonly ranges: readonly RangeJson[]
}

/** How cells look, by row and column of the block. Null stands for the default. */
export interface CopiedLook extends CopiedFormat {
  readonly font?: Matrix<StyleValues['Font']>
  readonly fill?: Matrix<StyleValues['Fill']>
  readonly alignment?: Matrix<StyleValues['Alignment']>
  readonly numberFormat?: Matrix<{ readonly fc?: string | null } | null>
  readonly quotePrefix?: Matrix<boolean | null>
}

/** What cells hold, by row and column of the block. All of it is plain, so that records can carry it. */
export interface CopiedBlock extends FillData {
  readonly data: Matrix<CellValue>
  readonly format: CopiedLook
  readonly notes: Matrix<string | null>
  readonly hyperlink: Matrix<HyperlinkJson | null>
  readonly validation: readonly CopiedRule[]
  readonly cf: readonly CopiedRule[]
  readonly comment: readonly SheetCommentJson[]
  /** The rows of the sheet that the cells come from. References in a copy keep their distance from these and `left`. */
  readonly rows: readonly number[]
  readonly left: number
  /** The cells are moved, not copied, so their formulas stay as they are. */
  readonly isCut: boolean
}

export function copyBlock(
  sheet: Sheet,
  range: SheetRange,
  isSkipped: (row: number) => boolean,
  isCut: boolean,
): CopiedBlock {
  const rows = range.listRows().filter(row => !isSkipped(row))
  const cells = new BlockCells(rows, range.listCols())
  const comments = sheet.getWorkbook().getCommentStore()?.filterBySheet(sheet.sheetId) ?? []
  const rules = [...(sheet.getValidationPlugin()?.validationMap ?? [])]
  return {
    data: cells.read((row, col) => sheet.getDataAtCell(row, col) ?? null),
    format: {
      mergeCells: copyMerges(sheet, range, cells, isSkipped),
      ...copyLook(sheet, range, cells),
    },
    notes: cells.readIfAny(
      cells.some((row, col) => sheet.getCellNote(row, col)),
      (row, col) => sheet.getCellNote(row, col) ?? null,
    ),
    hyperlink: cells.readIfAny(
      cells.some((row, col) => sheet.getCellProperty(row, col, 'link')),
      (row, col) => sheet.getCellProperty(row, col, 'link')?.toJSON() ?? null,
    ),
    validation: rules
      .map(([id, rule]) => ({
        id,
        json: rule.cloneConfig(),
        ranges: cutOut(rule.ranges, range, rows),
      }))
      .filter(hasRanges),
    cf: (sheet.getCfPlugin()?.cfs ?? [])
      .map(rule => ({
        id: rule.id,
        json: rule.serialize(),
        ranges: cutOut(rule.ranges, range, rows),
      }))
      .filter(hasRanges),
    comment: isCut ? comments.filter(one => range.includes(one)).map(one => one.toJSON()) : [],
    rows,
    left: range.getTopLeftCorner().col,
    isCut,
  }
}

/** What the ranges cover of the block, counted from its corner. `rows` are those of the block, without skipped ones. */
function cutOut(
  ranges: readonly SheetRange[],
  block: SheetRange,
  rows: readonly number[],
): RangeJson[] {
  const { col } = block.getTopLeftCorner()
  return ranges.flatMap((range): RangeJson[] => {
    const part = range.getOverlap(block)
    if (!part) return []
    const [top, left, bottom, right] = part.toArray()
    const [first, last] = [lowerBound(rows, top), upperBound(rows, bottom) - 1]
    return first > last ? [] : [[first, left - col, last, right - col]]
  })
}

const hasRanges = ({ ranges }: CopiedRule) => ranges.length > 0

/** Reads something of all cells of a block, row by row. */
class BlockCells {
  readonly #rows: readonly number[]
  readonly #cols: readonly number[]

  constructor(rows: readonly number[], cols: readonly number[]) {
    this.#rows = rows
    this.#cols = cols
  }

  some(test: (row: number, col: number) => unknown): boolean {
    return this.#rows.some(row => this.#cols.some(col => test(row, col)))
  }

  read<Value>(get: (row: number, col: number) => Value): Value[][] {
    return this.#rows.map(row => this.#cols.map(col => get(row, col)))
  }

  /** All rows are one and the same list, as there may be a hundred thousand. */
  repeat<Value>(value: Value): Value[][] {
    const line = this.#cols.map(() => value)
    return this.#rows.map(() => line)
  }

  readIfAny<Value>(isAny: boolean, get: (row: number, col: number) => Value | null) {
    return isAny ? this.read(get) : this.repeat<Value | null>(null)
  }
}

/** Each merged range stands in its corner, with the rows and columns that it has in the block. */
function copyMerges(
  sheet: Sheet,
  range: SheetRange,
  cells: BlockCells,
  isSkipped: (row: number) => boolean,
): CopiedFormat['mergeCells'] {
  const merges = sheet.getMergePlugin()
  const hasMerges = (merges?.getOverlap(range).length ?? 0) > 0
  return cells.readIfAny(hasMerges, (row, col): readonly [number, number] | null => {
    const merged = merges?.getMergedRange(row, col)
    const corner: Coord | undefined = merged?.getTopLeftCorner()
    if (!merged || corner?.row !== row || corner.col !== col) return null
    return [merged.listRows().filter(line => !isSkipped(line)).length, merged.getWidth()]
  })
}

function copyLook(
  sheet: Sheet,
  range: SheetRange,
  cells: BlockCells,
): Omit<CopiedBlock['format'], 'mergeCells'> {
  const styles = isUnstyled(sheet, range)
    ? undefined
    : cells.read((row, col) => sheet.getComputedCellStyle(row, col))
  const defaultStyle = sheet.getWorkbook().getStyleManager().getDefaultStyle()
  const part = <Value>(get: (style: CellStyle) => Value): Value[][] =>
    styles ? styles.map(line => line.map(get)) : cells.repeat(get(defaultStyle))
  const record = <Values extends object>(get: (style: CellStyle) => StyleRecord<Values>) =>
    part(style => {
      const values = get(style)
      return values.isDefault() ? null : values.toJSON()
    })
  return {
    font: record(style => style.getFont()),
    fill: record(style => style.getFill()),
    alignment: record(style => style.getAlignment()),
    border: part(style => {
      const { b } = style.getBorder()
      return b ? { b } : null
    }),
    numberFormat: part(style => {
      const { fc } = style.getNumberFormat()
      return fc ? { fc } : null
    }),
    quotePrefix: part(style => style.getQuotePrefix()),
  }
}
