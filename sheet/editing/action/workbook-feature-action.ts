/*
 * Edits whole sheets and what belongs to a workbook apart from cell contents: drawings, names,
 * comments, protection rules and links to other workbooks. Most methods build a command record and
 * hand it to a runner of the base class, and private helpers put the checks for a sheet, a rule or
 * a list of tabs in front of it. New and copied sheets go another way: the server is asked first,
 * its answer shapes the local record, and the undo action is added after that record has run. The
 * link updates calculate their changes first and end quietly if there are none.
 */
import type { LinkedWorkbook } from '../../model/control/links/external-workbook.ts'
import { ProtectionResult } from '../../model/control/protection/protection-result.ts'
import type { RuleJson, RuleProps } from '../../model/control/protection/protection-rule.ts'
import { Message } from '../../model/workbook/message.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import { createId } from '../../shared/create-id.ts'
import { createValueCommand } from '../commands/cell-commands.ts'
import type { CommandMap, CommandRecord, GivenPosition } from '../commands/command-map.ts'
import * as comments from '../commands/comment-commands.ts'
import * as drawings from '../commands/drawing-commands.ts'
import { createSetWorksheetRtlCommand } from '../commands/line-commands.ts'
import * as workbooks from '../commands/workbook-commands.ts'
import * as worksheets from '../commands/worksheet-commands.ts'
import { UndeleteWorksheetAction } from '../undo/workbook-actions.ts'
import { demand } from './refusal.ts'
import { keepsCopy, WorkbookActionBase } from './workbook-action-base.ts'

/**
 * The server's answer to a request for a sheet. A new sheet takes all three from it, while a copy
 * uses the id and position and keeps the title that was asked for.
 */
export interface CreatedSheet {
  readonly id: string
  readonly pos: number
  readonly title: string
}

interface CommentThread {
  /** Its id */
  readonly target: string
  readonly authorName?: string
}

/** The edits of whole sheets, and of all that a workbook has beside its cells */
export class WorkbookFeatureAction extends WorkbookActionBase {
  /** Of one sheet: its protection as a whole counts. */
  #editSheet(id: string, record: CommandRecord): Promise<boolean> {
    // The record is made beforehand by the caller, but it isn't released to the runner until both
    // demands have been met. The id has to be the one inside the record, as it is what gets
    // checked.
    return this.editUnselected(async context => {
      await context.demandSheet(id)
      await context.demandSheets([id])
      return record
    })
  }

  insertImage(id: string, imageId: string, position: GivenPosition) {
    return this.#editSheet(id, drawings.createInsertImageCommand(id, imageId, position))
  }

  resizeImage(id: string, imageId: string, position: GivenPosition) {
    return this.#editSheet(id, drawings.createResizeImageCommand(id, imageId, position))
  }

  removeImage(id: string, imageId: string) {
    return this.#editSheet(id, drawings.createRemoveImageCommand(id, imageId))
  }

  replaceImage(id: string, oldId: string, imageId: string, position: GivenPosition) {
    return this.edit(async context => {
      await context.demandSheet(id)
      await context.demandSheets([id])
      // Both records belong to one edit, so the old image doesn't vanish without the new one
      // taking its place. The position is the caller's and isn't read from the old image.
      return [
        drawings.createRemoveImageCommand(id, oldId),
        drawings.createInsertImageCommand(id, imageId, position),
      ]
    })
  }

  insertChart(id: string, chartId: string, position: GivenPosition, chart: FeatureJson) {
    return this.#editSheet(id, drawings.createInsertChartCommand(id, chartId, position, chart))
  }

  resizeChart(id: string, chartId: string, position: GivenPosition) {
    return this.#editSheet(id, drawings.createResizeChartCommand(id, chartId, position))
  }

  removeChart(id: string, chartId: string) {
    return this.#editSheet(id, drawings.createRemoveChartCommand(id, chartId))
  }

  adjustChart(id: string, chartId: string, chart: FeatureJson) {
    return this.#editSheet(id, drawings.createAdjustChartCommand(id, chartId, chart))
  }

  setChartConfig(id: string, chartId: string, name: string, args: unknown) {
    return this.#editSheet(id, drawings.createSetChartConfigCommand(id, chartId, name, args))
  }

  convertChartToImage(id: string, chartId: string, imageId: string) {
    return this.edit(async context => {
      // Has to be read while the chart still exists, as the first record below removes it. A chart
      // without a position ends the edit at `demand`, before anything has run. The image then gets
      // a copy of that position as an object of its own.
      const position = await context.dataBridge.getChartPosition(id, chartId)
      demand(position)
      await context.demandSheets([id])
      return [
        drawings.createRemoveChartCommand(id, chartId),
        drawings.createInsertImageCommand(id, imageId, { ...position }),
      ]
    })
  }

  setSheetRtl(id: string, rtl: boolean) {
    return this.#editSheet(id, createSetWorksheetRtlCommand(id, rtl))
  }

  /**
   * Names, like comments, need nothing from the context, so their builders just return the record.
   * A missing `scope` is passed on as undefined.
   */
  createDefinedName(name: string, value: string, scope?: string) {
    return this.edit(() => [workbooks.createCreateDefineCommand(name, value, scope)])
  }

  removeDefinedName(name: string, scope?: string) {
    return this.edit(() => [workbooks.createRemoveDefineCommand(name, scope)])
  }

  /**
   * `name` is what the entry is called so far, and `change` holds its name and value from now on.
   * Who changes just the value has to repeat the name in there.
   */
  modifyDefinedName(name: string, change: { name: string; value: string }, scope?: string) {
    return this.edit(() => [workbooks.createModifyDefineCommand(name, change, scope)])
  }

  createComment(author: number, config: CommandMap['create_comment_local']['config']) {
    return this.edit(() => [comments.createCreateCommentCommand(author, config)])
  }

  replyComment(author: number, config: CommandMap['reply_comment_local']['config']) {
    return this.edit(() => [comments.createReplyCommentCommand(author, config)])
  }

  resolveComment(author: number, { target, authorName }: CommentThread) {
    // Resolving and reopening make the same kind of record. The last argument tells them apart:
    // false resolves the thread, true opens it again.
    return this.edit(() => [comments.createCommentStatusCommand(author, target, authorName, false)])
  }

  reopenComment(author: number, { target, authorName }: CommentThread) {
    return this.edit(() => [comments.createCommentStatusCommand(author, target, authorName, true)])
  }

  editComment(author: number, threadId: string, replyId: string, text: string | null) {
    return this.edit(() => [comments.createEditCommentCommand(author, threadId, replyId, text)])
  }

  /**
   * The check looks at the record itself, so it must be complete by then. That is why `createRule`
   * draws the new id before it calls this.
   */
  #editRule(record: CommandRecord): Promise<boolean> {
    return this.edit(async context => {
      await context.demandRule(record)
      return [record]
    })
  }

  createRule(rule: Omit<RuleJson, 'ruleId'>) {
    // The id stands after the spread, so it wins over one that might come along in `rule`.
    return this.#editRule(workbooks.createCreateRuleCommand({ ...rule, ruleId: createId() }))
  }

  updateRule(ruleId: string, props: Partial<RuleProps>) {
    return this.#editRule(workbooks.createUpdateRuleCommand(ruleId, props))
  }

  deleteRule(ruleId: string) {
    const record = workbooks.createRemoveRuleCommand(ruleId)
    return this.edit(async context => {
      // Stricter than `#editRule`: the check has to come back with `NOTHING`, or the deletion is
      // refused. The question comes after it, so people who may not delete the rule aren't asked
      // whether they want to.
      demand((await context.checkRule(record)) === ProtectionResult.NOTHING)
      await context.confirm(Message.PROTECTION_DELETE)
      return [record]
    })
  }

  /** Each sheet is a step of its own for who undoes them. */
  #editTabs(
    ids: readonly string[],
    strict: boolean,
    create: (id: string) => CommandRecord,
    resetCopySelection = false,
  ): Promise<boolean> {
    // All the ids are checked together before the loop starts, so a refusal comes before the first
    // change. Awaiting each command keeps them in the order of `ids`.
    return this.whileAllowed(async () => {
      await this.context.demandSheets(ids, strict)
      for (const id of ids) await this.execCommand(create(id))
      return this.done({ resetCopySelection })
    })
  }

  renameSheet(id: string, title: string) {
    // The callback can ignore its parameter, as the list holds this one id.
    return this.#editTabs([id], false, () => worksheets.createRenameWorksheetCommand(id, title))
  }

  removeSheet(id: string) {
    return this.removeSheets([id])
  }

  removeSheets(ids: readonly string[]) {
    // Has to be settled before the sheets go. Without a current sheet the answer is false, and
    // what was copied is kept.
    const current = this.dataBridge.getWorkbook().getCurrentSheet()?.sheetId
    const isCurrent = current !== undefined && ids.includes(current)
    return this.#editTabs(ids, true, id => worksheets.createDeleteWorksheetCommand(id), isCurrent)
  }

  setSheetHidden(id: string, hidden: boolean) {
    const create = worksheets.createSetWorksheetHiddenCommand
    // One tab is checked loosely and a list of tabs strictly, although both end in the same kind
    // of record. The colours below follow the same split.
    return this.#editTabs([id], false, one => create(one, hidden))
  }

  setSheetsHidden(ids: readonly string[], hidden: boolean) {
    return this.#editTabs(ids, true, id => worksheets.createSetWorksheetHiddenCommand(id, hidden))
  }

  setSheetColor(id: string, color: string) {
    const create = worksheets.createSetWorksheetColorCommand
    return this.#editTabs([id], false, one => create(one, color))
  }

  setSheetsColor(ids: readonly string[], color: string) {
    return this.#editTabs(ids, true, id => worksheets.createSetWorksheetColorCommand(id, color))
  }

  reorderSheet(order: readonly string[]) {
    return this.editUnselected(() => worksheets.createReorderWorksheetCommand(order), keepsCopy)
  }

  /** The server names the sheet, so that two people's sheets differ. */
  async createSheet(titleTpl: string): Promise<string> {
    // The count goes to the server with the request, but the local sheet is placed at the `pos`
    // that comes back. If the request or the command fails, the lines after it don't run, and the
    // history gets no entry for a sheet that wasn't made.
    const count = this.dataBridge.getWorkbook().getSheetCount()
    const request = worksheets.createServerCreateWorksheetCommand(count, titleTpl)
    const { id, pos, title } = await this._rpc<CreatedSheet>(request)
    await this.execCommand(worksheets.createCreateWorksheetCommand(id, pos, title))
    this.undoRedo?.done(new UndeleteWorksheetAction(id))
    await this.done(keepsCopy)
    return id
  }

  async dupSheet(sheetId: string, at: number, wanted: string): Promise<string> {
    const tables = await this.dataBridge.listPivotTableLocations(sheetId)
    const copies = tables.map(table => {
      // Made once for both sides: the server and the local record must give the copied tables and
      // caches the same new ids.
      return [table.id, { tableId: createId(), cacheId: createId() }] as const
    })
    const request = worksheets.createServerDupWorksheetCommand(sheetId, at, wanted, copies)
    const { id, pos } = await this._rpc<CreatedSheet>(request)
    const record = worksheets.createDupWorksheetCommand(sheetId, pos, wanted, id, copies)
    // Goes to the data bridge directly, where `createSheet` uses `execCommand`. The undo action
    // below stands for the whole copy.
    await this.dataBridge.execCommand(record)
    this.undoRedo?.done(new UndeleteWorksheetAction(id))
    await this.done()
    // This is the sheet that was copied. The id of the copy is used for its record and the undo
    // action but isn't given back.
    return sheetId
  }

  async updateExternal(linkId: string, linked: LinkedWorkbook): Promise<void> {
    const changes = await this.dataBridge.calculateExternalChanges(linkId, linked)
    if (!changes) return
    await this.execCommand(workbooks.createUpdateExternalLinksCommand([[linkId, changes]]))
  }

  /** What the formulas last read stays as values. */
  async unlinkExternal(linkId: string): Promise<void> {
    const changes = await this.dataBridge.getUnlinkChanges([linkId])
    // The changes come grouped by sheet, and each group becomes one command of the same compound.
    await this.execCompound(() => changes.map(([id, cells]) => createValueCommand(id, cells)))
  }

  async removeExternalLinks(linkIds: readonly string[]): Promise<void> {
    await this.execCommand(workbooks.createRemoveExternalLinksCommand(linkIds))
  }

  async clearEmptyExternalLinks(): Promise<void> {
    const entries = await this.dataBridge.calculateEmptyRefExternalChanges()
    // Nothing to clear means no command.
    if (!entries) return
    await this.execCommand(workbooks.createUpdateExternalLinksCommand(entries))
  }
}
