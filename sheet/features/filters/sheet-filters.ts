import { isRecord } from '#common/is-record.ts'
import { own } from '#common/own.ts'
import type { FilterRemoval, FilterUndo } from '../../model/plugin/filter-records.ts'
import type { Axis } from '../../range/coord.ts'
import type { Filter } from './filter.ts'

/** What a change of lines or cells did to each filter of a sheet, for its undo. */
export interface FilterReports {
  /** of the auto filter */
  readonly filter: FilterUndo | null | undefined
  /** of views and former auto filters, by their ids */
  readonly view: Readonly<Record<string, FilterUndo>>
}

/** What a removal of lines takes from the filters of a sheet, for its undo. */
export interface FilterRemovals {
  /** of the auto filter */
  readonly filter?: FilterRemoval
  /** of views and former auto filters */
  readonly view: readonly FilterRemoval[]
}

/** The filters of a sheet. All of them follow its lines and cells, also those that are turned off. */
export class SheetFilters {
  /** The one that hides rows for everybody. */
  auto: Filter | null = null
  views: readonly Filter[] = []
  /** Auto filters that were taken off and followed by a new one: an undo turns them on again. */
  #formerAutos: readonly Filter[] = []

  /** The auto filter and the views. */
  list(): Filter[] {
    return this.auto ? [this.auto, ...this.views] : [...this.views]
  }

  /** The former auto filter can come back. */
  replaceAuto(filter: Filter): void {
    const former = this.auto ? [...this.#formerAutos, this.auto] : this.#formerAutos
    this.#formerAutos = former.filter(({ id }) => id !== filter.id)
    this.auto = filter
  }

  findFormerAuto(test: (filter: Filter) => boolean): Filter | undefined {
    return this.#formerAutos.find(test)
  }

  insertLines(axis: Axis, index: number, count: number): void {
    for (const filter of this.#listAll()) {
      if (axis === 'row') filter.afterCreateRow(index, count)
      else filter.afterCreateCol(index, count)
    }
  }

  removeLines(axis: Axis, index: number, count: number): void {
    for (const filter of this.#listAll()) {
      if (axis === 'row') filter.afterRemoveRow(index, count)
      else filter.afterRemoveCol(index, count)
    }
  }

  /** What a removal that is about to come will take. */
  describeRemoval(axis: Axis, start: number, count: number): FilterRemovals {
    const describe = (filter: Filter) =>
      axis === 'row'
        ? filter.collectRemovedRowInfo(start, count)
        : filter.collectRemovedColInfo(start, count)
    const filter = this.auto && describe(this.auto)
    const others = [...this.views, ...this.#formerAutos]
    const view = others.map(describe).filter(removal => removal !== null)
    return { ...(filter && { filter }), view }
  }

  /** Takes back lines that were removed and now exist again at the index. */
  restoreLines(axis: Axis, { filter, view }: FilterRemovals, index: number): void {
    // Another auto filter may have taken the place of the one that lost lines.
    const owners = this.#listAll()
    for (const removal of filter ? [filter, ...view] : view) {
      const owner = owners.find(({ id }) => id === removal.filterId)
      if (axis === 'row') owner?.repairRow(removal, index)
      else owner?.repairCol(removal, index)
    }
  }

  /** Tells each of a move or removal, with its part of an earlier report, and collects what they report now. */
  tell(
    saved: unknown,
    follow: (filter: Filter, earlier: FilterUndo | null) => FilterUndo | null | undefined,
  ): FilterReports | undefined {
    const earlier = isRecord(saved) ? (saved as Partial<FilterReports>) : {}
    // What was the auto filter then may be a former one by now.
    const findEarlier = ({ id }: Filter) =>
      earlier.filter?.filterId === id ? earlier.filter : (own(earlier.view ?? {}, id) ?? null)
    const filter = this.auto && follow(this.auto, findEarlier(this.auto))
    const reports = new Map<string, FilterUndo>()
    for (const one of [...this.views, ...this.#formerAutos]) {
      const report = follow(one, findEarlier(one))
      if (report) reports.set(one.id, report)
    }
    return filter || reports.size > 0 ? { filter, view: Object.fromEntries(reports) } : undefined
  }

  #listAll(): Filter[] {
    return [...this.list(), ...this.#formerAutos]
  }
}
