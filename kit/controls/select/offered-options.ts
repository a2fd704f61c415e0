import { defineComponent, type PropType } from 'vue'
import { isList } from '#common/is-list.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import {
  choicesAndLines,
  filterOptions,
  flattenGroups,
  withoutStrayDividers,
} from './option-list.ts'
import { rawCopy, searchedOptions } from './searched-options.ts'
import {
  fieldText,
  type GroupHeaders,
  isChoice,
  isChosenByText,
  isGroupHeader,
  isOption,
  type OptionEntry,
  type Options,
  type QueryKind,
  type SelectOption,
} from './select-option.ts'

/** The options of a select: which it has, and which of them suit the typed text. */
export const offeredOptions = defineComponent({
  mixins: [searchedOptions],
  props: {
    /** Null where they are still to come */
    options: { type: [Array, Object] as PropType<Options | null>, default: () => [] },
    /** More fields for the headers of groups, by key */
    groupOptions: Object as PropType<GroupHeaders>,
    displayField: { type: String, default: 'label' },
    valueField: { type: String, default: 'value' },
    /** Gives the options to show. */
    filter: Function as PropType<
      (text: string, options: readonly OptionEntry[], kind: QueryKind) => readonly OptionEntry[]
    >,
    caseSensitive: Boolean,
    /** By default with `search` or `filter` */
    editable: { type: Boolean, default: undefined },
    /** What counts as no choice */
    nullValue: {
      type: [String, Array] as PropType<string | readonly unknown[] | null>,
      default: null,
    },
  },
  emits: eventNames('display-changed'),
  data() {
    return {
      /** What is typed, or what the field shows */
      display: '',
      currentQueryAction: 'all' as QueryKind,
      visibleOptions: rawCopy<readonly OptionEntry[]>([]),
      /** Whether the options of a group are indented where `groupOptions` doesn't say it */
      defaultChildOptionIndent: true,
    }
  },
  computed: {
    currentOptions(): readonly OptionEntry[] {
      return this.transformGroupOptions(this.search ? this.searchOptions : (this.options ?? []))
    },
    /** What a typed text is looked for in, in the order of the options. */
    matchTexts(): readonly string[] {
      return this.currentOptions.map(entry =>
        isOption(entry) ? this.foldCase(fieldText(entry, this.displayField)) : '',
      )
    },
    /**
     * The first option of each value. With `search`, the owner's `options` count, too: the chosen option is
     * seldom among those that a search has found.
     */
    optionsByValue(): ReadonlyMap<unknown, SelectOption> {
      const given = this.search ? this.transformGroupOptions(this.options ?? []) : []
      const options = [...this.currentOptions, ...given].filter(isChoice)
      return new Map(options.reverse().map(option => [option[this.valueField], option]))
    },
    groupHeaders(): GroupHeaders {
      const headers = this.currentOptions.filter(
        (entry): entry is SelectOption => isOption(entry) && isGroupHeader(entry),
      )
      return Object.fromEntries(headers.map(header => [String(header[this.valueField]), header]))
    },
    allowEdit(): boolean {
      return this.editable ?? Boolean(this.search || this.filter)
    },
  },
  watch: {
    options: {
      immediate: true,
      handler(options: Options | null) {
        if (this.search) this.setSearchOptions(options ?? [])
      },
    },
    currentOptions() {
      this.doQuery(this.currentQueryAction)
    },
    display(text: string) {
      this.currentQueryAction = 'keyword'
      this.doQuery('keyword')
      $emit(this, 'display-changed', text)
    },
  },
  methods: {
    getOptionByValue(value: unknown): SelectOption | undefined {
      return this.optionsByValue.get(value)
    },
    /** What a value can stand for, and the lines between. */
    getValidOptions(): readonly OptionEntry[] {
      return choicesAndLines(this.currentOptions)
    },
    /** The option of this text. Each select replaces this by its own way to compare texts. */
    findOptions(text: string): SelectOption | undefined {
      return this.findByText(text)
    },
    findByText(text: string): SelectOption | undefined {
      return this.getValidOptions().find(
        (entry): entry is SelectOption =>
          isChosenByText(entry) && fieldText(entry, this.displayField) === text,
      )
    },
    isEmptyStateValue(value: unknown): boolean {
      return isList(this.nullValue) ? this.nullValue.includes(value) : this.nullValue === value
    },
    /** Leaves out the lines that part nothing. Only apps call it. */
    filterLegalDividerOption(options: readonly OptionEntry[]): OptionEntry[] {
      return withoutStrayDividers(options)
    },
    transformGroupOptions(options: Options): OptionEntry[] {
      const { displayField, valueField, groupOptions, defaultChildOptionIndent: indent } = this
      return flattenGroups(options, { displayField, valueField, groupOptions, indent })
    },
    /** Texts are compared in this form. */
    foldCase(text: string): string {
      return this.caseSensitive ? text : text.toUpperCase()
    },
    getVisibleOptions(kind: QueryKind = 'all'): readonly OptionEntry[] {
      const { display, currentOptions, valueField } = this
      if (this.filter) return this.filter(display, currentOptions, kind)
      const isNarrowed = kind === 'keyword' && this.allowEdit && !this.search && display !== ''
      const wanted = this.foldCase(display)
      return filterOptions(currentOptions, valueField, (option, shownBefore, index) => {
        if (option.filter) return option.filter(display, option, shownBefore, { query: kind })
        return !isNarrowed || isGroupHeader(option) || this.matchTexts[index]!.includes(wanted)
      })
    },
    /** Picks what the list shows out of the options that are there; `doSearch` asks the owner for others. */
    doQuery(kind: QueryKind = 'all'): void {
      this.visibleOptions = rawCopy(this.getVisibleOptions(kind))
    },
    setDisplay(text: string): void {
      this.display = text
    },
  },
})
