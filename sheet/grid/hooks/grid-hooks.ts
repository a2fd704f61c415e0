import type { Axis, Coord } from '../../range/coord.ts'
import type { HighlightRange } from '../../range/highlight-range.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { FormulaTokenList } from '../../syntax/token-list.ts'
import type { Bound } from '../geometry.ts'

/** An input in which a cell is edited. */
export interface InputElement {
  readonly isActive: boolean
}

/** A step that listeners may change before it is taken. */
export interface SelectionStep {
  row: number
  col: number
}

/** Whether whole rows or columns are selected, by their headers. */
export interface SelectedHeaders {
  readonly rows: boolean
  readonly cols: boolean
}

/** A picture or chart that is selected. */
export interface ActiveDrawing {
  readonly id: string
}

/** Cells that the mouse drags over. */
export interface DraggedCells {
  readonly from: Coord
  /** Follows the mouse. */
  readonly to: Coord
  extendTo(cell: Coord): void
}

/**
 * How an edit begins. Only "input" has its first letter already; "top" is the formula bar, "validation" the
 * arrow of a list, and "function" the host's list of functions.
 */
export type OpenSource = 'input' | 'mouse' | 'f2' | 'enter' | 'validation' | 'top' | 'function'

/** "tail" puts the caret behind the text, true keeps it, and with false the focus stays where it is. */
export type FocusMode = 'tail' | boolean

type CellEvent<Event = MouseEvent> = [event: Event, cell: Coord]
type AlteredLines = [sheetId: string, index: number, amount: number]
type Caret = number | null

/** What the grid tells those who listen, by the hook's name. */
export interface GridHooks {
  /**
   * After every full render, and when only what lies over the cells is drawn anew. The cells stand, the selections don't
   * yet.
   */
  afterRender: []
  /** After every render, also of headers alone. */
  afterRenderComplete: []
  /** The last moment to change what is selected before it is drawn. */
  beforeRefreshSelections: []
  afterScroll: []
  afterPixelRatioChange: []
  afterUpdateRtl: []
  afterSetZoomLevel: [factor: number]
  beforeHideSheet: [sheetId: string]
  afterShowSheet: [sheetId: string]
  beforeHotDestroy: []
  /** Of any sheet, as the four below. */
  afterCreateRow: AlteredLines
  afterCreateCol: AlteredLines
  afterRemoveRow: AlteredLines
  afterRemoveCol: AlteredLines
  afterMoveLines: [sheetId: string, axis: Axis, sections: MoveSections]
  updatePeerSelection: [range: SheetRange]
  afterActiveDrawingChange: [drawing: ActiveDrawing | null]

  onTargetMouseDown: [event: MouseEvent]
  onTargetMouseOver: [event: MouseEvent, isButtonHeld: boolean]
  onTargetMouseUp: [event: MouseEvent]
  onTargetDblClick: [event: MouseEvent]
  beforeOnCellMouseDown: CellEvent
  afterOnCellMouseDown: CellEvent
  afterOnCellMouseOver: [event: MouseEvent, cell: Coord, merged: SheetRange | null, bound: Bound]
  afterOnCellMouseUp: CellEvent
  afterOnCellDblClick: CellEvent
  afterOnCellCornerMouseDown: [event: MouseEvent]
  afterOnCellCornerDblClick: [event: MouseEvent]
  afterOnSelectionBorderMouseDown: [event: MouseEvent]
  onMoveSelection: [source: SheetRange, target: SheetRange]
  /** A press has begun to pick cells for the formula that is being typed. */
  afterFormulaSelect: [picked: DraggedCells]
  afterOnGroupMouseDown: CellEvent
  afterOnGroupMouseUp: CellEvent
  afterOnGroupContextMenu: CellEvent
  triggerContextMenu: [event: MouseEvent | TouchEvent, isByKeyboard?: boolean]
  onRootDragOver: [event: DragEvent]
  onRootDrop: [event: DragEvent]
  beforeKeyDown: [event: KeyboardEvent]
  afterManualMoveSetup: [axis: Axis]

  modifyTransformStart: [step: SelectionStep, range: HighlightRange]
  modifyTransformEnd: [step: SelectionStep, range: HighlightRange]
  beforeSetRangeStart: [cell: Coord]
  afterSetRangeStart: [range: HighlightRange]
  beforeSetRangeEnd: [range: HighlightRange, headers: SelectedHeaders]
  afterSelection: [range: HighlightRange]
  afterSelectionEnd: [range: HighlightRange]
  afterDeselect: []
  highlightchanged: [range: SheetRange]

  openEditor: [row: number, col: number, focusMode: FocusMode, source: OpenSource]
  closeEditor: []
  inputStart: []
  onInputKeyDown: [input: InputElement, event: KeyboardEvent]
  onInputClicked: [input: InputElement, event: MouseEvent]
  onInputMoveKey: [input: InputElement, step: SelectionStep, event: KeyboardEvent]
  inputTextChanged: [text: string]
  formulaModeChange: [isFormulaMode: boolean]
  afterFormatFormula: [tokens: FormulaTokenList, caret: Caret]
  /** Without tokens the text is no formula. */
  afterRefreshTokens: [tokens: FormulaTokenList | null, input: InputElement]
  afterUserChangedInputPosition: [tokens: FormulaTokenList, caret: Caret]
}

export type GridHookName = keyof GridHooks

/** Called with the grid before the hook's own arguments. */
export type GridHookListener<Grid, Name extends GridHookName> = (
  grid: Grid,
  ...args: GridHooks[Name]
) => unknown

/** A grid, for those who only have something to tell. */
export interface HookRunner {
  runHooks<Name extends GridHookName>(name: Name, ...args: GridHooks[Name]): void
}
