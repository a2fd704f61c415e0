import type { ConditionalStyle } from '../../../model/cells/cell-properties.ts'
import type { FontRecord, FontValues } from '../../../model/style/part-records.ts'
import type { RichTextValue } from '../../../model/style/rich-text-value.ts'
import { SelectionSaver, type TextRange } from '../../../shared/text-selection.ts'
import { getTextRange, listLeaves, selectText } from './element-text.ts'
import { renderRuns } from './render-runs.ts'
import { TextRunList } from './text-run-list.ts'

/**
 * The element in which a cell's text is typed. The browser edits it, and the list of runs follows. A span
 * keeps the number of its run however the browser cuts it, so no font is ever read back from its style.
 */
export class RichTextEditor {
  readonly element = document.createElement('div')
  protected readonly listening = new AbortController()
  protected showsFonts = true
  #textList = new TextRunList()
  /** The list that the spans were made from, and that their numbers refer to */
  #rendered = this.#textList
  #defaultStyle: FontRecord | null = null
  /** Shown over every font, and never stored */
  #overrideStyle: ConditionalStyle | null = null
  /** Shared by the inputs that show the same text */
  readonly #saver: SelectionSaver<RichTextEditor>

  constructor(saver = new SelectionSaver<RichTextEditor>()) {
    this.#saver = saver
    const { element } = this
    element.contentEditable = 'true'
    element.spellcheck = true
    const { signal } = this.listening
    element.addEventListener('keydown', event => this.onKeyDown(event), { signal })
    element.addEventListener('beforeinput', event => this.onBeforeInput(event), { signal })
    element.addEventListener('paste', event => this.onPaste(event), { signal })
  }

  get textList(): TextRunList {
    return this.#textList
  }

  isFocused(): boolean {
    return document.activeElement === this.element
  }

  focus(keepsCaret = false): void {
    this.element.focus({ preventScroll: true })
    if (!keepsCaret) this.setCaretToLast()
  }

  setCaretToLast(): void {
    const end = this.#textList.getPlainText().length
    this.setSelection({ start: end, end })
  }

  getSelection(): TextRange | null {
    return getTextRange(this.element)
  }

  setSelection(range: TextRange): void {
    selectText(this.element, range)
  }

  /** Called before the focus goes elsewhere, such as to the host's buttons for fonts. */
  saveSelection(): void {
    const range = this.getSelection()
    if (range) this.#saver.save(range, this)
  }

  /** Selects again what was saved, in the input that it belongs to, and forgets it. */
  restoreSavedSelection(): void {
    this.#saver.restore()
  }

  clearSavedSelection(): void {
    this.#saver.clear()
  }

  setLook(defaultStyle: FontRecord | null, overrideStyle: ConditionalStyle | null): void {
    this.#defaultStyle = defaultStyle
    this.#overrideStyle = overrideStyle
  }

  setValue(value: string | RichTextValue): void {
    this.setTextList(TextRunList.fromValue(value, this.#defaultStyle))
  }

  /** Replaces what is selected. The caret then stands behind the text, or with `keepsCaret` before it. */
  insertText(text: string, keepsCaret = false): void {
    if (!this.isFocused()) this.focus(true)
    const range = this.getSelection()
    if (!range) return
    const caret = keepsCaret ? range.start : range.start + text.length
    this.changeText(this.#textList.replace(range, text), { start: caret, end: caret })
  }

  /** Answers whether there was anything to style. */
  setStyle(font: Partial<FontValues>, range = this.getSelection()): boolean {
    if (!range || range.start === range.end) return false
    this.changeText(this.#textList.setStyle(range, font), range)
    return true
  }

  destroy(): void {
    this.listening.abort()
    this.element.remove()
  }

  /** Shows the list, and loses the caret. */
  protected setTextList(list: TextRunList): void {
    this.#textList = this.interpret(list)
    this.#rendered = this.#textList
    this.element.replaceChildren(renderRuns(this.#textList, this.#overrideStyle, this.showsFonts))
  }

  /** An edit that isn't the browser's own */
  protected changeText(list: TextRunList, range: TextRange): void {
    this.setTextList(list)
    this.setSelection(range)
  }

  /** For subclasses that mark up parts of a text, as references in formulas. */
  protected interpret(list: TextRunList): TextRunList {
    return list
  }

  /** Takes over what the browser has made of the element. Subclasses call it after each input. */
  protected parse(): void {
    const leaves = listLeaves(this.element)
    if (leaves.at(-1)?.node instanceof HTMLBRElement) leaves.pop()
    const runs = leaves.map(({ node, text }) => {
      const index = node.parentElement?.closest<HTMLElement>('[data-run]')?.dataset.run
      return { text, style: this.#rendered.texts[Number(index ?? -1)]?.style ?? null }
    })
    this.#textList = this.interpret(new TextRunList(runs, this.#defaultStyle))
  }

  protected onKeyDown(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || event.isComposing) return
    event.preventDefault()
    this.insertText('\n')
  }

  /** Browsers would wrap new lines into elements of their own. Keyboards on a screen send no Enter. */
  protected onBeforeInput(event: InputEvent): void {
    if (event.inputType !== 'insertParagraph' && event.inputType !== 'insertLineBreak') return
    event.preventDefault()
    this.insertText('\n')
  }

  /** Takes over the text of what is pasted, without its look. */
  protected onPaste(event: ClipboardEvent): void {
    event.preventDefault()
    event.stopPropagation()
    const text = event.clipboardData?.getData('text/plain').replaceAll('\r\n', '\n')
    if (text) this.insertText(text)
  }
}
