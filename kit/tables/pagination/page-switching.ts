/*
 * Keeps the current page and lets it change only within the pages there are. The page is a copy of
 * modelValue, so the pager also works where no owner passes the value back. Requests, the owner
 * and a shrinking list all write to that copy, and its watcher is what reports the change.
 */
import { defineComponent } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { paginationProps } from './pagination-props.ts'

/** Which pages there are, and the one that shows. */
export const pageSwitching = defineComponent({
  props: paginationProps,
  emits: eventNames('update:model-value', 'change', 'change-page', 'update:page-size'),
  data() {
    return { current: this.modelValue }
  },
  computed: {
    /** How many there are */
    allPages(): number {
      const count = this.totalTextMode === 'filter' ? this.filteredCount : this.total
      // 95 items at 10 a page make 10 pages; no items make 0.
      return Math.ceil(Number(count) / this.pageSize)
    },
    hasPrevPage(): boolean {
      // A given hasPrev wins over the numbers, also when it is false.
      return this.hasPrev ?? this.current > 1
    },
    hasNextPage(): boolean {
      return this.hasNext ?? (this.endless || this.current < this.allPages)
    },
  },
  watch: {
    current(page: number) {
      $emit(this, 'update:model-value', page)
      $emit(this, 'change', page)
    },
    modelValue(page: number) {
      this.current = page
    },
    allPages() {
      // When 95 items shrink to 20, page 9 is gone and page 1 shows, not the new last page.
      if (this.isOutOfRange(this.current)) this.current = 1
    },
  },
  methods: {
    isOutOfRange(page: number): boolean {
      return page < 1 || (!this.endless && page > this.allPages)
    },
    /** Gives true where another page shows then. */
    async switchPageTo(request: number): Promise<boolean> {
      const { pageSize, beforeSwitchPage } = this
      // Nothing but false refuses; a callback that returns nothing lets the switch go on.
      if ((await beforeSwitchPage?.({ pageNum: request, pageSize })) === false) return false
      const last = this.endless ? Number.POSITIVE_INFINITY : this.allPages
      const page = clampValue(request, 1, last)
      // Unlike "change", also sent for the page that shows already
      $emit(this, 'change-page', page)
      // NaN would fit no page and must not get into the current one.
      if (Number.isNaN(page) || page === this.current) return false
      this.current = page
      return true
    },
    changePageSize(size: unknown): void {
      // The page size is a prop: it changes once the owner passes the new one back.
      if (typeof size !== 'number' || size === this.pageSize) return
      $emit(this, 'update:page-size', size)
      $emit(this, 'update:model-value', 1)
    },
  },
})
