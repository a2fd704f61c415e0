import { watchSyncEffect } from 'vue'
import type { GridInstance } from '../../grid/grid-instance.ts'
import type { ConditionalStyle } from '../../model/cells/cell-properties.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { FontRecord } from '../../model/style/part-records.ts'
import { announceInput } from './announce-input.ts'
import type { CellEditorData } from './cell-editor-data.ts'
import { CellInput, type CellInputOwner, createInputParts } from './cell-input.ts'
import { ArgumentTip } from './formula/argument-tip.ts'
import { FunctionMenu } from './formula/function-menu.ts'
import { FormulaBarInput } from './formula-bar-input.ts'

/** The input over the cell and, once a page has asked for it, that in the formula bar. Both show the same text. */
export class InputPair {
  readonly input: CellInput
  readonly #grid: GridInstance
  readonly #owner: CellInputOwner
  readonly #data: CellEditorData
  readonly #menu = new FunctionMenu(name => this.active.insertFormulaText(name))
  readonly #tip = new ArgumentTip()
  readonly #parts = createInputParts({
    formulaMenu: this.#menu,
    formulaTip: this.#tip,
    validMenu: null,
  })
  #bar: FormulaBarInput | null = null
  readonly #stopShowingDirection: () => void

  constructor(grid: GridInstance, owner: CellInputOwner, data: CellEditorData) {
    this.#grid = grid
    this.#owner = owner
    this.#data = data
    this.input = new CellInput(owner, this.#parts)
    announceInput(grid, this.input, data)
    this.#stopShowingDirection = watchSyncEffect(() => this.#showDirection())
  }

  get bar(): FormulaBarInput | null {
    return this.#bar
  }

  /** The one that has the caret */
  get active(): CellInput {
    return this.#bar?.isFocused() ? this.#bar : this.input
  }

  createBar(): FormulaBarInput {
    const bar = new FormulaBarInput(this.#grid, this.#owner, this.#parts)
    announceInput(this.#grid, bar, this.#data)
    this.#bar = bar
    bar.describe(this.input.element.ariaLabel ?? '')
    this.#showDirection()
    return bar
  }

  describe(text: string): void {
    for (const input of this.#list()) input.describe(text)
  }

  setLook(font: FontRecord, override: ConditionalStyle | null): void {
    for (const input of this.#list()) input.setLook(font, override)
  }

  /** Has the other input show the text that was typed into one of them. */
  share(typed: CellInput, sheet: Sheet): void {
    const other = typed === this.input ? this.#bar : this.input
    other?.follow(sheet, typed.textList)
  }

  /** The input over the cell keeps the focus, to begin the next edit. */
  close(): void {
    if (this.#bar?.isFocused()) this.input.focus()
    this.input.close()
    this.#bar?.close()
  }

  /** Gives the focus back to the input that had it last. */
  returnFocus(): void {
    const input = this.#parts.saver.input ?? this.input
    input.focus(true)
  }

  destroy(): void {
    this.#stopShowingDirection()
    this.input.destroy()
    this.#bar?.destroy()
    this.#menu.destroy()
    this.#tip.destroy()
  }

  #list(): readonly CellInput[] {
    return this.#bar ? [this.input, this.#bar] : [this.input]
  }

  /** "auto" lets the browser find out the direction from the text. */
  #showDirection(): void {
    const { direction, isFormulaMode, autoUpdateDir } = this.#data
    const shown = autoUpdateDir && !isFormulaMode ? 'auto' : direction
    for (const input of this.#list()) input.element.dir = shown
  }
}
