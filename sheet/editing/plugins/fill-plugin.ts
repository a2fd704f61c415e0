import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { positiveModulo } from '#common/positive-modulo.ts'
import type { CellValue } from '../../model/cells/cell-model.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { normalizeRanges } from '../../model/control/sheet/normalize-ranges.ts'
import { isUnstyled } from '../../model/control/sheet/range-format.ts'
import type { CopiedFormat, FillData } from '../../model/plugin/editing-plugins.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import type { Autofill } from '../../model/plugin/sheet-plugins.ts'
import type { BorderChange } from '../../model/style/border-patterns.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import type { Coord } from '../../range/coord.ts'
import { subtractRange } from '../../range/range-sets.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'
import { createId } from '../../shared/create-id.ts'
import { RunBuilder } from '../../shared/line-runs.ts'
import { rangesToLabels } from '../../syntax/range-address.ts'
import { type CopiedBlock, type CopiedRule, copyBlock } from './copied-block.ts'
import { copyFormula } from './copied-formula.ts'
import { continueSeries, type Series } from './fill-series.ts'

/** Where a block is written. The rows between them that a filter hides keep what they have. */
interface FillTarget {
  readonly range: SheetRange
  readonly rows: readonly number[]
}

/**
 * Which of the `length` lines of a block comes to a line of the target, which has `size` lines. A fill upwards or
 * to the left repeats the block from the target's end, where the two meet.
 */
function placeIn(offset: number, size: number, length: number, isBackward: boolean): number {
  return positiveModulo(isBackward ? offset - size : offset, length)
}

const isBlank = (matrix: readonly (readonly unknown[])[]) =>
  matrix.every(line => line.every(value => !value))

function listAreas({ range, rows }: FillTarget): SheetRange[] {
  if (rows.length === range.getHeight()) return [range]
  const [, left, , right] = range.toArray()
  return new RunBuilder(rows)
    .getResult()
    .map(({ from, to }) => new SheetRange(from, left, to, right))
}

/** The cells of a rule that covers the ranges of a block which is repeated over the target */
function placeRule(
  { ranges }: CopiedRule,
  data: readonly (readonly unknown[])[],
  { range, rows }: FillTarget,
  direction: string | undefined,
): SheetRange[] {
  const cols = range.listCols()
  const [height, width] = [data.length || rows.length, data[0]?.length || cols.length]
  const find = (lines: readonly number[], size: number, span: Span, isBackward: boolean) => {
    const covered = lines.filter((_, at) => {
      const place = placeIn(at, lines.length, size, isBackward)
      return span.from <= place && place <= span.to
    })
    return new RunBuilder(covered).getResult()
  }
  return ranges.flatMap(([top, left, bottom, right]) => {
    const across = find(cols, width, { from: left, to: right }, direction === 'left')
    return find(rows, height, { from: top, to: bottom }, direction === 'up').flatMap(down =>
      across.map(side => new SheetRange(down.from, side.from, down.to, side.to)),
    )
  })
}

/** The series that each row of the block goes on with, or each column */
function listSeries(
  data: CopiedBlock['data'],
  format: CopiedBlock['format'] | undefined,
  isAcross: boolean,
): Series[] {
  const isDate = (row: number, col: number) =>
    NumberFormatter.isDate(format?.numberFormat?.[row]?.[col]?.fc ?? '')
  if (isAcross) return data.map((line, row) => continueSeries(line, isDate(row, 0)))
  const columns = (data[0] ?? []).map((_, col) => data.map(line => line[col] ?? null))
  return columns.map((line, col) => continueSeries(line, isDate(0, col)))
}

/** Reads what a block of cells holds, and repeats or continues it over another. */
export class FillPlugin extends SheetPlugin implements Autofill {
  constructor(sheet: Sheet) {
    super(sheet, 'orliAutofill')
  }

  getAutofillData(
    range: SheetRange,
    isSkipped: (row: number) => boolean,
    source: string,
  ): CopiedBlock {
    return copyBlock(this.sheet, range, isSkipped, source === 'cut')
  }

  populateAutofillData(
    from: Coord,
    to: Coord,
    given: FillData,
    direction?: string,
    source?: string,
  ): void {
    const block = given as Partial<CopiedBlock> & FillData
    const range = new SheetRange(from.row, from.col, to.row, to.col)
    const target = this.#findTarget(range, source)
    const { controller } = this.sheet
    const { data, format, notes, hyperlink, comment } = block
    // A fill in a direction leaves the target's merged cells. A pasted block brings its own.
    if (block.mergeRanges && !direction) controller._unmergeOverlaps(range, source)
    if (format) this.#setLook(target, block, direction, source)
    if (data?.length) {
      controller.setDataAtCell(this.#getValues(target, block, direction), source)
    }
    if (notes?.length) this.#setNotes(target, notes, direction, source)
    if (hyperlink?.length) this.#setLinks(target, hyperlink, direction)
    this.#setRules(target, block, direction)
    if (comment?.length) this.#pasteComments(range.getTopLeftCorner(), block, comment)
  }

  fillNumberFormat(
    from: Coord,
    to: Coord,
    code: string | null | readonly (readonly (string | null)[])[],
    direction?: string,
    source?: string,
  ): void {
    const codes = Array.isArray(code) ? code : [[code as string | null]]
    const range = new SheetRange(from.row, from.col, to.row, to.col)
    const target = { range, rows: range.listRows() }
    this.sheet.controller.setFormat(this.#spread(target, codes, direction), true, source)
  }

  /** The merged cells of the copy, repeated as often as they fit in wholly, with no hidden row in them. */
  getMappingMergeRanges(
    from: Coord,
    to: Coord,
    mergeCells: NonNullable<CopiedFormat['mergeCells']>,
    direction: string,
    source?: string,
  ): readonly (readonly [RangeJson])[] {
    const target = this.#findTarget(new SheetRange(from.row, from.col, to.row, to.col), source)
    const areas = listAreas(target)
    return this.#spread(target, mergeCells, direction).flatMap(([row, col, size]) => {
      if (!size) return []
      const merged = new SheetRange(row, col, row + size[0] - 1, col + size[1] - 1)
      return areas.some(area => area.includesRange(merged)) ? [[merged.toArray()] as const] : []
    })
  }

  /** Only a fill leaves out hidden rows. `SourcePlacer` has fitted pasted blocks in between them already. */
  #findTarget(range: SheetRange, source?: string): FillTarget {
    const rows = range.listRows()
    if (source !== 'autofill') return { range, rows }
    return { range, rows: rows.filter(row => !this.sheet.isFilteredRow(row)) }
  }

  /** One entry for each cell of the target */
  #spread<Value>(
    { range, rows }: FillTarget,
    matrix: readonly (readonly Value[])[],
    direction?: string,
  ): [row: number, col: number, value: Value][] {
    const cols = range.listCols()
    return rows.flatMap((row, y) => {
      const line = matrix[placeIn(y, rows.length, matrix.length, direction === 'up')]!
      return cols.map((col, x): [number, number, Value] => {
        const place = placeIn(x, cols.length, line.length, direction === 'left')
        return [row, col, line[place]!]
      })
    })
  }

  #getValues(
    target: FillTarget,
    { data = [], rows = [], left = 0, isCut, format }: Partial<CopiedBlock>,
    direction: string | undefined,
  ): [row: number, col: number, value: CellValue][] {
    const isAcross = direction === 'left' || direction === 'right'
    const isBackward = direction === 'left' || direction === 'up'
    const cols = target.range.listCols()
    const [height, width] = [target.rows.length, cols.length]
    const series = direction ? listSeries(data, format, isAcross) : []
    const merges = this.sheet.getMergePlugin()
    return target.rows.flatMap((row, y) =>
      cols.map((col, x): [number, number, CellValue] => {
        const sourceRow = placeIn(y, height, data.length, direction === 'up')
        const line = data[sourceRow] ?? []
        const sourceCol = placeIn(x, width, line.length, direction === 'left')
        const length = isAcross ? line.length : data.length
        const [along, size] = isAcross ? [x, width] : [y, height]
        const value = direction
          ? series[isAcross ? sourceRow : sourceCol]!(isBackward ? along - size : along + length)
          : (line[sourceCol] ?? null)
        if (isCut) return [row, col, value]
        if (merges?.isMergeHidden(row, col)) return [row, col, null]
        const from = { row: rows[sourceRow] ?? row, col: left + sourceCol }
        return [row, col, copyFormula(value, from, { row, col })]
      }),
    )
  }

  #setLook(
    target: FillTarget,
    { format, mergeRanges, mergedBorders }: Partial<CopiedBlock>,
    direction?: string,
    source?: string,
  ): void {
    const { controller } = this.sheet
    const { font, fill, alignment, border, numberFormat, quotePrefix } = format ?? {}
    // Most blocks have no look and come to cells without one. To check that is faster than to set it.
    const isPlainTarget = isUnstyled(this.sheet, target.range)
    const set = <Value>(
      matrix: readonly (readonly Value[])[] | undefined,
      write: (rows: [number, number, Value][]) => void,
    ) => {
      if (!matrix?.length || (isPlainTarget && isBlank(matrix))) return
      write(this.#spread(target, matrix, direction))
    }
    set(font, rows => controller.setFont(rows, true, source))
    set(fill, rows => controller.setFill(rows, true, source))
    set(alignment, rows => controller.setAlignment(rows, true, source))
    set(border, rows =>
      controller.setBorder(
        rows.map(([row, col, value]) => [row, col, value?.b ?? null]),
        true,
        source,
      ),
    )
    set(numberFormat, rows =>
      controller.setFormat(
        rows.map(([row, col, value]) => [row, col, value?.fc ?? null]),
        true,
        source,
      ),
    )
    set(quotePrefix, rows => controller.setQuotePrefix(rows, true, source))
    if (Array.isArray(mergedBorders)) {
      controller.setBorder(mergedBorders as BorderChange[], true, source)
    }
    for (const [range] of (mergeRanges ?? []) as readonly (readonly [RangeJson])[]) {
      controller.mergeCells(SheetRange.fromArray(range), source)
    }
  }

  #setNotes(
    target: FillTarget,
    notes: CopiedBlock['notes'],
    direction: string | undefined,
    source: string | undefined,
  ): void {
    const { controller } = this.sheet
    if (isBlank(notes)) {
      for (const area of listAreas(target)) controller.removeRangeNotes(area, source)
    } else {
      controller.setNote(this.#spread(target, notes, direction), source)
    }
  }

  #setLinks(target: FillTarget, links: CopiedBlock['hyperlink'], direction?: string): void {
    const { controller } = this.sheet
    for (const area of listAreas(target)) controller.removeRangeInternalLink(area)
    if (isBlank(links)) return
    for (const [row, col, link] of this.#spread(target, links, direction)) {
      if (link) controller.addInternalLink({ ...link, id: createId(), row, col })
    }
  }

  #pasteComments(
    { row: top, col: left }: Coord,
    block: Partial<CopiedBlock>,
    comments: CopiedBlock['comment'],
  ): void {
    const rowOffset = top - (block.rows?.[0] ?? top)
    const colOffset = left - (block.left ?? left)
    const { commentController } = this.sheet.getWorkbook().getController()
    commentController.pasteCommentFromJson(
      comments.map(json => ({
        ...json,
        sheetId: this.sheet.sheetId,
        row: json.row + rowOffset,
        col: json.col + colOffset,
      })),
    )
  }

  /** The target's own rules give way to those of the block, which keep their order. */
  #setRules(target: FillTarget, block: Partial<CopiedBlock>, direction?: string): void {
    const { validation = [], cf = [], data = [] } = block
    const { controller } = this.sheet
    const areas = listAreas(target)
    const place = (rule: CopiedRule) => placeRule(rule, data, target, direction)
    if (block.validation) for (const area of areas) controller.removeAllValidation(area)
    for (const rule of validation) {
      for (const range of place(rule)) {
        const exists = this.sheet.getValidationPlugin()?.getValidation(rule.id)
        if (exists) controller.addValidRange(rule.id, range)
        else controller.createValidation(rule.json, range)
      }
    }
    if (!block.cf) return
    const added = new Map(cf.map(rule => [rule.id, rule]))
    for (const { id, ranges } of [...(this.sheet.getCfPlugin()?.cfs ?? [])]) {
      const rule = added.get(id)
      if (!rule && !ranges.some(range => areas.some(area => range.overlaps(area)))) continue
      added.delete(id)
      let others: readonly SheetRange[] = ranges
      for (const area of areas) others = subtractRange(others, area).newRanges
      const covered = normalizeRanges([...others, ...(rule ? place(rule) : [])])
      if (covered.length > 0) controller.updateCfRanges(id, covered)
      else controller.removeCf(id)
    }
    for (const rule of added.values()) {
      controller.addCf({ ...rule.json, ranges: rangesToLabels(normalizeRanges(place(rule))) })
    }
  }
}
