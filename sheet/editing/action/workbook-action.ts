/*
 * Turns what the interface asks for into records of commands and runs them. Much of the class is a
 * table of fields, in which a private helper such as `#edit` or `#editTable` wraps a build
 * function, so that a call passes its arguments on behind the edit context and the inherited
 * runner executes the result. The helper decides how the edit runs: whether it waits for loading,
 * locks the interface or takes one range or several. The methods further down cover what doesn't
 * fit a helper, such as answers other than a boolean, a selection to set, or sheets that the
 * server must create before the local record can be built.
 */
import type { LinkedWorkbook } from '../../model/control/links/external-workbook.ts'
import type { FillData } from '../../model/plugin/editing-plugins.ts'
import { Message } from '../../model/workbook/message.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import type { PivotSource, PivotTableJsons } from '../../pivot/pivot-json.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { createId } from '../../shared/create-id.ts'
import { createValueCommand } from '../commands/cell-commands.ts'
import * as commandFactory from '../commands/command-factory.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import * as comments from '../commands/comment-commands.ts'
import * as drawings from '../commands/drawing-commands.ts'
import { createSetWorksheetRtlCommand } from '../commands/line-commands.ts'
import * as workbooks from '../commands/workbook-commands.ts'
import * as worksheets from '../commands/worksheet-commands.ts'
import { UndeleteWorksheetAction } from '../undo/worksheet-actions.ts'
import type { CreatedSheet, DoneOptions } from './action-options.ts'
import * as borders from './border-edits.ts'
import { buildInsertedCells } from './cell-insertion-edits.ts'
import { buildRemovedCells } from './cell-removal-edits.ts'
import { buildReopened, buildResolved } from './comment-edits.ts'
import { buildChartAsImage, buildReplacedImage } from './drawing-edits.ts'
import { buildNoDuplicates } from './duplicate-edits.ts'
import { findComparedRange, findDuplicateRows } from './duplicate-rows.ts'
import type { EditContext } from './edit-context.ts'
import { along } from './edit-of-lines.ts'
import { EditRunner } from './edit-runner.ts'
import * as filters from './filter-edits.ts'
import { buildFolded, buildUnfolded } from './fold-edits.ts'
import * as formats from './format-edits.ts'
import * as groups from './group-edits.ts'
import * as layout from './layout-edits.ts'
import * as lines from './line-edits.ts'
import * as links from './link-edits.ts'
import { buildMerged, buildUnmerged } from './merge-edits.ts'
import { createMissingLines } from './missing-lines.ts'
import { buildChangedName, buildName } from './name-edits.ts'
import * as notes from './note-edits.ts'
import * as axes from './pivot/axis-edits.ts'
import * as guard from './pivot/guard-records.ts'
import * as items from './pivot/item-edits.ts'
import * as labels from './pivot/label-edits.ts'
import * as newSheets from './pivot/new-sheets.ts'
import * as tables from './pivot/table-edits.ts'
import * as protection from './protection-edits.ts'
import { buildEmptied, buildFilled, buildMovedRange, buildPasted } from './range-edits.ts'
import { getRangeMovementsOnInsertion, getRangeMovementsOnRemoval } from './range-movements.ts'
import type { Records } from './records.ts'
import { demand, Refusal } from './refusal.ts'
import { buildReplaced, type ReplaceAllQuery } from './replace-edits.ts'
import * as rules from './rule-edits.ts'
import { onSheet, withoutChecks } from './single-record.ts'
import { buildSorted } from './sort-edits.ts'
import type { SplitTextOptions } from './split-text.ts'
import { buildSplitText } from './split-text-edits.ts'
import type { ValidationSettings } from './validation-settings.ts'
import { buildValues } from './value-edits.ts'

/**
 * Callers may hand over one range or a list of them. The build functions get a list, so `toList`
 * has to come in between.
 */
type Ranges = SheetRange | readonly SheetRange[]
/**
 * The context comes from the runner, the other arguments from the caller. As `Args` is inferred
 * from the build function, changing the parameters of a builder changes the public signature of
 * the edit made from it.
 */
type Build<Args extends readonly unknown[]> = (
  context: EditContext,
  ...args: Args
) => Records | Promise<Records>

/**
 * `flat` opens one level: a single range r gives [r], a list [a, b] stays [a, b], and an empty
 * list stays empty. The array is new, but the ranges in it are the caller's own objects.
 */
const toList = (ranges: Ranges): SheetRange[] => [ranges].flat() as SheetRange[]
/**
 * A selection of one range, which is therefore the active one at index 0.
 */
const selectionOf = (range: SheetRange) => ({ ranges: [range.toArray()], activeIndex: 0 })

/** What was copied can still be pasted. */
const keepsCopy: DoneOptions = { resetCopySelection: false }

/**
 * The one door for every edit of a spreadsheet. Beside the name of each stands the function that builds its records,
 * or refuses to. They run as one, and what has changed enters the history with what was selected before.
 */
export class WorkbookAction extends EditRunner {
  /**
   * Private methods are in place before field initializers run, so the helpers can be called here
   * although they are declared further down. The edits are arrow functions held by the instance:
   * they keep their `this` when passed around as callbacks, but a subclass can't reach them
   * through `super`.
   */
  readonly setValues = this.#type(buildValues)
  /**
   * Edits made by `#editRanges` are called with the sheet's id, then the range or ranges, then
   * whatever else the builder takes.
   */
  readonly setStyleMeta = this.#editRanges(formats.buildStyleMeta)
  readonly setDataAndFormat = this.#editRanges(formats.buildDataAndFormat)
  readonly setFormat = this.#editRanges(formats.buildFormat)
  readonly clearFormat = this.#editRanges(formats.buildClearedFormat)
  readonly setBorder = this.#editRanges(borders.buildBorder)
  readonly setAllBorder = this.#editRanges(borders.buildAllBorder)
  readonly removeBorder = this.#editRanges(borders.buildNoBorder)
  readonly mergeCells = this.#editRanges(buildMerged)
  readonly unmergeCells = this.#editRanges(buildUnmerged)
  readonly removeRanges = this.#editRanges(buildEmptied)
  /**
   * These two get their arguments exactly as the caller gave them. No single range is turned into
   * a list here, so the caller has to match the builder's own parameters.
   */
  readonly autofill = this.#edit(buildFilled)
  readonly sort = this.#edit(buildSorted)

  /**
   * `along` settles the axis beforehand, so rows and columns share one builder, and a change to
   * `buildFixed` reaches both edits.
   */
  readonly fixRow = this.#edit(along('row', layout.buildFixed))
  readonly fixCol = this.#edit(along('col', layout.buildFixed))
  readonly hideRows = this.#editRanges(along('row', layout.buildHidden))
  readonly hideCols = this.#editRanges(along('col', layout.buildHidden))
  readonly showRows = this.#editRanges(along('row', layout.buildShown))
  readonly showCols = this.#editRanges(along('col', layout.buildShown))
  readonly resizeRows = this.#editRanges(along('row', layout.buildResized))
  readonly resizeCols = this.#editRanges(along('col', layout.buildResized))
  readonly moveRow = this.#edit(along('row', lines.buildMovedLines))
  readonly moveCol = this.#edit(along('col', lines.buildMovedLines))
  /**
   * Inserting lines keeps what was copied, as `removeRowColByRanges` does. The edits around it
   * pass no options and leave that to the default of the runner.
   */
  readonly applyInsertRowCol = this.#edit(lines.buildInserted, keepsCopy)
  readonly insertCells = this.#editRanges(buildInsertedCells)
  readonly removeCells = this.#editRanges(buildRemovedCells)
  /**
   * This and the next two are plain functions and no edits: they don't go through a runner, get no
   * context, and hand their result straight to the caller.
   */
  readonly getInsertRowColChanges = lines.getInsertRowColChanges
  readonly getRangeMovementsOnInsertion = getRangeMovementsOnInsertion
  readonly getRangeMovementsOnRemoval = getRangeMovementsOnRemoval

  readonly group = this.#edit(groups.buildGrouped)
  readonly ungroup = this.#edit(groups.buildUngrouped)
  readonly expandGroup = this.#edit(buildUnfolded)
  readonly collapseGroup = this.#edit(buildFolded)
  // Called without a line and a level, these mean all groups.
  readonly expandAllGroup = this.#edit(buildUnfolded)
  /**
   * Nothing but the arguments sets this apart from `collapseGroup`. Given a line and a level, it
   * would fold just as that one does.
   */
  readonly collapseAllGroup = this.#edit(buildFolded)
  readonly removeGroup = this.#edit(groups.buildNoGroup)
  readonly removeAllGroup = this.#edit(groups.buildNoGroups)

  readonly disableFilter = this.#edit(filters.buildFilterOff)
  readonly setFilter = this.#edit(filters.buildFilterCondition)
  readonly createPrivateFilterView = this.#edit(filters.buildPrivateFilterView)
  readonly updateFilterViewName = this.#edit(filters.buildFilterViewName)
  readonly updateFilterViewRange = this.#edit(filters.buildFilterViewRange)
  readonly setActiveFilterView = this.#edit(filters.buildActiveFilterView)

  /**
   * Takes the same way as typed values and so doesn't wait for a workbook that is still loading,
   * while the internal link below goes through `#edit`.
   */
  readonly applyLink = this.#type(links.buildLink)
  readonly applyInternalLink = this.#edit(links.buildInternalLink)
  readonly removeLink = this.#editRanges(links.buildNoLink)
  readonly applyNote = this.#edit(notes.buildNote)
  readonly removeNote = this.#editRanges(notes.buildNoNote)
  /**
   * The command creators know no context and give a single record. `withoutChecks` fits them to
   * what `#edit` expects, whereas resolving and reopening have builders of their own.
   */
  readonly createComment = this.#edit(withoutChecks(comments.createCreateCommentCommand))
  readonly replyComment = this.#edit(withoutChecks(comments.createReplyCommentCommand))
  readonly editComment = this.#edit(withoutChecks(comments.createEditCommentCommand))
  readonly resolveComment = this.#edit(buildResolved)
  readonly reopenComment = this.#edit(buildReopened)

  readonly removeValidation = this.#editRanges(rules.buildNoValidation)
  readonly addCf = this.#edit(rules.buildCf)
  readonly updateCf = this.#edit(rules.buildChangedCf)
  /**
   * The builder behind this one has to give a single record, as `#editUnselected` passes it to
   * `execCommand`. The builders of the neighbouring rule edits may give several.
   */
  readonly updateCfRanges = this.#editUnselected(rules.buildCfRanges)
  readonly reorderCf = this.#edit(rules.buildCfPlace)
  readonly removeCf = this.#edit(rules.buildNoCf)
  readonly createRule = this.#edit(protection.buildNewRule)
  readonly updateRule = this.#edit(protection.buildChangedRule)
  readonly deleteRule = this.#edit(protection.buildNoRule)

  /**
   * `onSheet` puts a context in front of the creator's own parameters, which start with the
   * sheet's id.
   */
  readonly insertImage = this.#editUnselected(onSheet(drawings.createInsertImageCommand))
  readonly resizeImage = this.#editUnselected(onSheet(drawings.createResizeImageCommand))
  readonly removeImage = this.#editUnselected(onSheet(drawings.createRemoveImageCommand))
  /**
   * Goes through `#edit` because an image is exchanged by more than one record, and these have to
   * run as one. The same holds for turning a chart into an image.
   */
  readonly replaceImage = this.#edit(buildReplacedImage)
  readonly insertChart = this.#editUnselected(onSheet(drawings.createInsertChartCommand))
  readonly resizeChart = this.#editUnselected(onSheet(drawings.createResizeChartCommand))
  readonly removeChart = this.#editUnselected(onSheet(drawings.createRemoveChartCommand))
  readonly adjustChart = this.#editUnselected(onSheet(drawings.createAdjustChartCommand))
  readonly setChartConfig = this.#editUnselected(onSheet(drawings.createSetChartConfigCommand))
  readonly convertChartToImage = this.#edit(buildChartAsImage)

  /**
   * The edits of one tab and of several share their command creators. What differs is the check:
   * `#editTab` asks for the rights loosely, `#editTabs` strictly.
   */
  readonly renameSheet = this.#editTab(worksheets.createRenameWorksheetCommand)
  readonly setSheetHidden = this.#editTab(worksheets.createSetWorksheetHiddenCommand)
  readonly setSheetsHidden = this.#editTabs(worksheets.createSetWorksheetHiddenCommand)
  readonly setSheetColor = this.#editTab(worksheets.createSetWorksheetColorCommand)
  readonly setSheetsColor = this.#editTabs(worksheets.createSetWorksheetColorCommand)
  /**
   * The context goes unused, since the new order of the ids is all that the record needs.
   */
  readonly reorderSheet = this.#editUnselected(
    (_, order: readonly string[]) => worksheets.createReorderWorksheetCommand(order),
    keepsCopy,
  )
  readonly setSheetRtl = this.#editUnselected(onSheet(createSetWorksheetRtlCommand))
  readonly createDefinedName = this.#edit(buildName)
  readonly removeDefinedName = this.#edit(withoutChecks(workbooks.createRemoveDefineCommand))
  readonly modifyDefinedName = this.#edit(buildChangedName)

  readonly createPivotTable = this.#editTable(tables.buildCreated)
  readonly deletePivotTable = this.#editTable(tables.buildDeleted)
  // Called without a source, the next one reads the table's own again, too.
  readonly refreshPivotTableData = this.#editTable(tables.buildReread)
  readonly changePivotTableSource = this.#editTable(tables.buildReread)
  readonly clonePivotTable = this.#editTable(tables.buildCloned)
  readonly movePivotTable = this.#editTable(tables.buildMovedTable)
  readonly convertPivotTableToCompatible = this.#editTable(tables.buildConverted)
  readonly setPivotTableCaption = this.#editTable(tables.buildCaption)
  /**
   * A plain function again: calling it locks nothing and adds no step to the history.
   */
  readonly createCopiedPivotTableJsons = tables.copyTableJsons

  readonly movePivotAxisFieldCommand = this.#editTable(axes.buildMovedField)
  readonly unusePivotField = this.#editTable(axes.buildUnusedField)
  readonly setPivotTableValuesFieldAxis = this.#editTable(axes.buildValuesAxis)
  readonly insertPivotDataFieldCommand = this.#editTable(axes.buildNewDataField)
  readonly movePivotDataFieldCommand = this.#editTable(axes.buildMovedDataField)
  readonly removePivotDataFieldCommand = this.#editTable(axes.buildNoDataField)
  readonly setPivotDataFieldAttr = this.#editTable(items.buildDataFieldAttr)
  readonly setPivotFieldFilter = this.#editTable(items.buildFieldFilter)
  readonly setPivotFieldAttr = this.#editTable(items.buildFieldAttr)
  readonly setPivotFieldItemAttr = this.#editTable(items.buildItemAttr)
  readonly groupPivotFieldItems = this.#editTable(items.buildGroupedItems)
  readonly ungroupPivotFieldItems = this.#editTable(items.buildUngroupedItems)
  readonly setPivotFieldNumberGroup = this.#editTable(items.buildNumberGroups)
  readonly setPivotFieldDatetimeGroup = this.#editTable(items.buildDateGroups)

  readonly setPivotCellAsItemName = this.#editTable(labels.buildItemLabel)
  readonly setPivotCellAsFieldName = this.#editTable(labels.buildFieldLabel)
  readonly setPivotCellAsDataFieldName = this.#editTable(labels.buildDataFieldLabel)
  readonly setPivotCellAsFilterItem = this.#editTable(labels.buildFilterLabel)
  readonly setPivotCellAsSubtotalCaption = this.#editTable(labels.buildSubtotalLabel)
  readonly setPivotCellAsGrandTotalCaption = this.#editTable(labels.buildGrandTotalLabel)
  readonly setPivotCellAsColumnHeaderCaption = this.#editTable(labels.buildColHeaderLabel)
  readonly setPivotCellAsRowHeaderCaption = this.#editTable(labels.buildRowHeaderLabel)

  /**
   * The builder isn't called until the runner calls back with a context. So `fixRow(a, b)` becomes
   * `build(it, a, b)` inside `run`, and a builder that refuses does so within the runner's reach.
   */
  #edit<Args extends readonly unknown[]>(build: Build<Args>, done?: DoneOptions) {
    return (...args: Args): Promise<boolean> => this.run(it => build(it, ...args), { done })
  }

  /** What people type moves nothing, so it needn't wait for the rest of a workbook that is still loading. */
  #type<Args extends readonly unknown[]>(build: Build<Args>) {
    // `runAtOnce` is given no options here, so an edit that must keep what was copied can't be
    // made with this helper as it is.
    return (...args: Args): Promise<boolean> => this.runAtOnce(it => build(it, ...args))
  }

  /** For one range or several */
  #editRanges<Args extends readonly unknown[]>(
    build: Build<[id: string, ranges: readonly SheetRange[], ...args: Args]>,
  ) {
    // For example, `setFormat(id, r, f)` ends in `build(it, id, [r], f)`. The list is made when
    // the runner calls back and not at the call itself, so a caller shouldn't alter its array of
    // ranges before the promise has settled.
    return (id: string, ranges: Ranges, ...args: Args): Promise<boolean> =>
      this.run(it => build(it, id, toList(ranges), ...args))
  }

  /** One record, which has nothing to do with what is selected */
  #editUnselected<Args extends readonly unknown[]>(
    build: (context: EditContext, ...args: Args) => CommandRecord | Promise<CommandRecord>,
    options?: DoneOptions,
  ) {
    // Bypasses `run`, so the steps stand here in full. The record is built before anything is
    // executed, and a builder that throws leaves the workbook as it was. `done` comes last and
    // gives the result.
    return (...args: Args): Promise<boolean> =>
      this.whenWhole(async () => {
        await this.execCommand(await build(this.context, ...args))
        return this.done(options)
      })
  }

  #editTab<Args extends readonly unknown[]>(create: (id: string, ...args: Args) => CommandRecord) {
    // The list holds just this id, so `one` is the same as `id`. The further arguments are kept by
    // the closure until the record is made.
    return (id: string, ...args: Args): Promise<boolean> =>
      this.#runEach([id], false, one => create(one, ...args))
  }

  /** Unlike for a single tab, rules for parts of the sheets count, too. */
  #editTabs<Args extends readonly unknown[]>(create: (id: string, ...args: Args) => CommandRecord) {
    // All sheets get the same further arguments: hiding [a, b] makes one record for a and one for
    // b, both with the same flag.
    return (ids: readonly string[], ...args: Args): Promise<boolean> =>
      this.#runEach(ids, true, id => create(id, ...args))
  }

  /** The interface waits, as a pivot table may take its time. */
  #editTable<Args extends readonly unknown[]>(build: Build<Args>) {
    return (...args: Args): Promise<boolean> =>
      this.lockUIWhile(() => this.run(it => build(it, ...args)))
  }

  /** Each sheet is a step of its own for who undoes them. */
  #runEach(
    ids: readonly string[],
    strict: boolean,
    create: (id: string) => CommandRecord,
    done = keepsCopy,
  ): Promise<boolean> {
    // The rights to all the sheets are demanded before the first record runs, so a refusal over
    // the last sheet leaves the first untouched. The records then run one after the other in the
    // order of `ids`, not as a compound: if the third fails, the first two have already been
    // executed. With no ids nothing is executed, but `done` still runs.
    return this.whenWhole(async () => {
      await this.context.demandSheetRights(ids, strict)
      for (const id of ids) await this.execCommand(create(id))
      return this.done(done)
    })
  }

  /**
   * Gives the module itself, so a creator that is added there can be reached by callers without a
   * change here.
   */
  getCommandFactory(): typeof commandFactory {
    return commandFactory
  }

  /**
   * Asks without editing. `confirmProtection` expects a list of results, hence the brackets around
   * the single one. As for the edits of one tab, the check is loose unless the caller wants it
   * strict.
   */
  async checkProtectedWorksheet(id: string, strict = false): Promise<boolean> {
    return this.context.confirmProtection([await this.context.checkSheets([id], strict)])
  }

  /**
   * `#editRanges` doesn't fit here, as it expects the ranges right after the id, while the value
   * comes first in this signature. The same goes for the settings in `createValidation`.
   */
  fillDatetime(id: string, value: unknown, ranges: Ranges, code: string | null) {
    return this.run(it => formats.buildDatetime(it, id, value, toList(ranges), code))
  }

  createValidation(id: string, settings: ValidationSettings, ranges: Ranges) {
    return this.run(it => rules.buildValidation(it, id, settings, toList(ranges)))
  }

  removeRowColByRanges(id: string, cmd: 'remove_row' | 'remove_col', ranges: Ranges) {
    // The type allows two words only, so whatever isn't 'remove_row' means columns.
    const axis = cmd === 'remove_row' ? 'row' : 'col'
    return this.run(it => lines.buildRemoved(it, id, axis, toList(ranges)), { done: keepsCopy })
  }

  /**
   * Source and target may lie on different sheets, which is why each has its id. The target is
   * what `run` gets as the selection, so that it goes along with the moved cells. Unless the
   * caller says otherwise, `confirm` reaches the builder as false.
   */
  moveRange(id: string, source: SheetRange, targetId: string, target: SheetRange, confirm = false) {
    const move = { id, source, targetId, target }
    const selections = selectionOf(target)
    return this.run(it => buildMovedRange(it, move, confirm), { selections })
  }

  pasteRange(
    id: string,
    target: SheetRange,
    data: FillData,
    pivotTables: readonly PivotTableJsons[] = [],
  ) {
    // The pasted area becomes the selection. As the copy is kept, the same cells can be pasted
    // again elsewhere.
    const selections = selectionOf(target)
    return this.run(it => buildPasted(it, id, target, data, pivotTables), {
      done: keepsCopy,
      selections,
    })
  }

  splitTextOfRange(range: SheetRange | null | undefined, options: SplitTextOptions = {}) {
    return this.run(it => {
      const sheet = it.workbook.getCurrentSheet()
      // There must be a current sheet and a range exactly one column wide: A1:A9 has width 1 and
      // passes, A1:B9 has width 2 and is refused. A missing range gives undefined instead of 1 and
      // is refused, too. Past this line both are known to exist.
      demand(sheet && range?.getWidth() === 1)
      return buildSplitText(it, sheet, range, options, target => {
        // The builder can use this callback to show which cells are meant, and call the function
        // it gets back to restore the selection. What was selected has to be read before
        // `selectRanges` replaces it. Without an earlier selection an empty list is restored, and
        // without a grid nothing is selected at all.
        const before = this._getUserSelections()?.ranges
        this.hot?.selectRanges([target.toArray()])
        return () => this.hot?.selectRanges(before ?? [])
      })
    })
  }

  /** Any failure on the way counts as a refusal. */
  replaceAll(query: ReplaceAllQuery): Promise<boolean> {
    // The `catch` stands behind `run`, so it sees what `run` lets through. Instances of Error are
    // logged since `fail` gets no reason here and the cause would otherwise be lost.
    return this.run(it => buildReplaced(it, query)).catch((error: unknown) => {
      if (error instanceof Error) console.error('The replacement has failed.', error)
      return this.fail()
    })
  }

  createFilter(id: string, selected: SheetRange): Promise<{ range: SheetRange }> {
    // `#filter` passes on the range alone, so the context comes from `this` and not from the
    // callback of `run`.
    return this.#filter(id, selected, range => filters.buildFilter(this.context, id, range))
  }

  createFilterView(
    id: string,
    filterId: string,
    selected: SheetRange,
    name: string,
  ): Promise<{ range: SheetRange }> {
    return this.#filter(id, selected, range =>
      filters.buildFilterView(this.context, id, filterId, range, name),
    )
  }

  /** Gives the range that was filtered, or would have been if it had more than one cell. */
  async #filter(
    id: string,
    selected: SheetRange,
    build: (range: SheetRange) => Promise<Records>,
  ): Promise<{ range: SheetRange }> {
    // Found before the edit runs, so that there is a range to give back even when no filter comes
    // of it.
    const range = await filters.findFilterRange(this.context, id, selected)
    // The one failure that is swallowed here is that of a range with too few cells. It is told by
    // its message, not by its class, and all others go on to the caller. The boolean from `run` is
    // dropped, so getting a range doesn't prove that a filter was made.
    await this.run(() => build(range)).catch((error: unknown) => {
      const { message } = error as { readonly message?: unknown }
      if (message !== Message.FILTER_AT_LEAST_TWO) throw error
    })
    return { range }
  }

  /** Whether exactly this range is merged. Also true without a range, and for a sheet that is gone. */
  async isMerged(id: string, range?: SheetRange | RangeJson | null): Promise<boolean> {
    if (!range || !this.dataBridge.getWorkbook().hasSheet(id)) return true
    // Plain JSON has no `toArray`, which tells it from a `SheetRange`. The merge is looked up at
    // the top left cell and must equal the whole range: with A1:B2 merged, asking for A1:B1 finds
    // A1:B2 and gives false. Where no merge is found the answer is false as well.
    const wanted = 'toArray' in range ? range : SheetRange.fromArray([...range])
    const { row, col } = wanted.getTopLeftCorner()
    return (await this.dataBridge.getMergedRange(id, row, col))?.isEqual(wanted) ?? false
  }

  /**
   * Checks one range after the other and stops at the first that cuts through a merge. An empty
   * list gives false.
   */
  async hasCrossingMergeCells(id: string, ranges: Ranges): Promise<boolean> {
    for (const range of toList(ranges)) {
      if (await this.dataBridge.checkIncompleteMergedCells(id, range)) return true
    }
    return false
  }

  /**
   * What is selected, or else the data around it, which gets selected then. Undefined where neither can be compared: only
   * `fail` hears why.
   */
  getRemoveDuplicatesRanges(): ReturnType<typeof findComparedRange> | undefined {
    const sheet = this.dataBridge.getWorkbook().getCurrentSheet()
    const selected = this._getUserSelections()?.ranges ?? []
    try {
      return findComparedRange(sheet, selected, range => this.hot?.selectRanges([range.toArray()]))
    } catch (error) {
      // Refusals alone become undefined, while other errors go on to the caller. This method is
      // synchronous and can't wait for `fail`, so the empty `catch` keeps a rejection of it from
      // surfacing as an unhandled one.
      if (!(error instanceof Refusal)) throw error
      void this.fail(error.reason).catch(() => {})
      return undefined
    }
  }

  /**
   * A preview that runs no command. A missing sheet and a range that `findDuplicateRows` gives no
   * result for end in the same error object, so the caller has one case to handle.
   */
  getRemoveDuplicatesResult(range: SheetRange, columns: readonly boolean[], hasHeader = false) {
    const sheet = this.dataBridge.getWorkbook().getCurrentSheet()
    const result = sheet ? findDuplicateRows(sheet, range, columns, hasHeader) : undefined
    return result ?? { error: { message: Message.REMOVE_DUP_NOT_ALIGNED } }
  }

  async removeDuplicates(range: SheetRange, columns: readonly boolean[], hasHeader = false) {
    // Read before the wait for the workbook, so the edit stays with the sheet that was current at
    // the call, even if another is opened meanwhile.
    const sheet = this.dataBridge.getWorkbook().getCurrentSheet()
    /** for the message: how many rows went, and how many stayed */
    let counts: readonly number[] = []
    return this.whenWhole(async () => {
      await this.execCompound(async () => {
        demand(sheet)
        const plan = await buildNoDuplicates(this.context, sheet, range, columns, hasHeader)
        // Both counts are in records, and a record may be several rows high. With 10 records, 7 of
        // them remaining and a height of 2, the message says (10 - 7) * 2 = 6 rows gone and 7 * 2
        // = 14 left.
        const { dataCount, remainDataCount, cellHeight } = plan.result
        counts = [(dataCount - remainDataCount) * cellHeight, remainDataCount * cellHeight]
        return plan.records
      })
      // Has to follow `execCompound`, since its callback fills `counts`. Nobody waits for the
      // message, so the edit is finished without it.
      void this.uiBridge.onMessage(Message.REMOVE_DUP_DONE, counts)
      return this.done()
    })
  }

  /** Shows the records behind a value. Gives the id of the new sheet. */
  createPivotDetailSheet(tableId: string, row: number, col: number): Promise<string | false> {
    // The record goes through `execCommand` of this class, while `createPivotTableSheet` hands its
    // own straight to the data bridge. That choice decides whether the content is a step of its
    // own.
    return this.#createSheet(
      it => newSheets.planDetailSheet(it, tableId, row, col),
      record => this.execCommand(record),
    )
  }

  /** Gives the id of the new sheet. Its table is no step of its own: it comes and goes with the sheet. */
  createPivotTableSheet(source: PivotSource, titleTpl: string): Promise<string | false> {
    return this.#createSheet(
      it => newSheets.planTableSheet(it, source, titleTpl),
      record => this.dataBridge.execCommand(record),
    )
  }

  #createSheet(
    plan: (context: EditContext) => Promise<newSheets.SheetPlan>,
    run: (record: CommandRecord) => Promise<unknown>,
  ): Promise<string | false> {
    // The lock lies outside the wait, so the interface is already locked while the rest of the
    // workbook loads. The plan has two halves: `request` goes to the server, and `toRecord` can't
    // be called until the answer with the new sheet is there.
    return this.lockUIWhile(() =>
      this.whenWhole(async () => {
        const { request, toRecord } = await plan(this.context)
        return this.#addSheet(request, sheet => run(toRecord(sheet)))
      }),
    )
  }

  /** Gives the id of the sheet, which the server has named. */
  async #addSheet(
    request: CommandRecord,
    create: (sheet: CreatedSheet) => Promise<unknown>,
    options?: DoneOptions,
  ): Promise<string> {
    // The order matters. The server's answer comes first because the local record needs its id and
    // position. The undo action follows once `create` has succeeded, so a failed creation leaves
    // no step for a sheet that isn't there.
    const sheet = await this._rpc<CreatedSheet>(request)
    await create(sheet)
    this.undoRedo?.done(new UndeleteWorksheetAction(sheet.id))
    await this.done(options)
    return sheet.id
  }

  /**
   * False when the records can't or mustn't run. `tableId` is null for a new table. Apps give the sheet first here, and the
   * table first to `checkPivotTableCommands`.
   */
  async execPivotCommand(
    sheetId: string,
    tableId: string | null,
    records: Records,
  ): Promise<boolean> {
    // Null means that the records mustn't run. An empty list is not null and counts as allowed, so
    // the answer is then true although nothing changes. Mind that the guard takes the table before
    // the sheet, the other way round than this method.
    const guarded = await guard.guardTableRecords(this.context, tableId, sheetId, records)
    if (guarded) await this.execCompound(() => guarded)
    return guarded !== null
  }

  checkPivotTableCommands(
    tableId: string | null,
    sheetId: string,
    records: Records,
  ): Promise<guard.TableRanges | null> {
    return guard.checkTableRecords(this.context, tableId, sheetId, records)
  }

  /** True when the person may go on, and wants to. */
  pivotTableAlerts(messages: Message | readonly Message[]): Promise<boolean> {
    return guard.askAboutTable(this.uiBridge, [messages].flat() as readonly Message[])
  }

  /**
   * Gives the records without running them. The caller has to execute them ahead of those that
   * need the ranges.
   */
  getActionsToEnsureRangeExist(sheetId: string, ranges: readonly SheetRange[]): CommandRecord[] {
    return createMissingLines(this.context.workbook, sheetId, ranges)
  }

  removeSheet(id: string) {
    return this.removeSheets([id])
  }

  removeSheets(ids: readonly string[]) {
    // Read before the deletion, which may change what is current. What was copied is dropped only
    // if the open sheet is among those removed: with b open, removing [a, b] resets it, and
    // removing [a] doesn't.
    const current = this.dataBridge.getWorkbook().getCurrentSheet()?.sheetId
    const options = { resetCopySelection: current !== undefined && ids.includes(current) }
    return this.#runEach(ids, true, worksheets.createDeleteWorksheetCommand, options)
  }

  createSheet(titleTpl: string): Promise<string | false> {
    return this.whenWhole(() => {
      // Counted after the wait, when the sheets that were still loading are there, too.
      const count = this.dataBridge.getWorkbook().getSheetCount()
      const request = worksheets.createServerCreateWorksheetCommand(count, titleTpl)
      const create = ({ id, pos, title }: CreatedSheet) =>
        this.execCommand(worksheets.createCreateWorksheetCommand(id, pos, title))
      return this.#addSheet(request, create, keepsCopy)
    })
  }

  /** Gives the id of the sheet that was copied, not that of the copy. */
  dupSheet(sheetId: string, at: number, wanted: string): Promise<string | false> {
    return this.whenWhole(async () => {
      const tables = await this.dataBridge.listPivotTableLocations(sheetId)
      // Tables on the copy need ids of their own for themselves and their caches. The pairs of old
      // id and new ids are made once and go into both the server's request and the local record,
      // so that both sides know the copied tables by the same ids.
      const copies = tables.map(table => {
        return [table.id, { tableId: createId(), cacheId: createId() }] as const
      })
      const request = worksheets.createServerDupWorksheetCommand(sheetId, at, wanted, copies)
      // The position is the one the server answered with, which needn't be `at`. The record
      // bypasses `execCommand` of this class, and `#addSheet` adds the undo action for the sheet
      // as a whole.
      await this.#addSheet(request, ({ id, pos }) => {
        const record = worksheets.createDupWorksheetCommand(sheetId, pos, wanted, id, copies)
        return this.dataBridge.execCommand(record)
      })
      return sheetId
    })
  }

  /** Sheets that are still to come may read linked workbooks, too. Nobody's typing is ended for it. */
  async #untilLinksAreKnown(): Promise<void> {
    await this.dataBridge.untilWhole()
  }

  async updateExternal(linkId: string, linked: LinkedWorkbook | null): Promise<void> {
    await this.#untilLinksAreKnown()
    const changes = await this.dataBridge.calculateExternalChanges(linkId, linked)
    // Without changes no command runs, so no empty update is executed.
    if (!changes) return
    await this.execCommand(workbooks.createUpdateExternalLinksCommand([[linkId, changes]]))
  }

  /** Formulas that read the linked workbook become the values that they last had. */
  async unlinkExternal(linkId: string): Promise<void> {
    await this.#untilLinksAreKnown()
    const changes = await this.dataBridge.getUnlinkChanges([linkId])
    // One value command for each sheet concerned, all in one compound, so the formulas aren't
    // replaced on some sheets in one step and on others in the next.
    await this.execCompound(() => changes.map(([id, cells]) => createValueCommand(id, cells)))
  }

  async removeExternalLinks(linkIds: readonly string[]): Promise<void> {
    // Needs no wait, as nothing is calculated from the sheets: the ids are all that the record
    // takes.
    await this.execCommand(workbooks.createRemoveExternalLinksCommand(linkIds))
  }

  async clearEmptyExternalLinks(): Promise<void> {
    await this.#untilLinksAreKnown()
    const entries = await this.dataBridge.calculateEmptyRefExternalChanges()
    if (!entries) return
    await this.execCommand(workbooks.createUpdateExternalLinksCommand(entries))
  }
}
