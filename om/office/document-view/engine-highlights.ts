import type { HighlightListResult } from '#office/layout/viewer/highlights/highlighter.ts'
import type { ViewerPlugin } from '#office/layout/viewer/viewer-plugin.ts'
import type { HighlightOptions } from '#om/framework/components/use-highlight-redraw.ts'
import type { HighlightRecord } from '#om/shell/stores/highlight.ts'

/** The host's highlights in one document, whose pages may come one after the other. */
export class EngineHighlights {
  readonly #getViewer: () => ViewerPlugin | undefined
  /** Null while nothing is highlighted. */
  promise: Promise<HighlightListResult> | null = null
  #records: readonly HighlightRecord[] = []
  #options: HighlightOptions | undefined

  constructor(getViewer: () => ViewerPlugin | undefined) {
    this.#getViewer = getViewer
  }

  update(records: readonly HighlightRecord[] | null, options?: HighlightOptions): void {
    this.clean()
    if (!records) return
    this.#records = records
    this.#options = options
    this.promise = this.#getViewer()?.highlight(records, options) ?? null
  }

  /** To be called when there are more pages, on which some may stand. The view moves only to the first that is found. */
  lookAgain(): void {
    const { promise } = this
    const records = this.#records
    const skipsScroll = this.#options?.skipScroll === true
    promise?.then(
      ({ isFirstFound }) => {
        if (promise !== this.promise) return
        this.update(records, { skipScroll: isFirstFound || skipsScroll })
      },
      () => {
        // The view has gone.
      },
    )
  }

  clean(): void {
    this.promise?.then(
      ({ removeMarker }) => removeMarker?.(),
      () => {
        // The view has gone, and its markers went with it.
      },
    )
    this.promise = null
  }
}
