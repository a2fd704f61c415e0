/*
 * Joins the data of one sheet to its plugins, and sends what happens there on to the hooks and
 * notifier of the workbook. A sheet is constructed empty; `init` then fills in the snapshot,
 * creates the plugins and builds the worksheet, and the two notify methods finish the start, at
 * once or later. Reads go straight to the worksheet or to a cell model. The methods that change
 * cells, lines or styles write to the worksheet first and notify afterwards, so that listeners who
 * read back find the new state. Hooks belong to the workbook, with the sheet as their context.
 */
import { type Axis, type Coord, clampRangeArray } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { HyperlinkCollection } from '../plugin/hyperlink-collection.ts'
import type { SheetHookListener, SheetHookName, SheetHooks } from '../plugin/sheet-hooks.ts'
import type { SheetPlugin, SheetPluginClass } from '../plugin/sheet-plugin.ts'
import type { NamedPlugin, PluginName, RenderCache, SheetPlugins } from '../plugin/sheet-plugins.ts'
import type { CellStyle } from '../style/cell-style.ts'
import type { StyleManager } from '../style/style-manager.ts'
import type { PluginChange, SheetChange } from '../workbook/notifier.ts'
import type { WorkbookParts } from '../workbook/parts.ts'
import type { SheetSnapshot } from '../workbook/snapshot.ts'
import type { Workbook } from '../workbook/workbook.ts'
import type { CellModel, CellValue } from './cell-model.ts'
import type {
  CellFormula,
  CellProperties,
  CellPropertyKey,
  HyperlinkState,
} from './cell-properties.ts'
import { fillSnapshot } from './fill-snapshot.ts'
import { Worksheet } from './worksheet.ts'

export interface SheetParams {
  readonly plugins: readonly SheetPluginClass[]
  readonly sheetId: string
  /**
   * `fillSnapshot` copies the top level alone, so nested records such as `cells` are still shared
   * with the caller's object.
   */
  readonly snapshot: SheetSnapshot
  /** The caller runs `notifyDataReady` and `notifyPluginsReady` later. */
  readonly deferInit?: boolean
}

/** A cell property with its new value. */
export type CellMeta = {
  /**
   * A union of pairs, one for each key, so that the compiler refuses a value that belongs to
   * another key.
   */
  [Key in CellPropertyKey]: readonly [key: Key, value: CellProperties[Key]]
}[CellPropertyKey]

type Sheet = WorkbookParts['sheet']
type SheetController = WorkbookParts['sheetController']
type FormulaDepManager = WorkbookParts['dependencies']

/** One sheet of a workbook: its cells and plugins. Tells the workbook's notifier of each change. */
export abstract class SheetBase {
  readonly workbook: Workbook
  readonly hyperlinkCollection: HyperlinkCollection
  /**
   * Looked up once, in `init`, and undefined before that or when no plugin has the name. Readers
   * such as `getModelCellState` therefore use `?.`.
   */
  renderCache: RenderCache | undefined
  /** "sh_" and the short id. */
  sheetId = ''
  /** The short id. */
  id = ''
  /** Exists from `init` on. */
  declare worksheet: Worksheet<Workbook>

  readonly #plugins = new Map<string, SheetPlugin>()
  /**
   * Held from `init` until `notifyPluginsReady`, because with `deferInit` the two can be far
   * apart.
   */
  #pendingSnapshot: SheetSnapshot | undefined
  #controller: SheetController | undefined
  #depManager: FormulaDepManager | undefined

  constructor(workbook: Workbook) {
    this.workbook = workbook
    // The collection gets no more than a reference here: the worksheet, the plugins and the ids
    // don't exist yet. Its data follows in `init`.
    this.hyperlinkCollection = new HyperlinkCollection(this.#self)
  }

  /** Through which the sheet is changed, where the workbook can be. */
  get controller(): SheetController {
    this.#controller ??= this.workbook.control.createSheetController(this.#self)
    return this.#controller
  }

  init({ plugins, sheetId, snapshot, deferInit = false }: SheetParams): void {
    const filled = fillSnapshot(snapshot)
    this.#pendingSnapshot = filled
    // All plugins are in the map before the first hook runs, so a `beforeInit` listener can find
    // any other by `getPlugin`. Their constructors run too early for that, and before there is a
    // worksheet to read.
    for (const Plugin of plugins) {
      const plugin = new Plugin(this.#self)
      this.#plugins.set(plugin.pluginName, plugin)
    }
    // Comes before the id and the worksheet are set: on a new sheet, listeners find `sheetId`
    // still empty and must not ask for cells.
    this.runHooks('beforeInit')
    this.sheetId = sheetId
    // This is the same object that `#pendingSnapshot` holds. Whatever the worksheet takes out of
    // it no longer reaches the plugins in `afterInit`.
    this.worksheet = new Worksheet(this.workbook, filled)
    this.hyperlinkCollection.init(filled.hyperlinks ?? [])
    this.renderCache = this.getPlugin('orliRenderCache')
    if (deferInit) return
    this.notifyDataReady()
    this.notifyPluginsReady()
  }

  /** Brings plugins to a sheet that exists. They read their sections of the snapshot when they are asked to. */
  addPlugins(plugins: readonly SheetPluginClass[]): void {
    // Unlike in `init`, each plugin is started before the next is constructed, so it finds those
    // earlier in the list but not the later ones.
    for (const Plugin of plugins) {
      const plugin = new Plugin(this.#self)
      this.#plugins.set(plugin.pluginName, plugin)
      // The others heard `beforeInit`, which is over.
      plugin.init()
    }
  }

  removePlugin(plugin: NamedPlugin): void {
    // Compares the object and not just the name: a plugin whose name has since gone to another is
    // destroyed without taking its successor out of the map.
    if (this.#plugins.get(plugin.pluginName) === plugin) this.#plugins.delete(plugin.pluginName)
    plugin.destroy()
  }

  /** Lets plugins read the cells. */
  notifyDataReady(): void {
    this.runHooks('init')
  }

  /** Hands the plugins their sections of the snapshot. */
  notifyPluginsReady(): void {
    // Belongs after `notifyDataReady`, as in `init`. The snapshot is let go afterwards, so a
    // second call would hand over an empty one.
    this.runHooks('afterInit', this.#pendingSnapshot ?? {})
    this.#pendingSnapshot = undefined
  }

  destroy(): void {
    // Plugins are still in place for `beforeDestroy`, but `getPlugin` finds none in
    // `afterDestroy`. The listeners are dropped last, as otherwise nobody would hear that second
    // hook.
    this.runHooks('beforeDestroy')
    for (const plugin of this.#plugins.values()) plugin.destroy()
    this.#plugins.clear()
    this.hyperlinkCollection.destroy()
    this.runHooks('afterDestroy')
    this.workbook.hooks.removeContext(this.#self)
  }

  getPlugin<Name extends PluginName>(name: Name): SheetPlugins[Name] | undefined
  /** A plugin that an app has brought */
  getPlugin(name: string): SheetPlugin | undefined
  getPlugin(name: string): SheetPlugin | undefined {
    return this.#plugins.get(name)
  }

  addHook<Name extends SheetHookName>(name: Name, listener: SheetHookListener<Name>): void {
    this.workbook.hooks.add(name, listener, this.#self)
  }

  addHookOnce<Name extends SheetHookName>(name: Name, listener: SheetHookListener<Name>): void {
    this.workbook.hooks.once(name, listener, this.#self)
  }

  removeHook<Name extends SheetHookName>(name: Name, listener: SheetHookListener<Name>): void {
    this.workbook.hooks.remove(name, listener, this.#self)
  }

  runHooks<Name extends SheetHookName>(name: Name, ...args: SheetHooks[Name]): void {
    this.workbook.hooks.runWithArgs(this.#self, name, args)
  }

  getWorkbook(): Workbook {
    return this.workbook
  }

  getStyleManager(): StyleManager {
    return this.workbook.getStyleManager()
  }

  getDataModel(): Worksheet<Workbook> {
    return this.worksheet
  }

  /** Undefined as long as the workbook can't compute. */
  getFormulaDepManager(): FormulaDepManager | undefined {
    // A missing result isn't remembered: while `formulas` is undefined each call tries again, and
    // the first manager made is then kept.
    this.#depManager ??= this.workbook.formulas?.createDepManager()
    return this.#depManager
  }

  getHyperlinkModel(): HyperlinkCollection {
    return this.hyperlinkCollection
  }

  getDataAtCell(row: number, col: number): CellValue | undefined {
    return this.worksheet.getValue(row, col)
  }

  setDataAtCell(row: number, col: number, value: CellValue): void {
    this.worksheet.setValue(row, col, value)
    this.notifyCellChanges(row, col)
  }

  isEmptyCell(row: number, col: number): boolean {
    // Only the value counts. A cell that has just a style or a note is empty here.
    return isEmptyValue(this.getDataAtCell(row, col))
  }

  isEmptyRange(range: SheetRange): boolean {
    // False says that a cell ended the walk, as it isn't empty.
    return range.forAll((row, col) => this.isEmptyCell(row, col)) !== false
  }

  getCellModel(row: number, col: number): CellModel | undefined {
    return this.worksheet.getCell(row, col)
  }

  getOrCreateCell(row: number, col: number): CellModel {
    return this.worksheet.getOrCreateCell(row, col)
  }

  setCellXf(row: number, col: number, xf: number): void {
    // The style needs a cell to hold it, so one is made where there was none, and it stays empty.
    this.getOrCreateCell(row, col).xfId = xf
    this.notifyCellChanges(row, col)
  }

  getCellStyle(row: number, col: number): CellStyle | undefined {
    return this.getCellModel(row, col)?.getCellStyle()
  }

  /** Also of places without a cell. */
  getComputedCellStyle(row: number, col: number): CellStyle {
    return this.worksheet.getComputedCellStyle(row, col)
  }

  setCellMeta(row: number, col: number, pairs: readonly CellMeta[]): void {
    // Leaves before a cell is made, so an empty list changes nothing and tells nobody. Otherwise
    // there is one notice for all pairs, and of two with the same key the later wins.
    if (pairs.length === 0) return
    const cell = this.getOrCreateCell(row, col)
    for (const [key, value] of pairs) cell.setProperty(key, value)
    this.notifyCellChanges(row, col)
  }

  /** The cell's own record, not a copy. */
  getCellMeta(row: number, col: number): CellProperties | undefined {
    return this.getCellModel(row, col)?.getProperties()
  }

  /** Undefined also for a property that is off, 0 or empty. */
  getCellProperty<Key extends CellPropertyKey>(
    row: number,
    col: number,
    key: Key,
  ): CellProperties[Key] | undefined {
    return this.getCellModel(row, col)?.getProperty(key) || undefined
  }

  getCellNote(row: number, col: number): string | undefined {
    return this.getCellModel(row, col)?.note
  }

  setCellNote(row: number, col: number, text: string | null | undefined): void {
    this.getOrCreateCell(row, col).setNote(text)
    this.notifyCellChanges(row, col)
  }

  getCellHyperlinkState(row: number, col: number): HyperlinkState | undefined {
    // A link stored as null gives undefined here, since `getCellProperty` turns falsy values into
    // that.
    return this.getCellProperty(row, col, 'link')?.getStateJSON()
  }

  getCellFormulaItemState(row: number, col: number): object | undefined {
    return this.getFormulaItem(row, col)?.getStateJSON()
  }

  /** As last worked out. Nothing is worked out here, whatever the name says. */
  ensureCellDirection(row: number, col: number): 'ltr' | 'rtl' {
    return this.getCellProperty(row, col, 'dir') ?? 'ltr'
  }

  getFormulaItem(row: number, col: number): CellFormula | undefined {
    return this.getCellProperty(row, col, 'formulaItem')
  }

  setFormulaItem(row: number, col: number, item: CellFormula | undefined): void {
    this.setCellMeta(row, col, [['formulaItem', item]])
  }

  /** Without a reference row, or with -1, the new rows are plain. */
  createRow(index: number, count: number, reference?: number): void {
    this.worksheet.createRow(index, count, reference)
    // Must follow the change, as the notice carries the row and column counts read at that moment.
    this.notifyAlterGrid()
  }

  createCol(index: number, count: number, reference?: number): void {
    this.worksheet.createCol(index, count, reference)
    this.notifyAlterGrid()
  }

  removeRow(index: number, count: number): void {
    this.worksheet.removeRow(index, count)
    this.notifyAlterGrid()
  }

  removeCol(index: number, count: number): void {
    this.worksheet.removeCol(index, count)
    this.notifyAlterGrid()
  }

  setDimensionStyle(axis: Axis, index: number, xf: number): void {
    this.worksheet.updateDimAttr(axis, index, 's', xf)
    // The axis 'row' gives the key 'rows', and 'col' gives 'cols'.
    this.notifySheetChanges([`${axis}s`])
  }

  setGlobalStyle(xf: number): void {
    this.worksheet.updateGlobalStyle(xf)
    this.notifySheetChanges(['global'])
  }

  countRows(): number {
    return this.worksheet.getRowCount()
  }

  countCols(): number {
    return this.worksheet.getColCount()
  }

  countLines(axis: Axis): number {
    return axis === 'row' ? this.countRows() : this.countCols()
  }

  /** All cells of the rows, or columns, between the two, both included. */
  getLineRange(axis: Axis, first: number, last: number): SheetRange {
    // Starts as the whole sheet, then narrows one axis. With 100 rows and 26 columns, rows 2 to 4
    // give [2, 0, 4, 25]. `first` and `last` aren't checked against the sheet.
    const range = new SheetRange(0, 0, this.countRows() - 1, this.countCols() - 1)
    range.from[axis] = first
    range.to[axis] = last
    return range
  }

  isRtl(): boolean {
    return this.worksheet.getWorksheetRtl()
  }

  setWorksheetRtl(isRtl: boolean): void {
    this.worksheet.setWorksheetRtl(isRtl)
    this.notifySheetChanges(['rtl'])
    if (isRtl) this.workbook.getNotifier()?.onRtlDataAdded()
  }

  isReadonly(): boolean {
    return this.workbook.isReadonly()
  }

  isCommentable(): boolean {
    return this.workbook.isCommentable()
  }

  isActive(): boolean {
    return this.workbook.getCurrentSheet() === this.#self
  }

  getName(): string {
    // The workbook keeps the names by `sheetId`, so the result is empty for an id it doesn't know.
    return this.workbook.getNameById(this.sheetId) ?? ''
  }

  /** [top, left, bottom, right], inside the sheet. */
  getRangeBound(from: Coord, to: Coord): [number, number, number, number] {
    // The limits are last indexes, not counts: 99 for a sheet of 100 rows.
    return clampRangeArray(from, to, this.countRows() - 1, this.countCols() - 1)
  }

  /** The cells of the range as they are shown: merged ones as one, each once. */
  getOverlapCellRanges(range: SheetRange): SheetRange[] {
    const found = new Map<string, SheetRange>()
    const merges = this.getPlugin('orliMergeCell')
    range.forAll((row, col) => {
      // A merged range that reaches beyond the one asked for is given whole. It isn't cloned, as
      // `toCellRange` does, so callers should only read it.
      const shown = merges?.getMergedRange(row, col) ?? new SheetRange(row, col, row, col)
      const corner = shown.getTopLeftCorner()
      // All cells of a merged block share its corner and so its key. For [0, 0, 1, 2] with [0, 0,
      // 1, 1] merged, six cells are visited, four of them under "0,0", and three ranges come out.
      const key = `${corner.row},${corner.col}`
      if (!found.has(key)) found.set(key, shown)
    })
    return [...found.values()]
  }

  notifyCellChanges(row: number, col: number): void {
    this.workbook.getNotifier()?.onCoordsChanges(this.sheetId, [{ row, col }])
  }

  notifyRangeChanges(range: SheetRange): void {
    // Handed over as a sequence: few who listen want a list of all cells.
    this.workbook.getNotifier()?.onCoordsChanges(this.sheetId, range.iterateCoords())
  }

  notifyAlterGrid(): void {
    const notifier = this.workbook.getNotifier()
    notifier?.onAlterGrid(this.sheetId, this.countRows(), this.countCols())
  }

  notifySheetChanges(keys: readonly SheetChange[]): void {
    this.workbook.getNotifier()?.onSheetChanges(this.sheetId, keys)
  }

  notifyPluginChanges(keys: readonly PluginChange[]): void {
    this.workbook.getNotifier()?.onSheetPluginChanges(this.sheetId, keys)
  }

  /** Only `Sheet` extends this class, which can't import it. */
  get #self(): Sheet {
    // The cast changes nothing at run time: it is the same object, on which the comparison in
    // `isActive` and the hook context rely.
    return this as unknown as Sheet
  }
}
