import { nextTick, Transition, type VNode, vShow, withDirectives } from 'vue'
import { once } from '#kit/core/dom/events.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { slotsWithoutPrefix } from '#kit/core/slots.ts'
import { Pagination } from '../../pagination/pagination.tsx'
import type { TotalTextMode } from '../../pagination/pagination-props.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { DataTableHost } from '../table-host.ts'

/** px that the rows must scroll before a sticky pager comes or goes */
const idleScroll = 20

export interface TablePagerMembers {
  /** Whether the pager shows; asked only of one that hides while the rows scroll (`isStickyPagination`) */
  paginationAnimationShow: boolean
  /** px: where the rows were when that was last decided */
  lastPagerScrollTop: number
  /** The current touch began where the rows can still scroll down: its swipe shows no pager. */
  ignoresSwipe: boolean
  readonly isStickyPagination: boolean
  readonly havePagingBar: boolean
  readonly animateShowPagingBar: boolean
  readonly shownTotalMode: TotalTextMode
  readonly isRefreshing: boolean
  showPagerByScroll(): void
  showPager(shown: boolean, action: 'scroll' | 'swipe'): void
  onPagerTouchStart(): void
  onPagerSwipe(event: Event): void
  renderPager(): VNode | undefined
}

/** The pager below the rows, with the numbers that it tells. */
export const tablePager = tableBehaviour<TablePagerMembers>({
  data: () => ({ paginationAnimationShow: false, lastPagerScrollTop: 0, ignoresSwipe: false }),
  computed: {
    isStickyPagination() {
      return this.showPagingBar === 'sticky-scroll'
    },
    havePagingBar() {
      return this.showPagingBar === true || this.isStickyPagination
    },
    animateShowPagingBar() {
      return !this.isStickyPagination || this.paginationAnimationShow
    },
    shownTotalMode() {
      if (this.totalTextMode !== 'auto') return this.totalTextMode
      if (this.filtered) return 'filter'
      const isAnySelected = Number(this.selectedCount ?? this.selectIndexes.size) > 0
      return this.isSelectionMode && isAnySelected ? 'select' : 'total'
    },
    isRefreshing() {
      const { loadingType, currentLoading } = this
      if (typeof loadingType !== 'object') return loadingType === 'refresh' && currentLoading
      return loadingType.type === 'refresh' && Boolean(loadingType.spinning ?? currentLoading)
    },
  },
  mounted() {
    void nextTick().then(() => this.showPagerByScroll())
  },
  methods: {
    showPagerByScroll() {
      if (!this.isStickyPagination) return
      const scrollbar = this.scrollbar()
      const top = scrollbar?.getScrollTop() ?? 0
      if (!scrollbar || scrollbar.isReachTop()) {
        this.lastPagerScrollTop = top
        this.showPager(true, 'scroll')
      } else if (Math.abs(top - this.lastPagerScrollTop) > idleScroll) {
        this.showPager(top < this.lastPagerScrollTop, 'scroll')
        this.lastPagerScrollTop = top
      }
    },
    showPager(shown, action) {
      this.paginationAnimationShow = shown
      $emit(this, 'pagination-animate-show', shown, { action })
    },
    onPagerTouchStart() {
      if (!this.isStickyPagination || this.scrollbar()?.isReachBottom() !== false) return
      this.ignoresSwipe = true
      const end = once(document, ['touchend', 'touchcancel'], () => {
        end()
        // "swipe" comes with the same event, and must find the flag still set.
        setTimeout(() => {
          this.ignoresSwipe = false
        }, 0)
      })
    },
    onPagerSwipe(event) {
      if (!this.isStickyPagination || this.ignoresSwipe) return
      if (Reflect.get(event, 'axis') === 'vertical') this.showPager(true, 'swipe')
    },
    renderPager() {
      if (!this.havePagingBar) return undefined
      if (!this.isStickyPagination) return pagination(this)
      // Drawn anew each time: the transition draws more often than the table.
      const shown = () => [withDirectives(pagination(this), [[vShow, this.animateShowPagingBar]])]
      return <Transition name="slide">{{ default: shown }}</Transition>
    },
  },
})

/**
 * The pager with the numbers that the owner gives, or else the table's own. The table's own range counts
 * from 0 and may end beyond the total: of 15 rows, the second page of 10 is "10-20".
 */
function pagination(table: DataTableHost): VNode {
  const { currentPageNum: page, currentPageSize: size, mobileBreakpoint } = table
  return (
    <Pagination
      class={{ 'sticky-scroll': table.isStickyPagination }}
      modelValue={page}
      pageSize={size}
      mobileBreakpoint={
        table.paginationBreakpoint ??
        // A breakpoint that the table names is for its rows: the pager keeps its own.
        (typeof mobileBreakpoint === 'boolean' ? mobileBreakpoint : true)
      }
      start={table.pageStart ?? (page - 1) * size}
      end={table.pageEnd ?? page * size}
      selectedCount={table.selectedCount ?? table.selectIndexes.size}
      filteredCount={
        table.filteredCount ??
        (table.filtered ? table.currentFilteredData.length : table.currentTotal)
      }
      total={table.currentTotal}
      showTotal={table.showTotal}
      totalTextFormat={table.totalTextFormat}
      totalTextMode={table.shownTotalMode}
      itemsPerPage={table.itemsPerPage}
      switchPage={table.canSwitchPage}
      beforeSwitchPage={({ pageNum: pageNumber, pageSize }) =>
        table.beforeSwitchPage?.({ pageNumber, pageSize, isDirty: table.isDirty })
      }
      hideRefreshBtn={table.hideRefreshBtn}
      loading={table.isRefreshing}
      orliId={table.partId('paging')}
      onRefresh={() => void table.refresh()}
      {...{
        'onUpdate:modelValue': (next: number) => {
          // The pager also emits the pages that it gets from the table.
          if (next !== table.currentPageNum) table.setCurrentPageNum(next)
        },
        'onUpdate:pageSize': table.setPageSize,
      }}
    >
      {slotsWithoutPrefix('pagination-', table)}
    </Pagination>
  )
}
