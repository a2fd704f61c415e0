import { throttle } from 'es-toolkit'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import type { FontRecord } from '../../model/style/part-records.ts'
import type { RichTextValue } from '../../model/style/rich-text-value.ts'
import { SelectionSaver, type TextRange } from '../../shared/text-selection.ts'
import { completeFunction } from './formula/complete-function.ts'
import { cycleReferences } from './formula/cycle-references.ts'
import { FormulaRunList } from './formula/formula-run-list.ts'
import { markMatchingParens } from './formula/matching-parens.ts'
import type { FormulaMenu, FormulaSyntaxTip, InputCompanions } from './input-companions.ts'
import { InputUndoStack } from './input-undo-stack.ts'
import { RichTextEditor } from './text/rich-text-editor.ts'
import { type FontFlag, TextRunList } from './text/text-run-list.ts'
import { offerFunctions, passToMenus, showSyntax } from './typing-help.ts'
import type { ValidationListMenu } from './validation-list-menu.ts'
import './cell-input.css'

/** ms between two states to which one can go back */
const saveInterval = 400
/** How many of these are kept */
const savedStates = 100
const composingKeyCode = 229

/** Shortcuts for fonts, as browsers name them in `inputType` */
const flagsByInput: ReadonlyMap<string, FontFlag> = new Map([
  ['formatBold', 'bold'],
  ['formatItalic', 'italic'],
  ['formatUnderline', 'underline'],
  ['formatStrikeThrough', 'strike'],
])
/** Dropped text would bring the markup of other pages along. */
const refusedInputs = new Set(['insertFromDrop', 'deleteByDrag'])

interface InputState {
  readonly list: TextRunList
  /** What was selected. Null puts the caret at the end of the text. */
  readonly range: TextRange | null
}

/** What inputs that show the same text have together */
export interface SharedInputParts {
  /** What the text was before */
  readonly history: InputUndoStack<InputState>
  readonly saver: SelectionSaver<RichTextEditor>
  readonly companions: InputCompanions
}

export function createInputParts(companions: InputCompanions): SharedInputParts {
  return { history: new InputUndoStack(savedStates), saver: new SelectionSaver(), companions }
}

/** What an input tells the editor that it belongs to */
export interface CellInputOwner {
  getLocale(): LocaleHelper
  /** Somebody begins to type while the input is closed. */
  onInputStart(input: CellInput): void
  onInputChanged(input: CellInput): void
  /** An input method is still at work: the text is there, but the input is to be left alone. */
  onInputComposed(input: CellInput): void
  /** Not in a formula, which has no fonts */
  onFontAtCaret(font: FontRecord | null): void
  /** Something of the text goes to the clipboard. */
  onInputCopy(): void
  /** The caret stands elsewhere in a formula. */
  onFormulaCaret(input: CellInput, caret: number): void
  /** Answers whether the arrow picks a cell for the formula instead of moving the caret. */
  onInputMove(input: CellInput, event: KeyboardEvent): boolean
}

/**
 * Has the focus while cells are selected that can be changed: what is typed into it begins an edit. While
 * it is open, it lets those keys through that end the edit.
 */
export class CellInput extends RichTextEditor {
  /** Arrows move the caret, where they would else end the edit. */
  isFullEditMode = false
  /** The input is placed by the page, as the formula bar is, and doesn't move with the cells. */
  protected readonly isFixed: boolean = false
  readonly #owner: CellInputOwner
  readonly #history: SharedInputParts['history']
  readonly #companions: InputCompanions
  readonly #saveLater = throttle(() => this.#save(), saveInterval)
  /** The sheet of the edited cell. Null while the input is closed. */
  #sheet: Sheet | null = null
  #isComposing = false
  #isTyping = false

  constructor(owner: CellInputOwner, { history, saver, companions }: SharedInputParts) {
    super(saver)
    this.#owner = owner
    this.#history = history
    this.#companions = companions
    const { element } = this
    element.className = 'selectabletext orliInput orli-sh-editor-comp'
    element.role = 'textbox'
    element.ariaMultiLine = 'true'
    // While cells are only selected, the input has the focus, but no keyboard is to cover the screen.
    element.inputMode = 'none'
    const { signal } = this.listening
    element.addEventListener('input', event => this.#onInput(event as InputEvent), { signal })
    element.addEventListener('compositionstart', () => this.#onCompositionStart(), { signal })
    element.addEventListener('compositionend', () => this.#onCompositionEnd(), { signal })
    // While the input is open, these events are for its text, and the grid mustn't answer them.
    for (const name of ['copy', 'cut', 'wheel', 'contextmenu'] as const) {
      const keep = (event: Event) => {
        if (!this.isActive) return
        event.stopPropagation()
        if (event instanceof ClipboardEvent) owner.onInputCopy()
      }
      element.addEventListener(name, keep, { signal, passive: true })
    }
    element.addEventListener('mousedown', () => this.#leaveTyping(), { signal })
    element.addEventListener('focusin', () => this.#onFocusIn(), { signal })
    element.addEventListener('focusout', event => this.#onFocusOut(event), { signal })
    document.addEventListener('selectionchange', () => this.#onCaretMoved(), { signal })
  }

  get isActive(): boolean {
    return this.#sheet !== null
  }

  get isFormulaMode(): boolean {
    return this.textList instanceof FormulaRunList
  }

  /** Whether the caret still stands where the typing has brought it, so that menus and arrows can go on from there */
  get isTyping(): boolean {
    return this.#isTyping
  }

  /** The formula that is being typed */
  get formula(): FormulaRunList | null {
    return this.textList instanceof FormulaRunList ? this.textList : null
  }

  /** What the cell is to hold */
  getValue(): string | RichTextValue {
    return this.textList.getFinalValue()
  }

  /** Its text can still be selected. */
  setReadonly(isReadonly: boolean): void {
    this.element.contentEditable = String(!isReadonly)
    this.element.classList.toggle('readonly', isReadonly)
  }

  /** Lets a host replace the engine's own menu of functions. */
  setFormulaMenu(menu: FormulaMenu | null): void {
    this.closeFormulaMenu()
    this.#companions.formulaMenu = menu
  }

  closeFormulaMenu(): void {
    this.#companions.formulaMenu?.collapse()
  }

  /** Lets a host replace the engine's own tip. */
  setFormulaTip(tip: FormulaSyntaxTip | null): void {
    this.#companions.formulaTip?.collapse()
    this.#companions.formulaTip = tip
  }

  getFormulaTip(): FormulaSyntaxTip | null {
    return this.#companions.formulaTip
  }

  /** Takes the keys for a list of values. */
  setValidMenu(menu: ValidationListMenu | null): void {
    this.#companions.validMenu = menu
  }

  /** What a screen reader says of the selection. */
  describe(text: string): void {
    this.element.ariaLabel = text
  }

  /** The text comes from another input. */
  follow(sheet: Sheet, list: TextRunList): void {
    this.#sheet = sheet
    this.setTextList(list)
  }

  /** Begins an edit. Without a value, it goes on with what was typed into the closed input. */
  open(sheet: Sheet, value?: string | RichTextValue): void {
    this.#sheet = sheet
    if (value === undefined) {
      this.#history.add({ list: new TextRunList(), range: null })
      this.#takeTyped()
      return
    }
    this.element.inputMode = ''
    this.setValue(value)
    this.#history.add({ list: this.textList, range: null })
  }

  close(): void {
    this.#saveLater.cancel()
    this.#history.clear()
    this.clearSavedSelection()
    this.#sheet = null
    this.#isComposing = false
    this.#leaveTyping()
    this.#companions.formulaTip?.collapse()
    this.isFullEditMode = false
    this.setLook(null, null)
    this.setValue('')
    this.element.replaceChildren()
    this.element.inputMode = 'none'
  }

  override insertText(text: string, keepsCaret = false): void {
    if (this.isActive) super.insertText(text, keepsCaret)
  }

  /** Replaces all of the text. */
  replaceValue(value: string | RichTextValue, range: TextRange): void {
    this.changeText(TextRunList.fromValue(value, this.textList.defaultStyle), range)
  }

  /** Puts the function in place of the name that is being typed, or at the caret. */
  insertFormulaText(name: string): void {
    const range = this.getSelection()
    if (!this.formula || !range) return
    const completed = completeFunction(this.formula, range, name)
    this.replaceValue(completed.text, completed.range)
  }

  /** Answers whether the range has it now. A caret alone changes nothing. */
  toggleStyle(flag: FontFlag, range = this.getSelection()): boolean {
    if (!range || this.isFormulaMode) return false
    const wasOn = this.textList.isStyleActive(flag, range)
    return this.setStyle({ [flag]: !wasOn }, range) ? !wasOn : wasOn
  }

  override destroy(): void {
    this.#saveLater.cancel()
    super.destroy()
  }

  protected override interpret(list: TextRunList): TextRunList {
    const text = list.getPlainText()
    const isFormula = this.#sheet !== null && text.startsWith('=')
    this.element.spellcheck = !isFormula
    if (list instanceof FormulaRunList) return list
    return isFormula ? FormulaRunList.parse(text, this.#sheet!) : list
  }

  protected override changeText(list: TextRunList, range: TextRange): void {
    super.changeText(list, range)
    this.#onTextChanged()
  }

  protected override onKeyDown(event: KeyboardEvent): void {
    // Safari has ended the composition when its last key comes; that key has this code.
    if (event.isComposing || event.keyCode === composingKeyCode) {
      event.stopPropagation()
      return
    }
    if (this.#typeDecimal(event) || !this.isActive || passToMenus(this.#companions, event)) {
      return
    }
    const { key, altKey } = event
    const isCtrl = (event.ctrlKey || event.metaKey) && !altKey
    if (key === 'Enter') {
      event.preventDefault()
      if (!isCtrl && !altKey) return
      this.insertText('\n')
      event.stopPropagation()
    } else if (key === 'F4' && this.isFormulaMode) {
      event.preventDefault()
      event.stopPropagation()
      this.#cycleReferences()
    } else if (isCtrl && this.#handleShortcut(event)) {
      event.stopPropagation()
    } else if (this.#isForText(key)) {
      event.stopPropagation()
      if (key.startsWith('Arrow') && this.#owner.onInputMove(this, event)) {
        event.preventDefault()
      } else if (key !== 'Backspace' && key !== 'Delete') {
        this.#leaveTyping()
      }
    }
  }

  protected override onBeforeInput(event: InputEvent): void {
    const { inputType } = event
    const flag = flagsByInput.get(inputType)
    const isHistory = inputType === 'historyUndo' || inputType === 'historyRedo'
    if (!flag && !isHistory && !refusedInputs.has(inputType)) {
      super.onBeforeInput(event)
      return
    }
    event.preventDefault()
    if (flag) this.toggleStyle(flag)
    if (isHistory) this.#travel(inputType === 'historyUndo')
  }

  /** While the input is closed, the grid pastes into its cells. */
  protected override onPaste(event: ClipboardEvent): void {
    if (this.isActive) super.onPaste(event)
    else event.preventDefault()
  }

  /** The key of the number pad writes what the workbook's numbers have, whatever the keyboard says. */
  #typeDecimal(event: KeyboardEvent): boolean {
    const { dec_sym } = this.#owner.getLocale().getData()
    const isModified = event.shiftKey || event.altKey || event.ctrlKey || event.metaKey
    if (event.code !== 'NumpadDecimal' || event.key !== '.' || isModified || dec_sym === '.') {
      return false
    }
    event.preventDefault()
    event.stopPropagation()
    if (this.isActive) {
      this.insertText(dec_sym)
    } else {
      this.element.textContent = dec_sym
      document.getSelection()?.selectAllChildren(this.element)
      document.getSelection()?.collapseToEnd()
      this.#owner.onInputStart(this)
    }
    return true
  }

  #leaveTyping(): void {
    this.#isTyping = false
    this.closeFormulaMenu()
  }

  #isForText(key: string): boolean {
    if (key.startsWith('Arrow')) return this.isFullEditMode || this.isFormulaMode
    return key === 'Backspace' || key === 'Delete' || key === 'Home' || key === 'End'
  }

  /** Answers whether the shortcut is for the text. */
  #handleShortcut(event: KeyboardEvent): boolean {
    const key = event.key.toLowerCase()
    if (key === 'z' || key === 'y') {
      event.preventDefault()
      this.#travel(key === 'z' && !event.shiftKey)
      return true
    }
    // The browser would save the page as a file.
    if (key === 's') event.preventDefault()
    return 'axcv'.includes(key)
  }

  #onFocusIn(): void {
    if (this.isActive) this.restoreSavedSelection()
  }

  #onFocusOut({ relatedTarget }: FocusEvent): void {
    const isToOther = relatedTarget instanceof Element && relatedTarget.matches('.orliInput')
    if (isToOther) this.clearSavedSelection()
    else if (this.isActive) this.saveSelection()
  }

  /** Deleting in the closed input, which is empty, begins nothing. */
  #onInput({ inputType }: InputEvent): void {
    if (this.isActive) this.#takeTyped()
    else if (inputType.startsWith('insert')) this.#owner.onInputStart(this)
  }

  #onCompositionStart(): void {
    this.#isComposing = true
    if (!this.isActive) this.#owner.onInputStart(this)
  }

  #onCompositionEnd(): void {
    this.#isComposing = false
    if (this.isActive) this.#takeTyped(true)
  }

  /**
   * An element that changes under an input method loses what it composes, so it is rendered only
   * afterwards. The text is taken at once: the edit may end before the composition does.
   */
  #takeTyped(isComposed = false): void {
    const wasFormula = this.isFormulaMode
    this.parse()
    if (this.#isComposing) {
      this.#owner.onInputComposed(this)
      return
    }
    if (isComposed || wasFormula || this.isFormulaMode) {
      const range = this.getSelection()
      this.setTextList(this.textList)
      if (range) this.setSelection(range)
    }
    this.#onTextChanged()
  }

  #onTextChanged(): void {
    this.#isTyping = true
    this.#saveLater()
    this.#owner.onInputChanged(this)
    const { formulaMenu } = this.#companions
    const caret = this.getSelection()?.start
    if (formulaMenu) offerFunctions(formulaMenu, this.element, this.formula, caret)
  }

  #save(): void {
    this.#history.add({ list: this.textList, range: this.getSelection() })
  }

  #travel(isBack: boolean): void {
    this.#saveLater.flush()
    const state = isBack ? this.#history.undo() : this.#history.redo()
    if (!state) return
    this.setTextList(state.list)
    if (state.range) this.setSelection(state.range)
    else this.setCaretToLast()
    this.#owner.onInputChanged(this)
  }

  #cycleReferences(): void {
    const range = this.getSelection()
    const cycled = this.formula && range && cycleReferences(this.formula.tokens, range)
    if (cycled) this.replaceValue(cycled.text, cycled.range)
  }

  #onCaretMoved(): void {
    const range = this.isActive ? this.getSelection() : null
    if (!range) return
    const { formula } = this
    if (formula) {
      markMatchingParens(this.element, formula.tokens, range.start)
      showSyntax(this.#companions, this.element, formula, range.start, this.isFixed)
      this.#owner.onFormulaCaret(this, range.start)
    } else {
      this.#owner.onFontAtCaret(this.textList.getStyleAt(range.start))
    }
  }
}
