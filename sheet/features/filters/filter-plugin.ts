import { isRecord } from '#common/is-record.ts'
import { own } from '#common/own.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossOutput } from '../../model/plugin/cross-changes.ts'
import type { HiddenInfo } from '../../model/plugin/editing-plugins.ts'
import type {
  FilterCondition,
  FilterConditions,
  FilterJson,
} from '../../model/plugin/filter-records.ts'
import { getLineHook } from '../../model/plugin/line-hooks.ts'
import { saveRemovedLines } from '../../model/plugin/removed-lines.ts'
import type { MoveRecord } from '../../model/plugin/sheet-hooks.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import { FLUSH_TYPE } from '../../model/workbook/flush-type.ts'
import type { RangeJson, SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { type Axis, axes } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { getAutoFilterRange, growByData } from './auto-filter-range.ts'
import { changeHiddenRows } from './change-hidden-rows.ts'
import { type ColumnValues, getColColors, getColValues } from './column-values.ts'
import { Filter } from './filter.ts'
import { FilterResults } from './filter-results.ts'
import { readFilterSnapshot } from './read-filter-snapshot.ts'
import { type FilterRemovals, SheetFilters } from './sheet-filters.ts'
import { type RemovedViewedRows, ViewedRows } from './viewed-rows.ts'

interface RemovedLines extends FilterRemovals {
  /** Of the view in use, if rows go. */
  readonly calc?: RemovedViewedRows
}

/**
 * The filters of a sheet. The auto filter is everybody's: it hides rows of the sheet. Views have filters of
 * their own, and change nothing but what is shown to whoever looks through one.
 */
export class FilterPlugin extends SheetPlugin {
  static readonly pluginName = 'orliFilter'

  readonly #filters = new SheetFilters()
  /** Of the auto filter. */
  #filterResults: FilterResults | null = null
  /** Set while somebody looks through a view. */
  #viewedRows: ViewedRows | null = null

  constructor(sheet: Sheet) {
    super(sheet, FilterPlugin.pluginName)
  }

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
    return this.#filters.auto
  }

  /** The filters of views. */
  get filterView(): readonly Filter[] {
    return this.#filters.views
  }

  /** The one whose results are shown: that of a view that is looked through, or else the auto filter. */
  get activeFilter(): Filter | null {
    return this.#activeResults?.filter ?? null
  }

  /** Answers whether a filter is in use. */
  initData({ filter }: SheetSnapshot): boolean {
    if (!isRecord(filter)) return false
    const { filter: autoFilter, views } = readFilterSnapshot(filter)
    if (autoFilter) this.#setAutoFilter(autoFilter)
    this.#filters.views = views
    return this.activeFilter !== null
  }

  isInViewState(): boolean {
    return this.#viewedRows !== null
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
    return this.#filters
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
    return this.#viewedRows?.isHidden(row) ?? false
  }

  /** Rows that somebody hides or shows by hand are hidden or shown in the view in use, too. */
  setHiddenResult(from: number, to: number, hidden: boolean): void {
    this.#viewedRows?.setHidden(from, to, hidden)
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
      hiddenRows: known(this.#filterResults?.knownRows),
      hiddenCells: knownCells(this.#filterResults),
      viewHiddenCells: knownCells(this.#viewedRows?.results ?? null),
      viewHiddenResult: Array.from(
        { length: this.isInViewState() ? this.sheet.countRows() : 0 },
        (_, row) => this.isViewHidden(row),
      ),
    }
  }

  getDataView() {
    if (!this.isFilterEnabled()) return {}
    const known = Object.entries(this.#filterResults?.knownRows ?? [])
    return { ...this.filter?.getDataView(), hidden: Object.fromEntries(known) }
  }

  createFilter(range: SheetRange, id: string): boolean {
    if (this.isFilterEnabled()) return false
    this.#setAutoFilter(new Filter(id, range, [], true))
    this.#notify()
    this.sheet.runHooks('afterCreateFilter', range, id)
    return true
  }

  /** Also brings back a former auto filter, unless another one is in use. */
  enableFilter(id: string, hiddenInfo?: HiddenInfo): boolean {
    const former = this.isFilterEnabled()
      ? undefined
      : this.#filters.findFormerAuto(one => one.id === id)
    const filter = former ?? this.#findAuto(id)
    if (!filter?.hasRange()) return false
    if (former) this.#setAutoFilter(former)
    filter.setEnabled(true)
    const changed = hiddenInfo && this.#applyHiddenInfo(hiddenInfo)
    if (!this.isInViewState()) this.#notifyHiddenChange()
    this.#notify(FLUSH_TYPE.FILTER)
    this.sheet.runHooks('afterEnableFilter', id, changed)
    return true
  }

  /** Shows the rows that it hid, or those that `hiddenInfo` names. */
  disableFilter(id: string, hiddenInfo?: HiddenInfo): boolean {
    const filter = this.#findAuto(id)
    if (!filter?.isFilterEnabled()) return false
    const info = hiddenInfo ?? { show: this.#filterResults!.listHiddenRows() }
    const isActive = this.activeFilter === filter
    const range = filter.range!
    filter.setEnabled(false)
    const changed = this.#applyHiddenInfo(info)
    if (isActive) this.#notifyHiddenChange(range)
    this.#notify(FLUSH_TYPE.FILTER)
    this.sheet.runHooks('afterDisableFilter', id, changed)
    return true
  }

  /** Without a range the filter is dropped. */
  updateFilterRange(id: string, range: SheetRange | null, conditions?: FilterConditions): boolean {
    const filter = this.#findAuto(id)
    if (!filter?.isFilterEnabled()) return false
    const replaced = this.#replaceRange(filter, range, conditions)
    this.sheet.runHooks('afterUpdateFilterRange', id, ...replaced, conditions)
    return true
  }

  /** Hides and shows rows as the condition says, or as `hiddenInfo` does, the record of an earlier run. */
  setFilter(
    id: string,
    col: number,
    condition: FilterCondition | null,
    hiddenInfo?: HiddenInfo,
  ): boolean {
    const filter = this.#findAuto(id)
    const results = this.#filterResults
    if (!results || !filter?.isFilterEnabled() || !filter.includesColumn(col)) return false
    // What was hidden before must be known to tell what is shown now.
    results.listHiddenRows()
    const former = filter.getCondition(col) ?? null
    filter.setCondition(col, condition, true)
    const computed = results.recomputeColumn(col)
    const changed = this.#applyHiddenInfo(hiddenInfo ?? computed)
    this.#notify()
    this.sheet.runHooks('afterSetFilter', id, col, condition, former, changed)
    if (this.activeFilter === filter) this.#notifyHiddenChange()
    return true
  }

  createFilterView(id: string, range: SheetRange, name: string, isPrivate: boolean): boolean {
    if (this.getFilterView(id)) return false
    const view = new Filter(id, range, [], true, name, isPrivate)
    this.#filters.views = [...this.filterView, view]
    this.#notify()
    this.sheet.runHooks('afterCreateFilterView', id, range, name, isPrivate)
    return true
  }

  enableFilterView(id: string): boolean {
    const view = this.getFilterView(id)
    if (!view) return false
    view.setEnabled(true)
    this.#notify()
    this.sheet.runHooks('afterEnableFilterView', id)
    return true
  }

  disableFilterView(id: string): boolean {
    const view = this.getFilterView(id)
    if (!view) return false
    if (this.activeFilter === view) this.setActiveFilterView(null)
    view.setEnabled(false)
    this.#notify()
    this.sheet.runHooks('afterDisableFilterView', id)
    return true
  }

  updateFilterViewRange(
    id: string,
    range: SheetRange | null,
    conditions?: FilterConditions,
  ): boolean {
    const view = this.getFilterView(id)
    if (!view) return false
    const replaced = this.#replaceRange(view, range, conditions)
    if (this.activeFilter === view) this.#notifyView()
    const { isPrivate } = view
    this.sheet.runHooks('afterUpdateFilterViewRange', id, ...replaced, conditions, isPrivate)
    return true
  }

  updateFilterViewName(id: string, name: string): boolean {
    const view = this.getFilterView(id)
    if (!view) return false
    const former = view.getName()
    view.setName(name)
    if (this.activeFilter === view) this.#notifyView()
    this.#notify()
    this.sheet.runHooks('afterUpdateFilterViewName', id, former, name, view.isPrivate)
    return true
  }

  setFilterViewCondition(id: string, col: number, condition: FilterCondition | null): boolean {
    const view = this.getFilterView(id)
    if (!view?.isFilterEnabled() || !view.includesColumn(col)) return false
    const former = view.getCondition(col) ?? null
    view.setCondition(col, condition)
    if (this.#viewedRows?.view === view) this.#viewedRows.applyConditions()
    this.#notify()
    const { isPrivate } = view
    // The former condition comes before the new one, while `afterSetFilter` has them the other way round.
    this.sheet.runHooks('afterSetFilterViewCondition', id, col, former, condition, isPrivate)
    return true
  }

  /** Looks through a view from then on. An id that no view has ends that. */
  setActiveFilterView(id: string | null): void {
    const former = this.activeFilter
    if ((former?.id ?? null) === id) return
    const view = id === null ? undefined : this.getFilterView(id)
    this.#viewedRows?.dispose()
    this.#viewedRows = view ? new ViewedRows(this.sheet, view, this.#onResultsChange) : null

    const ranges = [former?.range, this.activeFilter?.range].filter(
      range => range instanceof SheetRange,
    )
    if (former !== this.activeFilter && ranges.length > 0) {
      const first = Math.min(...ranges.map(range => range.from.row))
      const last = Math.max(...ranges.map(range => range.to.row))
      this.sheet.runHooks('filterHiddenChange', first, last)
    }
    this.#notifyView()
    this.#notify()
    this.sheet.runHooks('afterActiveFilterChange', former?.id ?? null, id)
  }

  /** Data is about to come: filters that end right above it take it in. */
  expandRangeByData(data: SheetRange): void {
    for (const filter of this.#filters.list()) {
      const range = growByData(this.sheet, filter, data)
      if (!range) continue
      const shown = { from: filter.range!.to.row + 1, to: range.to.row }
      if (filter === this.filter) this.updateFilterRange(filter.id, range)
      else this.updateFilterViewRange(filter.id, range)
      // What was just entered stays in view until a condition changes.
      for (const results of [this.#filterResults, this.#viewedRows?.results]) {
        if (results?.filter === filter) results.setRows({ show: [shown] })
      }
    }
  }

  notifyMoveRange(
    source: SheetRange,
    target: SheetRange,
    keepMovingPart: boolean,
    saved: unknown,
    collected: CrossOutput,
  ): void {
    const reports = this.#filters.tell(saved, (filter, earlier) =>
      // An undo changes only the filters that the record of the move names.
      saved && !earlier ? null : filter.notifyMoveRange(source, target, keepMovingPart, earlier),
    )
    this.#bringBackFormer()
    if (reports) collected.filter = reports
  }

  notifyRemoveRange(removed: SheetRange, saved: unknown, collected: CrossOutput): void {
    const reports = this.#filters.tell(saved, (filter, earlier) => {
      if (!saved) return filter.notifyRemoveRange(removed)
      return earlier && 'range' in earlier ? filter.notifyRemoveRange(removed, earlier) : null
    })
    this.#bringBackFormer()
    if (reports) collected.filter = reports
  }

  repairRow(removed: RemovedLines, index: number): void {
    this.#restoreLines('row', removed, index)
    if (removed.calc) this.#viewedRows?.restore(removed.calc, index)
  }

  repairCol(removed: RemovedLines, index: number): void {
    this.#restoreLines('col', removed, index)
  }

  #restoreLines(axis: Axis, removed: RemovedLines, index: number): void {
    this.#filters.restoreLines(axis, removed, index)
    this.#bringBackFormer()
  }

  /** An undo may have given a former auto filter its cells again. */
  #bringBackFormer(): void {
    const returned = this.#filters.findFormerAuto(one => one.isFilterEnabled())
    if (returned && !this.isFilterEnabled()) this.#setAutoFilter(returned)
  }

  get #activeResults(): FilterResults | null {
    return this.#viewedRows?.results ?? (this.isFilterEnabled() ? this.#filterResults : null)
  }

  /** Those of the auto filter, or with `inView` those of the view in use, if there is one. */
  #getResults(inView: boolean): FilterResults | null {
    return inView ? this.#activeResults : this.#filterResults
  }

  /** The auto filter, if it has this id. */
  #findAuto(id: string): Filter | undefined {
    return this.filter?.id === id ? this.filter : undefined
  }

  #setAutoFilter(filter: Filter): void {
    this.#filters.replaceAuto(filter)
    this.#filterResults?.dispose()
    this.#filterResults = new FilterResults(this.sheet, filter, this.#onResultsChange)
  }

  /** `conditions` begin with the range's first column. Gives the range before and after, and the conditions before. */
  #replaceRange(
    filter: Filter,
    range: SheetRange | null,
    conditions: FilterConditions | undefined,
  ): [SheetRange | null, SheetRange | null, FilterConditions] {
    const former = filter.cloneRange()
    const formerConditions = [...filter.conditions]
    filter.setRange(range)
    if (range) {
      const { col } = range.getTopLeftCorner()
      conditions?.forEach((condition, at) => {
        filter.setCondition(col + at, condition ?? null)
      })
    }
    if (this.activeFilter === filter) this.#notifyHiddenChange()
    this.#notify()
    return [former, range, formerConditions]
  }

  #applyHiddenInfo(info: HiddenInfo): HiddenInfo {
    const changed = changeHiddenRows(this.sheet, info)
    this.#filterResults?.setRows(changed)
    return changed
  }

  readonly #onResultsChange = (): void => this.#notifyHiddenChange()

  /** Formulas and charts may leave out hidden rows. */
  #notifyHiddenChange(range = this.getActiveRange()): void {
    if (!range) return
    this.sheet.runHooks('filterHiddenChange', range.from.row + 1, range.to.row)
    if (!this.sheet.isActive()) return
    this.sheet.getWorkbook().getNotifier()?.notifyDataChange(FLUSH_TYPE.VIEWPORT)
  }

  #notifyView(): void {
    this.sheet.getWorkbook().getNotifier()?.onFilterViewUpdated(this.sheet.sheetId)
  }

  #notify(flush?: number): void {
    this.sheet.notifyPluginChanges(['filter'])
    if (flush !== undefined) this.sheet.getWorkbook().getNotifier()?.notifyDataChange(flush)
  }

  #followLines(axis: Axis): void {
    this.addHook(getLineHook('afterCreate', axis), (_: Sheet, index: number, count: number) => {
      if (axis === 'row') this.#viewedRows?.insertRows(index, count)
      this.#filters.insertLines(axis, index, count)
    })
    this.addHook(getLineHook('afterRemove', axis), (_: Sheet, index: number, count: number) => {
      if (axis === 'row') this.#viewedRows?.removeRows(index, count)
      this.#filters.removeLines(axis, index, count)
      if (this.#viewedRows && !this.#viewedRows.view.hasRange()) this.setActiveFilterView(null)
    })
    this.addHook(
      getLineHook('beforeMove', axis),
      (_: Sheet, sections: MoveSections, replayed: MoveRecord, output: MoveRecord) => {
        if (axis === 'row') this.#viewedRows?.moveRows(sections)
        const saved = replayed && own(replayed, this.pluginName)
        const reports = this.#filters.tell(saved, (filter, earlier) =>
          filter.beforeMove(axis, sections, earlier),
        )
        if (output && reports) output[this.pluginName] = reports
      },
    )
  }

  #describeRemoval(axis: Axis, start: number, count: number): RemovedLines | undefined {
    const removals = this.#filters.describeRemoval(axis, start, count)
    const calc = axis === 'row' ? this.#viewedRows?.describeRemoved(start, count) : undefined
    if (!removals.filter && removals.view.length === 0 && !calc) return undefined
    return { ...removals, ...(calc && { calc }) }
  }
}
