import type { Node } from '#office/model/nodes/node.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { PageType } from '#office/schema/containers/page.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { PaginatorPlugin } from '../../pagination/paginator-plugin.ts'
import type { RestingPagesPlugin } from '../resting-pages-plugin.ts'
import type { HighlightCallbacks } from './highlight-manager.ts'
import type { HighlightTarget } from './highlighter.ts'
import {
  HighlightMarkers,
  highlightScrollOptions,
  type RemoveMarker,
  type StyleMarker,
} from './markers.ts'

/** Draws the markers of a document's highlights, and scrolls to them. */
export class DocumentHighlightDrawer implements HighlightCallbacks {
  readonly #view: EditorView
  readonly #pages: PaginatorPlugin
  readonly #markers: HighlightMarkers

  constructor(view: EditorView, styleMarker: StyleMarker) {
    this.#view = view
    this.#pages = view.getPlugin('paginator')!
    this.#markers = new HighlightMarkers(view, styleMarker)
  }

  get #restingPages(): RestingPagesPlugin | undefined {
    return this.#view.getPlugin('resting_pages')
  }

  // Fields, as the manager calls them without their object.

  readonly markSelection = (selection: MultiSelection, target: HighlightTarget): RemoveMarker => {
    if (selection.is('BreakGraph')) {
      return this.#markFloating(selection.node(), target)
    }
    // Its pages may be far from the view, where no text is drawn.
    this.#restingPages?.showRange(startOf(selection), endOf(selection))
    return this.#markers.markText(selection, target)
  }

  readonly markPage = (index: number, target: HighlightTarget): RemoveMarker =>
    this.#markers.cover(this.#pages.getPageDOM(index), target)

  readonly scrollToSelection = (selection: MultiSelection): Promise<void> => {
    this.#restingPages?.showRange(startOf(selection))
    return this.#scrollTo(selection)
  }

  readonly scrollToPage = (index: number): Promise<void> =>
    this.#scrollTo(this.#pages.getPageDOM(index))

  /** The paginator's blocker says where a floating drawing is: the room that text leaves free for it. */
  #markFloating(drawing: Node, target: HighlightTarget): RemoveMarker {
    const blocker = this.#pages.getBlocker(drawing.getAttrValue<string>('id') ?? '')
    const page = blocker && this.#pages.getPageDOM(blocker.page_index)
    if (!page) return undefined
    const type = this.#view.schema.nodeType('page') as PageType
    const { inner_top: top, inner_bottom: bottom } = blocker
    const rect = { left: blocker.rect.left, top, right: blocker.rect.right, bottom }
    return this.#markers.cover(type.getGraphContainerDOM(page), target, rect)
  }

  async #scrollTo(place: MultiSelection | Element | undefined): Promise<void> {
    await this.#view.getPlugin('scroll')?.scroll(place, highlightScrollOptions)
  }
}

// Selected cells have a range each, and `from` and `to` are those of a single one.

function startOf(selection: MultiSelection): number {
  return selection.ranges.reduce((first, { from }) => Math.min(first, from), selection.from())
}

function endOf(selection: MultiSelection): number {
  return selection.ranges.reduce((last, { to }) => Math.max(last, to), selection.to())
}
