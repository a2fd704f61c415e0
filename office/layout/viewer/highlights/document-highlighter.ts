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
  marker.style.cssText =
    'position: absolute; left: 0; top: 0; width: 100%; height: 100%; pointer-events: none'
  return marker
}

/** Draws the markers of a document's highlights, and scrolls to them. */
export function createDocumentHighlighter(
  pm: EditorView,
  styleMarker: StyleMarker,
): HighlightCallbacks {
  const paginator = pm.getPlugin<PaginatorPlugin>('paginator')!
  const getScroll = () => pm.getPlugin<ScrollPlugin>('scroll')

  const putMarker = (container: Element | null | undefined, target: HighlightTarget) => {
    if (!container) return undefined
    const marker = createHighlightMarker()
    styleMarker(marker, target)
    container.append(marker)
    return marker
  }

  const markFloating = (drawing: Node, target: HighlightTarget): RemoveMarker => {
    const blocker = paginator.getBlocker(drawing.getAttrValue<string>('id') ?? '')
    const page = blocker && paginator.getPageDOM(blocker.page_index)
    if (!page) return undefined
    const type = pm.schema.nodeType('page') as PageType
    const marker = putMarker(type.getGraphContainerDOM(page), target)
    if (!marker) return undefined
    // What is in a page keeps its own measures at every zoom, and so does the marker.
    const { rect, inner_top, inner_bottom } = blocker
    marker.style.left = `${rect.left}px`
    marker.style.top = `${inner_top}px`
    marker.style.width = `${rect.right - rect.left}px`
    marker.style.height = `${inner_bottom - inner_top}px`
    return () => marker.remove()
  }

  return {
    markSelection(selection: MultiSelection, target): RemoveMarker {
      if (selection.is('BreakGraph')) {
        return markFloating((selection as MultiBreakGraphSelection).node(), target)
      }
      if (!selection.$editor) return undefined
      const control = pm.getPlugin<IndicatorPlugin>('indicator')?.getSelectionControl()
      // A caret's own colour would hide that of the highlight.
      const options = { extend_line_end: true, color: 'transparent' }
      const indicator = control?.createIndicator(selection, options)
      if (!indicator) return undefined
      indicator.forEach(element => {
        // Highlights are printed, and have a colour of their own.
        element.classList.remove(nonPrintableClass, 'DocEngine-indicator-overlay-selection')
        styleMarker(element, target)
      })
      return () => indicator.clear()
    },
    markPage(index, target): RemoveMarker {
      const marker = putMarker(paginator.getPageDOM(index), target)
      return marker && (() => marker.remove())
    },
    async scrollToSelection(selection) {
      await getScroll()?.scroll(selection, highlightScrollOptions)
    },
    async scrollToPage(index) {
      await getScroll()?.scroll(paginator.getPageDOM(index), highlightScrollOptions)
    },
  }
}
