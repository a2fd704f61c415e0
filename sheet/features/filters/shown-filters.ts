import { isRecord } from '#common/is-record.ts'
import { own } from '#common/own.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossOutput } from '../../model/plugin/cross-changes.ts'
import type { FilterJson } from '../../model/plugin/filter-records.ts'
import { getLineHook } from '../../model/plugin/line-hooks.ts'
import { saveRemovedLines } from '../../model/plugin/removed-lines.ts'
import type { MoveRecord } from '../../model/plugin/sheet-hooks.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import { FLUSH_TYPE } from '../../model/workbook/flush-type.ts'
import type { RangeJson, SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { type Axis, axes } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { getAutoFilterRange } from './auto-filter-range.ts'
import { type ColumnValues, getColColors, getColValues } from './column-values.ts'
import type { Filter } from './filter.ts'
import { FilterResults } from './filter-results.ts'
import { readFilterSnapshot } from './read-filter-snapshot.ts'
import { type FilterRemovals, SheetFilters } from './sheet-filters.ts'
import { type RemovedViewedRows, ViewedRows } from './viewed-rows.ts'

interface RemovedLines extends FilterRemovals {
  /** Of the view in use, if rows go. */
  readonly calc?: RemovedViewedRows
}

/**
 * The filters of a sheet, and which rows they hide. The auto filter is everybody's: it hides rows of the sheet. Views have
 * filters of their own, and change nothing but what is shown to whoever looks through one.
 */
export abstract class ShownFilters extends SheetPlugin {
  protected readonly filters = new SheetFilters()
  /** Of the auto filter. */
  protected autoResults: FilterResults | null = null
  /** Set while somebody looks through a view. */
  protected viewedRows: ViewedRows | null = null

  override enablePlugin(): void {
    this.onStart(snapshot => this.initData(snapshot))
    this.addHook('afterShowRows', (_: Sheet, from: number, to: number) =>
      this.setHiddenResult(from, to, false),
    )
    this.addHook('afterHideRows', (_: Sheet, from: number, to: number) =>
      this.setHiddenResult(from, to, true),
    )
    for (const axis of axes) this.#followLines(axis)
    saveRemovedLines(this, (axis, start, count) => this.#describeRemoval(axis, start, count))
  }

  /** The auto filter. */
  get filter(): Filter | null {
    return this.filters.auto
  }

  /** The filters of views. */
  get filterView(): readonly Filter[] {
    return this.filters.views
  }

  /** The one whose results are shown: that of a view that is looked through, or else the auto filter. */
  get activeFilter(): Filter | null {
    return this.#activeResults?.filter ?? null
  }

  /** Answers whether a filter is in use. */
  initData({ filter }: SheetSnapshot): boolean {
    if (!isRecord(filter)) return false
    const { filter: autoFilter, views } = readFilterSnapshot(filter)
    if (autoFilter) this.setAutoFilter(autoFilter)
    this.filters.views = views
    return this.activeFilter !== null
  }

  isInViewState(): boolean {
    return this.viewedRows !== null
  }

  isFilterEnabled(): boolean {
    return this.filter?.isFilterEnabled() ?? false
  }

  getFilterView(id: string): Filter | undefined {
    return this.filterView.find(view => view.id === id)
  }

  getFilterJSON(): FilterJson | undefined {
    return this.filter?.toJSON()
  }

  getActiveFilterJSON(): FilterJson | undefined {
    return this.activeFilter?.toJSON()
  }

  getActiveId(): string | undefined {
    return this.activeFilter?.id
  }

  getActiveRange(): SheetRange | null {
    return this.activeFilter?.range ?? null
  }

  listFilterViewInfo(): { id: string; name: string }[] {
    return this.filterView
      .filter(view => view.isFilterEnabled() && !view.isFilterPrivate())
      .map(({ id, name }) => ({ id, name }))
  }

  hasDropdown(row: number, col: number): boolean {
    return this.activeFilter?.isFirstRow(row, col) ?? false
  }

  hasCondition(col: number): boolean {
    return this.activeFilter?.hasCondition(col) ?? false
  }

  getAutoFilterRange(selected: RangeJson): RangeJson {
    return getAutoFilterRange(this.sheet, selected)
  }

  /** Whether a move of rows leaves the headers of all filters where they are. */
  checkMoveEnable(start: number, amount1: number, amount2: number, isBackward: boolean): boolean {
    return this.filters
      .list()
      .every(filter => filter.checkMoveEnable(start, amount1, amount2, isBackward))
  }

  /** Whether the conditions of the auto filter, or of the view in use, hide the row. */
  isFilteredRow(row: number, inView: boolean): boolean {
    return this.#getResults(inView)?.isHiddenRow(row) ?? false
  }

  /** Works out which of these rows are filtered, for whoever asks for the state of what is shown. */
  calcRenderRanges(ranges: readonly SheetRange[]): void {
    for (const row of ranges.flatMap(range => range.listRows())) {
      this.isFilteredRow(row, false)
      if (this.isInViewState()) this.isFilteredRow(row, true)
    }
  }

  /** As `isFilteredRow`, for one cell by itself. */
  ensureHiddenCellValue(row: number, col: number, inView: boolean): boolean {
    return this.#getResults(inView)?.isHiddenCell(row, col) ?? false
  }

  /** As `isFilteredRow`, but false for a row that somebody has shown since by hand. */
  isHiddenRow(row: number): boolean {
    return this.sheet.isFilteredRow(row)
  }

  /** Whether the filter view in use hides the row; false where none is in use. */
  isViewHidden(row: number): boolean {
    return this.viewedRows?.isHidden(row) ?? false
  }

  /** Rows that somebody hides or shows by hand are hidden or shown in the view in use, too. */
  setHiddenResult(from: number, to: number, hidden: boolean): void {
    this.viewedRows?.setHidden(from, to, hidden)
  }

  resetHiddenResult(inView: boolean): void {
    this.#getResults(inView)?.reset()
  }

  getColValues(col: number): ColumnValues | undefined {
    const results = this.#activeResults
    return results?.filter.isFilterEnabled() ? getColValues(this.sheet, results, col) : undefined
  }

  getColColors(col: number, background: boolean): Set<string> {
    const results = this.#activeResults
    return results?.filter.isFilterEnabled()
      ? getColColors(this.sheet, results, col, background)
      : new Set()
  }

  getStateJSON() {
    const known = (rows: FilterResults['knownRows'] = []) => Array.from(rows, Boolean)
    const knownCells = (results: FilterResults | null) =>
      Array.from(results?.knownCells ?? [], cells => known(cells))
    return {
      activeId: this.getActiveId(),
      filter: this.isFilterEnabled() ? this.getFilterJSON() : null,
      filterView: this.filterView.filter(view => view.isFilterEnabled()).map(view => view.toJSON()),
      hiddenRows: known(this.autoResults?.knownRows),
      hiddenCells: knownCells(this.autoResults),
      viewHiddenCells: knownCells(this.viewedRows?.results ?? null),
      viewHiddenResult: Array.from(
        { length: this.isInViewState() ? this.sheet.countRows() : 0 },
        (_, row) => this.isViewHidden(row),
      ),
    }
  }

  getDataView() {
    if (!this.isFilterEnabled()) return {}
    const known = Object.entries(this.autoResults?.knownRows ?? [])
    return { ...this.filter?.getDataView(), hidden: Object.fromEntries(known) }
  }

  /** Looks through a view from then on. An id that no view has ends that. */
  setActiveFilterView(id: string | null): void {
    const former = this.activeFilter
    if ((former?.id ?? null) === id) return
    const view = id === null ? undefined : this.getFilterView(id)
    this.viewedRows?.dispose()
    this.viewedRows = view ? new ViewedRows(this.sheet, view, this.#onResultsChange) : null

    const ranges = [former?.range, this.activeFilter?.range].filter(
      range => range instanceof SheetRange,
    )
    if (former !== this.activeFilter && ranges.length > 0) {
      const first = Math.min(...ranges.map(range => range.from.row))
      const last = Math.max(...ranges.map(range => range.to.row))
      this.sheet.runHooks('filterHiddenChange', first, last)
    }
    this.notifyView()
    this.notify()
    this.sheet.runHooks('afterActiveFilterChange', former?.id ?? null, id)
  }

  notifyMoveRange(
    source: SheetRange,
    target: SheetRange,
    keepMovingPart: boolean,
    saved: unknown,
    collected: CrossOutput,
  ): void {
    const reports = this.filters.tell(saved, (filter, earlier) =>
      // An undo changes only the filters that the record of the move names.
      saved && !earlier ? null : filter.notifyMoveRange(source, target, keepMovingPart, earlier),
    )
    this.#bringBackFormer()
    this.#leaveLostView()
    if (reports) collected.filter = reports
  }

  notifyRemoveRange(removed: SheetRange, saved: unknown, collected: CrossOutput): void {
    const reports = this.filters.tell(saved, (filter, earlier) => {
      if (!saved) return filter.notifyRemoveRange(removed)
      return earlier && 'range' in earlier ? filter.notifyRemoveRange(removed, earlier) : null
    })
    this.#bringBackFormer()
    this.#leaveLostView()
    if (reports) collected.filter = reports
  }

  repairRow(removed: RemovedLines, index: number): void {
    this.#restoreLines('row', removed, index)
    if (removed.calc) this.viewedRows?.restore(removed.calc, index)
  }

  repairCol(removed: RemovedLines, index: number): void {
    this.#restoreLines('col', removed, index)
  }

  #restoreLines(axis: Axis, removed: RemovedLines, index: number): void {
    this.filters.restoreLines(axis, removed, index)
    this.#bringBackFormer()
  }

  /** An undo may have given a former auto filter its cells again. */
  #bringBackFormer(): void {
    const returned = this.filters.findFormerAuto(one => one.isFilterEnabled())
    if (returned && !this.isFilterEnabled()) this.setAutoFilter(returned)
  }

  /** The view that is looked through may have gone with its cells. */
  #leaveLostView(): void {
    if (this.viewedRows && !this.viewedRows.view.hasRange()) this.setActiveFilterView(null)
  }

  get #activeResults(): FilterResults | null {
    return this.viewedRows?.results ?? (this.isFilterEnabled() ? this.autoResults : null)
  }

  /** Those of the auto filter, or with `inView` those of the view in use, if there is one. */
  #getResults(inView: boolean): FilterResults | null {
    return inView ? this.#activeResults : this.autoResults
  }

  protected setAutoFilter(filter: Filter): void {
    this.filters.replaceAuto(filter)
    this.autoResults?.dispose()
    this.autoResults = new FilterResults(this.sheet, filter, this.#onResultsChange)
  }

  readonly #onResultsChange = (): void => this.notifyHiddenChange()

  /** Formulas and charts may leave out hidden rows. */
  protected notifyHiddenChange(range = this.getActiveRange()): void {
    if (!range) return
    this.sheet.runHooks('filterHiddenChange', range.from.row + 1, range.to.row)
    if (!this.sheet.isActive()) return
    this.sheet.getWorkbook().getNotifier()?.notifyDataChange(FLUSH_TYPE.VIEWPORT)
  }

  protected notifyView(): void {
    this.sheet.getWorkbook().getNotifier()?.onFilterViewUpdated(this.sheet.sheetId)
  }

  protected notify(flush?: number): void {
    this.sheet.notifyPluginChanges(['filter'])
    if (flush !== undefined) this.sheet.getWorkbook().getNotifier()?.notifyDataChange(flush)
  }

  #followLines(axis: Axis): void {
    this.addHook(getLineHook('afterCreate', axis), (_: Sheet, index: number, count: number) => {
      if (axis === 'row') this.viewedRows?.insertRows(index, count)
      this.filters.insertLines(axis, index, count)
    })
    this.addHook(getLineHook('afterRemove', axis), (_: Sheet, index: number, count: number) => {
      if (axis === 'row') this.viewedRows?.removeRows(index, count)
      this.filters.removeLines(axis, index, count)
      this.#leaveLostView()
    })
    this.addHook(
      getLineHook('beforeMove', axis),
      (_: Sheet, sections: MoveSections, replayed: MoveRecord, output: MoveRecord) => {
        if (axis === 'row') this.viewedRows?.moveRows(sections)
        const saved = replayed && own(replayed, this.pluginName)
        const reports = this.filters.tell(saved, (filter, earlier) =>
          filter.beforeMove(axis, sections, earlier),
        )
        if (output && reports) output[this.pluginName] = reports
      },
    )
  }

  #describeRemoval(axis: Axis, start: number, count: number): RemovedLines | undefined {
    const removals = this.filters.describeRemoval(axis, start, count)
    const calc = axis === 'row' ? this.viewedRows?.describeRemoved(start, count) : undefined
    if (!removals.filter && removals.view.length === 0 && !calc) return undefined
    return { ...removals, ...(calc && { calc }) }
  }
}
