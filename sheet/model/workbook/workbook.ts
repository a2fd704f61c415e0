import type { NeededScripts } from '#common/text/characters/script-rules.ts'
import type { Coord } from '../../range/coord.ts'
import type { LocaleHelper } from '../locale/locale-helper.ts'
import type { CrossChanges } from '../plugin/cross-changes.ts'
import type { FoundInWorkbook } from '../plugin/editing-plugins.ts'
import { GlobalHookRegistry } from '../plugin/hook-registry.ts'
import type { SheetHooks } from '../plugin/sheet-hooks.ts'
import type { SheetPluginClass } from '../plugin/sheet-plugin.ts'
import { StyleManager } from '../style/style-manager.ts'
import type { UserInfo } from './access.ts'
import { BoundedSheets } from './bounded-sheets.ts'
import { recalcWhenSheetAdded } from './cross-references.ts'
import type { LaterFeatures, PivotTables, SheetSection, WorkbookFeatures } from './features.ts'
import { FLUSH_TYPE } from './flush-type.ts'
import { LaterParts } from './later-parts.ts'
import { NameManager } from './name-manager.ts'
import type { Notifier } from './notifier.ts'
import type { WorkbookParts } from './parts.ts'
import type { SheetCommentStore } from './sheet-comment-store.ts'
import type {
  FeatureJson,
  FileFormulas,
  SheetSnapshot,
  SheetTabJson,
  WorksheetContent,
} from './snapshot.ts'
import type { StoredLinks } from './stored-links.ts'
import { UnknownRefBuckets } from './unknown-ref-buckets.ts'
import { collectColors, collectStyles, hasRtlContent } from './workbook-content.ts'
import type { SheetTabState, WorkbookConstants, WorkbookState } from './workbook-state.ts'

type Sheet = WorkbookParts['sheet']
type WorkbookControl = WorkbookParts['control']
type WorkbookFormulas = WorkbookParts['formulas']

export type SheetClass = new (workbook: Workbook) => Sheet

/** In HISTORY a workbook is only looked at, as in the viewer: its filters have no buttons. */
const EDITOR_MODE = { NORMAL: 0, HISTORY: 1 } as const
export type EditorMode = (typeof EDITOR_MODE)[keyof typeof EDITOR_MODE]

/** What isn't a cell and has a formula that names a sheet which doesn't exist. */
interface UnresolvedUnit {
  /** Notes what the formula reads now, for an undo. */
  saveTexts(changes: CrossChanges): void
  /** The sheet may exist now. */
  notifyRecalcUnknown(): void
}

export interface NewSheet {
  readonly sheetId: string
  readonly snapshot: SheetSnapshot
  /** The caller tells the sheet's plugins itself when they may read the cells. */
  readonly deferInit?: boolean
}

/** A workbook that has its formulas. `canCompute` tells. */
export interface ComputingWorkbook extends Workbook {
  readonly formulas: WorkbookFormulas
}

/**
 * A spreadsheet document: its sheets, and all that belongs to them together. Apps know many of its parts by a field and
 * by a getter.
 */
export class Workbook extends BoundedSheets<Sheet> {
  static readonly EDITOR_MODE = EDITOR_MODE

  readonly nameManager = new NameManager()
  readonly styleManager = this.createStyleManager()
  readonly hooks = new GlobalHookRegistry<Sheet, SheetHooks>()
  /** Formulas of cells that name a sheet which doesn't exist. `unitUnknownRefManager` has what isn't a cell. */
  readonly unknownRefManager = new UnknownRefBuckets<WorkbookParts['formula']>()
  readonly unitUnknownRefManager = new UnknownRefBuckets<UnresolvedUnit>()

  readonly pivotTableManager: PivotTables

  readonly localeHelper: LocaleHelper
  readonly SheetConstructor: SheetClass
  enabledPlugins: readonly SheetPluginClass[]
  readonly constants: WorkbookConstants
  /** Repeats what was done to a workbook elsewhere, command by command. Set by whoever can. */
  createCommandReplay: ((workbook: Workbook) => (command: FeatureJson) => void) | undefined

  readonly #features: WorkbookFeatures<Workbook>
  #control: WorkbookControl | undefined
  #formulas: WorkbookFormulas | undefined
  /** Undefined where the workbook has everything from the start */
  readonly #laterParts: LaterParts<Workbook> | undefined

  /** False while sheets, or what lies over their cells, are still to come. */
  isWhole = true
  fileFormulas: FileFormulas | undefined
  current: Sheet | null = null
  /** Only where nothing can be changed; else there is an external manager. */
  storedLinks: StoredLinks | undefined
  commentStore: SheetCommentStore | null = null
  notifier: Notifier | null = null
  readonly = false
  commentable = false
  editorMode: EditorMode = EDITOR_MODE.NORMAL
  version: unknown

  constructor(
    localeHelper: LocaleHelper,
    SheetConstructor: SheetClass,
    enabledPlugins: readonly SheetPluginClass[],
    constants: WorkbookConstants,
    /** Whether texts of cells are worked out in the background before anyone sees them */
    withRenderCalculator: boolean,
    features: WorkbookFeatures<Workbook>,
  ) {
    super()
    this.localeHelper = localeHelper
    this.SheetConstructor = SheetConstructor
    this.enabledPlugins = enabledPlugins
    this.constants = constants
    this.#features = features
    this.#laterParts = features.later && new LaterParts<Workbook>(this, features.later)
    if (features.createFormulas) {
      this.#connectFormulas(features.createFormulas(this, withRenderCalculator))
    }
    this.pivotTableManager = features.createPivotTables(this)
    if (features.createControl) this.allowChanges(features.createControl)
    this.styleManager.events.on('style_added', () => this.notifier?.onStyleAdded())
    this.styleManager.events.on('color_added', () => this.notifier?.onColorAdded())
  }

  /** An empty workbook with the same features, for another one to be loaded into. */
  createAlike(localeHelper: LocaleHelper): Workbook {
    return new Workbook(
      localeHelper,
      this.SheetConstructor,
      this.enabledPlugins,
      this.constants,
      false,
      this.#features,
    )
  }

  /** What it takes to lay out the texts of the cells */
  get scripts(): NeededScripts {
    return this.#features.scripts
  }

  /** The features that are loaded when the workbook needs them, if any are */
  get later(): LaterFeatures<Workbook> | undefined {
    return this.#features.later
  }

  /** Brings the plugins for these sections of its sheets. */
  async loadPlugins(sections: readonly SheetSection[]): Promise<void> {
    await this.#laterParts?.loadPlugins(sections)
  }

  /** Brings the formulas. Until they are there, and where they can't be had, cells show what their file stores. */
  async loadFormulas(): Promise<void> {
    await this.#laterParts?.loadFormulas()
  }

  /** Brings the functions that formulas call. Answers whether formulas can be worked out now. */
  async loadFunctions(): Promise<boolean> {
    if (!this.#laterParts || this.hasFunctions()) return this.canCompute()
    return this.#laterParts.loadFunctions()
  }

  /** Whether formulas that call functions can be worked out, too */
  hasFunctions(): boolean {
    return this.#formulas?.engine.hasFunctions() ?? false
  }

  /** Gives plugins to the sheets that are there, and to those that come. */
  addPlugins(plugins: readonly SheetPluginClass[]): void {
    this.enabledPlugins = [...plugins, ...this.enabledPlugins]
    for (const sheet of this.listSheets()) sheet.addPlugins(plugins)
  }

  /** Gives formulas to a workbook whose sheets were made without them. */
  takeFormulas(formulas: WorkbookFormulas, Plugin: SheetPluginClass): void {
    this.#connectFormulas(formulas)
    this.addPlugins([Plugin])
    for (const sheet of this.listSheets()) sheet.getHyperlinkModel().connect()
  }

  #connectFormulas(formulas: WorkbookFormulas): void {
    this.#formulas = formulas
    this.nameManager.connect(formulas.names)
  }

  /** Whether the workbook has its formulas. Until then cells show what their file stores. */
  canCompute(): this is ComputingWorkbook {
    return this.#formulas !== undefined
  }

  /** Undefined as long as the workbook can't compute. */
  get formulas(): WorkbookFormulas | undefined {
    return this.#formulas
  }

  /** Draws a frame. The background goes on with formulas that would hold it up. */
  drawFrame(draw: () => void): void {
    if (this.#formulas) this.#formulas.calculator.drawFrame(draw)
    else draw()
  }

  /** Fails with an `EvaluationLateError` where the rules of a frame have had their time. */
  runRule<Result>(rule: () => Result): Result {
    return this.#formulas ? this.#formulas.calculator.runRule(rule) : rule()
  }

  /** Lets a workbook be changed that could only be read. */
  allowChanges(createControl: (workbook: Workbook) => WorkbookControl): void {
    this.#control = createControl(this)
    this.#control.init()
  }

  canChange(): boolean {
    return this.#control !== undefined
  }

  get control(): WorkbookControl {
    if (!this.#control) throw new Error('This workbook can only be read')
    return this.#control
  }

  createStyleManager(): StyleManager {
    return new StyleManager()
  }

  /** Not the formula of any cell: it only learns the number format of what is read. */
  createBaseFormulaItem(this: ComputingWorkbook): ReturnType<WorkbookFormulas['createBaseItem']> {
    return this.formulas.createBaseItem()
  }

  /**
   * The sheet is registered before it is made ready, so that its plugins find its name and place. Formulas that asked
   * for it in vain find it at once, unless the caller has more sheets to add.
   */
  createSheet(
    { sheetId, snapshot, deferInit = false }: NewSheet,
    pos: number,
    { title, tabColor, hidden }: SheetTabJson,
  ): Sheet | undefined {
    if (this.hasSheet(sheetId)) return undefined
    const sheet = new this.SheetConstructor(this)
    this.addSheet(sheetId, sheet, title, pos, tabColor, hidden)
    sheet.init({ plugins: this.enabledPlugins, sheetId, snapshot, deferInit })
    if (!deferInit) recalcWhenSheetAdded(sheet)
    return sheet
  }

  /** When the current sheet goes, its neighbour takes its place. */
  override removeSheet(id: string): Sheet | undefined {
    const wasCurrent = this.current !== null && this.current.sheetId === id
    const sibling = wasCurrent ? this.getSiblingSheet(id) : undefined
    const removed = super.removeSheet(id)
    if (removed && wasCurrent) this.setCurrent(sibling ?? this.getVisibleOrder()[0])
    return removed
  }

  override setSheetHidden(id: string, hidden: boolean): boolean {
    const exists = super.setSheetHidden(id, hidden)
    if (this.current?.sheetId === id && this.isSheetHidden(id)) {
      const sibling = this.getSiblingSheet(id)
      if (sibling) this.setCurrent(sibling)
    }
    return exists
  }

  override setSheetColor(id: string, color: string): boolean {
    const exists = super.setSheetColor(id, color)
    if (exists) this.notifier?.onColorAdded()
    return exists
  }

  setCurrent(id: string | undefined): void {
    if (id === this.current?.sheetId) return
    this.current = (id !== undefined && this.getSheetById(id)) || null
    if (this.current) this.notifier?.onCurrentSheetChange(this.current.sheetId)
  }

  getCurrentSheet(): Sheet | null {
    return this.current
  }

  isSearching(): boolean {
    return this.current?.getPlugin('orliSearch')?.isSearching() ?? false
  }

  getSearchingResults(id: string): readonly Coord[] {
    return this.getSheetById(id)?.getPlugin('orliSearch')?.getSearchingResult() ?? []
  }

  /** Goes on to the next search result, through the sheets of the list. Undefined where no sheet can be searched. */
  moveSearchResult(
    ids: readonly string[],
    direction: 'prev' | 'next',
    startId = this.current?.sheetId ?? '',
  ): FoundInWorkbook | undefined {
    return this.current?.getPlugin('orliSearch')?.moveAmong(ids, direction, startId)
  }

  isCellEditable(row: number, col: number, user: UserInfo): boolean {
    const { current, pivotTableManager } = this
    if (!current || this.readonly || !this.canChange()) return false
    if (!this.control.isAllowed(current.sheetId, { row, col }, user)) return false

    const pivot = current.getCellModel(row, col)?.getProperty('pivot')
    if (!pivot?.tableId) return true
    return (
      this.isPivotTableEnabled() &&
      !pivotTableManager.isIncompatibleTable(pivot.tableId) &&
      Boolean(pivot.edit)
    )
  }

  setReadonly(isReadonly: boolean): void {
    this.readonly = isReadonly
    this.notifyDataChange(FLUSH_TYPE.WORKBOOK)
  }

  isReadonly(): boolean {
    return this.readonly
  }

  setCommentable(isCommentable: boolean): void {
    this.commentable = isCommentable
    this.notifyDataChange(FLUSH_TYPE.WORKBOOK)
  }

  isCommentable(): boolean {
    return this.commentable
  }

  setEditorMode(mode: EditorMode): void {
    this.editorMode = mode
  }

  isHistoryMode(): boolean {
    return this.editorMode === EDITOR_MODE.HISTORY
  }

  setVersion(version: unknown): void {
    this.version = version
  }

  getVersion(): unknown {
    return this.version
  }

  setCommentStore(store: SheetCommentStore): void {
    this.commentStore = store
    store.on('commentChanged', changes => this.notifier?.onCommentChanged(changes))
  }

  getCommentStore(): SheetCommentStore | null {
    return this.commentStore
  }

  setNotifier(notifier: Notifier | null): void {
    this.notifier = notifier
  }

  getNotifier(): Notifier | null {
    return this.notifier
  }

  notifyDataChange(mask: number): void {
    this.notifier?.notifyDataChange(mask)
  }

  getLocale(): LocaleHelper {
    return this.localeHelper
  }

  getStyleManager(): StyleManager {
    return this.styleManager
  }

  getNameManager(): NameManager {
    return this.nameManager
  }

  getFormulaParser(this: ComputingWorkbook): WorkbookFormulas['engine'] {
    return this.formulas.engine
  }

  getAsyncCalculator(this: ComputingWorkbook): WorkbookFormulas['calculator'] {
    return this.formulas.calculator
  }

  get wbController(): WorkbookControl['controller'] {
    return this.control.controller
  }

  get ruleStore(): WorkbookControl['ruleStore'] {
    return this.control.ruleStore
  }

  get externalManager(): WorkbookControl['externalManager'] {
    return this.control.externalManager
  }

  getController(): WorkbookControl['controller'] {
    return this.wbController
  }

  getRuleStore(): WorkbookControl['ruleStore'] {
    return this.ruleStore
  }

  getPivotTableManager() {
    return this.pivotTableManager
  }

  getExternalManager(): WorkbookControl['externalManager'] {
    return this.externalManager
  }

  getUnknownRefManager() {
    return this.unknownRefManager
  }

  getUnitUnknownRefManager() {
    return this.unitUnknownRefManager
  }

  getEnabledPlugins(): readonly SheetPluginClass[] {
    return this.enabledPlugins
  }

  getConstants(): WorkbookConstants {
    return this.constants
  }

  override getMaxCellCount(): number {
    return this.constants.MAX_CELL_COUNT
  }

  isPivotTableEnabled(): boolean {
    return this.constants.PIVOT_TABLE_ENABLED
  }

  /** The JSON text of one sheet. */
  getWorksheetSnapshotSync(sheet: Sheet): string {
    return this.control.serializeSheet(sheet)
  }

  /** All that it takes to make the sheet again, here or in another workbook. */
  generateWorksheetContent(id: string): WorksheetContent | undefined {
    const sheet = this.getSheetById(id)
    if (!sheet) return undefined
    const parts = this.styleManager.getParts(collectStyles(sheet.getDataModel()))
    return { ws: this.getWorksheetSnapshotSync(sheet), style: JSON.stringify(parts) }
  }

  /** Every colour in use, in lower case without "#". */
  collectColor(): Set<string> {
    return collectColors(this.styleManager, this.listSheetInfos())
  }

  hasRtlProperties(): boolean {
    return hasRtlContent(this.styleManager, this.listSheets())
  }

  getStateJSON(): WorkbookState {
    const { current, version } = this
    const sheets: Record<string, SheetTabState> = {}
    this.forAll(({ name, hidden, color }, id) => {
      sheets[id] = { title: name, hidden, tabColor: color, ...this.getSheetDimension(id) }
    })
    return {
      ...(current && { current: current.sheetId }),
      ...(version !== undefined && { version }),
      order: this.getOrder(),
      sheets,
      readonly: this.readonly,
      commentable: this.commentable,
      colors: [...this.collectColor()],
      constants: this.constants,
    }
  }

  override destroy(): void {
    this.#formulas?.calculator.stop()
    super.destroy()
    this.current = null
    this.hooks.destroy()
  }
}
