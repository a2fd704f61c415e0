import { type SelectedEnds, WholeSelection } from '#common/copying/whole-selection.ts'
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
  /** Whether pages are still to come, which would all be in what the browser has selected. */
  readonly isGrowing?: () => boolean
}

/** The elements of some thirty full pages. In unusual documents, browsers take a second for 5,000 of them. */
const defaultMaximum = 10_000

/** Lets people select all of a long document, of which the browser only selects the pages near the view. */
export abstract class WholeSelectionPlugin extends EditorPlugin<WholeSelectionOptions> {
  static override readonly pluginName = 'whole_selection'
  static override readonly pluginDependency: readonly PluginName[] = ['scroll']

  readonly #maximum = this.options.maximum ?? defaultMaximum
  readonly #selection: WholeSelection = new WholeSelection(this.pm.root, () => {
    const count = this.countElements()
    // A document that is short now may have been selected while pages were still to come.
    const isGrown = this.options.isGrowing?.() || this.#selection.getRange() !== null
    return count > this.#maximum || (isGrown && count > 0) ? this.findEndsInView() : null
  })

  /** of all pages together */
  protected abstract countElements(): number
  /** The first and the last page near the view. */
  protected abstract findEndsInView(): SelectedEnds

  override bindEvents(): void {
    const view = this.pm
    const selection = this.#selection
    this.bindEvent(view.root, 'selectstart', selection.onSelectStart, selection)
    this.bindEvent(view.root, 'selectionchange', selection.onSelectionChange, selection)
    this.bindEvent(view.content, 'mousedown', selection.onMouseDown, selection)
    // After other listeners, which draw the pages that come into view.
    this.bindEvent(view, 'scroll', selection.follow, selection, { priority: -100 })
    this.bindEvent(view, 'scrollClientSizeChange', selection.follow, selection, { priority: -100 })
    this.bindEvent(view, 'zoomValueChange', selection.follow, selection, { priority: -100 })
    this.bindEvent(view, 'drawProgressive', selection.follow, selection, { priority: -100 })
  }

  /** All that there is, or null if something else is selected. */
  getRange(): Range | null {
    return this.#selection.getRange()
  }
}
