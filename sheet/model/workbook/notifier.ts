import type { CommentChanges } from '#office/model/comments/comment-store.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { Message } from './message.ts'

/**
 * `global` is the style of cells that have none of their own, nor one of their row or column. `results` are those of formulas
 * and rules that weren't ready when the sheet was drawn.
 */
export type SheetChange =
  'rows' | 'cols' | 'rowCount' | 'colCount' | 'global' | 'rtl' | 'formulaDimensions' | 'results'

export type PluginChange = 'filter' | 'drawing' | 'merge' | 'validation' | 'freeze' | 'cf'

/** How a workbook tells of its changes. The base hears all and does nothing. */
export class Notifier {
  /** The mask has the bits of `FLUSH_TYPE` for what must be drawn anew. */
  onFlushUI(_mask: number): void {}
  /** The workbook's own data has changed, such as its names or rules. The mask is that of `onFlushUI`, which follows. */
  notifyDataChange(_mask: number): void {}
  onCurrentSheetChange(_sheetId: string): void {}
  onCommentChanged(_changes: CommentChanges): void {}
  onFilterViewUpdated(_sheetId: string): void {}
  onAlert(_message: Message): unknown {
    return undefined
  }
  onStyleAdded(): void {}
  onColorAdded(): void {}
  onRtlDataAdded(): void {}
  onExternalChanged(_linkId: string, _info: unknown): void {}
  onCoordsChanges(_sheetId: string, _cells: Iterable<Coord>): void {}
  onAlterGrid(_sheetId: string, _rowCount: number, _colCount: number): void {}
  onSheetChanges(_sheetId: string, _keys: readonly SheetChange[]): void {}
  onSheetPluginChanges(_sheetId: string, _keys: readonly PluginChange[]): void {}
  onRenderHeightChange(_sheetId: string): void {}
  /** Lines came, or with a negative count they went. */
  onRenderHeightAlterGrid(_sheetId: string, _axis: Axis, _index: number, _count: number): void {}
  onRenderHeightMove(_sheetId: string, _axis: Axis, _sections: MoveSections): void {}
  /** For apps; nothing here sends it. */
  onSearchResultChange(_results: unknown): void {}
  onPivotTableChange(_tableIds: readonly string[]): void {}
  onPivotCacheChange(_cacheIds: readonly string[]): void {}
  /** A formula needs cells of another workbook, which are to be fetched. */
  onExternalRequest(_linkId: string): void {}
}
