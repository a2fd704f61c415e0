import type { HighlightOptions } from '#om/framework/components/use-highlight-redraw.ts'
import type { HighlightRecord } from '#om/shell/stores/highlight.ts'
import type * as engine from '#sheet/grid/engine/sheet-engine.ts'

export type { InstanceKey, LoadingController } from '#sheet/grid/engine/sheet-engine.ts'

/** What the viewer asks of the spreadsheet engine. */
export type SheetApi = Pick<
  typeof engine,
  'init' | 'destroy' | 'setZoom' | 'updateSize' | 'scrollOffset'
> & {
  readonly print?: (
    key: engine.InstanceKey,
    title: string,
    frame: HTMLIFrameElement,
  ) => Promise<void>
  readonly updateHighlight?: (
    key: engine.InstanceKey,
    highlights: readonly HighlightRecord[],
    options?: HighlightOptions,
  ) => Promise<void>
}
