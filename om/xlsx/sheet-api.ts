import type * as engine from '#sheet/grid/engine/sheet-engine.ts'

export type { InstanceKey, LoadingController } from '#sheet/grid/engine/sheet-engine.ts'

/** What the viewer asks of the spreadsheet engine. */
export type SheetApi = Pick<
  typeof engine,
  'init' | 'print' | 'destroy' | 'setZoom' | 'updateHighlight' | 'scrollOffset' | 'takeKey'
>
