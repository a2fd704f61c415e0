/*
 * Turns a highlight target into a marker and a scroll. The target's type picks a finder, which
 * looks for the place in the document's root. That place then goes to a pair of callbacks from the
 * constructor, one that marks and one that scrolls. Selections and page indexes use different
 * pairs but end in the same helper, which obeys the skip options. Nothing is remembered between
 * calls, so whoever highlights must keep the returned remover.
 */
import { SuggestionComment } from '#office/model/comments/suggestion-comment.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import {
  findCommentStart,
  findDrawing,
  findInEditArea,
  findWatermarkedPage,
} from './highlight-targets.ts'
import type {
  HighlightContext,
  Highlighter,
  HighlightOptions,
  HighlightResult,
  HighlightTarget,
} from './highlighter.ts'
import type { RemoveMarker } from './markers.ts'

type Callback<Place, Result> = (
  place: Place,
  target: HighlightTarget,
  options: HighlightOptions,
) => Result

export interface HighlightCallbacks {
  readonly markSelection: Callback<MultiSelection, RemoveMarker>
  readonly markPage: Callback<number, RemoveMarker>
  readonly scrollToSelection: Callback<MultiSelection, Promise<void>>
  readonly scrollToPage: Callback<number, Promise<void>>
}

/** Finds what is to be highlighted in a document, marks it and brings it into sight. */
export class HighlightManager implements Highlighter {
  readonly #callbacks: HighlightCallbacks

  constructor(callbacks: HighlightCallbacks) {
    this.#callbacks = callbacks
  }

  /** Nothing for a target that the document doesn't have, and for those of other file types. */
  highlight(
    context: HighlightContext,
    target: HighlightTarget,
    options: HighlightOptions = {},
  ): HighlightResult | undefined {
    // These fields are `unknown`, as a target may hold anything: the finders check the drawing id
    // and the path, and the comment id is turned into a string.
    const { type, drawingId, childPath, commentId } = target
    if (type === 'watermark') return this.highlightWatermark(context, target, options)
    if (type === 'drawing') return this.highlightDrawing(context, drawingId, target, options)
    if (type === 'edit_area') return this.highlightEditArea(context, childPath, target, options)
    if (type === 'comment') return this.highlightComment(context, commentId, target, options)
    return undefined
  }

  /** Marks a single page, as the others show the same watermark. */
  highlightWatermark(
    { root }: HighlightContext,
    target: HighlightTarget,
    options: HighlightOptions,
  ): HighlightResult {
    // Calls `show` without a test, since page index 0 is a valid place that a check like the one
    // in `#showSelection` would drop.
    const { markPage, scrollToPage } = this.#callbacks
    return show(findWatermarkedPage(root), target, options, markPage, scrollToPage)
  }

  highlightDrawing(
    { root }: HighlightContext,
    id: unknown,
    target: HighlightTarget,
    options: HighlightOptions,
  ): HighlightResult | undefined {
    return this.#showSelection(findDrawing(root, id), target, options)
  }

  highlightEditArea(
    { root }: HighlightContext,
    childPath: unknown,
    target: HighlightTarget,
    options: HighlightOptions,
  ): HighlightResult | undefined {
    return this.#showSelection(findInEditArea(root, childPath), target, options)
  }

  highlightComment(
    { root, commentStore }: HighlightContext,
    id: unknown,
    target: HighlightTarget,
    options: HighlightOptions,
  ): HighlightResult | undefined {
    const comment = commentStore.getCommentById(String(id))
    // Other comments don't know what they are about.
    const ranges = comment instanceof SuggestionComment ? comment.ranges : undefined
    return this.#showSelection(findCommentStart(root, ranges), target, options)
  }

  #showSelection(
    selection: MultiSelection | undefined,
    target: HighlightTarget,
    options: HighlightOptions,
  ): HighlightResult | undefined {
    const { markSelection, scrollToSelection } = this.#callbacks
    // Without a selection, neither callback runs and the caller gets undefined.
    return selection && show(selection, target, options, markSelection, scrollToSelection)
  }
}

function show<Place>(
  place: Place,
  target: HighlightTarget,
  options: HighlightOptions,
  mark: Callback<Place, RemoveMarker>,
  scroll: Callback<Place, Promise<void>>,
): HighlightResult {
  // The marker is put in place before the scroll starts, and the scroll isn't awaited: its promise
  // is handed on, so a caller can remove the marker while scrolling still goes on.
  const removeMarker = options.skipMarker ? undefined : mark(place, target, options)
  const scrollPromise = options.skipScroll ? undefined : scroll(place, target, options)
  return { removeMarker, scrollPromise }
}
