/*
 * Shows what a hint offers in a portal at the search box, as a list of rows or as a calendar. The
 * rows are computed from the hint, while `selectedIndex` and `hidden` are the state kept here. The
 * search box moves the selection, reads it and hides the list by calling methods, since the keys
 * are pressed in its editor. Choices and the id of the active row go back as events. A new hint
 * shows the list again and decides whether the selection stays.
 */
import { defineComponent, type PropType, withDirectives } from 'vue'
import { DatePickerMenu } from '#kit/controls/dates/date-picker-menu.tsx'
import { toDateString } from '#kit/controls/dates/formats.ts'
import { clickoutside } from '#kit/core/directives/clickoutside.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import { Portal } from '#kit/core/popup/portal.tsx'
import { inject, type Provided } from '#kit/core/provide.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import type { QueryHint } from './hints.ts'
import { SuggestionGroupItem, SuggestionItem } from './suggestion-item.tsx'
import { type GroupingInfo, listSuggestions, type SuggestionEntry } from './suggestion-rows.ts'

/**
 * What the list needs from the box that provides itself as `semantic-search`.
 */
interface SearchBox {
  getSuggestionAnchor(): HTMLElement
}

/** What may stand at the caret, in a list or a calendar below it */
export const SearchSuggestions = defineComponent({
  name: 'SearchSuggestions',
  mixins: [hasPopupContainer, inject<'semantic-search', Provided<SearchBox>>('semantic-search')],
  props: {
    hint: { type: Object as PropType<QueryHint | undefined>, default: undefined },
    groupingInfo: { type: Object as PropType<GroupingInfo>, required: true },
    /** The element id of the list, on which those of its rows are built */
    listId: { type: String, required: true },
    /** px from the corner of the editable area */
    cursorRect: {
      type: Object as PropType<{ readonly left?: number; readonly top?: number }>,
      default: () => ({ top: 0, left: 0 }),
    },
  },
  emits: eventNames('select', 'selected-date', 'activate'),
  // An index of -1 means that no row is selected. The index can also lie past the end after a new
  // hint brings fewer rows, so readers must expect to find no row.
  data: () => ({ selectedIndex: -1, hidden: false }),
  computed: {
    suggestionItems(): readonly SuggestionEntry[] {
      return this.hint ? listSuggestions(this.hint, this.groupingInfo) : []
    },
    // A calendar has no rows and is shown without them; a list with no rows is not shown at all.
    showSuggestion(): boolean {
      if (this.hidden || !this.hint) return false
      return this.hint.type === 'date' || this.suggestionItems.length > 0
    },
    /** The element id of the row that Enter would choose */
    activeId(): string | undefined {
      // Neither -1 nor an index past the end is a key of the array, so both give undefined.
      const isShown = this.showSuggestion && this.selectedIndex in this.suggestionItems
      return isShown ? this.rowId(this.selectedIndex) : undefined
    },
  },
  watch: {
    // While there is text before the caret, the first selectable row is selected, so that Enter
    // takes it. When that text goes from 'na' to empty, the selection is dropped, and Enter
    // searches. If it was empty and still is, the index stays.
    hint(hint: QueryHint | undefined, old: QueryHint | undefined) {
      this.hidden = false
      if (hint?.prefixText) this.selectFirstSuggestion()
      else if (hint?.prefixText !== old?.prefixText) this.selectedIndex = -1
    },
    selectedIndex: { flush: 'post', handler: 'showSelected' },
    activeId(id: string | undefined) {
      $emit(this, 'activate', id)
    },
  },
  methods: {
    // Used for the element and for `activeId`, which must agree: with the list id 'q', the third
    // row is 'q-2'.
    rowId(index: number): string {
      return `${this.listId}-${index}`
    },
    showSelected(): void {
      const wrapper = this.$refs.wrapper as HTMLElement | undefined
      const row = wrapper?.querySelector('.v-search-suggestions-item-selected')
      const scrollbar = this.$refs.scrollbar as InstanceType<typeof Scrollbar> | undefined
      if (row) scrollbar?.ensureVisible(row)
    },
    // If no row is selectable, `findIndex` gives -1, which is also the sign for no selection.
    selectFirstSuggestion(): void {
      this.selectedIndex = this.suggestionItems.findIndex(({ selectable }) => selectable)
    },
    selectNextSuggestion(): void {
      this.moveSelection(1)
    },
    selectPrevSuggestion(): void {
      this.moveSelection(-1)
    },
    /** Goes on at the other end of the list, and skips the heads of groups. */
    moveSelection(step: -1 | 1): void {
      // Without a selection both directions begin at the first selectable row, also the step
      // upwards.
      if (this.selectedIndex < 0) {
        this.selectFirstSuggestion()
        return
      }
      const { length } = this.suggestionItems
      // Adding `length` keeps the index from going below zero. With five rows, a step down from 4
      // gives (4 + 1 + 5) % 5 = 0; if that is a head, the next try gives 1. A step up from 0 gives
      // 4. The loop ends before it returns to its start, so a sole selectable row stays selected.
      for (let i = 1; i < length; i += 1) {
        const index = (this.selectedIndex + step * i + length) % length
        if (!this.suggestionItems[index]?.selectable) continue
        this.selectedIndex = index
        return
      }
    },
    getSelectedSuggestion(): SuggestionEntry | undefined {
      return this.suggestionItems[this.selectedIndex]
    },
    // Lasts until the next hint arrives or the calendar reports that it is open.
    hide(): void {
      this.hidden = true
    },
    // The portal may put the list outside the search box, so the wrapper itself is asked. While
    // nothing is shown there is no wrapper, and the answer is false.
    containsEl(element: Element | null | undefined): boolean {
      const wrapper = this.$refs.wrapper as HTMLElement | undefined
      return Boolean(element && wrapper?.contains(element))
    },
    choose(index: number): void {
      const entry = this.suggestionItems[index]
      // Heads are refused here as well, since a slot gets `onSelect` for each row it draws.
      if (!entry?.selectable) return
      this.selectedIndex = index
      $emit(this, 'select', entry)
    },

    renderRow(suggestion: SuggestionEntry, index: number) {
      const { display, value, prompt, useSlot, isGroup, inGroup, selectable } = suggestion
      const selected = index === this.selectedIndex
      const onSelect = () => this.choose(index)
      // A row that asks for the slot is drawn in the usual way if the owner gave none. A slot has
      // to attach `onSelect` itself and mark the selected row.
      const slot = useSlot ? this.$slots['suggestion-items'] : undefined
      if (slot) return slot({ index, suggestion, onSelect, selected })
      // The prop takes a string, and null or undefined becomes an empty one instead of the word
      // 'null'.
      const row = { display, value: String(value ?? ''), prompt, selected }
      if (isGroup) return <SuggestionGroupItem key={index} {...row} />
      const attributes = { id: this.rowId(index), onClick: onSelect }
      return (
        <SuggestionItem
          key={index}
          {...row}
          inGroup={inGroup}
          selectable={selectable}
          {...attributes}
        />
      )
    },
    renderList() {
      const { $slots, hint } = this
      const rows = () => [
        this.suggestionItems.map(this.renderRow),
        hint?.limit && $slots['suggestion-limit-hint']?.(),
      ]
      // The negative `tabindex` lets the wrapper take the focus from a click. The editor's blur
      // then names an element inside it, which `containsEl` recognizes.
      return (
        <div ref="wrapper" class="v-search-suggestions-wrapper" tabindex={-1}>
          {hint?.searchTitle && <div class="v-search-search-criteria">{hint.searchTitle}</div>}
          <ul
            class="v-search-suggestions"
            {...{ id: this.listId, role: 'listbox', 'aria-label': hint?.searchTitle }}
          >
            <Scrollbar ref="scrollbar" class="v-search-suggestion-scrollbar">
              {{ default: rows }}
            </Scrollbar>
          </ul>
        </div>
      )
    },
    renderCalendar({ current, dateFormat }: NonNullable<QueryHint['data']['date']>) {
      const listeners = {
        // Values other than a `Date`, such as null, are ignored.
        onChange: (date: unknown) => {
          if (date instanceof Date) {
            // The last argument says what the date becomes in the query: the value of a clause.
            $emit(this, 'selected-date', toDateString(date, dateFormat), 'value')
          }
        },
        'onUpdate:isOpen': (isOpen: boolean) => {
          // Keeps `hidden` in step when the calendar opens or closes by itself.
          this.hidden = !isOpen
        },
      }
      return (
        <div ref="wrapper" class="v-search-suggestions-date-picker-wrapper" tabindex={-1}>
          <DatePickerMenu modelValue={current} {...listeners} />
        </div>
      )
    },
  },
  render() {
    if (!this.showSuggestion) return undefined
    // Just the left distance of the caret shifts the list; vertically it keeps to the box.
    const placement = {
      mountTo: this.getContainerEl(),
      anchor: this['semantic-search']?.instance.getSuggestionAnchor(),
      alignment: { pos: 'tl->bl', offset: [this.cursorRect.left ?? 0, 0] as const },
      targetClass: 'search-dropdown',
      acquireZIndex: true,
    }
    // A date hint that carries no date settings falls back to the list.
    const date = this.hint?.type === 'date' ? this.hint.data.date : undefined
    const content = () =>
      withDirectives(date ? this.renderCalendar(date) : this.renderList(), [
        [clickoutside, this.hide, undefined, { children: true }],
      ])
    return <Portal {...placement}>{{ default: content }}</Portal>
  },
})
