import type { LocalDataBridge } from '../bridge/local-data-bridge.ts'
import { toCellRange } from '../model/cells/merged-cell.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import { HookRegistry } from '../model/plugin/hook-registry.ts'
import type { RangeJson } from '../model/workbook/snapshot.ts'
import type { UIBridge } from '../model/workbook/ui-bridge.ts'
import type { Axis, Coord } from '../range/coord.ts'
import type { HighlightRange } from '../range/highlight-range.ts'
import { SheetRange } from '../range/sheet-range.ts'
import { createId } from '../shared/create-id.ts'
import { isMobile } from '../shared/platform.ts'
import { followWorkbook } from './follow-workbook.ts'
import type { Bound, ScrollPlace } from './geometry.ts'
import type { GridAction } from './grid-action.ts'
import type { GridOptions } from './grid-options.ts'
import { GridZoom, type ZoomLimit } from './grid-zoom.ts'
import type { GridHookListener, GridHookName, GridHooks } from './hooks/grid-hooks.ts'
import { EditorManager } from './input/editor-manager.ts'
import { GridEventHandler } from './input/grid-event-handler.ts'
import { type RenderRequest, RenderSchedule } from './render-schedule.ts'
import { SelectionView } from './selection/selection-view.ts'
import { createSelections, type GridSelections } from './selection/selections.ts'
import type { SelectionRecord } from './selection/user-selection.ts'
import { SettledScroll } from './settled-scroll.ts'
import { SheetView } from './view/sheet-view.ts'
import { getFrozenCount } from './view/visible-lines.ts'
import './grid.css'

/** What the grid makes its plugins of. They extend `GridPlugin`. */
export interface GridPluginClass {
  readonly pluginName: string
  new (grid: GridInstance, options: GridOptions): { init(): void }
}

/** The plugins by their names. `grid-plugins.ts` declares them, so the grid imports none. */
// biome-ignore lint/suspicious/noEmptyInterface: its members are declared where they are listed
export interface GridPlugins {}

export type GridHookHandler<Name extends GridHookName> = GridHookListener<GridInstance, Name>

/** What a host may follow of the editor, such as for its buttons. */
interface EditorState {
  readonly direction: 'ltr' | 'rtl'
  readonly isOpened: boolean
  readonly isFocused: boolean
  readonly isFormulaMode: boolean
}

/** How a sheet was left when another one was shown. */
interface SheetPlace extends ScrollPlace {
  readonly selected: RangeJson | undefined
}

/** Of a sheet that is shown for the first time */
const firstPlace: SheetPlace = { top: 0, left: 0, selected: undefined }

/** What is brought into view of a new selection: all of it, its first cell or its last. */
type ScrollTarget = 'range' | 'from' | 'to'

/** What a host may ask of the editor of a grid. */
interface ActiveEditor {
  isOpened(): boolean
  /** The cell that is being edited */
  getRange(): SheetRange | null
  /** Whether the cell is on another sheet than the one that is shown, which has references for its formula */
  isCrossSheet(): boolean
  /** Shows the result of a formula while it is typed. */
  readonly preview: { isEnabled(): boolean; setEnable(isEnabled: boolean): void }
}

interface ObservedWorkbook {
  readonly dataBridge: LocalDataBridge
  /** Without it nobody may change the workbook. */
  readonly action?: GridAction
}

/** The grid of one workbook, which shows its current sheet. It never changes the workbook itself. */
export class GridInstance {
  readonly rootElement: HTMLElement
  readonly view: SheetView
  readonly selections: GridSelections
  readonly selectionView: SelectionView
  readonly editors: EditorManager
  /** None where cells can only be looked at */
  activeEditor: ActiveEditor | undefined
  /** Of the sheet that is shown. `sheet` is the workbook's current one, which `updateSheet` may still have to show. */
  sheetId: string | undefined
  /** Of grids whose cells can be changed. */
  cellEditorData: EditorState | undefined

  readonly #events: GridEventHandler
  readonly #uiBridge: UIBridge
  readonly #options: GridOptions
  readonly #hooks = new HookRegistry<GridInstance, GridHooks>()
  readonly #plugins = new Map<string, object>()
  readonly #places = new Map<string, SheetPlace>()
  readonly #resizeObserver: ResizeObserver
  readonly #schedule = new RenderSchedule(this)
  readonly #scroll = new SettledScroll(this)
  readonly #zoom: GridZoom
  #dataBridge: LocalDataBridge | undefined
  #action: GridAction | undefined
  #stopFollowing: (() => void) | undefined

  constructor(
    root: HTMLElement,
    plugins: readonly GridPluginClass[],
    uiBridge: UIBridge,
    options: GridOptions = {},
  ) {
    this.rootElement = root
    this.#uiBridge = uiBridge
    this.#options = options
    this.#zoom = new GridZoom(this, options.zoom)
    // An id that the host gave stays. One of a former grid doesn't.
    if (!root.id || root.id.startsWith('ht_')) root.id = `ht_${createId()}`
    root.classList.add('table-wrapper')
    root.classList.toggle('mobile', isMobile)
    this.view = new SheetView(root, this)
    this.#events = new GridEventHandler(this)
    this.selectionView = new SelectionView(this)
    this.selections = createSelections(this)
    this.addHook('highlightchanged', (_, range) => this.selections.hintSelections.setRange(range))
    this.editors = new EditorManager(this)
    this.addPlugins(dropReplaced(plugins))
    this.#resizeObserver = new ResizeObserver(() => {
      // Browsers may scroll even what hides its overflow, as when a keyboard comes up over the field with the focus.
      root.scrollTop = 0
      if (this.sheet) this.view.followSize(this.sheet)
      else this.view.adjustCanvasSize()
      this.render()
    })
    this.#resizeObserver.observe(root)
  }

  get zoomLimit(): ZoomLimit {
    return this.#zoom.limit
  }

  get sheet(): Sheet | null {
    return this.#dataBridge?.getWorkbook().getCurrentSheet() ?? null
  }

  /** Plugins that it has already stay. */
  addPlugins(plugins: Iterable<GridPluginClass>): void {
    for (const Plugin of plugins) {
      if (Plugin.pluginName && this.#plugins.has(Plugin.pluginName)) continue
      const plugin = new Plugin(this, this.#options)
      plugin.init()
      this.#plugins.set(Plugin.pluginName, plugin)
    }
  }

  getPlugin<Name extends keyof GridPlugins>(name: Name): GridPlugins[Name] | undefined {
    return this.#plugins.get(name) as GridPlugins[Name] | undefined
  }

  getDataBridge(): LocalDataBridge | undefined {
    return this.#dataBridge
  }

  /** Undefined where nobody may change the workbook. */
  getAction(): GridAction | undefined {
    return this.#action
  }

  getUIBridge(): UIBridge {
    return this.#uiBridge
  }

  isReadonly(): boolean {
    return this.sheet?.isReadonly() ?? true
  }

  /** Connects the grid to a workbook. An edit of the former one ends before. */
  observe({ dataBridge, action }: ObservedWorkbook): void {
    if (this.#dataBridge) void this.editors.finishEditing()
    this.#stopFollowing?.()
    this.sheetId = undefined
    this.view.viewport.clearSheetId()
    // The new workbook may have sheets with the same ids.
    this.#places.clear()
    this.#dataBridge = dataBridge
    this.#action = action
    this.#stopFollowing = followWorkbook(this, dataBridge)
  }

  /** Asks for another sheet; the grid follows when the workbook has switched. */
  async setActiveSheet(sheetId: string): Promise<void> {
    if (sheetId !== this.sheet?.sheetId) await this.#dataBridge?.setCurrent(sheetId)
  }

  /** Shows the workbook's current sheet where it was last scrolled to. */
  updateSheet(): void {
    const { sheet } = this
    if (!sheet || sheet.sheetId === this.sheetId) return
    const former = this.sheetId
    if (former !== undefined) this.#leaveSheet(former)
    this.sheetId = sheet.sheetId
    this.runHooks('afterShowSheet', sheet.sheetId)
    // The first sheet after `observe` shows where the grid is: the whole workbook takes the place of its top.
    if (former !== undefined) this.#enterSheet(sheet)
    this.render()
  }

  #leaveSheet(sheetId: string): void {
    const { scroller } = this.view
    this.#places.set(sheetId, {
      top: scroller.getScrollTop(),
      left: scroller.getScrollLeft(),
      selected: this.getSelected(),
    })
    this.cancelScheduledRender()
    this.runHooks('beforeHideSheet', sheetId)
  }

  #enterSheet(sheet: Sheet): void {
    const { viewport, scroller } = this.view
    viewport.updateSheet(sheet)
    const { top, left, selected } = this.#places.get(sheet.sheetId) ?? firstPlace
    // A copied look waits for the next cells that are selected. The grid must not select any itself then.
    if (this.getPlugin('orliCopyPaste')?.isInteractiveMode()) {
      this.selections.multiSelections.clampSelections()
    } else {
      this.#select([selected ?? [0, 0, 0, 0]])
    }
    scroller.setScrollTop(top)
    scroller.setScrollLeft(left)
  }

  /** Draws all anew. */
  render(request?: RenderRequest): void {
    this.#schedule.render(request)
  }

  /** Draws only what changes with the selection, unless more is due. */
  fastRender(request?: RenderRequest): void {
    this.#schedule.fastRender(request)
  }

  /**
   * Brings up to date what lies over the cells, such as when a plugin or the drawings of the sheet came after
   * they were drawn.
   */
  renderOverlays(): void {
    this.#schedule.renderOverlays()
  }

  renderSheet(sheetId: string, request?: RenderRequest): void {
    if (sheetId === this.sheetId) this.render(request)
  }

  cancelScheduledRender(): void {
    this.#schedule.cancel()
  }

  /** Waits for what the data bridge still has to do, and takes its sizes of rows and columns. */
  async forceUpdate(): Promise<void> {
    await this.#dataBridge?.forceUpdate()
    if (this.sheet) this.view.viewport.updateSheet(this.sheet)
  }

  /** The nearest level that the grid can have. */
  constraintZoomLevel(factor: number): number {
    return this.#zoom.limitLevel(factor)
  }

  getZoomLevel(): number {
    return this.#zoom.level
  }

  /** Without a place the cells at the top left corner stay there. */
  setZoomLevel(factor: number, place?: ScrollPlace): void {
    this.#zoom.setLevel(factor, place)
  }

  /** The point of the view stays over the same cell. */
  setZoomLevelWithCenter(factor: number, point: { readonly x: number; readonly y: number }): void {
    this.#zoom.setLevelAround(factor, point)
  }

  hasFocus(): boolean {
    return this.rootElement.contains(document.activeElement)
  }

  /** Keys go to the grid from now on. */
  focusInputField(): void {
    this.editors.focus()
  }

  /** Ends the edit of a cell. What was typed is written unless it is dropped. */
  destroyEditor(isDropped = false): Promise<void> {
    return this.editors.finishEditing(isDropped)
  }

  /** For a command that comes by a key. Undefined where nobody types. */
  finishTyping(): Promise<void> | undefined {
    return this.editors.isEditing() ? this.editors.finishEditing() : undefined
  }

  getActiveEditor(): ActiveEditor | undefined {
    return this.activeEditor
  }

  /** Whether the result of a formula shows while it is typed. */
  getFormulaPreview(): boolean {
    return this.activeEditor?.preview.isEnabled() ?? false
  }

  setFormulaPreview(isShown: boolean): void {
    this.activeEditor?.preview.setEnable(isShown)
  }

  /** A key that was pressed elsewhere. The next ones come to the grid themselves. */
  takeKey(event: KeyboardEvent): void {
    this.focusInputField()
    this.editors.handleKey(event)
  }

  getSelectedRange(): HighlightRange | null {
    return this.selections.multiSelections.getActive()?.cellRange ?? null
  }

  getSelected(): RangeJson | undefined {
    return this.getSelectedRange()?.toArray()
  }

  /** The active cell. */
  getHighlightRange(): SheetRange | null {
    return this.selections.multiSelections.getHighlightRange()
  }

  getMultiSelectedRange(): HighlightRange[] {
    return this.selections.multiSelections.getMultiRange()
  }

  serializeSelections(): SelectionRecord {
    return this.selections.multiSelections.toJSON()
  }

  isRangeSelecting(): boolean {
    const { multiSelections, fill } = this.selections
    return multiSelections.isInProgress() || !fill.isEmpty()
  }

  /** Whether whole rows or columns are selected. */
  getRowColSelected(): { row: boolean; col: boolean } {
    const range = this.getSelectedRange()
    const { sheet } = this
    if (!range || !sheet) return { row: false, col: false }
    return {
      row: range.getWidth() === sheet.countCols(),
      col: range.getHeight() === sheet.countRows(),
    }
  }

  selectCell(
    row: number,
    col: number,
    lastRow = row,
    lastCol = col,
    scrolls = true,
    isCentred = false,
  ): void {
    this.selectRanges([[row, col, lastRow, lastCol]], scrolls ? 'to' : undefined, isCentred)
  }

  /**
   * In place of what was selected. Numbers beyond the sheet mean its last row or column. What somebody types into
   * another cell of the sheet is written there: the next letters are for the selected one.
   */
  selectRanges(ranges: readonly RangeJson[], target?: ScrollTarget, isCentred = false): void {
    const range = this.#select(ranges)
    if (!range) return
    const edited = this.activeEditor?.isCrossSheet() ? null : this.activeEditor?.getRange()
    if (edited && !this.getHighlightRange()?.isEqual(edited)) void this.editors.finishEditing()
    if (target === 'range') this.view.scrollToRange(range, isCentred)
    else if (target) this.view.scrollToRange(toSingle(range[target]), isCentred)
  }

  /** Gives the active range. A formula that is being typed goes on, as it may read cells of another sheet. */
  #select(ranges: readonly RangeJson[]): HighlightRange | null {
    if (!this.sheet) return null
    const selection = this.selections.multiSelections
    selection.selectRanges(ranges)
    const range = this.getSelectedRange()
    if (!range) return null
    selection.setSelectedHeaders({ rows: range.isRowType(), cols: range.isColType() })
    this.runHooks('afterSelectionEnd', range)
    this.fastRender()
    return range
  }

  /** Nobody is told, as when another selection follows at once. */
  clearMultiSelections(): void {
    this.selections.multiSelections.clear()
  }

  deselectCell(request?: RenderRequest): void {
    if (!this.selections.multiSelections.isSelected()) return
    this.selections.multiSelections.deselect()
    void this.editors.finishEditing()
    this.fastRender(request)
  }

  setHintSelectionsDisplay(isShown: boolean): void {
    this.selections.hintSelections.setDisplay({ row: isShown, col: isShown })
    this.fastRender()
  }

  setSearchHintSelectionsDisplay(isShown: boolean): void {
    if (this.selections.hintSelections.setSearchDisplay(isShown)) this.fastRender()
  }

  /** Of the cell or all that is merged with it, on the page. */
  getCellBound(row: number, col: number): Bound {
    return this.view.getRangeBound(toCellRange(this.sheet, { row, col }))
  }

  getHighlightBound(): Bound | undefined {
    const range = this.getHighlightRange()
    return range ? this.view.getRangeBound(range) : undefined
  }

  /** Frozen rows are always in view. */
  getFirstVisibleRow(): number {
    return this.#getFirstFrozen('row') ?? this.view.getFirstVisibleRow()
  }

  getFirstVisibleCol(): number {
    return this.#getFirstFrozen('col') ?? this.view.getFirstVisibleCol()
  }

  async scrollToRange(
    row: number,
    col: number,
    lastRow = row,
    lastCol = col,
    isCentred = true,
  ): Promise<void> {
    const range = new SheetRange(row, col, lastRow, lastCol)
    await this.#scroll.scrollWith(() => this.view.scrollToRange(range, isCentred))
  }

  async scrollToDrawing(id: string, isCentred = true): Promise<void> {
    const drawings = this.getPlugin('orliDrawingController')
    await this.#scroll.scrollWith(() => drawings?.scrollToDrawing(id, isCentred))
  }

  addHook<Name extends GridHookName>(name: Name, listener: GridHookHandler<Name>): void {
    this.#hooks.add(name, listener, this)
  }

  addHookOnce<Name extends GridHookName>(name: Name, listener: GridHookHandler<Name>): void {
    this.#hooks.once(name, listener, this)
  }

  removeHook<Name extends GridHookName>(name: Name, listener: GridHookHandler<Name>): void {
    this.#hooks.remove(name, listener, this)
  }

  /** Whether anybody would hear of it. */
  hasHook(name: GridHookName): boolean {
    return this.#hooks.has(name, this)
  }

  runHooks<Name extends GridHookName>(name: Name, ...args: GridHooks[Name]): void {
    this.#hooks.runWithArgs(this, name, args)
  }

  destroy(): void {
    if (this.sheetId !== undefined) this.runHooks('beforeHideSheet', this.sheetId)
    this.runHooks('beforeHotDestroy')
    this.cancelScheduledRender()
    this.#resizeObserver.disconnect()
    this.#stopFollowing?.()
    this.#events.destroy()
    this.editors.destroy()
    this.view.destroy()
    this.rootElement.replaceChildren()
    this.#hooks.removeContext(this)
    this.sheetId = undefined
  }

  #getFirstFrozen(axis: Axis): number | undefined {
    const { sheet, view } = this
    const frozen = sheet ? getFrozenCount(view.viewport, sheet, axis) : 0
    return view.viewport.listVisibleLines(axis, 0, frozen - 1)[0]
  }
}

function toSingle({ row, col }: Coord): SheetRange {
  return new SheetRange(row, col, row, col)
}

/** A later plugin takes the place of an earlier one of its name. */
function dropReplaced(plugins: readonly GridPluginClass[]): Iterable<GridPluginClass> {
  return new Map(plugins.map(Plugin => [Plugin.pluginName || Plugin, Plugin])).values()
}
