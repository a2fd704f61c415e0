/*
 * Assembles a table component from mixins that share one instance, so their state and methods meet
 * on `this`. On creation it takes columns, sort state and rows and then loads. Once mounted, it
 * registers with an enclosing form and starts watching its own width. Rendering wraps cover,
 * container and pager in a spinner, and the container hands the whole instance to the header and
 * body functions. Functions that undo outside registrations gather in `stops` and run before
 * unmounting.
 */
import { defineComponent, markRaw, type Slots, type VNode, withDirectives } from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { useConfigConsumer } from '#kit/core/config/config-consumer.ts'
import { deprecate, remind } from '#kit/core/console.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { handsItselfOut, inject, type Provided, provide } from '#kit/core/provide.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { findBreakpointManager } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { Spin } from '#kit/services/spin/spin.tsx'
import { activeCell } from './actions/active-cell.ts'
import { controlColumns } from './actions/control-columns.ts'
import { rowActions } from './actions/row-actions.ts'
import { rowExpansion } from './actions/row-expansion.ts'
import { rowClasses } from './body/row-classes.ts'
import { tableBody } from './body/table-body.tsx'
import { tableElements } from './body/table-elements.ts'
import { handleShown } from './cells/cell-content.tsx'
import { tableTooltips } from './cells/table-tooltips.ts'
import { columnWidths } from './columns/column-widths.ts'
import { tableColumns } from './columns/table-columns.ts'
import { TableColumnMoveable } from './dragging/column-move.ts'
import { TableColumnResize } from './dragging/column-resize.ts'
import { TableRowDraggable } from './dragging/row-drag.ts'
import { TreeRow } from './groups/tree-row.tsx'
import { tableHeader } from './header/table-header.tsx'
import { tablePager } from './pager/table-pager.tsx'
import { rowChanges } from './rows/row-changes.ts'
import { rowIndexes } from './rows/row-indexes.ts'
import { rowPermissions } from './rows/row-permissions.ts'
import { tableCategories } from './rows/table-categories.ts'
import { tableFiltering } from './rows/table-filtering.ts'
import { tableLoading } from './rows/table-loading.ts'
import { tableRows } from './rows/table-rows.ts'
import { tableSorting } from './rows/table-sorting.ts'
import { defaultSelection } from './selection/default-selection.ts'
import { keptSelection } from './selection/kept-selection.ts'
import { selectableRows, TableRowSelection } from './selection/row-selection.ts'
import type { FormHost } from './table-host.ts'
import { type HeaderOptions, tableProps } from './table-props.ts'
import { TableVirtualScroll } from './virtual/virtual-scroll.ts'
import '#kit/core/theme.css'
import './data-table.css'

/**
 * A table of rows that can be sorted, filtered, paged, selected, grouped and dragged. Each of these
 * is a behaviour in a file of its own; this one puts them together and draws the table.
 */
export const DataTable = defineComponent({
  name: 'DataTable',
  mixins: [
    stringKey,
    iconify,
    useConfigConsumer('dataTable', 'Table'),
    provide('data-table'),
    provide('form-controller'),
    inject<'form', Provided<FormHost>>('form'),
    tableElements,
    tableColumns,
    columnWidths,
    tableRows,
    tableCategories,
    rowChanges,
    rowPermissions,
    rowIndexes,
    tableSorting,
    tableFiltering,
    tableLoading,
    tablePager,
    selectableRows,
    TableRowSelection,
    defaultSelection,
    keptSelection,
    TableVirtualScroll,
    TableColumnResize,
    TableColumnMoveable,
    TableRowDraggable,
    rowExpansion,
    rowActions,
    rowClasses,
    tableTooltips,
    controlColumns,
    activeCell,
  ],
  // For slots that draw trees; the table itself has none.
  components: { vTreeNode: TreeRow },
  props: tableProps,
  emits: eventNames(
    'update:current-data',
    'update:page-num',
    'update:page-size',
    'update:columns',
    'dataloaded',
    'switch-page',
    'refresh',
    'on-sort-click',
    'sort',
    'local-sorted',
    'selected-change',
    'rowclick',
    'rowclear',
    'on-rowclick',
    'rowdblclick',
    'cell-click',
    'contextmenu',
    'cell-contextmenu',
    'head-action',
    'action',
    'column-display',
    'column-resize',
    'reorder',
    'drop',
    'pagination-animate-show',
    'scroll',
    'reach-top',
    'reach-bottom',
    'not-reach-top',
    'not-reach-bottom',
  ),
  data: () => ({
    prefix: 'v-table',
    containerStyle: { width: '100%' },
    /** Written while drawing, which must not count as a change. */
    drawn: markRaw({ slots: {} as Slots }),
    /** By row key: whether the row's card on a narrow screen is unfolded */
    cardStates: markRaw(new Map<string, boolean>()),
    /** Called when the table goes */
    stops: markRaw([] as (() => void)[]),
  }),
  computed: {
    // Without a breakpoint manager the answer is false, even when the prop says true. With one, a
    // boolean prop decides alone, a named breakpoint is compared with the current width, and an
    // unset prop leaves the choice to the manager.
    isMobile(): boolean {
      const breakpoints = findBreakpointManager(getAppProperties(this), this)
      if (!breakpoints) return false
      const { mobileBreakpoint } = this
      if (typeof mobileBreakpoint === 'boolean') return mobileBreakpoint
      return mobileBreakpoint ? breakpoints.lessAndEqThan(mobileBreakpoint) : breakpoints.mobile
    },
    headerOptions(): HeaderOptions {
      const header: boolean | HeaderOptions = this.getTableConfigValue('header')
      // A plain boolean says whether the header is hidden: true shows none.
      return typeof header === 'object' ? header : { hidden: header }
    },
    // The old `hideHeader` prop outranks the `header` setting: with `hideHeader` on and `header: {
    // hidden: false }`, the result is still true, along with a deprecation notice.
    isHeaderHidden(): boolean {
      if (!this.hideHeader) return this.headerOptions.hidden ?? false
      deprecate('hideHeader', 'header', this)
      return true
    },
    // Options made from a plain boolean carry no border, so they end up as "visible". "hover"
    // holds only for a header without groups; otherwise it falls back to "visible" with a
    // reminder.
    headerBorder(): 'visible' | 'hover' {
      const { border = 'visible' } = this.headerOptions
      if (border !== 'hover' || !this.hasGroupHeader) return border
      remind('border hover mode is not supported in group header', this)
      return 'visible'
    },
    hasDragHandle(): boolean {
      return handleShown(this.isDraggable) !== 'never'
    },
  },
  watch: {
    // Only the way back from cards to columns needs a new fit. On the way to cards no header is
    // drawn, and nothing is rebuilt here.
    isMobile(isMobile: boolean) {
      if (!isMobile) void this.buildColsAfterRender({ forceFit: true })
    },
  },
  // Loading comes last, so that columns, sort state and current rows are in place when it starts.
  // Vue runs this before the first render: none of these steps can count on the table's elements.
  created() {
    this.takeColumns()
    this.getSortInfo()
    this.takeCurrentData()
    this.loadData()
  },
  mounted() {
    // A table may stand outside a form, and then there is nothing to register or undo.
    const stopControlling = this.form?.instance.addFormController(this)
    if (stopControlling) this.stops.push(stopControlling)
    // `$el` exists only from mounting on, so the observer can't be set up in `created`.
    this.stops.push(addResizeListener(this.$el, this.onResize, this))
  },
  beforeUnmount() {
    for (const stop of this.stops) stop()
  },
  methods: {
    ...handsItselfOut,
    // The call inside goes to the imported function of the same name, not back to this method.
    partId(role: string): string | undefined {
      return partId(this, role)
    },
    /** For plain elements; there are too many in a table for a directive each. */
    elementId(role: string): string | undefined {
      // With undefined, Vue leaves the attribute out altogether.
      return getAppProperties(this).$orliIdActive ? partId(this, role) : undefined
    },
    /** The same object until a slot changes, so that only then all rows draw themselves anew */
    innerSlots(): Slots {
      const { $slots, drawn } = this
      const names = Object.keys($slots)
      // The lengths catch a slot that has gone: from `cell` and `empty` to `cell` alone, each
      // remaining name still matches, but 1 is not 2. An added or replaced slot fails the
      // comparison by name.
      const isSame =
        names.length === Object.keys(drawn.slots).length &&
        names.every(name => drawn.slots[name] === $slots[name])
      // A copy is kept because Vue updates `$slots` in place; a kept reference would compare equal
      // to itself after a change.
      if (!isSame) drawn.slots = Object.fromEntries(names.map(name => [name, $slots[name]]))
      return drawn.slots
    },
    onResize({ contentRect }: ResizeObserverEntry): void {
      // A hidden element reports a width of 0. Fitting the columns to that would spoil their
      // widths, so the last ones stay until the table shows again.
      if (contentRect.width <= 0) return
      const containerWidth = Math.floor(contentRect.width)
      // The pager is looked at only after the columns are rebuilt, because their new widths can
      // change what scrolls.
      void this.buildColsAfterRender({ containerWidth }).then(() => this.showPagerByScroll())
    },
    onScroll(event: Event): void {
      $emit(this, 'scroll', event)
      const header = this.$refs['header-scroller']
      const view = this.scrollbar()?.getScrollEl()
      // Header and body scroll in separate elements. Copying the horizontal position keeps the
      // header cells above their columns.
      if (header instanceof HTMLElement && view) header.scrollLeft = view.scrollLeft
      // A virtual table has to draw the rows that came into view, and does so instead of updating
      // the pager.
      if (this.virtualScroll) this.renderVisibleItems()
      else this.showPagerByScroll()
    },
    // Grouping is asked first, so a grouped table passes the key on to its group node even on a
    // narrow screen.
    onKeydown(event: KeyboardEvent): void {
      if (this.groupTable) this.groupNode()?.selectCellByKeydown(event)
      // Cards have no cells to move through.
      else if (!this.isMobile) this.selectCellByKeydown(event)
    },

    // Vue reads `onTouchstartPassive` as a passive listener, so that handler can't prevent native
    // scrolling. `|| undefined` drops `aria-multiselectable` for single selection instead of
    // writing "false".
    renderContainer(): VNode {
      const { $attrs, isMobile } = this
      const container = {
        ref: 'container',
        class: [
          'v-table',
          {
            mobile: isMobile,
            'hide-header': this.isHeaderHidden,
            'show-cover-bottom-border': this.showPagingBar === 'border-cover',
          },
        ],
        style: this.containerStyle,
        role: 'grid',
        'aria-label': $attrs['aria-label'] as string | undefined,
        'aria-rowcount': this.current.length,
        'aria-colcount': this.currentColumns.length,
        'aria-multiselectable': this.innerMultipleSelected || undefined,
        onKeydown: this.onKeydown,
        onTouchstartPassive: this.onPagerTouchStart,
        onSwipe: this.onPagerSwipe,
      }
      // `withDirectives` works only while a component renders, so don't call this method from an
      // event handler or a watcher.
      return withDirectives(
        <div {...container}>
          {!isMobile && tableHeader(this)}
          {tableBody(this)}
        </div>,
        [[orliId]],
      )
    },
  },
  // The type "refresh" leaves the table uncovered: `spinning` is then false and no settings reach
  // the spinner. Otherwise the settings are spread last, so an object's own `tip` wins over
  // `loadingText`, while its `type` is replaced by "circle".
  render() {
    const { loadingType, $slots } = this
    const settings = typeof loadingType === 'object' ? loadingType : { type: loadingType }
    const coversTable = settings.type !== 'refresh'
    const spinner = {
      spinning: coversTable && this.currentLoading,
      tip: this.loadingText ?? this._i18n('common', 'loading'),
      // What the table calls "spin" is the spinner's "circle".
      ...(coversTable && { ...settings, type: 'circle' as const }),
    }
    // Handed over as a slot function, so the state it reads is read when the spinner calls it, not
    // when this render runs.
    const content = () => [
      this.hasCover && <div class="cover-wrapper">{$slots.cover?.()}</div>,
      this.renderContainer(),
      this.renderPager(),
    ]
    // The key is added only when the owner fills the slot, so that for the spinner an absent slot
    // stays absent.
    const spinInner = $slots['spin-inner']
    return (
      <Spin class="v-table-wrapper" {...spinner}>
        {{ default: content, ...(spinInner && { 'spin-inner': spinInner }) }}
      </Spin>
    )
  },
})
