import type { CommentController } from '../../model/control/comments/comment-controller.ts'
import type { NameController } from '../../model/control/names/name-controller.ts'
import type { RuleController } from '../../model/control/protection/rule-controller.ts'
import type {
  LinkEntries,
  PivotTableCopies,
  WorkbookController,
} from '../../model/control/workbook/workbook-controller.ts'
import type { FeatureJson, SheetTabJson, WorksheetContent } from '../../model/workbook/snapshot.ts'
import { listOperations } from './operations.ts'

type Comments = CommentController
/** What the controller's operation takes first */
type First<Operation extends keyof Comments> = Comments[Operation] extends (
  ...args: infer Args
) => unknown
  ? Args[0]
  : never
type Second<Operation extends keyof Comments> = Comments[Operation] extends (
  ...args: infer Args
) => unknown
  ? Args[1]
  : never

interface ThreadStatus {
  readonly author: number
  readonly threadId: string
  readonly authorName?: string
}

export const commentOperations = listOperations<Comments>([
  [
    'create_comment',
    (comments, { json }: { json: First<'createCommentFromJSON'> }) =>
      comments.createCommentFromJSON(json),
  ],
  [
    'create_comment_local',
    (comments, { author, config }: { author: number; config: Second<'createComment'> }) =>
      comments.createComment(author, config),
  ],
  [
    'reply_comment',
    (comments, { json }: { json: First<'replyCommentFromJSON'> }) =>
      comments.replyCommentFromJSON(json),
  ],
  [
    'reply_comment_local',
    (comments, { author, config }: { author: number; config: Second<'replyComment'> }) =>
      comments.replyComment(author, config),
  ],
  [
    'reopen_comment',
    (comments, { json }: { json: First<'reopenCommentFromJSON'> }) =>
      comments.reopenCommentFromJSON(json),
  ],
  [
    'reopen_comment_local',
    (comments, { author, threadId, authorName }: ThreadStatus) =>
      comments.reopenComment(author, threadId, authorName),
  ],
  [
    'resolve_comment',
    (comments, { json }: { json: First<'resolveCommentFromJSON'> }) =>
      comments.resolveCommentFromJSON(json),
  ],
  [
    'resolve_comment_local',
    (comments, { author, threadId, authorName }: ThreadStatus) =>
      comments.resolveComment(author, threadId, authorName),
  ],
  [
    'edit_comment',
    (comments, { json }: { json: First<'changeCommentFromJSON'> }) =>
      comments.changeCommentFromJSON(json),
  ],
  [
    'edit_comment_local',
    (
      comments,
      { author, threadId, replyId, text }: ThreadStatus & { replyId: string; text: string | null },
    ) => comments.editComment(author, threadId, replyId, text ?? ''),
  ],
  [
    'paste_comment',
    (comments, { jsonArray }: { jsonArray: First<'pasteCommentFromJson'> }) =>
      comments.pasteCommentFromJson(jsonArray),
  ],
  [
    'clear_comment',
    (comments, { jsonArray }: { jsonArray: First<'clearCommentFromJson'> }) =>
      comments.clearCommentFromJson(jsonArray),
  ],
])

interface Named {
  readonly name: string
  readonly scope?: string | null
}

export const nameOperations = listOperations<NameController>([
  [
    'create_define',
    (names, { name, value, scope }: Named & { value: string }) => names.create(name, value, scope),
  ],
  ['remove_define', (names, { name, scope }: Named) => names.remove(name, scope)],
  [
    'modify_define',
    (names, { name, change, scope }: Named & { change: { name: string; value: string } }) =>
      names.modify(name, change, scope),
  ],
])

export const ruleOperations = listOperations<RuleController>([
  [
    'create_rule',
    (rules, { rule }: { rule: Parameters<RuleController['create']>[0] }) => rules.create(rule),
  ],
  [
    'update_rule',
    (rules, { ruleId, props }: { ruleId: string; props: object }) => rules.update(ruleId, props),
  ],
  ['remove_rule', (rules, { ruleId }: { ruleId: string }) => rules.delete(ruleId)],
])

export const linkOperations = listOperations<WorkbookController>([
  [
    'update_external_links',
    (controller, { entry }: { entry: LinkEntries }) => controller.updateExternalLinks(entry),
  ],
  [
    'remove_external_links',
    (controller, { linkIds }: { linkIds: string[] }) => controller.removeExternalLinks(linkIds),
  ],
])

interface Placed {
  readonly id: string
  readonly pos: number
  readonly title: string
}

export const worksheetOperations = listOperations<WorkbookController>([
  [
    'worksheet.create',
    (
      controller,
      {
        id,
        pos,
        title,
        tabColor,
        content,
      }: Placed & { tabColor?: string; content?: WorksheetContent },
    ) => controller.createWorksheet(id, pos, { title, ...(tabColor && { tabColor }) }, content),
  ],
  [
    'worksheet.create_pivot_table',
    (
      controller,
      {
        id,
        pos,
        title,
        tableJson,
        cacheJson,
      }: Placed & { tableJson: FeatureJson; cacheJson: FeatureJson },
    ) => {
      if (!controller.createWorksheet(id, pos, { title })) return
      controller.workbook.getPivotTableManager().createPivotTable?.(tableJson, cacheJson)
    },
  ],
  [
    'worksheet.dup',
    (
      controller,
      {
        id,
        pos,
        title,
        newId,
        pivotTableIdMapping,
      }: Placed & { newId: string; pivotTableIdMapping?: PivotTableCopies },
    ) => controller.dupWorksheet(id, pos, title, newId, pivotTableIdMapping),
  ],
  [
    'worksheet.undelete',
    (
      controller,
      { id, pos, info, content }: Placed & { info?: SheetTabJson; content?: WorksheetContent },
    ) => info && controller.undeleteWorksheet(id, pos, info, content),
  ],
  [
    'worksheet.delete',
    (controller, { id, includeSnapshotData }: { id: string; includeSnapshotData?: boolean }) =>
      controller.deleteWorksheet(id, includeSnapshotData),
  ],
  [
    'worksheet.rename',
    (controller, { id, title }: Placed) => controller.renameWorksheet(id, title),
  ],
  [
    'worksheet.set_order',
    (controller, { order }: { order: string[] }) => controller.reorderWorksheet(order),
  ],
  [
    'worksheet.set_hidden',
    (controller, { id, hidden }: { id: string; hidden: boolean }) =>
      controller.setWorksheetHidden(id, hidden),
  ],
  [
    'worksheet.set_color',
    (controller, { id, color }: { id: string; color: string }) =>
      controller.setWorksheetColor(id, color),
  ],
])
