import type { CommentPlugin } from '../editing/grid/comment-plugin.ts'
import type { GroupMenuPlugin } from '../editing/grid/group-menu-plugin.ts'
import type { OnlinePeerPlugin } from '../editing/grid/online-peer-plugin.ts'
import type { PastePlugin } from '../editing/paste/paste-plugin.ts'
import type { Coord } from '../range/coord.ts'
import { CopyPastePlugin } from './clipboard/copy-paste-plugin.ts'
import { DrawingGridPlugin } from './drawings/drawing-grid-plugin.ts'
import type { GridPluginClass } from './grid-instance.ts'
import { DragToScrollPlugin } from './plugins/drag-to-scroll-plugin.ts'
import { FilterGridPlugin } from './plugins/filter-grid-plugin.ts'
import { GroupGridPlugin } from './plugins/group-grid-plugin.ts'
import { HideRowColGridPlugin } from './plugins/hide-row-col-grid-plugin.ts'
import { HighlightPlugin } from './plugins/highlight-plugin.ts'
import { ColumnResizeGridPlugin, RowResizeGridPlugin } from './plugins/line-resize-plugin.ts'
import { MergeCellGridPlugin } from './plugins/merge-cell-grid-plugin.ts'
import { ValidationGridPlugin } from './plugins/validation-grid-plugin.ts'
import { PrintPlugin } from './print/print-plugin.ts'

/** What the viewer's grid can do, in the order in which hooks reach the plugins. */
export const GRID_PLUGINS = [
  CopyPastePlugin,
  DragToScrollPlugin,
  FilterGridPlugin,
  HideRowColGridPlugin,
  DrawingGridPlugin,
  ColumnResizeGridPlugin,
  RowResizeGridPlugin,
  MergeCellGridPlugin,
  PrintPlugin,
  ValidationGridPlugin,
  GroupGridPlugin,
  HighlightPlugin,
] as const satisfies readonly GridPluginClass[]

/** Fills cells by dragging. Only grids have it in which cells can be changed. */
interface FillDragging {
  isInProgress(): boolean
  /** The fill reaches to the cell. */
  showBorder(cell: Coord): void
}

/** Types into pivot tables. Only grids have it in which cells can be changed. */
interface PivotTyping {
  /** What it means for the table depends on the cell. */
  setPivotCellValue(row: number, col: number, text: string): Promise<boolean>
}

/** Marks what a search has found. Only grids have it in which cells can be changed. */
interface SearchMarks {
  update(): void
}

/** Pastes. Only grids have it in which cells can be changed. */
type Pasting = Pick<
  PastePlugin,
  | 'handleDataTransfer'
  | 'onPaste'
  | 'triggerPaste'
  | 'triggerPasteImage'
  | 'triggerPasteChart'
  | 'isInternalSelected'
  | 'interactive'
>

/** What the menu of groups does. Only grids have it in which cells can be changed. */
type GroupMenu = Pick<
  GroupMenuPlugin,
  'removeGroup' | 'expandAllGroup' | 'collapseAllGroup' | 'removeAllGroup'
>

declare module './grid-instance.ts' {
  interface GridPlugins extends KnownPlugins {}
}

type KnownPlugins = {
  readonly [Plugin in (typeof GRID_PLUGINS)[number] as Plugin['pluginName']]: InstanceType<Plugin>
} & {
  readonly orliCopyPaste: Partial<Pasting>
  readonly orliGroup: Partial<GroupMenu>
  readonly orliAutofill: FillDragging
  readonly orliComment: CommentPlugin
  readonly orliOnlinePeer: OnlinePeerPlugin
  readonly orliPivotTable: PivotTyping
  readonly orliSearch: SearchMarks
}
