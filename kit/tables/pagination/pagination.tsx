import { defineComponent, nextTick, type VNode, withDirectives } from 'vue'
import { SingleSelect } from '#kit/controls/select/single-select.tsx'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { clickByKey, isPressByKey } from '#kit/core/dom/click-by-key.ts'
import { once } from '#kit/core/dom/events.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import {
  vIconChevronFirst,
  vIconChevronLast,
  vIconChevronLeft,
  vIconChevronLeftDouble,
  vIconChevronRight,
  vIconChevronRightDouble,
  vIconRefresh,
} from '#kit/core/icon/icon-registry.ts'
import { formatString } from '#kit/core/text/format.ts'
import { RichText } from '#kit/core/text/rich-text.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import { clampValue } from '#kit/core/values.ts'
import { findBreakpointManager } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { SpinIcon } from '#kit/services/spin/spin-icon.tsx'
import {
  defaultBreakpoints,
  type PaginationBreakpoints,
  paginationProps,
} from './pagination-props.ts'
import { totalText, totalTextFormats } from './total-text.ts'
import '#kit/core/theme.css'
import './pagination.css'

registerIcon('pagination-first', vIconChevronFirst)
registerIcon('pagination-last', vIconChevronLast)
registerIcon('pagination-right', vIconChevronRight)
registerIcon('pagination-right-double', vIconChevronRightDouble)
registerIcon('pagination-left', vIconChevronLeft)
registerIcon('pagination-left-double', vIconChevronLeftDouble)
registerIcon('pagination-refresh', vIconRefresh)

/** px: room for three digits and the arrow */
const pageSizeWidth = 98

/** How many pages are listed at once */
const listedPages = 5

interface ArrowButton {
  readonly role: 'first' | 'prev' | 'next' | 'last'
  readonly icon: string
  readonly label: string
  readonly enabled: boolean
  readonly page: () => number
}

/** Switches the pages of a list, and tells how long the list is. */
export const Pagination = defineComponent({
  name: 'Pagination',
  mixins: [stringKey],
  props: paginationProps,
  emits: eventNames('update:model-value', 'change', 'change-page', 'update:page-size', 'refresh'),
  data() {
    return {
      current: this.modelValue,
      /** The button that had the focus last, by its role or page */
      activeBtn: undefined as string | number | undefined,
    }
  },
  computed: {
    breakpoints(): PaginationBreakpoints {
      if (this.mobileBreakpoint === false) return {}
      return this.mobileBreakpoint === true
        ? defaultBreakpoints
        : { ...defaultBreakpoints, ...this.mobileBreakpoint }
    },
    isNarrow(): boolean {
      return this.isAtOrBelow('less')
    },
    lessMode(): boolean {
      return this.mode === 'less' || this.isNarrow
    },
    /** By how many pages the arrows beside the list of pages move */
    shiftUnit(): number {
      return this.lessMode ? 1 : this.pageShiftUnit
    },
    /** How many there are */
    allPages(): number {
      const count = this.totalTextMode === 'filter' ? this.filteredCount : this.total
      return Math.ceil(Number(count) / this.pageSize)
    },
    pageList(): number[] {
      if (this.lessMode) return [this.current]
      // The end of an endless list is only what is known of it so far.
      const isBeyond = this.endless && this.current > this.allPages
      const isShort = this.allPages < listedPages && !isBeyond
      const first = isShort ? 1 : this.current - Math.floor(listedPages / 2)
      return Array.from({ length: isShort ? this.allPages : listedPages }, (_, i) => first + i)
    },
    hasPrevPage(): boolean {
      return this.hasPrev ?? this.current > 1
    },
    hasNextPage(): boolean {
      return this.hasNext ?? (this.endless || this.current < this.allPages)
    },
    totalText(): string {
      const { totalTextMode: mode, start, end, total, filteredCount, selectedCount } = this
      const defaults = totalTextFormats(this._i18n('common', 'selected'))
      const counts = { start, end, total, filteredCount, selectedCount }
      const words = {
        item: this._i18n('uicommon', 'item'),
        items: this._i18n('uicommon', 'items'),
      }
      return totalText(this.totalTextFormat[mode] ?? defaults[mode], mode, counts, words)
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
      if (this.isOutOfRange(this.modelValue)) this.current = 1
    },
  },
  methods: {
    isAtOrBelow(part: keyof PaginationBreakpoints): boolean {
      const breakpoint = this.breakpoints[part]
      if (!breakpoint) return false
      const manager = findBreakpointManager(getAppProperties(this), this)
      return manager?.lessAndEqThan(breakpoint) ?? false
    },
    isOutOfRange(page: number): boolean {
      return page < 1 || (!this.endless && page > this.allPages)
    },
    async _handleChange(request: number): Promise<void> {
      const { pageSize, beforeSwitchPage } = this
      if ((await beforeSwitchPage?.({ pageNum: request, pageSize })) === false) return
      const last = this.endless ? Number.POSITIVE_INFINITY : this.allPages
      const page = clampValue(request, 1, last)
      // Unlike "change", also sent for the page that shows already
      $emit(this, 'change-page', page)
      if (Number.isNaN(page) || page === this.current) return
      this.current = page
      await nextTick()
      this.buttonOf(page)?.focus()
    },
    changePageSize(size: unknown): void {
      if (typeof size !== 'number' || size === this.pageSize) return
      $emit(this, 'update:page-size', size)
      $emit(this, 'update:model-value', 1)
    },

    /** Buttons that the arrow keys reach, in their order */
    reachableButtons(): HTMLElement[] {
      const list = this.$refs.buttons as HTMLElement | undefined
      return [...(list?.querySelectorAll<HTMLElement>('[data-button][tabindex="0"]') ?? [])]
    },
    buttonOf(button: string | number | undefined): HTMLElement | undefined {
      return this.reachableButtons().find(({ dataset }) => dataset.button === String(button))
    },
    moveFocus(event: KeyboardEvent): void {
      const step = arrowStep(event, this.$el)
      if (step === 0) return
      event.preventDefault()
      const buttons = this.reachableButtons()
      const active = this.buttonOf(this.activeBtn)
      // If no button had the focus yet, the arrow comes in from the side that it leads away from.
      const outside = step < 0 ? buttons.length : -1
      const place = active ? buttons.indexOf(active) : outside
      buttons[clampValue(place + step, 0, buttons.length - 1)]?.focus()
    },

    renderArrow({ role, icon, label, enabled, page }: ArrowButton): VNode {
      const press = () => {
        if (enabled) void this._handleChange(page())
      }
      const button = {
        name: icon,
        svgIconSet: 'set13',
        disabled: !enabled,
        role: 'button',
        tabindex: enabled ? 0 : -1,
        ariaLabel: label,
        'aria-disabled': !enabled || undefined,
        'data-button': role,
        class: [
          'v-pagination-button',
          `v-pagination-${role}`,
          { single: this.shiftUnit === 1 && (role === 'prev' || role === 'next') },
        ],
        orliId: partId(this, `pagination-${role}`),
        onClick: press,
        ...pressedOnRelease(press),
        onFocus: () => {
          this.activeBtn = role
        },
      }
      return withDirectives(<Icon {...button} />, [[tooltip, label]])
    },
    renderPage(page: number, position: number): VNode {
      const isGhost = this.isOutOfRange(page)
      const isCurrent = page === this.current
      const press = () => void this._handleChange(page)
      const button = {
        role: 'button',
        tabindex: isGhost ? -1 : 0,
        'aria-pressed': isCurrent,
        'aria-label': formatString(this._i18n('uicommon', 'goto_page'), page),
        'aria-hidden': isGhost || undefined,
        'data-button': page,
        class: [
          'v-pagination-item',
          `v-pagination-item-${page}`,
          { 'v-pagination-item-active': isCurrent, 'v-pagination-item-ghost': isGhost },
        ],
        onClick: press,
        onKeydown: clickByKey,
        onFocus: () => {
          this.activeBtn = page
        },
      }
      return withDirectives(
        <span key={page} {...button}>
          {isGhost ? '' : page}
        </span>,
        [[orliId, partId(this, `pagination-${position}`)]],
      )
    },
    arrowButtons(): Record<ArrowButton['role'], ArrowButton> {
      const { hasPrevPage, hasNextPage, shiftUnit } = this
      const double = shiftUnit === 1 ? '' : '-double'
      const shiftLabel = (key: string) => formatString(this._i18n('uicommon', key), shiftUnit)
      return {
        first: {
          role: 'first',
          icon: 'pagination-first',
          label: this._i18n('extlang', 'firstpage'),
          enabled: hasPrevPage,
          page: () => 1,
        },
        prev: {
          role: 'prev',
          icon: `pagination-left${double}`,
          label: shiftLabel('pre_x_pages'),
          enabled: hasPrevPage,
          page: () => this.current - shiftUnit,
        },
        next: {
          role: 'next',
          icon: `pagination-right${double}`,
          label: shiftLabel('next_x_pages'),
          enabled: hasNextPage,
          page: () => this.current + shiftUnit,
        },
        last: {
          role: 'last',
          icon: 'pagination-last',
          label: this._i18n('extlang', 'lastpage'),
          enabled: hasNextPage,
          page: () => this.allPages,
        },
      }
    },
    renderPaging(): VNode {
      const { first, prev, next, last } = this.arrowButtons()
      const buttons = {
        role: 'group',
        class: 'left-paging',
        onKeydown: this.moveFocus,
      }
      return (
        <div class="v-pagination-left">
          <div ref="buttons" {...buttons}>
            {this.hasFirstBtn && this.renderArrow(first)}
            {this.renderArrow(prev)}
            {this.pageList.map(this.renderPage)}
            {this.renderArrow(next)}
            {this.hasLastBtn && !this.endless && this.renderArrow(last)}
          </div>
        </div>
      )
    },
    renderPerPage(): VNode | undefined {
      if (typeof this.itemsPerPage === 'boolean') return undefined
      const options = this.itemsPerPage.map(choice =>
        typeof choice === 'number' ? { label: String(choice), value: choice } : choice,
      )
      return (
        <div class="items-per-page-wrapper">
          <span class="items-per-page-text">{this._i18n('common', 'items_perpage')}</span>
          <SingleSelect
            modelValue={this.pageSize}
            options={options}
            width={pageSizeWidth}
            activeFormItem={false}
            aria-label={this._i18n('common', 'items_perpage')}
            orliId={partId(this, 'per-page-select')}
            {...{ 'onUpdate:modelValue': this.changePageSize }}
          />
        </div>
      )
    },
    renderRefresh(): VNode | undefined {
      if (this.loading) return <SpinIcon />
      if (this.hideRefreshBtn) return undefined
      const label = this._i18n('common', 'refresh')
      const refresh = () => $emit(this, 'refresh')
      const button = {
        name: 'pagination-refresh',
        class: 'v-pagination-button v-pagination-refresh',
        svgIconSet: 'set13',
        role: 'button',
        tabindex: 0,
        ariaLabel: label,
        orliId: partId(this, 'pagination-refresh'),
        onClick: refresh,
        ...pressedOnRelease(refresh),
      }
      return withDirectives(<Icon {...button} />, [[tooltip, label]])
    },
    renderRight(): VNode {
      const { $slots } = this
      const showsTotal = this.showTotal && !this.endless && !this.isAtOrBelow('hide-total-items')
      return (
        <div class="v-pagination-right">
          {!this.isAtOrBelow('hide-per-page') && [this.renderPerPage(), $slots.right?.()]}
          {showsTotal &&
            ($slots.total?.() ?? (
              <div class="v-pagination-total">
                <RichText text={this.totalText} />
              </div>
            ))}
          {this.renderRefresh()}
        </div>
      )
    },
  },
  render() {
    const root = { class: ['v-pagination', { less: this.lessMode, 'rwd--less': this.isNarrow }] }
    return withDirectives(
      <div {...root}>
        {this.switchPage && this.renderPaging()}
        {this.$slots['right-wrapper']?.() ?? this.renderRight()}
      </div>,
      [[orliId]],
    )
  },
})

/**
 * Acts when the key is released: while it is held, keydown comes again and again. A key that was pressed
 * elsewhere doesn't count, such as one that has closed a dialog and so brought the focus back here.
 */
function pressedOnRelease(press: () => void) {
  return {
    onKeydown: (event: KeyboardEvent) => {
      if (!isPressByKey(event)) return
      // Or the page would scroll.
      event.preventDefault()
      if (event.repeat) return
      once(document, 'keyup', release => {
        if (release.target === event.target) press()
      })
    },
  }
}
