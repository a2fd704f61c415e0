import type {
  HighlightContext,
  Highlighter,
  HighlightOptions,
  HighlightResult,
  HighlightTarget,
} from '#office/layout/viewer/highlights/highlighter.ts'
import type { RemoveMarker } from '#office/layout/viewer/highlights/markers.ts'
import { SuggestionComment } from '#office/model/comments/suggestion-comment.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { findObject, findSlideById, selectContent, selectWhole } from './slide-targets.ts'

type Callback<Result> = (
  selection: MultiSelection,
  target: HighlightTarget,
  options: HighlightOptions,
) => Result

export interface SlideHighlightCallbacks {
  readonly markSelection: Callback<RemoveMarker>
  readonly scrollToSelection: Callback<Promise<void>>
}

/** What `highlight` was called with. */
interface Request {
  readonly context: HighlightContext
  readonly target: HighlightTarget
  readonly options: HighlightOptions
}

/** Finds what is to be highlighted in a presentation, marks it and brings it into sight. */
export class SlideHighlightManager implements Highlighter {
  readonly #callbacks: SlideHighlightCallbacks

  constructor(callbacks: SlideHighlightCallbacks) {
    this.#callbacks = callbacks
  }

  /** Nothing for a target that the presentation doesn't have, and for those of other file types. */
  highlight(
    context: HighlightContext,
    target: HighlightTarget,
    options: HighlightOptions = {},
  ): HighlightResult | undefined {
    const request = { context, target, options }
    const { type, slideId, floatingId, fileId, commentId } = target
    if (type === 'slide') return this.highlightSlide(slideId, request)
    if (type === 'note') return this.highlightNote(slideId, request)
    // A target with a file id is a picture or another file, which is marked as a whole.
    if (type === 'floating') return this.highlightFloating(slideId, floatingId, !fileId, request)
    if (type === 'comment') return this.highlightComment(commentId, request)
    return undefined
  }

  highlightSlide(slideId: unknown, request: Request): HighlightResult | undefined {
    const { root } = request.context
    const slide = findSlideById(root, slideId)
    const selection = slide && selectWhole(root, slide)
    return selection && this.#show(selection, selection, request)
  }

  /** Notes aren't shown: the slide stands for them. */
  highlightNote(slideId: unknown, request: Request): HighlightResult | undefined {
    return this.highlightSlide(slideId, request)
  }

  /** `marksContent` is for its text or its cells; else the whole object is marked. */
  highlightFloating(
    slideId: unknown,
    floatingId: unknown,
    marksContent: boolean,
    request: Request,
  ): HighlightResult | undefined {
    const { root } = request.context
    const slide = findSlideById(root, slideId)
    const object = slide && findObject(slide, floatingId)
    const whole = object && selectWhole(root, object)
    if (!whole) return undefined
    const content = marksContent ? selectContent(root, object) : undefined
    return this.#show(content ?? whole, whole, request)
  }

  /** Marks the object in which the comment's range begins, or else the slide. */
  highlightComment(commentId: unknown, request: Request): HighlightResult | undefined {
    const { root, commentStore } = request.context
    const comment = commentStore.getCommentById(String(commentId))
    const start = comment instanceof SuggestionComment ? comment.ranges[0] : undefined
    if (start === undefined) return undefined
    // The range of a comment on a whole object begins before the object, which `findNode` counts, too.
    const $start = root.resolve(start)
    const slideId = $start.findNode('AbstractSlide')?.attrs.id
    const floatingId = $start.findNode('FloatingObject')?.attrs.id
    return floatingId
      ? this.highlightFloating(slideId, floatingId, true, request)
      : this.highlightSlide(slideId, request)
  }

  #show(
    marked: MultiSelection,
    scrolledTo: MultiSelection,
    { target, options }: Request,
  ): HighlightResult {
    const { markSelection, scrollToSelection } = this.#callbacks
    return {
      removeMarker: options.skipMarker ? undefined : markSelection(marked, target, options),
      scrollPromise: options.skipScroll
        ? undefined
        : scrollToSelection(scrolledTo, target, options),
    }
  }
}
