import type { EditorView } from '../view/editor-view.ts'

/** Something that a view makes for its plugins and that ends with the view at the latest. */
export abstract class ViewHelper {
  /** the view, called so as in plugins */
  readonly pm: EditorView
  destroyed = false

  constructor(view: EditorView) {
    this.pm = view
  }

  isDestroyed(): boolean {
    return this.destroyed
  }

  destroy(): void {
    if (this.destroyed) return
    // First, because `onDestroy` calls back into the view, which destroys the helper.
    this.destroyed = true
    this.onDestroy()
  }

  /** A subclass cleans up after itself, then has the base take it out of the view. */
  protected onDestroy(): void {
    this.pm.destroyHelper(this)
  }
}
