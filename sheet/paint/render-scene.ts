import type { TextBlock } from '#office/text/cells/text-block.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import type { CellPaddingSet } from './cell-padding-set.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import type { MergedAreas } from './merged-areas.ts'
import type { RenderMode } from './render-types.ts'
import type { RenderedLines } from './rendered-lines.ts'

/** What the steps of one render share. */
export interface RenderScene {
  readonly sheet: Sheet
  readonly mode: RenderMode
  readonly gridColor: string | null
  readonly rows: RenderedLines
  readonly cols: RenderedLines
  readonly merged: MergedAreas
  /** null where filters have no buttons */
  readonly filterPadding: CellPaddingSet | null
  /** The laid-out texts by place, row after row. */
  readonly texts: (TextBlock | null)[]
  /** Nothing inside merged cells. By place, row after row. */
  readonly infos: (CellRenderInfo | undefined)[]
}
