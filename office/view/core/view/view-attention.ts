import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { EditorView } from './editor-view.ts'

/** Leads people to a place in a view: gives it the focus and scrolls there, at once or at the end of the next flush. */
export class ViewAttention {
  readonly #view: EditorView

  constructor(view: EditorView) {
    this.#view = view
  }

  /** With `includeAsyncFocus`, also when the next flush will give it the focus. */
  hasFocus({ includeAsyncFocus }: { readonly includeAsyncFocus?: boolean } = {}): boolean {
    if (includeAsyncFocus && this.#view.operation?.focus) return true
    return this.#view.getPlugin('input')?.hasFocus() ?? false
  }

  doFocus(): void {
    this.#view.getPlugin('input')?.focus()
  }

  focus(immediate?: boolean): void {
    if (immediate) this.doFocus()
    else this.#view.ensureOperation().focus = true
  }

  cancelFocus(): void {
    if (this.#view.operation) this.#view.operation.focus = false
  }

  scrollIntoView(target: number | true = true, options?: object): void {
    const operation = this.#view.ensureOperation()
    operation.scrollIntoView = target
    operation.scrollOptions = options
  }

  doScroll(target: number | MultiSelection, options?: object): void {
    this.#view.getPlugin('scroll')?.scroll(target, options)
  }
}
