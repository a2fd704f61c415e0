import type { HighlightTarget } from '#office/layout/viewer/highlights/highlighter.ts'
import {
  HighlightMarkers,
  highlightScrollOptions,
  type RemoveMarker,
  type StyleMarker,
} from '#office/layout/viewer/highlights/markers.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { boundsOfObjects } from './bounds-of-objects.ts'
import type { SlideHighlightCallbacks } from './slide-highlight-manager.ts'

/** The element that holds the objects of the slide around a position; nothing for one that isn't drawn. */
export type FindObjectLayer = ($pos: ResolvedPos) => Element | undefined

/** Draws the markers of a presentation's highlights, and scrolls to them. */
export class SlideHighlightDrawer implements SlideHighlightCallbacks {
  readonly #view: EditorView
  readonly #findLayer: FindObjectLayer
  readonly #markers: HighlightMarkers

  constructor(view: EditorView, findLayer: FindObjectLayer, styleMarker: StyleMarker) {
    this.#view = view
    this.#findLayer = findLayer
    this.#markers = new HighlightMarkers(view, styleMarker)
  }

  // These are called as plain functions.

  readonly markSelection = (selection: MultiSelection, target: HighlightTarget): RemoveMarker => {
    if (selection.$editor) return this.#markers.markText(selection, target)
    const slide = this.#findLayer(selection.$from())?.parentElement
    const rect = slide && selection.is('Floating') ? boundsOfObjects(selection) : undefined
    return this.#markers.cover(slide, target, rect)
  }

  readonly scrollToSelection = async (selection: MultiSelection): Promise<void> => {
    await this.#view.getPlugin('scroll')?.scroll(selection, highlightScrollOptions)
  }
}
