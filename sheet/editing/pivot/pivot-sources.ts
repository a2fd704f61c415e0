import type { CrossOutput } from '../../formula/depend/rewrite-formulas.ts'
import { changeFormulaRange, removeFormulaRange } from '../../formula/syntax/move-cells.ts'
import type { CellRangeRef } from '../../formula/syntax/references.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { getLineHook } from '../../model/plugin/line-hooks.ts'
import { type Axis, axes } from '../../model/range/coord.ts'
import type { MoveSections } from '../../model/range/move-sections.ts'
import { RangeAddress } from '../../model/range/range-address.ts'
import { SheetRange } from '../../model/range/sheet-range.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import type { PivotSource } from '../../pivot/pivot-json.ts'

/** By cache, the source as it was before a change */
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
        this.#change(sheet, range => range.createRowCol(axis, index, count)),
      )
      hooks.add(getLineHook('afterRemove', axis), (sheet: Sheet, index: number, count: number) =>
        this.#change(sheet, range => range.removeRowCol(axis, index, count)),
      )
      hooks.add(
        getLineHook('beforeMove', axis),
        (sheet: Sheet, move: MoveSections, given: UndoInfo | null | undefined, out: UndoInfo) =>
          this.#followMove(sheet, axis, move, given, out),
      )
    }
  }

  /** The sources that a removal of the cells would change */
  collect(sheetId: string, block: SheetRange): SourceRecord {
    return [...this.#listCaches()].flatMap(({ id, source }) => {
      const isTouched =
        source.sheetId === sheetId && SheetRange.fromRange(source.range).overlaps(block)
      return isTouched ? [[id, source] as const] : []
    })
  }

  restore(sources: SourceRecord): void {
    const known = new Map(sources)
    for (const cache of this.#listCaches()) cache.source = known.get(cache.id) ?? cache.source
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

  /** A source of which nothing is left stays where it was. */
  #change(sheet: Sheet, change: (range: SheetRange) => unknown): SourceRecord {
    const changed: [string, PivotSource][] = []
    for (const cache of this.#listCaches()) {
      const { source } = cache
      if (source.sheetId !== sheet.sheetId) continue
      const range = SheetRange.fromRange(source.range)
      if (change(range) === false) continue
      const { from, to } = range
      const isSame = SheetRange.fromRange(source.range).isEqual(range)
      if (isSame) continue
      changed.push([cache.id, source])
      cache.source = { sheetId: source.sheetId, range: { from, to } }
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
    const sources = this.#change(sheet, range => {
      range.move(axis, move)
    })
    // Undoing a move brings back what it has changed.
    if (given?.pivotTable) this.restore(given.pivotTable.sources)
    if (out && sources.length > 0) out.pivotTable = { sources }
  }

  #rewrite(out: CrossOutput, rewrite: (label: string, sheetName: string) => string): void {
    const changed: [string, PivotSource][] = []
    for (const cache of this.#listCaches()) {
      const { source } = cache
      const sheet = this.#workbook.getSheetById(source.sheetId)
      if (!sheet) continue
      const label = RangeAddress.toLabel(SheetRange.fromRange(source.range), sheet)
      const text = rewrite(label, sheet.getName())
      if (text === label) continue
      changed.push([cache.id, source])
      const address = RangeAddress.create(text, sheet)
      if (!address?.sheetInfo) continue
      const { from, to } = address
      cache.source = { sheetId: address.sheetInfo.sheetId, range: { from, to } }
    }
    if (changed.length > 0) out.pivotTable = { sources: changed }
  }
}
