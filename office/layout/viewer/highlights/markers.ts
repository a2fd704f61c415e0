import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { indicatorClass, nonPrintableClass } from '../indicators/class-names.ts'
import type { ScrollOptions } from '../scroll/scroll-delta.ts'
import type { HighlightTarget } from './highlighter.ts'

/** Takes the marker away again. Absent when there was nothing to mark. */
export type RemoveMarker = (() => void) | undefined

export type StyleMarker = (marker: HTMLElement, target: HighlightTarget) => void

/** The start of what is highlighted comes to the scroller's corner, even if it was in sight. */
export const highlightScrollOptions: ScrollOptions = {
  edge: 'left-top',
  force: true,
  textRangeSide: 'from',
  fix_line_height: true,
}

/** Draws the markers of highlights. */
export class HighlightMarkers {
  readonly #view: EditorView
  readonly #style: StyleMarker

  constructor(view: EditorView, style: StyleMarker) {
    this.#view = view
    this.#style = style
  }

  /** Covers the element, or that part of it. What is in a page keeps its own px at every zoom. */
  cover(
    place: Element | null | undefined,
    target: HighlightTarget,
    rect?: BoundingBox,
  ): RemoveMarker {
    if (!place) return undefined
    const marker = createHighlightMarker()
    if (rect) {
      marker.style.left = `${rect.left}px`
      marker.style.top = `${rect.top}px`
      marker.style.width = `${rect.right - rect.left}px`
      marker.style.height = `${rect.bottom - rect.top}px`
    }
    this.#style(marker, target)
    place.append(marker)
    return () => marker.remove()
  }

  /** Marks text, a caret or table cells the way selections are drawn. */
  markText(selection: MultiSelection, target: HighlightTarget): RemoveMarker {
    if (!selection.$editor) return undefined
    const control = this.#view.getPlugin('indicator')?.getSelectionControl()
    // A caret's own colour would hide that of the highlight.
    const options = { extend_line_end: true, color: 'transparent' }
    const indicator = control?.createIndicator(selection, options)
    if (!indicator) return undefined
    indicator.forEach(element => {
      // Highlights are printed, and have a colour of their own.
      element.classList.remove(nonPrintableClass, `${indicatorClass}-overlay-selection`)
      this.#style(element, target)
    })
    return () => indicator.clear()
  }
}

/** Covers the element that it is put into. */
function createHighlightMarker(): HTMLElement {
  const marker = document.createElement('div')
  const place = { position: 'absolute', left: '0', top: '0', width: '100%', height: '100%' }
  Object.assign(marker.style, place, { pointerEvents: 'none' })
  return marker
}
