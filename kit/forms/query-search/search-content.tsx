import { debounce } from 'es-toolkit'
import { defineComponent, markRaw, nextTick, type PropType, toRaw } from 'vue'
import { isSafari } from '#common/browser.ts'
import { isRightToLeft } from '#kit/core/dom/is-right-to-left.ts'
import { isCtrl, isDownArrow, isEnter, isEsc, isShift, isUpArrow } from '#kit/core/dom/keys.ts'
import { htmlEncode } from '#kit/core/dom/markup.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { EnterHint } from '#kit/core/field/enter-hint.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import type { AbstractBlockFactory, BrieflyBlock } from './block-factory.ts'
import { linkBlocks } from './block-list.ts'
import { Block } from './blocks.ts'
import { Selection } from './caret.ts'
import { type EditorState, RecordedStates } from './edit-history.ts'
import { HintHandler, type HintInfo } from './hints.ts'
import type { CategoryOption } from './query-options.ts'
import type { DSLProcessor, ParseResult } from './query-processor.ts'
import type { ReplaceStrategy } from './replaced-text.ts'
import type { SuggestionEntry } from './suggestion-rows.ts'
import { toTextDecode } from './tokenizer.ts'

/** ms of quiet before what was typed counts as one change, or is judged */
const recordingWait = 30
const validationWait = 250

/** px from the area's edge to its text, as semantic-search.css has it: the search icon is between. */
const iconInset = 33

export type QueryValidator = (result: ParseResult) => {
  readonly hasError: boolean
  readonly message?: string
}

type Later = (() => void) & { cancel(): void }

/**
 * The area in which a query is typed. After each edit it is read back into blocks and drawn anew
 * from them, with the caret at the same place of the text.
 */
export const SearchContent = defineComponent({
  name: 'SearchContent',
  inheritAttrs: false,
  props: {
    text: { type: String, default: '' },
    modelValue: { type: Array as PropType<readonly Block[]>, default: () => [] },
    categories: { type: Array as PropType<readonly CategoryOption[]>, default: () => [] },
    placeholder: { type: String, default: '' },
    dslProcessor: { type: Object as PropType<DSLProcessor>, required: true },
    blockFactory: { type: Object as PropType<AbstractBlockFactory>, required: true },
    hintInfo: { type: Object as PropType<HintInfo>, default: () => ({ limit: false }) },
    validateMessage: { type: String, default: '' },
    validator: { type: Function as PropType<QueryValidator>, default: undefined },
  },
  emits: eventNames('value', 'hint', 'error', 'text', 'keydown', 'blur', 'focus'),
  data() {
    return {
      /** None of this shows by itself: the area's content is written, not rendered. */
      held: markRaw({
        blocks: [] as Block[],
        states: undefined as RecordedStates | undefined,
        selection: undefined as Selection | undefined,
        hints: undefined as HintHandler | undefined,
        isComposing: false,
      }),
      recordChange: undefined as Later | undefined,
      validateLater: undefined as Later | undefined,
    }
  },
  watch: {
    text: 'showText',
    modelValue(blocks: readonly Block[]) {
      // The owner may only be handing back what it was told.
      if (toRaw(blocks) !== this.held.blocks) this.setBlocks(blocks)
    },
    categories(categories: readonly CategoryOption[]) {
      this.held.hints?.setCategories(categories)
    },
    hintInfo(info: HintInfo) {
      if (this.held.hints) this.held.hints.info = info
    },
  },
  created() {
    this.held.states = new RecordedStates(this)
    this.recordChange = debounce(() => this.onStateChanged(), recordingWait)
    this.validateLater = debounce(() => this.onValidate(), validationWait)
  },
  mounted() {
    const selection = new Selection(this.area())
    this.held.selection = selection
    this.held.hints = new HintHandler(selection, this.categories, this.hintInfo)
    if (this.text) void this.showText(this.text)
    else if (this.modelValue.length > 0) this.setBlocks(this.modelValue)
  },
  beforeUnmount() {
    this.recordChange?.cancel()
    this.validateLater?.cancel()
  },
  methods: {
    area(): HTMLElement {
      return this.$refs.area as HTMLElement
    },
    getScrollbar(): InstanceType<typeof Scrollbar> | undefined {
      return this.$refs.scrollbar as InstanceType<typeof Scrollbar> | undefined
    },
    getBlocks(): readonly Block[] {
      return this.held.blocks
    },
    plainText(): string {
      return toTextDecode(this.area().textContent ?? '')
    },

    async showText(text: string): Promise<void> {
      await nextTick()
      // The owner may only be handing back what it was told.
      if (!this.area() || text === this.plainText()) return
      this.area().textContent = text
      this.onSync()
      this.held.states?.beginWith(this.held.blocks)
    },
    applyBlocks(): void {
      this.area().innerHTML = this.blockFactory.toHtml(this.held.blocks)
      $emit(this, 'text', this.plainText())
    },
    /** Reads the area back and draws it anew. */
    onSync({ autoRestoreSelection = true, showHint = true } = {}): void {
      const { held } = this
      held.blocks = this.blockFactory.createBlocks(this.area())
      if (autoRestoreSelection) held.selection?.save()
      this.applyBlocks()
      const isFocused = document.activeElement === this.area()
      if (autoRestoreSelection && isFocused) held.selection?.restore()
      // Nobody asks for suggestions while the owner fills the area.
      if (showHint && isFocused) this.emitHint()
      this.getScrollbar()?.updateScroll()
      $emit(this, 'value', held.blocks)
      $emit(this, 'error', false)
    },
    emitHint(): void {
      const hint = this.held.hints?.shouldHint(this.held.blocks)
      if (hint) $emit(this, 'hint', hint)
    },
    onSelectionChange(): void {
      this.held.selection?.save()
      this.emitHint()
    },

    /** Makes all changes since the last call one step that can be undone. */
    onStateChanged(): void {
      const { held } = this
      if (!held.selection) return
      held.states?.record({ blocks: held.blocks, range: held.selection.getRange() })
    },
    /** For what was inserted or completed without typing: undoing and redoing would lose it for good. */
    recordWhatIsNew(): void {
      const { blocks, states } = this.held
      const { blockFactory } = this
      this.recordChange?.cancel()
      if (blockFactory.toHtml(blocks) !== blockFactory.toHtml(states?.blocks ?? [])) {
        this.onStateChanged()
      }
    },
    showState(state: EditorState): void {
      // Completing a query has since linked these blocks to others.
      this.held.blocks = linkBlocks([...state.blocks])
      this.applyBlocks()
      this.held.selection?.setCaretPosByRange(state.range)
    },
    undo(): void {
      this.recordWhatIsNew()
      this.held.states?.undo()
      $emit(this, 'value', this.held.blocks)
    },
    redo(): void {
      this.recordWhatIsNew()
      this.held.states?.redo()
      $emit(this, 'value', this.held.blocks)
    },

    setBlocks(blocks: readonly Block[]): void {
      this.held.blocks = [...toRaw(blocks)]
      this.applyBlocks()
      this.held.states?.beginWith(this.held.blocks)
      $emit(this, 'value', this.held.blocks)
      this.onValidateDebounced()
    },
    setBrieflyBlocks(briefs: readonly BrieflyBlock[]): void {
      this.setBlocks(this.blockFactory.createBlocksByBrieflyBlocks(briefs))
    },
    getBrieflyBlocks(): readonly BrieflyBlock[] {
      return this.blockFactory.toBrieflyBlocks(this.held.blocks)
    },
    patchMissingBlocks(): void {
      this.held.blocks = this.dslProcessor.patchMissingBlocks(this.held.blocks)
      this.rereadBlocks()
      this.onValidateDebounced()
    },
    formatBlocks(): void {
      for (const block of this.held.blocks) block.format()
      this.rereadBlocks()
    },
    /** Draws the blocks and reads them back from the area, as after typing. */
    rereadBlocks(): void {
      this.area().innerHTML = this.blockFactory.toHtml(this.held.blocks)
      this.onSync({ autoRestoreSelection: false, showHint: false })
    },
    clear(): void {
      this.area().textContent = ''
      this.onSync()
    },
    onValidateDebounced(): void {
      this.validateLater?.()
    },
    onValidate(): void {
      const result = this.dslProcessor.parse(this.held.blocks)
      const { hasError, message } = this.validator?.(result) ?? {
        hasError: result === false,
        message: this.validateMessage,
      }
      $emit(this, 'error', hasError, message)
    },

    insertTextBySuggestion(entry: SuggestionEntry): void {
      const { blockText = '', value, replaceStrategy, autoPatch } = entry
      const word = value === undefined ? htmlEncode(blockText) : Block.toHtml(blockText, value)
      const text = replaceStrategy === 'multiple' ? blockText : word
      this.insertTextInSelection(text, replaceStrategy, autoPatch, value)
    },
    /** The text is markup, unless it becomes an item of a list. */
    insertTextInSelection(
      text: string,
      strategy: ReplaceStrategy,
      suffix?: string,
      value?: unknown,
    ): void {
      const { selection, blocks } = this.held
      if (!selection) return
      this.area().focus({ preventScroll: true })
      selection.restore()
      const infos = selection.getCurrentBlockInfo(blocks)
      const { html, caretPos } = selection.replaceTextByBlocks(
        text,
        this.area(),
        infos,
        blocks,
        suffix,
        strategy,
        value,
      )
      this.area().innerHTML = html
      selection.setCaretPos(caretPos, caretPos)
      this.onSync()
    },
    blur(): void {
      this.area().blur()
    },
    /** Without `collapse`, what lies between is selected. */
    setCaretPosToEnd({ collapse = true } = {}): void {
      const end = this.plainText().length
      const start = collapse ? end : (this.held.selection?.getRange().start ?? end)
      this.held.selection?.setCaretPos(start, end)
    },
    setCaretPosToStart({ collapse = true } = {}): void {
      const end = collapse ? 0 : (this.held.selection?.getRange().end ?? 0)
      this.held.selection?.setCaretPos(0, end)
    },
    /** px from the corner of the area where its lines begin */
    getCursorRect(): { readonly left: number; readonly top: number } | undefined {
      const caret = this.held.selection?.getCursorRect()
      if (!caret) return undefined
      const { left, right, top } = this.area().getBoundingClientRect()
      // An empty area has no caret to measure.
      const fromRight = caret.right > 0 ? right - caret.right : 0
      return {
        left: Math.max(iconInset, isRightToLeft(this.area()) ? fromRight : caret.left - left),
        top: Math.max(0, caret.top - top),
      }
    },

    handleInput(): void {
      if (this.held.isComposing) return
      this.onSync()
      this.recordChange?.()
    },
    startComposing(): void {
      this.held.isComposing = true
    },
    endComposing(): void {
      this.held.isComposing = false
      this.onSync()
      this.recordChange?.()
    },
    /** Here rather than at the key: on-screen keyboards may not report Enter as a key. */
    preventLineBreak(event: InputEvent): void {
      const isBreak = event.inputType === 'insertParagraph' || event.inputType === 'insertLineBreak'
      if (isBreak) event.preventDefault()
    },
    insertPlain(event: Event, data: DataTransfer | null): void {
      event.preventDefault()
      const text = data?.getData('text/plain').replace(/\s+/g, ' ')
      this.area().focus({ preventScroll: true })
      // Keeps the browser's own caret, and is heard as typed text.
      if (text) document.execCommand('insertText', false, text)
    },
    handleKeydown(event: KeyboardEvent): void {
      // Safari ends a composition before it tells of the key that ended it, by this code.
      const endsComposing = isSafari && event.keyCode === 229
      if (this.held.isComposing || event.isComposing || endsComposing) return
      $emit(this, 'keydown', event)
      const collapse = !isShift(event)
      const act = {
        End: () => this.setCaretPosToEnd({ collapse }),
        Home: () => this.setCaretPosToStart({ collapse }),
        z: isCtrl(event) ? () => (collapse ? this.undo() : this.redo()) : undefined,
      }[event.key === 'Z' ? 'z' : event.key]
      if (!act) return
      event.preventDefault()
      act()
    },
    handleKeyup(event: KeyboardEvent): void {
      if (this.held.isComposing) return
      const isOfTheList = [isEsc, isEnter, isUpArrow, isDownArrow].some(isKey => isKey(event))
      if (!isOfTheList) this.onSelectionChange()
    },
  },
  render() {
    const area = {
      class: 'v-search-contenteditable',
      contenteditable: true,
      spellcheck: false,
      placeholder: this.placeholder,
      enterkeyhint: EnterHint.Search,
      role: 'searchbox',
      'aria-autocomplete': 'list' as const,
      ...this.$attrs,
      onBeforeinput: (event: Event) => this.preventLineBreak(event as InputEvent),
      onInput: this.handleInput,
      onCompositionstart: this.startComposing,
      onCompositionend: this.endComposing,
      onPaste: (event: ClipboardEvent) => this.insertPlain(event, event.clipboardData),
      onDrop: (event: DragEvent) => this.insertPlain(event, event.dataTransfer),
      onMouseup: this.onSelectionChange,
      onKeyup: this.handleKeyup,
      onKeydown: this.handleKeydown,
      onBlur: (event: FocusEvent) => $emit(this, 'blur', event),
      onFocus: (event: FocusEvent) => $emit(this, 'focus', event),
    }
    return <Scrollbar ref="scrollbar">{{ default: () => <div ref="area" {...area} /> }}</Scrollbar>
  },
})
