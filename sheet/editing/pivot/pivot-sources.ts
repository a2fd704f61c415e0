import type { Sheet } from '../../model/cells/sheet.ts'
import { sheetLimits } from '../../model/cells/sheet-limits.ts'
import type { CrossOutput } from '../../model/plugin/cross-changes.ts'
import { getLineHook } from '../../model/plugin/line-hooks.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import type { PivotSource } from '../../pivot/pivot-json.ts'
import { type Axis, axes } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { changeFormulaRange, removeFormulaRange } from '../../syntax/move-cells.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import type { CellRangeRef } from '../../syntax/references.ts'

/** The sources that a change has replaced, by the ids of their caches */
export type SourceRecord = readonly (readonly [cacheId: string, source: PivotSource])[]

interface UndoInfo {
  pivotTable?: { readonly sources: SourceRecord }
}

/** Has the sources of pivot tables follow their cells, as references in formulas do. */
export class PivotSources {
  readonly #workbook: Workbook
  readonly #listCaches: () => Iterable<PivotCache>

  constructor(workbook: Workbook, listCaches: () => Iterable<PivotCache>) {
    this.#workbook = workbook
    this.#listCaches = listCaches
  }

  registerHooks(): void {
    const { hooks } = this.#workbook
    for (const axis of axes) {
      hooks.add(getLineHook('afterCreate', axis), (sheet: Sheet, index: number, count: number) =>
        this.#change(({ source }) =>
          changeLines(sheet, source, range => range.createRowCol(axis, index, count)),
        ),
      )
      hooks.add(getLineHook('afterRemove', axis), (sheet: Sheet, index: number, count: number) =>
        this.#change(({ source }) =>
          changeLines(sheet, source, range => range.removeRowCol(axis, index, count)),
        ),
      )
      hooks.add(getLineHook('beforeMove', axis), (sheet, move, given, out) =>
        this.#followMove(sheet, axis, move, given as UndoInfo | null | undefined, out as UndoInfo),
      )
    }
  }

  /** The sources that a removal of the cells would change */
  collect(sheetId: string, block: SheetRange): SourceRecord {
    return [...this.#listCaches()].flatMap(({ id, source }) => {
      const isTouched = source.sheetId === sheetId && toRange(source).overlaps(block)
      return isTouched ? [[id, source] as const] : []
    })
  }

  restore(sources: SourceRecord): void {
    const known = new Map(sources)
    this.#change(({ id }) => known.get(id))
  }

  /** Cells were cut and pasted elsewhere. */
  moveCells(from: CellRangeRef, to: CellRangeRef, keepMovingPart: boolean, out: CrossOutput): void {
    this.#rewrite(out, (label, sheetName) =>
      changeFormulaRange(label, from, to, sheetName, false, keepMovingPart),
    )
  }

  removeCells(removed: CellRangeRef, out: CrossOutput): void {
    this.#rewrite(out, (label, sheetName) => removeFormulaRange(label, removed, sheetName))
  }

  /** Sets the sources that `findNext` gives, and returns those that they replace. */
  #change(findNext: (cache: PivotCache) => PivotSource | undefined): SourceRecord {
    const changed: [string, PivotSource][] = []
    for (const cache of this.#listCaches()) {
      const next = findNext(cache)
      if (!next) continue
      changed.push([cache.id, cache.source])
      cache.source = next
    }
    if (changed.length > 0) {
      this.#workbook.getNotifier()?.onPivotCacheChange(changed.map(([id]) => id))
    }
    return changed
  }

  #followMove(
    sheet: Sheet,
    axis: Axis,
    move: MoveSections,
    given: UndoInfo | null | undefined,
    out: UndoInfo | undefined,
  ): void {
    // The undo of a move is given the sources that the move has changed.
    const known = new Map(given?.pivotTable?.sources)
    const follow = (range: SheetRange) => {
      range.move(axis, move)
    }
    const sources = this.#change(({ id, source }) => {
      return known.get(id) ?? changeLines(sheet, source, follow)
    })
    if (out && sources.length > 0) out.pivotTable = { sources }
  }

  /**
   * Sets the sources as `rewrite` changes their labels. A source whose cells are all gone stays as it is, but is noted
   * for the undo all the same.
   */
  #rewrite(out: CrossOutput, rewrite: (label: string, sheetName: string) => string): void {
    const sources = this.#change(({ source }) => {
      const sheet = this.#workbook.getSheetById(source.sheetId)
      if (!sheet) return undefined
      const label = RangeAddress.toLabel(toRange(source), sheet)
      const text = rewrite(label, sheet.getName())
      if (text === label) return undefined
      const address = RangeAddress.create(text, sheet)
      if (!address?.sheetInfo) return source
      return { sheetId: address.sheetInfo.sheetId, range: keepEnds(source, address.toOrliRange()) }
    })
    if (sources.length > 0) out.pivotTable = { sources }
  }
}

/** The changed source. Undefined where it is on another sheet, stays the same, or would lose all its lines. */
function changeLines(
  sheet: Sheet,
  source: PivotSource,
  change: (range: SheetRange) => unknown,
): PivotSource | undefined {
  if (source.sheetId !== sheet.sheetId) return undefined
  const range = toRange(source)
  if (change(range) === false || range.isEqual(toRange(source))) return undefined
  return { sheetId: source.sheetId, range: keepEnds(source, range) }
}

/** A negative last row or column stands for the end of the sheet, however large that is. */
function toRange({ range: { from, to } }: PivotSource): SheetRange {
  const row = to.row < 0 ? sheetLimits.rows - 1 : to.row
  const col = to.col < 0 ? sheetLimits.cols - 1 : to.col
  return new SheetRange(from.row, from.col, row, col)
}

function keepEnds({ range }: PivotSource, { from, to }: SheetRange): PivotSource['range'] {
  const row = range.to.row < 0 ? range.to.row : to.row
  const col = range.to.col < 0 ? range.to.col : to.col
  return { from, to: { row, col } }
}
