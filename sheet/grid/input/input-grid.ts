import type { SheetRange } from '../../range/sheet-range.ts'
import type { ScrollPlace } from '../geometry.ts'
import type { GridHookListener, GridHookName } from '../hooks/grid-hooks.ts'
import type { SelectionOwner } from '../selection/selection-set.ts'
import type { SelectionView } from '../selection/selection-view.ts'
import type { GridSelections } from '../selection/selections.ts'

/** A grid as mouse, finger and keys know it: what they can do to it, and whom they tell. */
export interface InputGrid extends SelectionOwner {
  readonly rootElement: HTMLElement
  readonly selections: GridSelections
  readonly selectionView: SelectionView

  addHook<Name extends GridHookName>(name: Name, listener: GridHookListener<this, Name>): void
  /** Whether anybody would hear of it. */
  hasHook(name: GridHookName): boolean

  hasFocus(): boolean
  /** Keys go to the grid from now on. */
  focusInputField(): void

  getHighlightRange(): SheetRange | null
  selectCell(row: number, col: number, lastRow?: number, lastCol?: number, scrolls?: boolean): void
  setSearchHintSelectionsDisplay(isShown: boolean): void

  getZoomLevel(): number
  /** The nearest level that the grid can have. */
  constraintZoomLevel(factor: number): number
  setZoomLevel(factor: number, place?: ScrollPlace): void
  /** The point of the view stays over the same cell. */
  setZoomLevelWithCenter(factor: number, point: { readonly x: number; readonly y: number }): void

  /** Draws all anew. */
  render(request?: 'delay'): void
  /** Draws only what changes with the selection. */
  fastRender(): void
}
