import type { WorkbookEvents } from '../../model/control/workbook/workbook-controller.ts'
import type { Action } from './action.ts'
import {
  ClearCommentAction,
  CreateCommentAction,
  EditCommentAction,
  PasteCommentAction,
  ReopenCommentAction,
  ReplyCommentAction,
  ResolveCommentAction,
} from './comment-actions.ts'
import {
  CreateDefinedNameAction,
  CreateRuleAction,
  ModifyDefinedNameAction,
  RemoveDefinedNameAction,
  RemoveExternalLinks,
  RemoveRuleAction,
  UpdateExternalLinks,
  UpdateRuleAction,
} from './workbook-actions.ts'
import {
  DeleteWorksheetAction,
  RenameWorksheetAction,
  SetWorksheetColorAction,
  SetWorksheetHiddenAction,
  SetWorksheetOrderAction,
  UndeleteWorksheetAction,
} from './worksheet-actions.ts'

/** A name that follows moved cells follows them back, so `afterUpdateDefinedName` makes no action. */
type RecordedEvents = {
  readonly [Name in Exclude<keyof WorkbookEvents, 'afterUpdateDefinedName'>]: (
    ...args: WorkbookEvents[Name]
  ) => Action
}

/** By the event of the workbook's controller */
export const recordedEvents: RecordedEvents = {
  afterCreateDefinedName: (...args) => new CreateDefinedNameAction(...args),
  afterRemoveDefinedName: (...args) => new RemoveDefinedNameAction(...args),
  afterModifyDefinedName: change => new ModifyDefinedNameAction(change),
  createRule: rule => new CreateRuleAction(rule),
  updateRule: (id, old, now) => new UpdateRuleAction(id, old, now),
  removeRule: rule => new RemoveRuleAction(rule.toJSON()),
  deleteWorksheet: (...saved) => new DeleteWorksheetAction(...saved),
  undeleteWorksheet: (...saved) => new UndeleteWorksheetAction(...saved),
  reorderWorksheet: (old, now) => new SetWorksheetOrderAction(old, now),
  renameWorksheet: (...change) => new RenameWorksheetAction(...change),
  setWorksheetHidden: (id, hidden) => new SetWorksheetHiddenAction(id, hidden),
  setWorksheetColor: (id, old, now) => new SetWorksheetColorAction(id, old, now),
  afterCreateComment: json => new CreateCommentAction(json),
  afterReplyComment: json => new ReplyCommentAction(json),
  afterResolveComment: json => new ResolveCommentAction(json),
  afterReopenComment: json => new ReopenCommentAction(json),
  afterEditComment: json => new EditCommentAction(json),
  afterPasteComment: list => new PasteCommentAction(list),
  afterClearComment: list => new ClearCommentAction(list),
  afterUpdateExternalLinks: entry => new UpdateExternalLinks(entry),
  afterRemoveExternalLinks: linkIds => new RemoveExternalLinks(linkIds),
}
