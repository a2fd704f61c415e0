/*
 * Joins an editable query line, a popup for its error and a list of suggestions into one search
 * box. While text is typed, the editor reports a hint, which is passed on to the list; a row or
 * date chosen there goes back into the editor. Arrows, Enter and Escape are received from the
 * editor and turned into calls on the list through refs. Blocks that the editor reports are parsed
 * and emitted as `value`; Enter without a chosen row completes, formats and parses them again for
 * `search`. `isSearching` keeps the blur caused by such a search from being taken for the user
 * leaving.
 */
import { defineComponent, markRaw, nextTick, type PropType } from 'vue'
import { iconAsButton } from '#kit/controls/icon-as-button.ts'
import { closeByEscape } from '#kit/core/dom/close-by-escape.ts'
import { getFocusElement } from '#kit/core/dom/elements.ts'
import { isDownArrow, isEnter, isUpArrow } from '#kit/core/dom/keys.ts'
import { htmlEncode } from '#kit/core/dom/markup.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconClear, vIconSearch } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import { provide } from '#kit/core/provide.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { Popup } from '#kit/core/tooltip/popup.tsx'
import { AbstractBlockFactory, type BrieflyBlock } from './block-factory.ts'
import type { Block } from './blocks.ts'
import { Grammar } from './grammar.ts'
import type { HintInfo, QueryHint } from './hints.ts'
import type { CategoryOption, FetchOperators, FetchValueTypes } from './query-options.ts'
import {
  type DefaultConjunction,
  DSLProcessor,
  type ParseResult,
  type UnknownBlockBehavior,
} from './query-processor.ts'
import { type QueryValidator, SearchContent } from './search-content.tsx'
import type { GroupingInfo, SuggestionEntry } from './suggestion-rows.ts'
import { SearchSuggestions } from './suggestions.tsx'
import '#kit/core/theme.css'
import './semantic-search.css'

// Registered when the module loads, as `render` refers to both icons by these names.
registerIcon('semantic-search-icon', vIconSearch)
registerIcon('semantic-search-clear', vIconClear)

type Trigger = 'blur' | 'search'
/** When something is done by itself; true: on both occasions */
type Triggers = boolean | { readonly [trigger in Trigger]?: boolean }

/**
 * The default has to be written out: Vue turns an absent prop that accepts Boolean into false,
 * which would switch both occasions off.
 */
const triggersProp = { type: [Boolean, Object] as PropType<Triggers>, default: true }
/**
 * An occasion missing from the object counts as off: `{ blur: true }` gives true for 'blur' and
 * false for 'search', while plain `true` gives true for both.
 */
const isEnabled = (triggers: Triggers, trigger: Trigger) =>
  typeof triggers === 'boolean' ? triggers : Boolean(triggers[trigger])

/** A line in which a query is written, understood while it is typed, and handed out as a tree */
export const SemanticSearch = defineComponent({
  name: 'SemanticSearch',
  mixins: [hasPopupContainer, iconify, stringKey, provide('semantic-search')],
  props: {
    categories: { type: Array as PropType<readonly CategoryOption[]>, default: () => [] },
    fetchOperators: { type: Function as PropType<FetchOperators>, required: true },
    fetchValueTypes: { type: Function as PropType<FetchValueTypes>, required: true },
    groupingInfo: { type: Object as PropType<GroupingInfo>, required: true },
    hintInfo: { type: Object as PropType<HintInfo>, default: () => ({ limit: false }) },
    placeholder: { type: String, default: '' },
    text: { type: String, default: '' },
    modelValue: { type: Array as PropType<readonly Block[] | null>, default: () => [] },
    validator: { type: Function as PropType<QueryValidator>, default: undefined },
    validateMessage: { type: String, default: '' },
    unknownBlockBehavior: {
      type: Object as PropType<UnknownBlockBehavior>,
      default: () => ({ conjunction: 'and', operator: '=', category: 'keyword' }),
    },
    defaultConjunction: {
      type: Object as PropType<DefaultConjunction>,
      default: () => ({ conjunctionType: 'and' }),
    },
    /** Completes what was left out. */
    autoPatch: triggersProp,
    /** Takes empty items out of lists of values. */
    autoFormat: triggersProp,
  },
  emits: eventNames('value', 'search', 'error', 'text', 'focus', 'blur', 'clear'),
  data() {
    // Of what the query language is made, only the categories may change later.
    const grammar = new Grammar(this.categories, this.fetchOperators, this.fetchValueTypes)
    // `markRaw` below keeps Vue from wrapping these objects in reactive proxies. The processor and
    // the factory are built on the same grammar object.
    const { unknownBlockBehavior, defaultConjunction } = this
    return {
      grammar: markRaw(grammar),
      dslProcessor: markRaw(new DSLProcessor(grammar, unknownBlockBehavior, defaultConjunction)),
      blockFactory: markRaw(new AbstractBlockFactory(grammar)),
      hint: undefined as QueryHint | undefined,
      hasBlocks: false,
      hasError: false,
      currentValidateMessage: '',
      /** A search that starts takes the focus from the editor: that isn't the person leaving it. */
      isSearching: false,
      cursorRect: { left: 0, top: 0 },
      suggestionsId: uuid(),
      activeSuggestionId: undefined as string | undefined,
    }
  },
  watch: {
    // Changes the existing grammar in place, since the processor and the factory were given that
    // object; a new one here would not be theirs.
    categories(categories: readonly CategoryOption[]) {
      this.grammar.setCategories(categories)
    },
  },
  methods: {
    // The cast hides that the ref is undefined before mounting and after unmounting. Methods that
    // may run at such a time, like `takeHint` after its wait and `handleBlur`, check for it
    // themselves.
    editor(): InstanceType<typeof SearchContent> {
      return this.$refs.editor as InstanceType<typeof SearchContent>
    },
    suggestions(): InstanceType<typeof SearchSuggestions> | undefined {
      return this.$refs.suggestions as InstanceType<typeof SearchSuggestions> | undefined
    },
    // Called by the suggestion list through the provided `semantic-search`. The list is aligned
    // with the root of the whole box, icons included, not with the editor inside it.
    getSuggestionAnchor(): HTMLElement {
      return this.$el
    },

    setValue(blocks: readonly Block[]): void {
      this.editor().setBlocks(blocks)
    },
    setBrieflyBlocks(briefs: readonly BrieflyBlock[]): void {
      this.editor().setBrieflyBlocks(briefs)
    },
    getBrieflyBlocks(): readonly BrieflyBlock[] {
      return this.editor().getBrieflyBlocks()
    },
    validate(): void {
      this.editor().onValidateDebounced()
    },
    // Without an argument this follows the setting for 'blur': with `autoPatch` as `{ search: true
    // }`, a plain call does nothing.
    patchMissingBlocks(trigger: Trigger = 'blur'): void {
      if (isEnabled(this.autoPatch, trigger)) this.editor().patchMissingBlocks()
    },
    formatBlocks(trigger: Trigger = 'blur'): void {
      if (isEnabled(this.autoFormat, trigger)) this.editor().formatBlocks()
    },
    parse(blocks: readonly Block[]): ParseResult {
      return this.dslProcessor.parse(blocks)
    },

    // Waits for the next tick so that the caret is measured after pending updates of the DOM. The
    // component may be gone by then; in that case the last known position stays.
    async takeHint(hint: QueryHint): Promise<void> {
      this.hint = markRaw(hint)
      await nextTick()
      this.cursorRect = this.editor()?.getCursorRect() ?? this.cursorRect
    },
    // An empty array hides the clear icon. Listeners get the parsed result first and the blocks it
    // came from second.
    takeValue(blocks: readonly Block[]): void {
      this.hasBlocks = blocks.length > 0
      $emit(this, 'value', this.parse(blocks), blocks)
    },
    // An error without a message still marks the box with `has-error`, but the popup stays
    // disabled, as it needs both.
    takeError(hasError: boolean, message = ''): void {
      this.hasError = hasError
      this.currentValidateMessage = message
      $emit(this, 'error', hasError, message)
    },
    // The editor's next hint reaches the list as a prop with the next render, so this selects
    // among the rows of the present one. The list's watcher of `hint` then decides: the index
    // stays if the text before the caret was and is empty, and is set anew otherwise.
    insert(entry: SuggestionEntry): void {
      this.editor().insertTextBySuggestion(entry)
      this.suggestions()?.selectFirstSuggestion()
    },
    // The text is encoded as markup before it is inserted. The second argument of `selected-date`
    // is not used here.
    insertDate(text: string): void {
      this.editor().insertTextInSelection(htmlEncode(text), 'none')
    },
    // Escape is tried first, and just while the list is shown, so that otherwise it keeps its
    // usual effect. Keys other than the arrows up and down and Enter are left to the browser. For
    // those three the default is prevented, or the caret would move and Enter would break the
    // line.
    handleKeydown(event: KeyboardEvent): void {
      const list = this.suggestions()
      if (list?.showSuggestion && closeByEscape(event, list.hide)) return
      if (!isUpArrow(event) && !isDownArrow(event) && !isEnter(event)) return
      event.preventDefault()
      if (isUpArrow(event)) list?.selectPrevSuggestion()
      else if (isDownArrow(event)) list?.selectNextSuggestion()
      else this.handleEnter(event)
    },
    handleEnter(event: KeyboardEvent): void {
      const list = this.suggestions()
      // A hidden list keeps its selected index. Without the check of `showSuggestion`, Enter after
      // Escape would insert a row that nobody sees instead of starting the search.
      const chosen = list?.showSuggestion ? list.getSelectedSuggestion() : undefined
      if (chosen) this.insert(chosen)
      else void this.onSearch(event)
    },
    handleBlur(event: FocusEvent): void {
      // An element that is removed loses the focus, too.
      if (this.isSearching || !this.$refs.editor) return
      const list = this.suggestions()
      // If the focus moves into the list, the query is still being written, so nothing is
      // completed or formatted yet. `blur` is emitted in that case, too.
      if (!list?.containsEl(getFocusElement(event))) {
        // A finger on a suggestion may take the focus away without giving it to anything.
        if (event.relatedTarget) list?.hide()
        this.patchMissingBlocks('blur')
        this.formatBlocks('blur')
      }
      $emit(this, 'blur')
    },
    // The flag must be set before `editor.blur()`, because the browser calls `handleBlur` while
    // that call is still running. Otherwise the query would be patched and formatted a second
    // time, under the settings for 'blur', and `blur` would be emitted.
    async onSearch(event: KeyboardEvent): Promise<void> {
      this.isSearching = true
      try {
        this.patchMissingBlocks('search')
        this.formatBlocks('search')
        // Lets Vue draw what patching and formatting changed before the caret is moved to the end.
        await nextTick()
        const editor = this.editor()
        editor.setCaretPosToEnd()
        editor.blur()
        this.suggestions()?.hide()
        // The blocks are read here and not at the start, so the result includes what was completed
        // and formatted above.
        $emit(this, 'search', this.parse(editor.getBlocks()), event)
        this.validate()
      } finally {
        // Also after an error in a function of the owner, or leaving the editor would go unnoticed.
        setTimeout(() => {
          // Timers run after pending microtasks, so a blur during Vue's next update still counts
          // as part of the search.
          this.isSearching = false
        }, 0)
      }
    },
    // `hasBlocks` isn't reset here: it follows what the editor reports to `takeValue`, and with it
    // the clear icon.
    clear(): void {
      this.editor().clear()
      $emit(this, 'clear')
    },

    // Runs as the default slot of the popup, yet its ref belongs to this component, which is what
    // `editor()` relies on.
    renderEditor() {
      const { text, modelValue, categories, placeholder, hintInfo } = this
      const { dslProcessor, blockFactory, validator, validateMessage } = this
      // The default of the prop replaces undefined but not null, so null becomes an empty query
      // here.
      const blocks = modelValue ?? []
      const settings = { text, modelValue: blocks, categories, placeholder, hintInfo }
      const listeners = {
        onHint: (hint: QueryHint) => void this.takeHint(hint),
        onValue: this.takeValue,
        onError: this.takeError,
        onText: (plain: string) => $emit(this, 'text', plain),
        onFocus: (event: FocusEvent) => $emit(this, 'focus', event),
        onBlur: this.handleBlur,
        onKeydown: this.handleKeydown,
      }
      // The focus stays in the editor while rows are selected, so assistive technology learns of
      // the list through these ids. `aria-controls` must equal the `listId` given to the list.
      // Undefined leaves an attribute out, as with `aria-invalid` when there is no error.
      const states = {
        'aria-label': placeholder || this._i18n('common', 'search_now_placeholder'),
        'aria-controls': this.suggestionsId,
        'aria-activedescendant': this.activeSuggestionId,
        'aria-invalid': this.hasError || undefined,
      }
      return (
        <SearchContent
          ref="editor"
          {...settings}
          {...{ dslProcessor, blockFactory, validator, validateMessage }}
          {...listeners}
          {...states}
        />
      )
    },
  },
  render() {
    const { $slots, currentValidateMessage: message } = this
    const clear = iconAsButton(this._i18n('common', 'clean'), this.clear)
    return (
      <div class={['v-search', { 'has-error': this.hasError }]}>
        <Icon
          class="v-search-icon"
          name="semantic-search-icon"
          svgIconSet="set01"
          type={this.iconType}
        />
        <Popup
          class="v-search-popup"
          type="error"
          content={message}
          disable={!this.hasError || !message}
        >
          {{ default: this.renderEditor }}
        </Popup>
        <SearchSuggestions
          ref="suggestions"
          hint={this.hint}
          groupingInfo={this.groupingInfo}
          listId={this.suggestionsId}
          cursorRect={this.cursorRect}
          useAdaptiveContainer={this.useAdaptiveContainer}
          onSelect={this.insert}
          onSelectedDate={this.insertDate}
          onActivate={(id: string | undefined) => {
            // Undefined arrives when no row is selected or the list is hidden, and removes
            // `aria-activedescendant` from the editor.
            this.activeSuggestionId = id
          }}
        >
          {$slots}
        </SearchSuggestions>
        {this.hasBlocks && (
          <Icon
            class="search-clear-icon"
            name="semantic-search-clear"
            svgIconSet="set25"
            type={this.iconType}
            {...clear}
          />
        )}
        {$slots.right?.()}
      </div>
    )
  },
})
