/*
 * Defines the base component that concrete selects build on, plus two small helpers for raw option
 * copies and CSS lengths. Options, or the results of a search, are flattened into one list; a
 * watcher then filters that list into the rows to show, so replacing the source is enough to
 * refresh the rows. Typed text takes the same path: changing the display text reruns the filter as
 * a keyword query. The dropdown and the advanced panel share the screen by turns, since opening
 * either asks the other to close. Searches are debounced and then queued, so results are taken in
 * the order the searches began.
 */
import { debounce } from 'es-toolkit'
import { defineComponent, markRaw, nextTick } from 'vue'
import { isList } from '#common/is-list.ts'
import type { AlignmentRecord } from '#kit/core/align/use-align.ts'
import { triggerActionKey } from '#kit/core/button/trigger-action.ts'
import { consoleError, remind } from '#kit/core/console.ts'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { doHandler as tellClickoutside } from '#kit/core/directives/clickoutside.ts'
import { orliIdMixin } from '#kit/core/directives/orli-id.ts'
import { closeByEscape } from '#kit/core/dom/close-by-escape.ts'
import { on } from '#kit/core/dom/events.ts'
import { isTab } from '#kit/core/dom/keys.ts'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import type { ComponentInstance } from '#kit/core/events/component-instance.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import {
  vIconAdvancedFilter,
  vIconAdvancedSearch,
  vIconFilter,
  vIconSearch,
} from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { withOlderAlignment } from '#kit/core/popup/older-alignment.ts'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { inject, type Provided, provide } from '#kit/core/provide.ts'
import { getSlots, hasSlot } from '#kit/core/slots.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { isNumberLike } from '#kit/core/values.ts'
import { baseSelectProps, type Options, type PrefixIcon } from './base-select-props.ts'
import { type DisplayTextFormat, defaultDisplayTextFormat } from './display-text.ts'
import { filterOptions, flattenGroups, withoutStrayDividers } from './option-list.ts'
import { listIdOf, type SelectDropdown } from './select-dropdown.tsx'
import type { SelectInput } from './select-input.tsx'
import {
  fieldText,
  type GroupHeaders,
  isChoice,
  isChosenByText,
  isGroupHeader,
  isOption,
  isReachable,
  type OptionEntry,
  type QueryKind,
  type SelectOption,
} from './select-option.ts'

// These names must match what searchIconBinding puts together from "select-", an optional
// "advanced-" and the prefix icon.
registerIcon('select-search', vIconSearch)
registerIcon('select-filter', vIconFilter)
registerIcon('select-advanced-search', vIconAdvancedSearch)
registerIcon('select-advanced-filter', vIconAdvancedFilter)

/** ms after the last typing until a search begins */
const searchWait = 250

/** What a field reads from the form item around it */
interface FormItemState {
  readonly isInvalid?: boolean
  readonly label?: string
}

/**
 * What all selects share: the options and which of them show, the typed text, searching, and the list
 * as it opens and closes. It draws nothing; the single and the multiple select do.
 */
export const BaseSelect = defineComponent({
  name: 'BaseSelect',
  mixins: [
    stringKey,
    formComponentMixin,
    hasPopupContainer,
    iconify,
    orliIdMixin,
    inject<'form-item', Provided<FormItemState>>('form-item'),
    provide(triggerActionKey, [{ expose: 'closeDropdown', internal: 'closeAdvancedPanel' }]),
  ],
  props: baseSelectProps,
  emits: eventNames(
    'update:model-value',
    'select',
    'internal-select',
    'display-changed',
    'is-active',
    'focus',
    'clear',
    'dropdown-shown',
    'dropdown-hidden',
    'close-dropdown',
    'click-icon',
    'click-advanced-icon',
  ),
  // Both option lists are held raw, so Vue doesn't see changes made inside them. To update the
  // rows, assign a new list, as setSearchOptions and doQuery do.
  data() {
    return {
      id: `orli-${uuid()}`,
      /** What is typed, or what the field shows */
      display: '',
      show: false,
      showAdvanced: false,
      isFocused: false,
      isSearching: false,
      currentQueryAction: 'all' as QueryKind,
      visibleOptions: asTheyAre<readonly OptionEntry[]>([]),
      /** What the last search has found */
      searchOptions: asTheyAre<Options>([]),
      activeDescendant: undefined as string | undefined,
      dropdownStyle: {} as { width?: string },
      /** For members whose group doesn't say it */
      defaultChildOptionIndent: true,
      scheduleSearch: undefined as ((text: string) => void) | undefined,
      cancelSearch: undefined as (() => void) | undefined,
      /** Settled when no search is under way: each waits for the one before it. */
      searches: Promise.resolve(),
      stopWatchingSize: undefined as (() => void) | undefined,
    }
  },
  computed: {
    // With a search function the options prop is not read here; its watcher copies it into
    // searchOptions, where later results replace it.
    currentOptions(): readonly OptionEntry[] {
      const { displayField, valueField, groupOptions } = this
      return flattenGroups(this.search ? this.searchOptions : (this.options ?? []), {
        displayField,
        valueField,
        groupOptions,
        indent: this.defaultChildOptionIndent,
      })
    },
    /** What a typed text is looked for in, in the order of the options. */
    matchTexts(): readonly string[] {
      // Entries that are not options get an empty text instead of being left out, so that an index
      // means the same entry here and in currentOptions. getVisibleOptions relies on that.
      return this.currentOptions.map(entry =>
        isOption(entry) ? this.matchText(fieldText(entry, this.displayField)) : '',
      )
    },
    /** The first option of each value */
    optionsByValue(): ReadonlyMap<unknown, SelectOption> {
      // A Map keeps the last entry set for a key, so the order is reversed to let the first option
      // win. With A and B both of value 1, B is set first and A then replaces it. The filter has
      // already made a new array, so reversing in place leaves currentOptions as it was.
      const options = this.currentOptions.filter(isChoice)
      return new Map(options.reverse().map(option => [option[this.valueField], option]))
    },
    groupHeaders(): GroupHeaders {
      const headers = this.currentOptions.filter(
        (entry): entry is SelectOption => isOption(entry) && isGroupHeader(entry),
      )
      // Keys are strings, so a header of value 1 is found under "1". If two headers share a value,
      // the later one stays.
      return Object.fromEntries(headers.map(header => [String(header[this.valueField]), header]))
    },
    allowEdit(): boolean {
      // An explicit false in editable wins even where there is a search or filter; only null or
      // undefined falls back to them.
      return this.editable ?? Boolean(this.search || this.filter)
    },
    isTriggerHidden(): boolean {
      return this.hideTrigger ?? Boolean(this.search || this.filter)
    },
    allowClear(): boolean {
      return this.clearable && this.display !== ''
    },
    isLoading(): boolean {
      // A loading prop of true or false overrides the select's own search state; isSearching
      // counts only while the prop is unset.
      return this.loading ?? this.isSearching
    },
    isActive(): boolean {
      // Either condition is enough, so moving the focus out of the field while the list is open
      // doesn't report the select as inactive.
      return this.show || this.isFocused
    },
    isListShown(): boolean {
      // The select can count as open while showDropdown keeps the list from showing; the ARIA
      // state and the pressed look follow this value, not show.
      return this.show && this.showDropdown
    },
    selectedOption(): SelectOption | undefined {
      // Undefined when the model value is not among the current options, which can happen once a
      // search has replaced them.
      return this.getOptionByValue(this.modelValue)
    },
    autoOpenDropdownCharCount(): number {
      // Without a search the threshold is -1, which is below the length of even an empty text.
      return this.search ? Number(this.minSearchChar) : -1
    },
    innerEnterKeyHint(): string {
      return this.enterKey ?? (this.search ? 'search' : 'enter')
    },
    innerDisplayTextFormat(): DisplayTextFormat {
      // The translated comma takes the place of the default delimiter before the owner's format is
      // merged in.
      const delimiter = this._i18n('common', 'comma')
      return deepMerge<DisplayTextFormat>(
        { ...defaultDisplayTextFormat, delimiter },
        this.displayTextFormat,
      )
    },
    advancedType(): 'panel' | 'menu' {
      // Both `advanced: true` and an object without a type mean a panel.
      return (typeof this.advanced === 'object' && this.advanced.type) || 'panel'
    },
    advancedIcon(): 'left' | 'right' | 'none' {
      if (!this.advanced) return 'none'
      return (typeof this.advanced === 'object' && this.advanced.icon) || 'left'
    },
    sizeStyle(): Record<string, string> {
      return { '--width': toLength(this.width), '--height': toLength(this.height) }
    },
    innerMaxHeight(): number | string {
      return isNumberLike(this.maxHeight) ? Number(this.maxHeight) : this.maxHeight
    },
    // The ids of the list and its active row are given only while the list is shown, so that they
    // don't point at elements which aren't there.
    inputAttrs(): Readonly<Record<string, unknown>> {
      const formItem = this['form-item']?.instance
      const isTextField = this.displayMode !== 'text' && this.displayMode !== 'html'
      return {
        id: this.id,
        disabled: this.disabled,
        readonly: !this.allowEdit,
        autocomplete: 'off',
        role: 'combobox',
        'aria-autocomplete': 'list',
        'aria-haspopup': 'listbox',
        'aria-controls': this.isListShown ? listIdOf(this.id) : undefined,
        'aria-activedescendant': this.isListShown ? this.activeDescendant : undefined,
        'aria-expanded': this.isListShown,
        'aria-disabled': this.disabled || undefined,
        'aria-invalid': formItem?.isInvalid || undefined,
        // The label's own element can only name a text field.
        'aria-label': this.$attrs['aria-label'] ?? (isTextField ? undefined : formItem?.label),
      }
    },
    wrapCls(): ClassValue {
      return [
        'v-select2-wrapper',
        {
          'has-prefix': this.hasPrefix,
          disabled: this.disabled,
          focused: this.isFocused,
          pressed: this.isListShown || this.showAdvanced,
          readonly: !this.allowEdit,
          'allow-clear': this.allowClear,
          'hide-trigger': this.isTriggerHidden,
          'right-advanced-icon': this.advancedIcon === 'right',
        },
      ]
    },
    dropdownCls(): readonly ClassValue[] {
      return ['v-select2-dropdown', this.customDropdownCls]
    },
    clearIconCls(): readonly ClassValue[] {
      return [
        'v-select2-clear-icon',
        {
          'hide-trigger': this.isTriggerHidden,
          'has-right-advanced-icon': this.advancedIcon === 'right',
        },
      ]
    },
    prefixIcon(): PrefixIcon {
      // The owner's icon comes first, then search before filter, so a select with both shows the
      // search icon.
      return this.customIcon ?? (this.search ? 'search' : this.filter ? 'filter' : 'none')
    },
    hasPrefix(): boolean {
      return this.prefixIcon !== 'none' || hasSlot(this, 'icon')
    },
    searchIconCls(): readonly ClassValue[] {
      return [
        {
          normal: this.prefixIcon === 'search',
          advanced: this.advancedIcon === 'left',
          'show-advanced-panel': this.showAdvanced,
          active: this.searchIconActive,
        },
      ]
    },
    /** Properties of the icon; none where the slot draws it. */
    searchIconBinding(): Readonly<Record<string, unknown>> | undefined {
      const { prefixIcon } = this
      if (prefixIcon === 'none' || prefixIcon === 'custom') return undefined
      // Only a left advanced icon changes the name: a search select gets "select-advanced-search"
      // with it on the left, but "select-search" with it on the right.
      const kind = this.advancedIcon === 'left' ? 'advanced-' : ''
      return { name: `select-${kind}${prefixIcon}`, svgIconSet: 'set01' }
    },
    listAlignment(): AlignmentRecord {
      return withOlderAlignment(this.innerAlignment, this, this)
    },
  },
  watch: {
    options: {
      immediate: true,
      handler(options: Options | null) {
        // Running immediately gives a search select its initial options before anything is typed.
        // A later change of the prop replaces what a search has found.
        if (this.search) this.setSearchOptions(options ?? [])
      },
    },
    currentOptions() {
      // The last kind of query is repeated, so a list narrowed by typing stays narrowed when its
      // options change.
      this.doQuery(this.currentQueryAction)
    },
    display(text: string) {
      // This runs for any change of the text, whether typed or set through setDisplay or clear,
      // and makes later refreshes keyword queries too.
      this.currentQueryAction = 'keyword'
      this.doQuery('keyword')
      $emit(this, 'display-changed', text)
    },
    isActive(isActive: boolean) {
      $emit(this, 'is-active', isActive)
    },
    // Sets show directly because closeDropdown can be refused by shouldMenuClose. "close-dropdown"
    // is therefore not emitted, while the show watcher still reports "dropdown-hidden".
    disabled() {
      // The owner's wish, which nothing that is open may refuse
      this.show = false
      this.closeAdvancedPanel()
    },
    show: {
      immediate: true,
      // Since it is immediate, a select that starts closed emits "dropdown-hidden" on creation.
      // The wait for the next tick lets a list that has just been opened render, so that its ref
      // can be found.
      async handler(isShown: boolean) {
        $emit(this, isShown ? 'dropdown-shown' : 'dropdown-hidden')
        void this.repositionMenu()
        await nextTick()
        const list = this.list()
        if (list) $emit(list, 'shown')
      },
    },
  },
  created() {
    // The debounce is made for each instance; a shared one would let typing in one select drop the
    // waiting search of another.
    const search = debounce((text: string) => {
      // A search starts only after the one before it has settled. If "a" is slow and "ab" follows,
      // "ab" waits, so the older result can't overwrite the newer. The chain goes on because
      // runSearch catches a failing search.
      this.searches = this.searches.then(() => this.runSearch(text))
    }, searchWait)
    this.scheduleSearch = search
    this.cancelSearch = search.cancel
  },
  mounted() {
    // The root element exists only from here on, so its width can't be measured earlier. The
    // listener then keeps the list as wide as the field when that is resized.
    this.updateListWidth()
    this.stopWatchingSize = addResizeListener(this.$el, this.updateListWidth)
  },
  beforeUnmount() {
    // Drops a text still waiting out the 250 ms, so that no search starts for a select that is
    // gone.
    this.cancelSearch?.()
    this.stopWatchingSize?.()
  },
  methods: {
    field(): InstanceType<typeof SelectInput> | undefined {
      return this.$refs.input as InstanceType<typeof SelectInput> | undefined
    },
    list(): InstanceType<typeof SelectDropdown> | undefined {
      return this.$refs.dropdown as InstanceType<typeof SelectDropdown> | undefined
    },
    /** Content of the slots gets hold of the select by these. */
    register(_item: unknown, callback?: (select: ComponentInstance) => void): void {
      callback?.(this)
    },
    unregister(_item: unknown, callback?: (select: ComponentInstance) => void): void {
      callback?.(this)
    },

    getOptionByValue(value: unknown): SelectOption | undefined {
      // Map lookup doesn't convert types: the number 1 doesn't find an option whose value is "1".
      return this.optionsByValue.get(value)
    },
    /** Lines stay. */
    getValidOptions(): readonly OptionEntry[] {
      // Drops hidden options and group headers, and keeps entries that aren't options, so callers
      // must still check what kind of entry they get.
      return this.currentOptions.filter(
        entry => !isOption(entry) || !(entry.hide || isGroupHeader(entry)),
      )
    },
    /** The option of this text, as the select at hand compares them. */
    findOptions(text: string): SelectOption | undefined {
      return this.findByText(text)
    },
    // Compares the exact text, whatever caseSensitive says, and returns the first match. Options
    // that getValidOptions drops can't be found this way.
    findByText(text: string): SelectOption | undefined {
      return this.getValidOptions().find(
        (entry): entry is SelectOption =>
          isChosenByText(entry) && fieldText(entry, this.displayField) === text,
      )
    },
    isEmptyStateValue(value: unknown): boolean {
      // With a list of null values, being any one of them is enough: for [null, ""] both null and
      // "" count as empty.
      return isList(this.nullValue) ? this.nullValue.includes(value) : this.nullValue === value
    },
    filterLegalDividerOption(options: readonly OptionEntry[]): OptionEntry[] {
      return withoutStrayDividers(options)
    },
    transformGroupOptions(options: Options): OptionEntry[] {
      const { displayField, valueField, groupOptions, defaultChildOptionIndent: indent } = this
      return flattenGroups(options, { displayField, valueField, groupOptions, indent })
    },
    // The option texts and the typed text must both go through here, or a search that ignores case
    // would compare unlike forms.
    matchText(text: string): string {
      return this.caseSensitive ? text : text.toUpperCase()
    },

    // The filter prop replaces all other rules. Otherwise an option's own filter decides for it,
    // and the rest are narrowed by text only for a keyword query in an editable field. Typing "an"
    // keeps "Banana", because "BANANA" contains "AN", and drops "Cherry"; a query of kind "all"
    // keeps both. With a search function nothing is narrowed here, as the results already answer
    // the text.
    getVisibleOptions(kind: QueryKind = 'all'): readonly OptionEntry[] {
      const { display, currentOptions, valueField } = this
      if (this.filter) return this.filter(display, currentOptions, kind)
      const isNarrowed = kind === 'keyword' && this.allowEdit && !this.search && display !== ''
      const wanted = this.matchText(display)
      return filterOptions(currentOptions, valueField, (option, shownBefore, index) => {
        if (option.filter) return option.filter(display, option, shownBefore, { query: kind })
        // Headers pass whatever is typed, since their own text needn't match for a member below
        // them to do so. The index has to be the position in currentOptions to pick the right
        // text.
        return !isNarrowed || isGroupHeader(option) || this.matchTexts[index]!.includes(wanted)
      })
    },
    doQuery(kind: QueryKind = 'all'): void {
      this.visibleOptions = asTheyAre(this.getVisibleOptions(kind))
      // The number of rows may have changed, and with it the size of the popup.
      void this.repositionMenu()
    },
    /** By default a row shows its whole text where it is cut off. */
    getOptionTooltip(option: OptionEntry): TooltipValue {
      if (!isOption(option)) return false
      const text = fieldText(option, this.displayField)
      const wanted = this.mapOptionToTooltip ? this.mapOptionToTooltip(option) : text
      if (wanted === false) return false
      // A string replaces the content only. An object is laid over the defaults key by key, so {
      // delay: 0 } changes the delay and still shows the option's text.
      return {
        delay: 300,
        bgOpacity: 1,
        offset: [25, 25],
        attachToElement: true,
        overflowOnly: true,
        content: text,
        ...(typeof wanted === 'string' ? { content: wanted } : wanted),
      }
    },

    doSearch(text: string): void {
      // Too short a text leaves the options and any waiting search as they are. With a minimum of
      // 2, "a" ends here and "ab" goes on.
      if (!this.search || text.length < Number(this.minSearchChar)) return
      // Set before the debounce, so the loading state shows during the wait too.
      this.isSearching = true
      this.scheduleSearch?.(text)
    },
    async runSearch(text: string): Promise<void> {
      // Set again because a search queued behind another finds the flag cleared by the end of the
      // first.
      this.isSearching = true
      try {
        const found = await this.search?.(text)
        // A search that returns nothing leaves the former options in place, as does one that
        // fails.
        if (found) this.takeSearchResult(found)
      } catch (error) {
        consoleError('The search for options has failed.', this, error)
      }
      this.isSearching = false
    },
    takeSearchResult(found: Options): void {
      this.setSearchOptions(found)
    },
    setSearchOptions(options: Options): void {
      // The new list makes currentOptions recompute, and its watcher then refreshes the visible
      // rows; no query needs to be started here.
      this.searchOptions = asTheyAre(options)
    },
    setLoading(isSearching: boolean): void {
      remind('setLoading is deprecated now, use `loading` prop instead', this)
      this.isSearching = isSearching
    },

    openDropdown(kind?: QueryKind): boolean {
      return this.openList(kind)
    },
    /** True when it was closed. */
    openList(kind?: QueryKind): boolean {
      // On an open list the call changes nothing, and the given kind is ignored.
      if (this.show) return false
      if (kind) this.currentQueryAction = kind
      // The rows are worked out before the list shows, so it doesn't open with those of an earlier
      // query.
      this.doQuery(this.currentQueryAction)
      this.closeAdvancedPanel()
      this.show = true
      return true
    },
    closeDropdown(): void {
      // Only an exact false from shouldMenuClose keeps the list open; undefined lets it close. The
      // event is emitted only when the list really closes.
      if (!this.show || this.shouldMenuClose() === false) return
      this.show = false
      $emit(this, 'close-dropdown')
    },
    toggleDropdown(kind?: QueryKind): void {
      if (this.disabled) return
      // The input element is focused before the list changes, so typing can go on after a click on
      // the trigger.
      if (this.allowEdit) this.field()?.getInputEl()?.focus()
      if (this.show) this.closeDropdown()
      else this.openDropdown(kind)
    },
    onClick(): void {
      // Without a visible trigger a click only leads to the text and never toggles the list.
      if (this.isTriggerHidden) {
        // The edge and the icon lead to the text; what else takes the focus in here keeps it.
        if (!this.$el.contains(document.activeElement)) this.focusInput()
        return
      }
      this.focusInput()
      this.toggleDropdown(this.triggerQueryAction)
    },
    /** What belongs to the select without being a component below it */
    elementsInside(): Element[] {
      const { popupContent } = this.$refs
      return popupContent instanceof Element ? [popupContent] : []
    },
    clickOutside(): void {
      this.closeDropdown()
      if (this.advanced) this.closeAdvancedPanel()
    },
    async repositionMenu(): Promise<void> {
      // Waits for the changed rows to be rendered, so that the popup is aligned by its new size.
      // The list may have closed in the meantime, hence the check afterwards.
      await nextTick()
      const popup = this.$refs.portal as { doAlign?(): void } | undefined
      if (this.show && this.list()) popup?.doAlign?.()
    },
    updateListWidth(): void {
      // A given dropdownWidth wins over the measured one; without it a field 240 pixels wide gives
      // "240px".
      this.dropdownStyle = { width: toLength(this.dropdownWidth ?? this.$el.offsetWidth) }
    },

    onArrow(direction: 'up' | 'down'): void {
      if (this.advanced) return
      // The list is looked up before opening. If it isn't rendered yet there is nothing to move
      // in, so that key press only opens it.
      const list = this.list()
      this.openDropdown()
      list?.moveActiveIndex(direction)
    },
    onEnter(): void {
      const list = this.list()
      // The list's index is taken as a position in visibleOptions, so both must have the same rows
      // in the same order.
      if (list) this.select(list.getActiveIndex())
    },
    onKeydown(event: KeyboardEvent): void {
      this.moveByTab(event)
    },
    /** Tab stays in the field while the open list has a row to go to. */
    moveByTab(event: KeyboardEvent): void {
      // An Enter that has just closed the list finds it still there.
      if (!this.list()) this.handleEnterKeyHint(event)
      else if (isTab(event)) {
        // With no row to go to, the list closes and the key keeps its default effect, so the focus
        // moves on to the next element.
        if (this.isLoading || !this.visibleOptions.some(isReachable)) {
          this.closeDropdown()
          return
        }
        event.preventDefault()
        this.onArrow('down')
      }
    },
    select(index: number): void {
      this.reportChoice(index)
    },
    /** Reports the choice of a visible option, and closes the list if that ends it. */
    reportChoice(index: number): void {
      const option = this.visibleOptions[index]
      // Covers an index without a row, such as -1 or one left over from a longer list: nothing is
      // reported and the list stays open.
      if (option === undefined) return
      $emit(this, 'internal-select', index)
      $emit(this, 'select', option)
      if (!this.canCloseOnSelect(option)) return
      this.closeDropdown()
      // The focus returns a tick later, once the closing has been rendered.
      void nextTick(this.focusInput)
    },
    canCloseOnSelect(option: OptionEntry): boolean {
      // The option's own setting comes first: closeOnSelect false on one option keeps the list
      // open for it, even if the select normally closes.
      return (isOption(option) ? option.closeOnSelect : undefined) ?? this.closeOnSelect
    },
    clear(): void {
      this.display = ''
      $emit(this, 'clear')
      // The model gets the value of the option whose text is empty, if there is one, and undefined
      // otherwise.
      $emit(this, 'update:model-value', this.findOptions('')?.[this.valueField])
    },

    openAdvancedPanel(): void {
      this.showAdvanced = true
      // The list may refuse to close through shouldMenuClose; the panel opens all the same.
      this.closeDropdown()
    },
    closeAdvancedPanel(): void {
      this.showAdvanced = false
    },
    toggleAdvancedPanel(): void {
      if (this.disabled) return
      if (this.showAdvanced) this.closeAdvancedPanel()
      else this.openAdvancedPanel()
    },
    /** In the field as in the panel */
    handlePanelKeydown(event: KeyboardEvent): void {
      // The focus goes back to the field only when closeByEscape reports true, so other keys leave
      // it where it is.
      if (this.showAdvanced && closeByEscape(event, this.closeAdvancedPanel)) this.focusInput()
    },
    onClickIcon(): void {
      $emit(this, 'click-icon')
      if (this.advanced) this.toggleAdvancedPanel()
    },
    onClickAdvancedIcon(): void {
      $emit(this, 'click-advanced-icon')
      this.toggleAdvancedPanel()
    },

    onHoverIndexChanged(): void {
      // An empty result becomes undefined, which makes Vue leave the attribute out instead of
      // writing an empty one.
      this.activeDescendant = this.list()?.getActiveOptionAria() || undefined
    },
    onScrollbarVisible(): void {
      void this.repositionMenu()
    },
    onFocus(event: FocusEvent): void {
      this.reportFocus(event)
    },
    reportFocus(event: FocusEvent): void {
      // Changes isActive, whose watcher emits "is-active" unless the open list had already made
      // the select active.
      this.isFocused = true
      $emit(this, 'focus', event)
    },
    onBlur(event: FocusEvent): void {
      this.reportBlur(event)
    },
    reportBlur(event: FocusEvent): void {
      this.isFocused = false
      $emit(this, 'blur', event)
    },
    focusInput(): void {
      this.field()?.focus()
    },
    getSlots() {
      return getSlots(this)
    },
    setDisplay(text: string): void {
      // The display watcher does the rest: it filters the rows and emits "display-changed".
      this.display = text
    },
    /** The table must not act on keys and presses in the field; other popups close all the same. */
    inDataTableBehavior(): void {
      const holdPress = (press: Event) => {
        // Stopping the event keeps it from listeners further up, so the clickoutside handler is
        // called by hand first; otherwise other popups wouldn't learn of the press.
        tellClickoutside(press)
        press.stopPropagation()
      }
      on(this.$el, ['mousedown', 'touchstart'], holdPress, { passive: true })
      // Key handlers inside the field still run, because the event reaches the root element only
      // after them.
      on(this.$el, 'keydown', event => event.stopPropagation())
    },
  },
  render: () => undefined,
})

/** A copy whose options stay the owner's own, instead of turning into reactive stand-ins. */
function asTheyAre<List extends Options>(options: List) {
  // markRaw marks the very object it is given, so the copy takes the mark and the owner's list
  // stays untouched. The copy is shallow: the options in it are the same objects as before.
  return markRaw((isList(options) ? [...options] : { ...options }) as List)
}

/** A number means px. */
function toLength(length: number | string): string {
  // 200 becomes "200px", while a text that isn't number-like, such as "50%", stays as it is.
  return isNumberLike(length) ? `${length}px` : length
}
