import { getTextDirection } from '#common/text/characters/text-direction.ts'
import { cellValueToEditorText } from '../../cell/editor-text.ts'
import type { GridInstance } from '../../grid/grid-instance.ts'
import type { FocusMode, OpenSource } from '../../grid/hooks/grid-hooks.ts'
import { toCellRange } from '../../model/cells/merged-cell.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import type { FontRecord } from '../../model/style/part-records.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { closeFormulaParens } from '../../syntax/close-parens.ts'
import type { WorkbookAction } from '../action/workbook-action.ts'
import { announceFormulaMode, announceText } from './announce-input.ts'
import { CellEditorData } from './cell-editor-data.ts'
import type { CellInput, CellInputOwner } from './cell-input.ts'
import { applyCellLook, clearCellLook } from './cell-look.ts'
import { type BegunEdit, EditEnding, linkFont } from './edit-ending.ts'
import { EditorOverlay } from './editor-overlay.ts'
import type { EditorTooltip } from './editor-tooltip.ts'
import { followMouse } from './follow-mouse.ts'
import { previewCellText } from './formula/preview-cell-text.ts'
import { ReferenceAreas } from './formula/reference-areas.ts'
import { ReferencePicker } from './formula/reference-picker.ts'
import type { FormulaBarInput } from './formula-bar-input.ts'
import { InputPair } from './input-pair.ts'
import { offerDates } from './offer-dates.ts'
import type { ValidationListMenu } from './validation-list-menu.ts'
import { type EditedValue, isPivotLabel, toText } from './write-edit.ts'

interface EditedCell extends BegunEdit {
  range: SheetRange
  /** The grid was scrolled since it began, or shows another sheet: a panel tells which cell it is. */
  isLocated: boolean
  /** What its formula gives so far */
  result: string | null
  original: EditedValue
}

const arrowSteps: ReadonlyMap<string, Coord> = new Map([
  ['ArrowUp', { row: -1, col: 0 }],
  ['ArrowDown', { row: 1, col: 0 }],
  ['ArrowLeft', { row: 0, col: -1 }],
  ['ArrowRight', { row: 0, col: 1 }],
])

/** Lies over the cell that is being edited, and writes what was typed into it. */
export class CellEditor implements CellInputOwner {
  readonly data = CellEditorData.create()
  readonly #grid: GridInstance
  readonly #getAction: () => WorkbookAction
  readonly #inputs: InputPair
  readonly #overlay: EditorOverlay
  readonly #ending: EditEnding
  readonly #picker: ReferencePicker
  readonly #references: ReferenceAreas
  #edited: EditedCell | null = null
  constructor(grid: GridInstance, getAction: () => WorkbookAction) {
    this.#grid = grid
    this.#getAction = getAction
    this.#inputs = new InputPair(grid, this, this.data)
    this.#ending = new EditEnding(grid)
    this.#overlay = new EditorOverlay(grid, this.input.element)
    this.#picker = new ReferencePicker(grid, () => this.getActiveInput())
    this.#references = new ReferenceAreas(grid)
    this.#listen()
  }

  /** The one over the cell */
  get input(): CellInput {
    return this.#inputs.input
  }

  /** What the formula gives */
  get preview(): EditorTooltip {
    return this.#overlay.preview
  }

  isOpened(): boolean {
    return this.#edited !== null
  }

  getRange(): SheetRange | null {
    return this.#edited?.range ?? null
  }

  /** The input in the formula bar. Made when a page first asks for it. */
  getInputPair(): FormulaBarInput {
    const known = this.#inputs.bar
    if (known) return known
    const bar = this.#inputs.createBar()
    // The browser places the caret of a click after the focus; a new text would take it away.
    bar.element.addEventListener('focus', () => setTimeout(() => this.#openFromBar()))
    return bar
  }

  /** What a screen reader says of the selection, whose text both inputs are for */
  describe(text: string): void {
    this.#inputs.describe(text)
  }

  /** The one that has the caret */
  getActiveInput(): CellInput {
    return this.#inputs.active
  }

  /**
   * Without a value the cell's own one is edited. Does nothing where this person may not change the cell: what
   * was typed already is dropped then.
   */
  async beginEditing(
    cell: Coord,
    value: EditedValue | null,
    focusMode: FocusMode,
    source: OpenSource,
  ): Promise<void> {
    const { sheet } = this.#grid
    if (!sheet || this.isOpened()) return
    const answer = this.#getAction().getUIBridge().getUserInfo()
    // Waited for only where the host doesn't know at once: the next letter may come before.
    const user = answer instanceof Promise ? await answer : answer
    if (this.isOpened() || this.#grid.sheet !== sheet) return
    const range = toCellRange(sheet, cell)
    const { row, col } = range.from
    if (!sheet.getWorkbook().isCellEditable(row, col, user)) {
      this.input.close()
      return
    }
    this.#open(sheet, range, value, focusMode, source)
  }

  /** Arrows move the caret from now on. */
  enableFullEditMode(): void {
    this.input.isFullEditMode = this.isOpened()
  }

  /** Takes the keys for a list of values. */
  setValidMenu(menu: ValidationListMenu | null): void {
    this.input.setValidMenu(menu)
  }

  /** What the cell would hold if the edit ended now */
  getValue(): EditedValue {
    return this.input.getValue()
  }

  /** Takes the place of all that was typed, as a date does that somebody picks. */
  setValue(value: EditedValue, { caretPosition = toText(value).length } = {}): void {
    if (!this.isOpened()) return
    this.getActiveInput().replaceValue(value, { start: caretPosition, end: caretPosition })
  }

  /** Replaces the selected text. */
  insertText(text: string, keepsCaret = false): void {
    this.getActiveInput().insertText(text, keepsCaret)
  }

  focus(keepsCaret = false): void {
    this.input.focus(keepsCaret)
  }

  /** Whether the grid shows another sheet than that of the edited cell, as for the references of a formula */
  isCrossSheet(): boolean {
    return this.#edited !== null && this.#edited.sheet !== this.#grid.sheet
  }

  /** Writes what was typed unless it is dropped. The input is free for the next cell at once. */
  finishEditing(isDropped = false): Promise<void> {
    const edited = this.#edited
    if (!edited) return this.#ending.settled
    const value = closeFormula(this.getValue())
    this.#close()
    return this.#ending.end(edited, isDropped ? edited.original : value, isDropped)
  }

  /** Until the grid is back on the sheet of the last edit */
  untilBack(): Promise<void> {
    return this.#ending.back
  }

  getLocale(): LocaleHelper {
    return this.#grid.getDataBridge()!.getWorkbook().getLocale()
  }

  onInputStart(input: CellInput): void {
    this.#grid.runHooks('inputStart')
    void this.#beginTyping(input)
  }

  /** Only for the input over the cell. That in the bar begins its edit as soon as it gets the focus (`#openFromBar`). */
  async #beginTyping(input: CellInput): Promise<void> {
    await this.#ending.back
    if (this.isOpened()) return
    const cell = this.#grid.selections.multiSelections.getHighlightCoord()
    if (input === this.input && cell && !this.#grid.isReadonly()) {
      void this.beginEditing(cell, '', false, 'input')
    } else {
      input.close()
    }
  }

  onFontAtCaret(font: FontRecord | null): void {
    this.#grid.getUIBridge().editor.onTextSelectionChange(font)
  }

  /** Text is in the clipboard now, so the frame around copied cells goes. */
  onInputCopy(): void {
    this.#grid.getPlugin('orliCopyPaste')?.reset()
  }

  onFormulaCaret(input: CellInput, caret: number): void {
    this.#references.moveCaret(caret)
    if (input.isTyping || !input.formula) return
    this.#grid.runHooks('afterUserChangedInputPosition', input.formula.tokens, caret)
  }

  onInputMove(input: CellInput, event: KeyboardEvent): boolean {
    const step = arrowSteps.get(event.key)
    if (!step || !this.#edited) return false
    this.#grid.runHooks('onInputMoveKey', input, { ...step }, event)
    if (!input.isTyping || input !== this.input) return false
    const col = this.#grid.view.reverseIfRtl(step.col)
    return this.#picker.move({ row: step.row, col }, this.#edited, event.shiftKey)
  }

  onInputChanged(input: CellInput): void {
    const edited = this.#edited
    if (!edited) return
    const { formula } = input
    this.onInputComposed(input)
    this.#showLook(edited)
    this.#references.show(formula, input.getSelection()?.start)
    const { sheet, range } = edited
    edited.result = formula && previewCellText(sheet, range.from, formula.getPlainText())
    this.#showTips(edited)
    announceText(this.#grid, input, this.data)
  }

  onInputComposed(input: CellInput): void {
    if (this.#edited) this.#inputs.share(input, this.#edited.sheet)
  }

  destroy(): void {
    this.#inputs.destroy()
    this.#overlay.destroy()
  }

  #listen(): void {
    const grid = this.#grid
    const { datePicker } = grid.getUIBridge().editor
    this.input.element.addEventListener('keydown', () => this.isOpened() && datePicker.hide())
    grid.addHook('afterRender', () => this.#place())
    grid.addHook('afterSelectionEnd', () => this.isOpened() && this.#showCorner(false))
    grid.addHook('afterScroll', () => {
      if (!this.#edited) return
      this.#edited.isLocated = true
      this.#showTips(this.#edited)
    })
    grid.addHook('onInputClicked', () => this.#edited && this.#showTips(this.#edited))
    followMouse(grid, this.#picker, {
      getEdited: () => this.#edited,
      isInText: target => this.#isInText(target),
      returnToFormula: () => this.#returnToFormula(),
      finishEditing: () => this.finishEditing(),
    })
    grid.addHook('afterCreateRow', (_, id, at, count) => this.#follow('row', id, at, count))
    grid.addHook('afterCreateCol', (_, id, at, count) => this.#follow('col', id, at, count))
    grid.addHook('afterRemoveRow', (_, id, at, count) => this.#follow('row', id, at, -count))
    grid.addHook('afterRemoveCol', (_, id, at, count) => this.#follow('col', id, at, -count))
    grid.addHook('afterMoveLines', (_, id, axis, sections) => {
      if (this.#edited?.sheet.sheetId === id) this.#edited.range.move(axis, sections)
    })
    // The cells that a formula reads may be on another sheet.
    grid.addHook('beforeHideSheet', () => {
      if (!this.input.isFormulaMode) void this.finishEditing()
    })
    grid.addHook('afterShowSheet', () => {
      const edited = this.#edited
      grid.selections.multiSelections.isShown = !edited || edited.sheet === grid.sheet
      if (edited) this.#references.refresh()
      // A press on a tab takes the focus only after it has changed the sheet.
      setTimeout(() => this.#returnToFormula())
    })
  }

  /** Others may insert and remove lines meanwhile. An edit ends with its cell. */
  #follow(axis: Axis, sheetId: string, index: number, count: number): void {
    const edited = this.#edited
    if (edited?.sheet.sheetId !== sheetId) return
    if (count > 0) edited.range.createRowCol(axis, index, count)
    else if (!edited.range.removeRowCol(axis, index, -count)) void this.finishEditing(true)
  }

  async #openFromBar(): Promise<void> {
    const cell = this.#grid.selections.multiSelections.getHighlightCoord()
    const { bar } = this.#inputs
    if (!cell || !bar?.isFocused() || this.isOpened()) return
    const range = bar.getSelection()
    if (!this.#grid.isReadonly()) await this.beginEditing(cell, null, false, 'top')
    if (!this.isOpened()) this.input.focus(true)
    else if (range) bar.setSelection(range)
  }

  #open(
    sheet: Sheet,
    range: SheetRange,
    value: EditedValue | null,
    focusMode: FocusMode,
    source: OpenSource,
  ): void {
    const { row, col } = range.from
    const isLink = sheet.getCellTextDesc(row, col)?.isLink() ?? false
    const override = sheet.getCfPlugin()?.getComputedCfStyle(row, col) ?? null
    const font = findFont(sheet, range.from, isLink)
    this.#inputs.setLook(font, override)
    const text = cellValueToEditorText(sheet, row, col, value ?? undefined)
    const { readingOrder } = sheet.getComputedCellStyle(row, col).getAlignment()
    this.data.setBidi(getTextDirection(null, readingOrder), !readingOrder)
    this.data.setOpenState(true)
    const action = this.#getAction()
    this.#edited = { sheet, action, range, isLocated: false, result: null, isLink, original: '' }
    this.input.open(sheet, source === 'input' ? undefined : text)
    if (source !== 'input') this.#edited.original = this.getValue()
    this.#grid.view.scrollToRange(range)
    this.#showCorner(false)
    this.#place()
    if (focusMode) this.input.focus(focusMode === true)
    // What was typed into the closed input, the input reports itself.
    if (source !== 'input') this.onInputChanged(this.input)
    if (source === 'mouse' && !isPivotLabel(sheet, range.from))
      offerDates(this.#grid, sheet, range, this.input)
    this.#grid.runHooks('openEditor', row, col, focusMode, source)
  }

  #close(): void {
    this.#edited = null
    this.#picker.finish()
    this.#inputs.close()
    this.#overlay.hide()
    this.#references.show(null)
    this.#grid.selections.multiSelections.isShown = true
    announceFormulaMode(this.#grid, false, this.data)
    this.data.setOpenState(false)
    this.#showCorner(true)
    this.#grid.getUIBridge().editor.datePicker.hide()
    this.#grid.runHooks('closeEditor')
  }

  /** The corner of the selection, by which cells are filled, is hidden during an edit. */
  #showCorner(isShown: boolean): void {
    const area = this.#grid.selections.multiSelections.getActive()
    if (area) area.hasCorner = isShown
    this.#grid.fastRender()
  }

  #place(): void {
    const edited = this.#edited
    if (!edited) return
    // Others may merge cells and part them meanwhile.
    edited.range = toCellRange(edited.sheet, edited.range.from)
    if (!this.#overlay.place(edited.sheet, edited.range)) edited.isLocated = true
    this.#showTips(edited)
  }

  #showLook({ sheet, range }: EditedCell): void {
    if (this.input.isFormulaMode) clearCellLook(this.input.element)
    else applyCellLook(this.input.element, sheet, range.from)
  }

  #showTips(edited: EditedCell): void {
    this.#overlay.showTips(edited, this.getActiveInput() === this.#inputs.bar)
  }

  #isInText(target: EventTarget | null): boolean {
    if (!(target instanceof Node)) return false
    return this.#overlay.contains(target) || this.#inputs.bar?.root.contains(target) === true
  }

  /** After something else of the host's had the focus, such as the tab of another sheet */
  #returnToFormula(): void {
    if (!this.input.isFormulaMode || this.getActiveInput().isFocused()) return
    this.#inputs.returnFocus()
  }
}

/** The cell's own font, and the look of a link where it shows one */
function findFont(sheet: Sheet, { row, col }: Coord, isLink: boolean): FontRecord {
  const font = sheet.getComputedCellStyle(row, col).getFont().clone()
  if (isLink) font.assign({ underline: true, color: font.color || linkFont.color })
  return font
}

function closeFormula(value: EditedValue): EditedValue {
  const text = toText(value)
  return text.startsWith('=') ? closeFormulaParens(text) : value
}
