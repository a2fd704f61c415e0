/*
 * Draws the row of arrows and page numbers and leads a press on one of them to the page switching
 * that is mixed in. After a switch the focus goes to the button of the new page. Keys find their
 * way by what is rendered: the buttons carry their role or page in "data-button" and their state
 * in "tabindex", and moving the focus reads both back from the elements. A change to either
 * attribute therefore also changes what the arrow keys reach.
 */
import { defineComponent, nextTick, type VNode, withDirectives } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { clickByKey } from '#kit/core/dom/click-by-key.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import {
  vIconChevronFirst,
  vIconChevronLast,
  vIconChevronLeft,
  vIconChevronLeftDouble,
  vIconChevronRight,
  vIconChevronRightDouble,
} from '#kit/core/icon/icon-registry.ts'
import { formatString } from '#kit/core/text/format-string.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import { narrowPagination } from './narrow-pagination.ts'
import { pageSwitching } from './page-switching.ts'
import { pressedOnRelease } from './press-on-release.ts'

// The names must match those that arrowButtons puts together, such as "pagination-left" with
// "-double" after it.
registerIcon('pagination-first', vIconChevronFirst)
registerIcon('pagination-last', vIconChevronLast)
registerIcon('pagination-right', vIconChevronRight)
registerIcon('pagination-right-double', vIconChevronRightDouble)
registerIcon('pagination-left', vIconChevronLeft)
registerIcon('pagination-left-double', vIconChevronLeftDouble)

/** How many pages are listed at once */
const listedPages = 5

interface ArrowButton {
  readonly role: 'first' | 'prev' | 'next' | 'last'
  readonly icon: string
  readonly label: string
  readonly enabled: boolean
  readonly page: () => number
}

/** The buttons that lead to other pages, and moving between them by key. */
export const pageButtons = defineComponent({
  mixins: [stringKey, pageSwitching, narrowPagination],
  data: () => ({
    /** The button that had the focus last, by its role or page */
    activeBtn: undefined as string | number | undefined,
  }),
  computed: {
    /** By how many pages the arrows beside the list of pages move */
    shiftUnit(): number {
      // In less mode a given pageShiftUnit is passed over, as just one page is listed there.
      return this.lessMode ? 1 : this.pageShiftUnit
    },
    // With 10 pages and page 1 current, the list starts at 1 - 2 = -1 and runs to 3. Numbers that
    // are no pages stay in it, and renderPage draws them as empty places, so the current page
    // keeps the middle and the row its number of places.
    pageList(): number[] {
      if (this.lessMode) return [this.current]
      // The end of an endless list is only what is known of it so far.
      const isBeyond = this.endless && this.current > this.allPages
      // Fewer than five pages are listed from 1 without empty places. An endless list that has
      // gone past the known pages is not short: at page 7 with none known it shows 5 to 9.
      const isShort = this.allPages < listedPages && !isBeyond
      const first = isShort ? 1 : this.current - Math.floor(listedPages / 2)
      return Array.from({ length: isShort ? this.allPages : listedPages }, (_, i) => first + i)
    },
  },
  methods: {
    // The focus moves only where the page did change; after a refusal it stays on the pressed
    // button. The new page may get its button with the next rendering, so looking for it before
    // nextTick could find nothing.
    async _handleChange(request: number): Promise<void> {
      if (!(await this.switchPageTo(request))) return
      await nextTick()
      this.buttonOf(this.current)?.focus()
    },
    /** Buttons that the arrow keys reach, in their order */
    reachableButtons(): HTMLElement[] {
      const list = this.$refs.buttons as HTMLElement | undefined
      // Disabled arrows and empty places have a tabindex of -1 and drop out here. The result
      // follows the order in the document, which moveFocus relies on for its steps.
      return [...(list?.querySelectorAll<HTMLElement>('[data-button][tabindex="0"]') ?? [])]
    },
    buttonOf(button: string | number | undefined): HTMLElement | undefined {
      // Values in a dataset are texts, so page 3 is compared as "3". Without a remembered button
      // nothing matches.
      return this.reachableButtons().find(({ dataset }) => dataset.button === String(button))
    },
    moveFocus(event: KeyboardEvent): void {
      const step = arrowStep(event, this.$el)
      // Keys that mean no step keep their usual effect, since the default is prevented only after
      // this.
      if (step === 0) return
      event.preventDefault()
      const buttons = this.reachableButtons()
      // Also undefined when the remembered button has left the list or was disabled since.
      const active = this.buttonOf(this.activeBtn)
      // If no button had the focus yet, the arrow comes in from the side that it leads away from.
      const outside = step < 0 ? buttons.length : -1
      // With 7 buttons, a step of -1 from outside gives 7 - 1 = 6, the last one, and a step of 1
      // gives -1 + 1 = 0, the first.
      const place = active ? buttons.indexOf(active) : outside
      // The focus stops at both ends and does not go round.
      buttons[clampValue(place + step, 0, buttons.length - 1)]?.focus()
    },
    renderArrow({ role, icon, label, enabled, page }: ArrowButton): VNode {
      // Shared by click and key. The target is worked out at the press, from the page that is
      // current by then, and not when the button was drawn.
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
        // Kept for moveFocus, which starts from here at the next arrow key. Focus by mouse or Tab
        // counts as well.
        onFocus: () => {
          this.activeBtn = role
        },
      }
      return withDirectives(<Icon {...button} />, [[tooltip, label]])
    },
    // The position is the index in pageList, handed over by map. An empty place is taken out of
    // the tab order and hidden from screen readers, but keeps its element and thus its room.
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
        // At once, unlike the arrows: a key that is held down leads to the same page again, and no further.
        onKeydown: clickByKey,
        onFocus: () => {
          this.activeBtn = page
        },
      }
      // The key follows the page, so an element that has the focus stays with its page when the
      // list shifts. The id follows the place in the row instead and runs from 0, whichever pages
      // are listed.
      return withDirectives(
        <span key={page} {...button}>
          {isGhost ? '' : page}
        </span>,
        [[orliId, partId(this, `pagination-${position}`)]],
      )
    },
    // The targets are not held to the existing pages here: from page 8 of 10 the next arrow asks
    // for 8 + 5 = 13, and switchPageTo brings that down to 10.
    arrowButtons(): Record<ArrowButton['role'], ArrowButton> {
      const { hasPrevPage, hasNextPage, shiftUnit } = this
      // A step of one page gets the single chevrons, a longer one the double ones.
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
      // Key presses on the buttons bubble up to the group, so one handler serves the whole row. An
      // endless list gets no last button, as its end is unknown.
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
  },
})
