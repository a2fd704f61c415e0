import type { Sheet } from '../../model/cells/sheet.ts'
import type { HiddenInfo } from '../../model/plugin/editing-plugins.ts'
import type { FilterCondition, FilterConditions } from '../../model/plugin/filter-records.ts'
import { FLUSH_TYPE } from '../../model/workbook/flush-type.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { growByData } from './auto-filter-range.ts'
import { changeHiddenRows } from './change-hidden-rows.ts'
import { Filter } from './filter.ts'
import { ShownFilters } from './shown-filters.ts'

/** Also changes the filters of a sheet, by the commands of people. Each change is told to those who undo it. */
export class FilterPlugin extends ShownFilters {
  static readonly pluginName = 'orliFilter'

  constructor(sheet: Sheet) {
    super(sheet, FilterPlugin.pluginName)
  }

  createFilter(range: SheetRange, id: string): boolean {
    if (this.isFilterEnabled()) return false
    this.setAutoFilter(new Filter(id, range, [], true))
    this.notify()
    this.sheet.runHooks('afterCreateFilter', range, id)
    return true
  }

  /** Also brings back a former auto filter, unless another one is in use. */
  enableFilter(id: string, hiddenInfo?: HiddenInfo): boolean {
    const former = this.isFilterEnabled()
      ? undefined
      : this.filters.findFormerAuto(one => one.id === id)
    const filter = former ?? this.#findAuto(id)
    if (!filter?.hasRange()) return false
    if (former) this.setAutoFilter(former)
    filter.setEnabled(true)
    const changed = hiddenInfo && this.#applyHiddenInfo(hiddenInfo)
    if (!this.isInViewState()) this.notifyHiddenChange()
    this.notify(FLUSH_TYPE.FILTER)
    this.sheet.runHooks('afterEnableFilter', id, changed)
    return true
  }

  /** Shows the rows that it hid, or those that `hiddenInfo` names. */
  disableFilter(id: string, hiddenInfo?: HiddenInfo): boolean {
    const filter = this.#findAuto(id)
    if (!filter?.isFilterEnabled()) return false
    const info = hiddenInfo ?? { show: this.autoResults!.listHiddenRows() }
    const isActive = this.activeFilter === filter
    const range = filter.range!
    filter.setEnabled(false)
    const changed = this.#applyHiddenInfo(info)
    if (isActive) this.notifyHiddenChange(range)
    this.notify(FLUSH_TYPE.FILTER)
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
    const results = this.autoResults
    if (!results || !filter?.isFilterEnabled() || !filter.includesColumn(col)) return false
    const former = filter.getCondition(col) ?? null
    const computed = results.changeCondition(col, condition)
    const changed = this.#applyHiddenInfo(hiddenInfo ?? computed)
    this.notify()
    this.sheet.runHooks('afterSetFilter', id, col, condition, former, changed)
    if (this.activeFilter === filter) this.notifyHiddenChange()
    return true
  }

  createFilterView(id: string, range: SheetRange, name: string, isPrivate: boolean): boolean {
    if (this.getFilterView(id)) return false
    const view = new Filter(id, range, [], true, name, isPrivate)
    this.filters.views = [...this.filterView, view]
    this.notify()
    this.sheet.runHooks('afterCreateFilterView', id, range, name, isPrivate)
    return true
  }

  enableFilterView(id: string): boolean {
    const view = this.getFilterView(id)
    if (!view) return false
    view.setEnabled(true)
    this.notify()
    this.sheet.runHooks('afterEnableFilterView', id)
    return true
  }

  disableFilterView(id: string): boolean {
    const view = this.getFilterView(id)
    if (!view) return false
    if (this.activeFilter === view) this.setActiveFilterView(null)
    view.setEnabled(false)
    this.notify()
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
    if (this.activeFilter === view) this.notifyView()
    const { isPrivate } = view
    this.sheet.runHooks('afterUpdateFilterViewRange', id, ...replaced, conditions, isPrivate)
    return true
  }

  updateFilterViewName(id: string, name: string): boolean {
    const view = this.getFilterView(id)
    if (!view) return false
    const former = view.getName()
    view.setName(name)
    if (this.activeFilter === view) this.notifyView()
    this.notify()
    this.sheet.runHooks('afterUpdateFilterViewName', id, former, name, view.isPrivate)
    return true
  }

  setFilterViewCondition(id: string, col: number, condition: FilterCondition | null): boolean {
    const view = this.getFilterView(id)
    if (!view?.isFilterEnabled() || !view.includesColumn(col)) return false
    const former = view.getCondition(col) ?? null
    view.setCondition(col, condition)
    if (this.viewedRows?.view === view) this.viewedRows.applyConditions()
    this.notify()
    const { isPrivate } = view
    // The former condition comes before the new one, while `afterSetFilter` has them the other way round.
    this.sheet.runHooks('afterSetFilterViewCondition', id, col, former, condition, isPrivate)
    return true
  }

  /** Data is about to come: filters that end right above it take it in. */
  expandRangeByData(data: SheetRange): void {
    for (const filter of this.filters.list()) {
      const range = growByData(this.sheet, filter, data)
      if (!range) continue
      const shown = { from: filter.range!.to.row + 1, to: range.to.row }
      if (filter === this.filter) this.updateFilterRange(filter.id, range)
      else this.updateFilterViewRange(filter.id, range)
      // What was just entered stays in view until a condition changes.
      for (const results of [this.autoResults, this.viewedRows?.results]) {
        if (results?.filter === filter) results.setRows({ show: [shown] })
      }
    }
  }

  /** The auto filter, if it has this id. */
  #findAuto(id: string): Filter | undefined {
    return this.filter?.id === id ? this.filter : undefined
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
    if (this.activeFilter === filter) this.notifyHiddenChange()
    this.notify()
    return [former, range, formerConditions]
  }

  #applyHiddenInfo(info: HiddenInfo): HiddenInfo {
    const changed = changeHiddenRows(this.sheet, info)
    this.autoResults?.setRows(changed)
    return changed
  }
}
