/*
 * Measures the document for the selection of everything by its resting pages plus the
 * `PageDecorate` element, and takes the ends of that selection from the pages in view.
 */
import type { SelectedEnds } from '#common/copying/whole-selection.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { WholeSelectionPlugin } from './whole-selection-plugin.ts'

export class DocumentWholeSelectionPlugin extends WholeSelectionPlugin {
  static override readonly pluginDependency: readonly PluginName[] = ['paginator', 'resting_pages']

  readonly #paginator = this.pm.getPlugin('paginator')!
  readonly #restingPages = this.pm.getPlugin('resting_pages')!

  /** The elements of the text, and of the headers and footers from which the pages have their copies. */
  protected override countElements(): number {
    const decorators = this.pm.doc.queryChildNode('PageDecorate')?.dom
    // Only descendants count, not the `PageDecorate` element itself; without such a node or its
    // element, this adds 0.
    const count = decorators?.getElementsByTagName('*').length ?? 0
    return this.#restingPages.getElementCount() + count
  }

  protected override findEndsInView(): SelectedEnds {
    // With a single page in view, both ends are the same element.
    const [first, last] = this.#restingPages.getPagesInView()
    return [this.#paginator.getPageDOM(first)!, this.#paginator.getPageDOM(last)!]
  }
}
