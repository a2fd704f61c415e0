import { LocalDataBridge } from '../../bridge/local-data-bridge.ts'
import type { RuleController } from '../../model/control/protection/rule-controller.ts'
import { callListener, makeWholeChange } from '../../model/plugin/whole-change.ts'
import { type LoadingOptions, loadWorkbook } from '../../model/workbook/load-snapshot.ts'
import type { WorkbookSnapshot } from '../../model/workbook/snapshot.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { CommandName, CommandRecord } from '../commands/command-map.ts'
import { createCommandReplay } from '../commands/replay-commands.ts'
import { CommandExecutor } from '../execute/command-executor.ts'
import { PivotTableManager } from '../pivot/pivot-table-manager.ts'
import * as search from '../search/search-workbook.ts'
import type { Action } from '../undo/action.ts'
import { ActionAccumulator } from '../undo/action-accumulator.ts'
import * as cells from './cell-queries.ts'
import * as features from './feature-queries.ts'
import * as formulas from './formula-queries.ts'
import * as lines from './line-queries.ts'
import type { PivotBridge } from './pivot-bridge.ts'
import * as pivots from './pivot-queries.ts'

/**
 * The door to a workbook that can also be changed. Every change comes in as a record. Whatever is asked is
 * answered later, as by a workbook that lives elsewhere.
 */
export class EditingDataBridge extends LocalDataBridge implements PivotBridge {
  readonly commandExecutor: CommandExecutor
  readonly actionAccumulator: ActionAccumulator
  #finishLoading: (() => Promise<unknown>) | undefined

  readonly getRangeData = this.#ask(cells.getRangeData)
  readonly getRangeStyle = this.#ask(cells.getRangeStyle)
  readonly getRangeComputedStyle = this.#ask(cells.getRangeComputedStyle)
  readonly getRangeRenderedTexts = this.#ask(cells.getRangeRenderedTexts)
  readonly getRangeHyperlink = this.#ask(cells.getRangeHyperlink)
  readonly getRangeCellByKey = this.#ask(cells.getRangeCellByKey)
  readonly getNonEmptyNeighborRange = this.#ask(cells.getNonEmptyNeighborRange)
  readonly getAutofillObject = this.#ask(cells.getAutofillObject)
  readonly getRowOrder = this.#ask(cells.getRowOrder)

  readonly getRowInfo = this.#ask(lines.getRowInfo)
  readonly getColInfo = this.#ask(lines.getColInfo)
  readonly getFilteredRows = this.#ask(lines.getFilteredRows)
  readonly getFrozenRowColumn = this.#ask(lines.getFrozenRowColumn)
  readonly checkMoveEnable = this.#ask(lines.checkMoveEnable)
  readonly checkMergeRangeError = this.#ask(lines.checkMergeRangeError)
  readonly checkMergeRangesError = this.#ask(lines.checkMergeRangesError)
  readonly checkIncompleteMergedCells = this.#ask(lines.checkIncompleteMergedCells)
  readonly getMergedRange = this.#ask(lines.getMergedRange)
  readonly getMergedOverlap = this.#ask(lines.getMergedOverlap)
  readonly getMergedRangesArray = this.#ask(lines.getMergedRangesArray)
  readonly getMergedCellFormatChanges = this.#ask(lines.getMergedCellFormatChanges)

  readonly getActiveFilterData = this.#ask(features.getActiveFilterData)
  readonly getAutoFilterRange = this.#ask(features.getAutoFilterRange)
  readonly getRangeValidId = this.#ask(features.getRangeValidId)
  readonly checkExistValidation = this.#ask(features.checkExistValidation)
  readonly createListRangeItems = this.#ask(features.createListRangeItems)
  readonly getCfJSONById = this.#ask(features.getCfJSONById)
  readonly getCfIndexById = this.#ask(features.getCfIndexById)
  readonly getChartPosition = this.#ask(features.getChartPosition)
  readonly getImagesJSON = this.#ask(features.getImagesJSON)

  readonly previewFormula = this.#ask(formulas.previewFormula)
  readonly validateFormula = this.#ask(formulas.validateFormula)
  readonly parseRange = this.#ask(formulas.parseRange)
  readonly listExternalLinkIds = this.#ask(formulas.listExternalLinkIds)
  readonly calculateExternalChanges = this.#ask(formulas.calculateExternalChanges)
  readonly calculateEmptyRefExternalChanges = this.#ask(formulas.calculateEmptyRefExternalChanges)
  readonly getUnlinkChanges = this.#ask(formulas.getUnlinkChanges)

  readonly setSearching = this.#ask(search.setSearching)
  readonly searchAll = this.#ask(search.searchAll)
  readonly getReplaceChanges = this.#ask(search.getReplaceChanges)
  readonly getReplaceAllChanges = this.#ask(search.getReplaceAllChanges)

  readonly listAllPivot = this.#ask(pivots.listAllPivot)
  readonly pickPivot = this.#ask(pivots.pickPivot)
  readonly getPivotCache = this.#ask(pivots.getPivotCache)
  readonly getPivotCacheSource = this.#ask(pivots.getPivotCacheSource)
  readonly getPivotTable = this.#ask(pivots.getPivotTable)
  readonly calcPivotCacheContent = this.#ask(pivots.calcPivotCacheContent)
  readonly calcPivotTableContent = this.#ask(pivots.calcPivotTableContent)
  readonly calcPivotTableNewResult = this.#ask(pivots.calcPivotTableNewResult)
  readonly checkPivotTableRanges = this.#ask(pivots.checkPivotTableRanges)
  readonly checkProtectedRanges = this.#ask(pivots.checkProtectedRanges)
  readonly checkPivotTableCommands = this.#ask(pivots.checkPivotTableCommands)
  readonly getTableDetailContent = this.#ask(pivots.getTableDetailContent)
  readonly checkPivotTableConvertMessages = this.#ask(pivots.checkPivotTableConvertMessages)
  readonly convertIncompatiblePivotTable = this.#ask(pivots.convertIncompatiblePivotTable)
  readonly getPivotFieldItemNames = this.#ask(pivots.getPivotFieldItemNames)
  readonly getPivotFieldNames = this.#ask(pivots.getPivotFieldNames)
  readonly getPivotFieldRemainCount = this.#ask(pivots.getPivotFieldRemainCount)
  readonly getManualGroupChanges = this.#ask(pivots.getManualGroupChanges)
  readonly getManualUngroupChanges = this.#ask(pivots.getManualUngroupChanges)

  constructor(workbook: Workbook) {
    super(workbook)
    // A workbook that this one links to comes as it was saved, with the commands that have changed it since.
    workbook.createCommandReplay = createCommandReplay
    this.commandExecutor = new CommandExecutor(workbook)
    this.actionAccumulator = new ActionAccumulator(workbook)
  }

  #ask<Args extends readonly unknown[], Answer>(
    answer: (workbook: Workbook, ...args: Args) => Answer | Promise<Answer>,
  ) {
    return async (...args: Args): Promise<Answer> => answer(this.getWorkbook(), ...args)
  }

  override calcRenderRanges(sheetId: string, ranges: readonly SheetRange[]): Promise<void> {
    const done = super.calcRenderRanges(sheetId, ranges)
    this.getWorkbook().getSheetById(sheetId)?.getFilterPlugin()?.calcRenderRanges(ranges)
    return done
  }

  async setReadonly(isReadonly: boolean): Promise<void> {
    this.getWorkbook().setReadonly(isReadonly)
  }

  async setCommentable(isCommentable: boolean): Promise<void> {
    this.getWorkbook().setCommentable(isCommentable)
  }

  async getSheetDimension(id: string) {
    return this.getWorkbook().getSheetDimension(id)
  }

  async generateWorksheetContent(id: string) {
    return this.getWorkbook().generateWorksheetContent(id) ?? null
  }

  async listPivotTableLocations(id: string) {
    return this.getWorkbook().getPivotTableManager().listPivotTableLocations(id)
  }

  get #rules(): RuleController {
    return this.getWorkbook().getController().ruleController
  }

  async validateRuleCommand(...args: Parameters<RuleController['validateRuleCommand']>) {
    return this.#rules.validateRuleCommand(...args)
  }

  async checkProtectRefRange(...args: Parameters<RuleController['checkProtectRefRange']>) {
    return this.#rules.checkProtectRefRange(...args)
  }

  async checkProtectedWorksheets(...args: Parameters<RuleController['checkProtectedWorksheets']>) {
    return this.#rules.checkProtectedWorksheets(...args)
  }

  async checkProtectedCoords(...args: Parameters<RuleController['checkProtectedCoords']>) {
    return this.#rules.checkProtectedCoords(...args)
  }

  async checkProtectedInsertable(...args: Parameters<RuleController['checkProtectedInsertable']>) {
    return this.#rules.checkProtectedInsertable(...args)
  }

  /** Whether the rules let all of a record pass */
  async checkCommand(
    record: CommandRecord,
    uid: number,
    gids: readonly number[],
    canOrganize: boolean,
  ): Promise<boolean> {
    return this.#rules.validateCommand(record, uid, gids, canOrganize)
  }

  syncInit(snapshot: WorkbookSnapshot, options?: { readonly runCalculator?: boolean }): void {
    loadWorkbook(this.getWorkbook(), snapshot, options)
    this.#fillPivotTables()
  }

  override async asyncInit(snapshot: WorkbookSnapshot, options: LoadingOptions) {
    const started = super.asyncInit(snapshot, {
      ...options,
      // Not waited for: it may itself wait for an edit, and edits wait until the whole workbook is there.
      onActiveInit: () => void options.onActiveInit?.(),
    })
    let isFilled: boolean | undefined
    const processDelayInfo = async () => {
      const isChanged = await (await started).processDelayInfo()
      this.#finishLoading = undefined
      isFilled ??= this.#fillPivotTables()
      return isFilled || isChanged
    }
    this.#finishLoading = processDelayInfo
    return { ...(await started), processDelayInfo }
  }

  /**
   * Changes wait for this while the workbook is loading: the parts that are still to come count rows and columns as they
   * were. Undefined once all is there. Where the loading has failed, so do they: who saved them would lose what never came.
   */
  untilWhole(): Promise<unknown> | undefined {
    return this.#finishLoading?.()
  }

  /** Gives what has changed, so that it can be undone; nothing where nothing has. */
  async execCommand(record: CommandRecord): Promise<Action | undefined> {
    const action = await this._execCommand(record)
    if (action) this.#tellOf(action.toData(), true)
    return action
  }

  /** What others have done is not this person's to undo. */
  async execRemoteCommand(record: CommandRecord): Promise<void> {
    await this._execRemoteCommand(record)
    this.#tellOf(record, false)
  }

  #tellOf(record: CommandRecord, isOwn: boolean): void {
    try {
      this.events.emit('afterCommand', record, isOwn)
    } catch (error) {
      // The change is made. An own one has to enter the history: undoing earlier ones would else hit the wrong cells.
      reportError(error)
    }
  }

  /** Runs a command of somebody else. `execRemoteCommand` also tells of it. */
  async _execRemoteCommand(record: CommandRecord): Promise<void> {
    const loading = this.untilWhole()
    if (loading) await loading
    this.commandExecutor.process(record)
  }

  /** Runs a command of this person, and takes back what a failed one has done. `execCommand` also tells of it. */
  async _execCommand(record: CommandRecord): Promise<Action | undefined> {
    const loading = isTyped(record) ? undefined : this.untilWhole()
    if (loading) await loading
    if (this.actionAccumulator.isRecording) {
      // A listener runs this command during another one. It is a part of that, and fails or is undone with it.
      callListener(() => this.commandExecutor.process(record))
      return undefined
    }
    try {
      return this.actionAccumulator.accumulate(() => this.commandExecutor.process(record))
    } catch (error) {
      this.#rollBack()
      throw error
    }
  }

  #fillPivotTables(): boolean {
    const tables = this.getWorkbook().getPivotTableManager()
    return tables instanceof PivotTableManager && tables.fillTables()
  }

  /** Ends at the first change that can't be taken back: those before it may rely on it. */
  #rollBack(): void {
    const done = this.actionAccumulator.getUndoneActions()
    this.actionAccumulator.clear()
    try {
      makeWholeChange(() => {
        for (const action of done.toReversed())
          this.commandExecutor.process(action.getUndoCommand())
      })
    } catch (error) {
      console.error('A failed command may be left half done.', error)
    }
  }
}

/** What typing into cells leads to. These move no cells, so they needn't wait for the rest of the workbook. */
const typedCommands: ReadonlySet<string> = new Set<CommandName>([
  'value',
  'format',
  'expand_filter_range',
  'add_internal_link',
  'update_internal_link',
  'remove_internal_link',
])

function isTyped(record: CommandRecord): boolean {
  return record.cmd === 'compound' ? record.actions.every(isTyped) : typedCommands.has(record.cmd)
}
