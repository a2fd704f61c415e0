import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly whole_selection: WholeSelectionPlugin
  }
}

export interface WholeSelectionOptions {
  /** how many elements the browser may have to lay out at once */
  readonly maximum?: number
}

/** Those of some thirty full pages. Strange ones take a second for 5,000. */
const defaultMaximum = 10_000

/**
 * The browser lays out all pages between the ends of its selection, which takes seconds in long documents. When
 * all of one is selected, it therefore only knows of the pages near the view, and is told anew when others
 * come there.
 */
export class WholeSelectionPlugin extends EditorPlugin<WholeSelectionOptions> {
  static override readonly pluginName = 'whole_selection'
  static override readonly pluginDependency: readonly PluginName[] = ['paginator', 'resting_pages']

  readonly #paginator = this.pm.getPlugin('paginator')!
  readonly #restingPages = this.pm.getPlugin('resting_pages')!
  readonly #maximum = this.options.maximum ?? defaultMaximum
  /** The first and the last page that the browser has selected; null when not all is. */
  #ends: readonly [Element, Element] | null = null

  override bindEvents(): void {
    const { pm } = this
    this.bindEvent(pm.root, 'selectstart', this.onSelectStart, this)
    this.bindEvent(pm.root, 'selectionchange', this.onSelectionChange, this)
    this.bindEvent(pm.content, 'mousedown', this.onMouseDown, this)
    // The pages that come into view are drawn by then.
    this.bindEvent(pm, 'scroll', this.onScroll, this, { priority: -100 })
    this.bindEvent(pm, 'scrollClientSizeChange', this.onScroll, this, { priority: -100 })
  }

  /** All that there is, or null if something else is selected. */
  getRange(): Range | null {
    if (!this.#ends) return null
    const range = this.pm.root.createRange()
    range.selectNodeContents(this.pm.root.body)
    return range
  }

  onSelectStart(event: Event): void {
    this.#ends = null
    const { body } = this.pm.root
    // A mouse that is pressed beside everything begins there, too.
    if (event.target !== body || body.matches(':active')) return
    if (this.#restingPages.getElementCount() <= this.#maximum) return
    event.preventDefault()
    this.#selectPagesInView()
  }

  onSelectionChange(): void {
    const selection = this.pm.root.getSelection()
    const [first, last] = this.#ends ?? []
    if (selection?.anchorNode !== first || selection?.focusNode !== last) this.#ends = null
  }

  /** With Shift, the browser selects from where its selection begins, which has to be where all does. */
  onMouseDown(event: MouseEvent): void {
    const all = event.shiftKey && event.button === 0 ? this.getRange() : null
    if (!all) return
    this.#ends = null
    this.pm.root.getSelection()?.collapse(all.startContainer, all.startOffset)
  }

  onScroll(): void {
    if (this.#ends) this.#selectPagesInView()
  }

  #selectPagesInView(): void {
    const [first, last] = this.#restingPages
      .getPagesInView()
      .map(index => this.#paginator.getPageDOM(index)!)
    if (first === this.#ends?.[0] && last === this.#ends?.[1]) return
    this.#ends = [first!, last!]
    this.pm.root.getSelection()?.setBaseAndExtent(first!, 0, last!, last!.childNodes.length)
  }
}
