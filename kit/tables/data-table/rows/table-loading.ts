import { markRaw, nextTick, type Raw } from 'vue'
import { isList } from '#common/is-list.ts'
import { consoleError } from '#kit/core/console.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { getPropByString } from '#kit/core/prop-by-string.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { TableRow } from '../table-types.ts'

/** Counts the requests for rows, so that only the answer to the latest one is taken. */
interface Requests {
  /** One will be made in this turn. */
  isPending: boolean
  count: number
}

export interface TableLoadingMembers {
  currentLoading: boolean
  currentTotal: number
  currentPageNum: number
  currentPageSize: number
  requests: Raw<Requests>
  /** The table cuts its rows into pages itself. */
  readonly autoPagination: boolean
  readonly canSwitchPage: boolean
  loadData(): void
  request(): Promise<void>
  takeResponse(response: unknown): void
  /** Goes to the first page, with rows as they are now. */
  reload(): void
  refresh(): Promise<void>
  setLoading(loading: boolean): void
  setPageSize(size: number): void
  setCurrentPageNum(page: number): void
}

/** Asks for the rows of a remote table, and switches pages. */
export const tableLoading = tableBehaviour<TableLoadingMembers>({
  data() {
    return {
      currentLoading: false,
      currentTotal: this.total ?? 0,
      currentPageNum: this.pageNum,
      currentPageSize: this.pageSize,
      requests: markRaw({ isPending: false, count: 0 }),
    }
  },
  computed: {
    autoPagination() {
      return typeof this.pagination === 'object' && this.pagination.data === 'pagination'
    },
    canSwitchPage() {
      const { pagination } = this
      return typeof pagination === 'object' ? pagination.switchPage === true : pagination
    },
  },
  watch: {
    pageNum(page: number): void {
      this.currentPageNum = page
    },
    pageSize(size: number): void {
      this.currentPageSize = size
    },
    currentPageNum(page: number): void {
      this.scrollbar()?.resetScrollTop()
      void nextTick().then(() => this.showPagerByScroll())
      $emit(this, 'update:page-num', page)
      if (this.form) this.resetField()
      this.loadData()
    },
    /** Not left to `currentPageNum`: the page may stay the same, with other rows on it. */
    currentPageSize(): void {
      this.loadData()
    },
  },
  methods: {
    loadData() {
      if (!this.data) return
      this.currentLoading = true
      if (this.requests.isPending) return
      this.requests.isPending = true
      // Several changes of a turn, such as of page and page size, make one request.
      void nextTick().then(() => {
        this.requests.isPending = false
        return this.request()
      })
    },
    async request() {
      this.requests.count += 1
      const { count } = this.requests
      const { currentPageNum, currentPageSize: limit } = this
      const offset = (currentPageNum - 1) * limit
      try {
        // `start` is 0 for every page: what tells the page is `offset`.
        const response = await this.data?.({ ...this.sortInfo, start: 0, offset, limit })
        if (count === this.requests.count) this.takeResponse(response)
      } catch (error) {
        consoleError('loading rows failed', this, error)
      }
      if (count === this.requests.count && !this.requests.isPending) this.currentLoading = false
    },
    takeResponse(response) {
      // An empty answer leaves the rows as they are. The selection ends after every answer.
      if (!response) {
        this.clearSelectedRows()
        return
      }
      const { total = 'total', results = 'items' } = this.responseParamsName
      const rows = results ? getPropByString(response, results) : undefined
      const list = isList(rows) ? (rows as readonly TableRow[]) : []
      // The rows of another page are no changes to those before.
      this.forgetChanges()
      this.setData(list)
      const count = Number(total ? getPropByString(response, total) : undefined)
      this.currentTotal = count || list.length
      $emit(
        this,
        'dataloaded',
        this.rowList.map(row => this.asGiven(row)),
      )
      this.clearSelectedRows()
    },
    reload() {
      if (this.currentPageNum === 1) this.loadData()
      else this.currentPageNum = 1
    },
    async refresh() {
      if ((await this.beforeRefresh?.({ isDirty: this.isDirty })) === false) return
      this.scrollbar()?.resetScrollTop()
      $emit(this, 'refresh')
      if (this.form) this.resetField()
      this.loadData()
    },
    setLoading(loading) {
      this.currentLoading = loading
    },
    setPageSize(size) {
      this.currentPageSize = size
      $emit(this, 'update:page-size', size)
    },
    setCurrentPageNum(page) {
      this.currentPageNum = page
      $emit(this, 'switch-page', { pageNumber: page, pageSize: this.currentPageSize })
    },
  },
})
