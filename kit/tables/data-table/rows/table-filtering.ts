import { markRaw, nextTick, type Raw, toRaw } from 'vue'
import { isList } from '#common/is-list.ts'
import { DelayTimer } from '#common/waiting/delay-timer.ts'
import { consoleError } from '#kit/core/console.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { TableRow } from '../table-types.ts'
import type { FieldPattern } from './field-patterns.ts'

export interface FilterOptions {
  /** Rows that match one of these show. Without the member, those of the filter before still hold. */
  readonly fields?: readonly FieldPattern[]
  /** Shows the table as loading while `onFilter` works. */
  readonly autoLoading?: boolean
  /** Anything else that `onFilter` wants to know */
  readonly [option: string]: unknown
}

/** ms in which further calls replace the one before */
const filterDelay = 250

/** What the filter steps pass on among themselves */
interface FilterSteps {
  readonly timer: DelayTimer
  /** The step that runs, or the last one */
  last: Promise<void>
  /** Counts how often the filter was cleared: what a step finds after that comes too late. */
  cleared: number
}

export interface TableFilteringMembers {
  /** Whether a filter is on */
  filtered: boolean
  filterFields: Raw<readonly FieldPattern[]> | undefined
  filterSteps: Raw<FilterSteps>
  filter(options: FilterOptions): void
  clearFilter(): Promise<void>
  takeFilterStep(options: FilterOptions): Promise<void>
  /** Gives the rows that `onFilter` has found their keys, and the order of the table. */
  takeFound(found: readonly unknown[]): TableRow[]
  showFromTop(): void
}

/** Shows the rows that match patterns, or those that the owner finds. */
export const tableFiltering = tableBehaviour<TableFilteringMembers>({
  data: () => ({
    filtered: false,
    filterFields: undefined,
    filterSteps: markRaw({ timer: new DelayTimer(), last: Promise.resolve(), cleared: 0 }),
  }),
  beforeUnmount() {
    this.filterSteps.timer.cancel()
  },
  methods: {
    filter(options) {
      const steps = this.filterSteps
      steps.timer.delay(filterDelay, () => {
        const { cleared } = steps
        steps.last = steps.last
          .then(() => (cleared === steps.cleared ? this.takeFilterStep(options) : undefined))
          .catch(error => consoleError('filtering the rows failed', this, error))
      })
    },
    async takeFilterStep(options) {
      const { cleared } = this.filterSteps
      this.filtered = true
      if (options.fields) this.filterFields = markRaw([...options.fields])
      if (this.onFilter) {
        if (options.autoLoading) this.currentLoading = true
        try {
          const found = await this.onFilter(options)
          if (cleared !== this.filterSteps.cleared) return
          // An answer that is no list leaves the choice to the patterns.
          this.keepSelection(() => {
            this.filterResult = isList(found) ? markRaw(this.takeFound(found)) : undefined
          })
          this.sumUpBoxes()
        } finally {
          if (options.autoLoading) this.currentLoading = false
        }
      }
      await nextTick()
      this.renderVisibleItems({ checkScrollSticky: false, autoFocus: false })
      this.showFromTop()
    },
    async clearFilter() {
      this.filterSteps.timer.cancel()
      this.filterSteps.cleared += 1
      this.keepSelection(() => {
        this.filtered = false
        this.filterResult = undefined
        this.filterFields = undefined
      })
      this.sumUpBoxes()
      await nextTick()
      this.renderVisibleItems({ checkScrollSticky: false, autoFocus: false })
      this.showFromTop()
      if (this.virtualScroll) this.onScrollViewportChanged()
    },
    takeFound(found) {
      const rows = found.map(row => toRaw(row) as TableRow)
      for (const row of rows) this.rowKeys.write(row)
      // The header says that the rows are sorted, in whatever order they were found.
      return this.sortMethod === 'local' ? this.sortData(rows) : rows
    },
    showFromTop() {
      const scrollbar = this.scrollbar()
      scrollbar?.update()
      scrollbar?.resetScrollTop()
    },
  },
})
