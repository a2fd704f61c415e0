/*
 * Holds the tables for commands that concern the workbook as a whole: comments, defined names,
 * protection rules, external links and worksheets. Each table is written for one owner, and the
 * executor passes the fitting controller along with the record. It tries these tables before it
 * looks for a sheet by the record's id, so they also work when no such sheet exists yet, as when
 * one is created. Most entries only unpack the record; those that make worksheets also check that
 * it is complete.
 */
import type { CommentController } from '../../model/control/comments/comment-controller.ts'
import type { NameController } from '../../model/control/names/name-controller.ts'
import type { RuleController } from '../../model/control/protection/rule-controller.ts'
import type { WorkbookController } from '../../model/control/workbook/workbook-controller.ts'
import type { Operations } from './operations.ts'

/**
 * Most commands come in two forms. The plain one carries finished `json`, the one ending in
 * `_local` carries the author and the single parts, and each form has its own method on the
 * controller.
 */
export const commentOperations: Operations<CommentController> = {
  create_comment: (comments, { json }) => comments.createCommentFromJSON(json),
  create_comment_local: (comments, { author, config }) => comments.createComment(author, config),
  reply_comment: (comments, { json }) => comments.replyCommentFromJSON(json),
  reply_comment_local: (comments, { author, config }) => comments.replyComment(author, config),
  reopen_comment: (comments, { json }) => comments.reopenCommentFromJSON(json),
  reopen_comment_local: (comments, { author, threadId, authorName }) =>
    comments.reopenComment(author, threadId, authorName),
  resolve_comment: (comments, { json }) => comments.resolveCommentFromJSON(json),
  resolve_comment_local: (comments, { author, threadId, authorName }) =>
    comments.resolveComment(author, threadId, authorName),
  edit_comment: (comments, { json }) => comments.changeCommentFromJSON(json),
  // A record without text hands on an empty string, so the controller gets no undefined here.
  edit_comment_local: (comments, { author, threadId, replyId, text }) =>
    comments.editComment(author, threadId, replyId, text ?? ''),
  paste_comment: (comments, { jsonArray }) => comments.pasteCommentFromJson(jsonArray),
  clear_comment: (comments, { jsonArray }) => comments.clearCommentFromJson(jsonArray),
}

/**
 * The scope goes along with the name in all three commands, so a caller has to give the same pair
 * again to change or remove a name.
 */
export const nameOperations: Operations<NameController> = {
  create_define: (names, { name, value, scope }) => names.create(name, value, scope),
  remove_define: (names, { name, scope }) => names.remove(name, scope),
  modify_define: (names, { name, change, scope }) => names.modify(name, change, scope),
}

export const ruleOperations: Operations<RuleController> = {
  create_rule: (rules, { rule }) => rules.create(rule),
  update_rule: (rules, { ruleId, props }) => rules.update(ruleId, props),
  remove_rule: (rules, { ruleId }) => rules.delete(ruleId),
}

/**
 * The owner is the workbook's controller itself, not one of the controllers it holds, as for the
 * tables above.
 */
export const linkOperations: Operations<WorkbookController> = {
  update_external_links: (controller, { entry }) => controller.updateExternalLinks(entry),
  remove_external_links: (controller, { linkIds }) => controller.removeExternalLinks(linkIds),
}

/** Requests for new sheets have no id or no title yet. The server answers them. */
export const worksheetOperations: Operations<WorkbookController> = {
  'worksheet.create': (controller, { id, pos, title, tabColor, content }) => {
    // Only undefined stops the command. An empty title is not held back here.
    if (id === undefined || title === undefined) return
    // Spreading a missing or empty `tabColor` adds nothing, so the key is then absent from the
    // properties instead of being there with no value.
    controller.createWorksheet(id, pos, { title, ...(tabColor && { tabColor }) }, content)
  },
  'worksheet.create_pivot_table': (controller, { id, pos, title, tableJson, cacheJson }) => {
    // The same check as for a plain sheet. It comes first, so that an incomplete record neither
    // makes a sheet nor raises the index.
    if (id === undefined || title === undefined) return
    // Without a new sheet, the steps below must not run: the index would go up, say from 2 to 3,
    // for a sheet that isn't there, and a table would be made without its sheet.
    if (!controller.createWorksheet(id, pos, { title })) return
    const { workbook } = controller
    // Counts the sheets that were made with a table of their own, and is stored with the workbook.
    workbook.setMaxPivotTableIndex(workbook.getMaxPivotTableIndex() + 1)
    // A viewer that only shows tables can't make one: its sheet then stays empty.
    workbook.getPivotTableManager().createPivotTable?.(tableJson, cacheJson)
  },
  'worksheet.dup': (controller, { id, pos, title, newId, pivotTableIdMapping }) =>
    newId !== undefined && controller.dupWorksheet(id, pos, title, newId, pivotTableIdMapping),
  'worksheet.undelete': (controller, { id, pos, info, content }) =>
    info && pos !== undefined && controller.undeleteWorksheet(id, pos, info, content),
  'worksheet.delete': (controller, { id, includeSnapshotData }) =>
    controller.deleteWorksheet(id, includeSnapshotData),
  'worksheet.rename': (controller, { id, title, restored }) =>
    controller.renameWorksheet(id, title, restored),
  'worksheet.set_order': (controller, { order }) => controller.reorderWorksheet(order),
  'worksheet.set_hidden': (controller, { id, hidden }) => controller.setWorksheetHidden(id, hidden),
  'worksheet.set_color': (controller, { id, color }) => controller.setWorksheetColor(id, color),
}
