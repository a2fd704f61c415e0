import type { PropType } from 'vue'
import type { Breakpoint } from '#kit/services/breakpoint/breakpoints.ts'

export type TotalTextMode = 'total' | 'range' | 'filter' | 'select'

/** The widest breakpoints at which each part gives way; false for never. */
export interface PaginationBreakpoints {
  readonly 'hide-per-page'?: Breakpoint | false
  readonly 'hide-total-items'?: Breakpoint | false
  /** Only the current page is listed, and arrows move by one page. */
  readonly less?: Breakpoint | false
}

export const defaultBreakpoints: Required<PaginationBreakpoints> = {
  'hide-per-page': 'sm',
  'hide-total-items': 'xxs',
  less: 'sm',
}

/** A page size, or an option of the select that offers it. */
export type PageSizeChoice = number | { readonly label: string; readonly value: number }

/** Counts may come as texts. */
const count = { type: [Number, String] as PropType<number | string>, default: 0 }

export const paginationProps = {
  /** The current page, from 1 */
  modelValue: { type: Number, default: 1 },
  total: count,
  /** The range that the text "range" tells */
  start: count,
  end: count,
  selectedCount: count,
  filteredCount: count,
  /** Shows the buttons that switch pages. */
  switchPage: { type: Boolean, default: true },
  /** How many pages the previous and the next button move */
  pageShiftUnit: { type: Number, default: 5 },
  pageSize: { type: Number, default: 10 },
  showTotal: { type: Boolean, default: true },
  hideRefreshBtn: Boolean,
  loading: Boolean,
  /** The page sizes to choose from; false for no choice */
  itemsPerPage: {
    type: [Boolean, Array] as PropType<boolean | readonly PageSizeChoice[]>,
    default: false,
  },
  mode: { type: String as PropType<'normal' | 'less'>, default: 'normal' },
  hasFirstBtn: { type: Boolean, default: true },
  hasLastBtn: { type: Boolean, default: true },
  /** Whether there are such pages, where the owner knows better than the numbers */
  hasNext: { type: Boolean, default: undefined },
  hasPrev: { type: Boolean, default: undefined },
  /** Nobody knows how many pages there are. */
  endless: Boolean,
  mobileBreakpoint: {
    type: [Object, Boolean] as PropType<PaginationBreakpoints | boolean>,
    default: true,
  },
  totalTextMode: { type: String as PropType<TotalTextMode>, default: 'total' },
  /** Replaces the texts by mode; markup is allowed. */
  totalTextFormat: {
    type: Object as PropType<Partial<Record<TotalTextMode, string>>>,
    default: () => ({}),
  },
  /** Asked before a page is switched; false, also later, refuses. */
  beforeSwitchPage: Function as PropType<
    (request: { readonly pageNum: number; readonly pageSize: number }) => unknown
  >,
}
