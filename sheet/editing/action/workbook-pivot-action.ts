/*
 * Turns each edit of a pivot table into command records and has them run. Most methods only pass
 * their arguments to a builder function through `#change`, which locks the interface while `edit`
 * calls the builder. Where one command says it all, `#changePlainly` wraps that record in a
 * builder first. The two methods that need a new worksheet go through `#createSheet` instead,
 * because the sheet has to be requested before the record that fills it can be made. The methods
 * at the end take no lock here: they check, run, copy or ask on behalf of callers that already
 * have records, JSON or messages.
 */
import type { Coord } from '../../model/range/coord.ts'
import type { SheetRange } from '../../model/range/sheet-range.ts'
import type { Message } from '../../model/workbook/message.ts'
import type { DatetimeGrouping } from '../../pivot/cache/pivot-cache.ts'
import type { LevelPositions } from '../../pivot/grouping/apply-datetime-grouping.ts'
import type {
  DataFieldJson,
  PivotAxisName,
  PivotCaptionKind,
  PivotFilter,
  PivotSource,
  PivotTableJsons,
  RangeGrouping,
} from '../../pivot/pivot-json.ts'
import type { PlaceAxis } from '../../pivot/table/field-layout.ts'
import type { PivotItemAttr } from '../../pivot/table/pivot-table.ts'
import type { SelectedItems } from '../bridge/pivot-bridge.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import * as commands from '../commands/pivot-commands.ts'
import { UndeleteWorksheetAction } from '../undo/workbook-actions.ts'
import type { EditContext } from './edit-context.ts'
import { createMissingLines } from './missing-lines.ts'
import * as axes from './pivot/axis-edits.ts'
import * as guard from './pivot/guard-records.ts'
import * as items from './pivot/item-edits.ts'
import * as labels from './pivot/label-edits.ts'
import * as sheets from './pivot/new-sheets.ts'
import * as tables from './pivot/table-edits.ts'
import type { Records } from './refusal.ts'
import { type CreatedSheet, WorkbookFeatureAction } from './workbook-feature-action.ts'

/** The edits of pivot tables. The interface waits for each, as a table may take its time. */
export class WorkbookPivotAction extends WorkbookFeatureAction {
  /**
   * The builder is handed on uncalled, so its records are worked out from the context it is given
   * inside the lock. Records made earlier could rest on a state that another edit has changed
   * meanwhile.
   */
  #change(build: (context: EditContext) => Promise<Records>): Promise<boolean> {
    return this.lockUIWhile(() => this.edit(build))
  }

  /**
   * The record exists before the lock is taken, so it may depend on nothing but the caller's
   * arguments. An edit that has to look at the table to know its records needs a builder of its
   * own and `#change`.
   */
  #changePlainly(tableId: string, record: CommandRecord): Promise<boolean> {
    return this.#change(it => guard.buildPlainChange(it, tableId, record))
  }

  /**
   * Puts the table on a sheet that is already there; `createPivotTableSheet` is the way to get a
   * sheet along with it.
   */
  createPivotTable(source: PivotSource, sheetId: string, coord: Readonly<Coord>) {
    return this.#change(it => tables.buildCreated(it, source, sheetId, coord))
  }

  deletePivotTable(tableId: string) {
    return this.#change(it => tables.buildDeleted(it, tableId))
  }

  /**
   * Shares its builder with `changePivotTableSource`. The missing source argument is all that
   * tells a refresh from a change of source.
   */
  refreshPivotTableData(tableId: string) {
    return this.#change(it => tables.buildReread(it, tableId))
  }

  changePivotTableSource(tableId: string, source: PivotSource) {
    return this.#change(it => tables.buildReread(it, tableId, source))
  }

  clonePivotTable(tableId: string, sheetId: string, coord: Readonly<Coord>) {
    return this.#change(it => tables.buildCloned(it, tableId, sheetId, coord))
  }

  movePivotTable(tableId: string, sheetId: string, coord: Readonly<Coord>) {
    return this.#change(it => tables.buildMovedTable(it, tableId, sheetId, coord))
  }

  convertPivotTableToCompatible(tableId: string) {
    return this.#change(it => tables.buildConverted(it, tableId))
  }

  /**
   * The text may be null here, while the two header caption methods further down use the same
   * builder with a fixed kind and always pass a string.
   */
  setPivotTableCaption(tableId: string, kind: PivotCaptionKind, text: string | null) {
    return this.#change(it => tables.buildCaption(it, tableId, kind, text))
  }

  movePivotAxisFieldCommand(
    tableId: string,
    fieldId: string,
    axis: PivotAxisName | null,
    position: number,
  ) {
    return this.#change(it => axes.buildMovedField(it, tableId, fieldId, { axis, position }))
  }

  unusePivotField(tableId: string, fieldId: string) {
    return this.#change(it => axes.buildUnusedField(it, tableId, fieldId))
  }

  setPivotTableValuesFieldAxis(tableId: string, axis: 'row' | 'col') {
    return this.#change(it => axes.buildValuesAxis(it, tableId, axis))
  }

  /**
   * In spite of its name this runs the edit and gives a boolean. The record itself comes from the
   * function of the same name in `commands`.
   */
  insertPivotDataFieldCommand(
    tableId: string,
    fieldId: string,
    position: number,
    json?: Partial<DataFieldJson>,
  ) {
    const added = commands.insertPivotDataFieldCommand(tableId, fieldId, position, json)
    return this.#changePlainly(tableId, added)
  }

  /** With an axis, even null, the field is no longer summarised but stands there. */
  movePivotDataFieldCommand(
    tableId: string,
    dataFieldId: string,
    position: number,
    axis?: PlaceAxis | null,
  ) {
    // Only a missing axis means a move among the data fields, so the test is for undefined and not
    // for any falsy value. With position 2 and no axis, `buildMovedDataField` gets 2; with
    // position 2 and null, `buildDataFieldOnAxis` gets { axis: null, position: 2 }.
    return this.#change(it =>
      axis === undefined
        ? axes.buildMovedDataField(it, tableId, dataFieldId, position)
        : axes.buildDataFieldOnAxis(it, tableId, dataFieldId, { axis, position }),
    )
  }

  removePivotDataFieldCommand(tableId: string, dataFieldId: string) {
    return this.#changePlainly(tableId, commands.removePivotDataFieldCommand(tableId, dataFieldId))
  }

  setPivotDataFieldAttr(tableId: string, dataFieldId: string, changes: items.FieldAttrChanges) {
    return this.#changePlainly(
      tableId,
      commands.setPivotDataFieldAttrCommand(tableId, dataFieldId, changes),
    )
  }

  setPivotFieldFilter(tableId: string, fieldId: string, filter: PivotFilter | null) {
    return this.#change(it => items.buildFieldFilter(it, tableId, fieldId, filter))
  }

  /**
   * Takes the same type of changes as `setPivotDataFieldAttr`, but its records are built with the
   * context at hand instead of being made up front.
   */
  setPivotFieldAttr(tableId: string, fieldId: string, changes: items.FieldAttrChanges) {
    return this.#change(it => items.buildFieldAttr(it, tableId, fieldId, changes))
  }

  setPivotFieldItemAttr(
    tableId: string,
    fieldId: string,
    attr: PivotItemAttr,
    changes: items.ItemAttrChanges,
  ) {
    return this.#change(it => items.buildItemAttr(it, tableId, fieldId, attr, changes))
  }

  groupPivotFieldItems(tableId: string, selected: SelectedItems) {
    return this.#change(it => items.buildGroupedItems(it, tableId, selected))
  }

  ungroupPivotFieldItems(tableId: string, selected: SelectedItems) {
    return this.#change(it => items.buildUngroupedItems(it, tableId, selected))
  }

  setPivotFieldNumberGroup(tableId: string, fieldId: string, changes: RangeGrouping | null) {
    return this.#changePlainly(
      tableId,
      commands.setPivotFieldNumberGroupCommand(tableId, fieldId, changes),
    )
  }

  /**
   * The grouping may be given in part, unlike that for numbers, which is whole or null.
   * `positions` can't be left out: a caller without any passes null.
   */
  setPivotFieldDatetimeGroup(
    tableId: string,
    fieldId: string,
    changes: Partial<DatetimeGrouping> | null,
    positions: LevelPositions | null,
  ) {
    return this.#changePlainly(
      tableId,
      commands.setPivotFieldDatetimeGroupCommand(tableId, fieldId, changes, positions),
    )
  }

  /**
   * The `setPivotCellAs` methods get no cell coordinates. The caller decides what the cell stands
   * for by choosing the method, and passes the ids, item or axis that go with it.
   */
  setPivotCellAsItemName(tableId: string, fieldId: string, item: labels.LabelItem, text: string) {
    return this.#change(it => labels.buildItemLabel(it, tableId, fieldId, item, text))
  }

  setPivotCellAsFieldName(
    tableId: string,
    fieldId: string,
    axis: PivotAxisName | null,
    text: string,
    isValuesCaption = false,
  ) {
    return this.#change(it =>
      labels.buildFieldLabel(it, tableId, fieldId, axis, text, isValuesCaption),
    )
  }

  setPivotCellAsDataFieldName(
    tableId: string,
    dataFieldId: string,
    item: labels.LabelItem,
    text: string,
  ) {
    return this.#change(it => labels.buildDataFieldLabel(it, tableId, dataFieldId, item, text))
  }

  setPivotCellAsFilterItem(tableId: string, fieldId: string, item: labels.LabelItem, text: string) {
    return this.#change(it => labels.buildFilterLabel(it, tableId, fieldId, item, text))
  }

  setPivotCellAsSubtotalCaption(
    tableId: string,
    fieldId: string,
    item: labels.LabelItem,
    text: string,
  ) {
    return this.#change(it => labels.buildSubtotalLabel(it, tableId, fieldId, item, text))
  }

  setPivotCellAsGrandTotalCaption(tableId: string, text: string) {
    return this.#change(it => labels.buildGrandTotalLabel(it, tableId, text))
  }

  setPivotCellAsColumnHeaderCaption(tableId: string, text: string) {
    return this.#change(it => tables.buildCaption(it, tableId, 'colHeader', text))
  }

  setPivotCellAsRowHeaderCaption(tableId: string, text: string) {
    return this.#change(it => tables.buildCaption(it, tableId, 'rowHeader', text))
  }

  /** Shows the records behind a value. Gives the id of the new sheet. */
  createPivotDetailSheet(tableId: string, row: number, col: number): Promise<string | false> {
    return this.#createSheet(
      it => sheets.planDetailSheet(it, tableId, row, col),
      record => this.execCommand(record),
    )
  }

  /** Gives the id of the new sheet. Its table is no step of its own: it comes and goes with the sheet. */
  createPivotTableSheet(source: PivotSource, titleTpl: string): Promise<string | false> {
    // Goes straight to the data bridge, past this class's own `execCommand`, so that
    // `#createSheet` adds the only undo step. The detail sheet takes the other way.
    return this.#createSheet(
      it => sheets.planTableSheet(it, source, titleTpl),
      record => this.dataBridge.execCommand(record),
    )
  }

  /**
   * The callback ends with an id, so a result of false comes from the wrappers around it and means
   * that the callback's answer was not reached.
   */
  #createSheet(
    plan: (context: EditContext) => Promise<sheets.SheetPlan>,
    run: (record: CommandRecord) => Promise<unknown>,
  ): Promise<string | false> {
    return this.lockUIWhile(() =>
      this.whileAllowed(async () => {
        // The plan holds a function in place of a record, as the record needs the sheet that the
        // request gives back.
        const { request, toRecord } = await plan(this.context)
        // When the request fails, the error leaves here: no record has run and no undo step has
        // been added.
        const sheet = await this._rpc<CreatedSheet>(request)
        await run(toRecord(sheet))
        // Added after the record has run, and for the sheet as a whole. Without an `undoRedo` the
        // sheet is still made, only with no step to take it back.
        this.undoRedo?.done(new UndeleteWorksheetAction(sheet.id))
        await this.done()
        return sheet.id
      }),
    )
  }

  /** A copy for the sheet, with new ids, as far from the original as the offset says */
  createCopiedPivotTableJsons(
    jsons: PivotTableJsons,
    sheetId: string,
    offset: Readonly<Coord>,
  ): PivotTableJsons {
    // Works on its arguments alone and runs no record; what becomes of the copy is up to the
    // caller.
    return tables.copyTableJsons(jsons, sheetId, offset)
  }

  /** False when the records can't or mustn't run. `tableId` is null for a new table. */
  async execPivotCommand(
    sheetId: string,
    tableId: string | null,
    records: Records,
  ): Promise<boolean> {
    // Mind the order of the ids: this method takes the sheet first, while the guard and
    // `checkPivotTableCommands` take the table first. Two strings in the wrong order would still
    // pass the type check.
    const guarded = await guard.guardTableRecords(this.context, tableId, sheetId, records)
    // The guard may give back other records than it was given, so its result is what runs, not
    // `records`. Null means refusal, and then nothing runs.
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
    // Wrapping and then flattening by one level makes a list of either form: a single message m
    // becomes [m], and [m, n] becomes [[m, n]] and then [m, n] again.
    return guard.askAboutTable(this.uiBridge, [messages].flat() as readonly Message[])
  }

  /**
   * Gives the records without running them, so a caller can place them ahead of its own.
   */
  getActionsToEnsureRangeExist(sheetId: string, ranges: readonly SheetRange[]): CommandRecord[] {
    return createMissingLines(this.context.workbook, sheetId, ranges)
  }
}
