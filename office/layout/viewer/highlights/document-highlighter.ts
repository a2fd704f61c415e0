/*
 * Lays markers over text, floating drawings or whole pages, and scrolls to such places. Text is
 * marked by the indicator plugin, which makes the elements itself; drawings and pages get a single
 * box put into the page's DOM. Both kinds go through the same `StyleMarker`. No list of markers is
 * kept here: the caller gets a function that removes what was drawn, or `undefined` if nothing
 * could be marked.
 */
import type { Node } from '#office/model/nodes/node.ts'
import type { MultiBreakGraphSelection } from '#office/model/selection/multi-inline-selection.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { PageType } from '#office/schema/containers/page.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { PaginatorPlugin } from '../../pagination/paginator-plugin.ts'
import { nonPrintableClass } from '../indicators/indicator.ts'
import type { IndicatorPlugin } from '../indicators/indicator-plugin.ts'
import type { ScrollOptions } from '../scroll/scroll-delta.ts'
import type { ScrollPlugin } from '../scroll/scroll-plugin.ts'
import type { HighlightTarget } from '../viewer-plugin.ts'
import type { HighlightCallbacks, RemoveMarker } from './highlight-manager.ts'

/**
 * Called for each element of a marker, so possibly several times for one text.
 */
export type StyleMarker = (marker: HTMLElement, target: HighlightTarget) => void

/** The start of what is highlighted comes to the scroller's corner, even if it was in sight. */
export const highlightScrollOptions: ScrollOptions = {
  edge: 'left-top',
  force: true,
  textRangeSide: 'from',
  fix_line_height: true,
}

/** Covers the element that it is put into. */
export function createHighlightMarker(): HTMLElement {
  const marker = document.createElement('div')
  // The box fills its container unless `#markFloating` gives it measures. Presses go through to
  // what lies below.
  marker.style.cssText =
    'position: absolute; left: 0; top: 0; width: 100%; height: 100%; pointer-events: none'
  return marker
}

/** Draws the markers of a document's highlights, and scrolls to them. */
export class DocumentHighlighter implements HighlightCallbacks {
  readonly #pm: EditorView
  readonly #pages: PaginatorPlugin
  readonly #styleMarker: StyleMarker

  constructor(pm: EditorView, styleMarker: StyleMarker) {
    this.#pm = pm
    // The paginator is required, whereas the indicator and scroll plugins are asked for at each
    // use and may be absent.
    this.#pages = pm.getPlugin<PaginatorPlugin>('paginator')!
    this.#styleMarker = styleMarker
  }

  // These are called as plain functions.

  readonly markSelection = (selection: MultiSelection, target: HighlightTarget): RemoveMarker =>
    selection.is('BreakGraph')
      ? this.#markFloating((selection as MultiBreakGraphSelection).node(), target)
      : this.#markText(selection, target)

  readonly markPage = (index: number, target: HighlightTarget): RemoveMarker => {
    const marker = this.#putMarker(this.#pages.getPageDOM(index), target)
    return marker && (() => marker.remove())
  }

  readonly scrollToSelection = (selection: MultiSelection): Promise<void> =>
    this.#scrollTo(selection)

  readonly scrollToPage = (index: number): Promise<void> =>
    this.#scrollTo(this.#pages.getPageDOM(index))

  #markText(selection: MultiSelection, target: HighlightTarget): RemoveMarker {
    if (!selection.$editor) return undefined
    const control = this.#pm.getPlugin<IndicatorPlugin>('indicator')?.getSelectionControl()
    // A caret's own colour would hide that of the highlight.
    const options = { extend_line_end: true, color: 'transparent' }
    const indicator = control?.createIndicator(selection, options)
    if (!indicator) return undefined
    indicator.forEach(element => {
      // Highlights are printed, and have a colour of their own.
      element.classList.remove(nonPrintableClass, 'DocEngine-indicator-overlay-selection')
      this.#styleMarker(element, target)
    })
    return () => indicator.clear()
  }

  /**
   * The paginator's blocker tells the page and the room of the drawing. Without a blocker, or
   * without DOM for its page, nothing is marked.
   */
  #markFloating(drawing: Node, target: HighlightTarget): RemoveMarker {
    const blocker = this.#pages.getBlocker(drawing.getAttrValue<string>('id') ?? '')
    const page = blocker && this.#pages.getPageDOM(blocker.page_index)
    if (!page) return undefined
    const type = this.#pm.schema.nodeType('page') as PageType
    const marker = this.#putMarker(type.getGraphContainerDOM(page), target)
    if (!marker) return undefined
    // What is in a page keeps its own measures at every zoom, and so does the marker.
    const { rect, inner_top, inner_bottom } = blocker
    // These replace the full size set at creation, and come after `#styleMarker` has run, so they
    // also win over any measures it set. A rect from 40 to 140 and inner heights from 20 to 70
    // give a box of 100 by 50.
    marker.style.left = `${rect.left}px`
    marker.style.top = `${inner_top}px`
    marker.style.width = `${rect.right - rect.left}px`
    marker.style.height = `${inner_bottom - inner_top}px`
    return () => marker.remove()
  }

  #putMarker(
    container: Element | null | undefined,
    target: HighlightTarget,
  ): HTMLElement | undefined {
    if (!container) return undefined
    const marker = createHighlightMarker()
    // Styled before it is put in, so the marker doesn't enter the page without its look.
    this.#styleMarker(marker, target)
    container.append(marker)
    return marker
  }

  /**
   * Without a scroll plugin this resolves and the view stays where it is.
   */
  async #scrollTo(place: MultiSelection | Element | undefined): Promise<void> {
    await this.#pm.getPlugin<ScrollPlugin>('scroll')?.scroll(place, highlightScrollOptions)
  }
}
