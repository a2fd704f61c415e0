/*
 * Takes changes of comments to the store, to the hooks of the sheet and to listeners of the
 * controller. Methods that are given an author and plain arguments build a full record with its
 * time, pass it to their "from JSON" counterpart for the writing, and emit it afterwards. The
 * store and the comment are looked up anew in each operation, since either can be absent. Clearing
 * a range and removing lines both end in `#clear`, which records the comments before they go, so
 * that the list can later be pasted back.
 */
import {
  type CommentFields,
  commentStatus,
  type TextEdit,
} from '#office/model/comments/base-comment.ts'
import type { ReplyTarget } from '#office/model/comments/comment.ts'
import type { CommentTarget } from '#office/model/comments/comment-store.ts'
import type { SheetRange } from '../../../range/sheet-range.ts'
import { createId } from '../../../shared/create-id.ts'
import type { SheetHookName } from '../../plugin/sheet-hooks.ts'
import type { SheetComment, SheetCommentJson } from '../../workbook/sheet-comment.ts'
import type { SheetCommentStore } from '../../workbook/sheet-comment-store.ts'
import type { Workbook } from '../../workbook/workbook.ts'
import { keepCommentsOnCells } from './keep-on-cells.ts'

/** A reply, or the mark that a comment was resolved or reopened. */
export type ReplyJson = CommentFields & CommentTarget & { readonly author: number }

/** Edits or, without a text, removes the comment or the reply that has the id `replyId`. */
export interface CommentEdit extends TextEdit {
  readonly author: number
  readonly threadId: string
  /**
   * Equals `threadId` when the comment itself is meant.
   */
  readonly replyId: string
}

type ByAuthor = CommentTarget & { readonly author: number }

/**
 * The arguments of each event. A comment that is removed by an empty text is told as
 * `afterEditComment`, not as `afterClearComment`.
 */
export type CommentEvents = {
  afterCreateComment: [json: SheetCommentJson]
  afterReplyComment: [json: ReplyJson & { readonly original_author: readonly number[] }]
  afterReopenComment: [json: ReplyJson]
  afterResolveComment: [json: ReplyJson]
  afterEditComment: [edit: CommentEdit]
  afterClearComment: [list: readonly SheetCommentJson[]]
  afterPasteComment: [list: readonly SheetCommentJson[]]
}

/**
 * Taken from the names of the sheet's hooks, so that a name unknown there doesn't compile.
 */
type CommentHook = Extract<SheetHookName, `after${string}Comment`>

/** The controller of the workbook, on which changes are announced. */
interface CommentControllerOwner {
  readonly workbook: Workbook
  emit<Name extends keyof CommentEvents>(name: Name, ...args: CommentEvents[Name]): void
}

/**
 * Changes comments for a user, and keeps them on their cells. Operations "from JSON" repeat what someone
 * did, here or elsewhere, and aren't announced, but for `clearCommentFromJson` and `pasteCommentFromJson`. By
 * convention, it is also announced when someone reopens, resolves or edits a comment that is gone by now.
 */
export class CommentController {
  readonly #owner: CommentControllerOwner

  constructor(owner: CommentControllerOwner) {
    this.#owner = owner
  }

  /**
   * The lines arrive before they are removed, while comments still have their old places. The end
   * is exclusive: index 6 and amount 2 clear the comments at 6 and 7, but not at 8.
   */
  init(): void {
    keepCommentsOnCells(this.#owner.workbook, ({ sheetId, axis, index, amount }) =>
      this.#clear(sheetId, comment => index <= comment[axis] && comment[axis] < index + amount),
    )
  }

  /** What each new comment, reply or mark has, under what `config` says. */
  fillJSON<Config extends object>(author: number, config: Config) {
    const now = Date.now()
    const { open: status } = commentStatus
    // `config` is spread last, so an id, time or status in it wins over the one made here. A key
    // that is present but undefined wins as well.
    return { status, author, timestamp: now, id: createId(), lastModified: now, ...config }
  }

  getReplyIndex(threadId: string, replyId: string): number {
    return this.#find(threadId)?.getReplyIndex(replyId) ?? -1
  }

  createComment(author: number, config: Omit<SheetCommentJson, 'id' | 'status'>): void {
    const json = this.fillJSON(author, config)
    // An id that is taken ends the call without a change or an event.
    if (this.#find(json.id)) return
    this.createCommentFromJSON(json)
    this.#owner.emit('afterCreateComment', json)
  }

  createCommentFromJSON(json: SheetCommentJson): void {
    this.#store?.createComment(authorOf(json), json)
    // Looks again after the writing: without a store there is no comment, and the hook must not
    // run.
    if (this.#find(json.id)) this.#runHooks(json, 'afterCreateComment', json)
  }

  replyComment(
    author: number,
    config: CommentTarget & Partial<Omit<CommentFields, 'author'>>,
  ): void {
    const json = this.fillJSON(author, config)
    // Has to be read before the reply is stored, as listeners are told who took part until then: a
    // comment by 5, resolved by 6 and answered by 7, gives [5, 6]. An answer to a comment that is
    // gone isn't announced.
    const thread = this.#find(json.target)
    if (!thread) return
    this.replyCommentFromJSON(json)
    const original_author = this.filterCommentAuthors(thread)
    this.#owner.emit('afterReplyComment', { ...json, original_author })
    this.#runHooks(thread, 'afterReplyComment', thread)
  }

  /**
   * Runs no hook, unlike `replyComment`, which does so itself after the event.
   */
  replyCommentFromJSON(json: ReplyJson): void {
    this.#store?.reply(json.author, json)
  }

  reopenComment(author: number, target: string, authorName?: string): void {
    const json = this.fillJSON(author, { target, authorName })
    this.reopenCommentFromJSON(json)
    this.#owner.emit('afterReopenComment', json)
  }

  reopenCommentFromJSON(json: ReplyJson): void {
    this.#changeStatus('reopen', json)
  }

  resolveComment(author: number, target: string, authorName?: string): void {
    const json = this.fillJSON(author, { target, authorName })
    this.resolveCommentFromJSON(json)
    this.#owner.emit('afterResolveComment', json)
  }

  resolveCommentFromJSON(json: ReplyJson): void {
    this.#changeStatus('resolve', json)
  }

  /**
   * When the store refuses the author, it throws before the event is emitted, so a refused edit
   * isn't announced.
   */
  editComment(author: number, threadId: string, replyId: string, text: string): void {
    const edit = { author, replyId, text, lastModified: Date.now(), threadId }
    this.changeCommentFromJSON(edit)
    this.#owner.emit('afterEditComment', edit)
  }

  /**
   * Chooses among four changes. With equal ids the comment is meant, otherwise a reply; an empty
   * text removes it, any other replaces its text. So thread `a` with reply `a` and no text removes
   * the whole comment.
   */
  changeCommentFromJSON({ author, replyId, text, lastModified, threadId }: CommentEdit): void {
    const target = { author, target: threadId }
    if (replyId === threadId) {
      if (text) this.editCommentFromJSON({ ...target, text, lastModified })
      else this.removeCommentFromJSON(target)
      return
    }
    // Looked up just before use, because an index holds only until an earlier reply is removed. It
    // is -1 for a missing reply, which the two methods below skip.
    const reply = { ...target, replyIndex: this.getReplyIndex(threadId, replyId) }
    if (text) this.editReplyFromJSON({ ...reply, text, lastModified })
    else this.removeReplyFromJSON(reply)
  }

  editCommentFromJSON(json: ByAuthor & TextEdit): void {
    // A comment that was found proves that there is a store, hence the `!`.
    if (this.#find(json.target)) this.#store!.editCommentText(json.author, json)
  }

  editReplyFromJSON(json: ByAuthor & ReplyTarget & TextEdit): void {
    const exists = this.#find(json.target) && json.replyIndex >= 0
    if (exists) this.#store!.editReplyText(json.author, json)
  }

  removeCommentFromJSON(json: ByAuthor): void {
    // Kept from before the removal, since the hook needs the comment and its sheet afterwards.
    const thread = this.#find(json.target)
    if (!thread) return
    this.#store!.removeComment(json.author, json)
    this.#runHooks(thread, 'afterRemoveComment', thread)
  }

  removeReplyFromJSON(json: ByAuthor & ReplyTarget): void {
    const exists = this.#find(json.target) && json.replyIndex >= 0
    if (exists) this.#store!.removeReply(json.author, json)
  }

  clearRangeComment(sheetId: string, range: SheetRange): void {
    this.#clear(sheetId, comment => range.includes(comment))
  }

  /**
   * An empty list emits nothing. Otherwise the whole list is announced, including comments that
   * were gone already.
   */
  clearCommentFromJson(list: readonly SheetCommentJson[]): void {
    if (list.length === 0) return
    for (const json of list) {
      // Removed in the name of the comment's own author, whoever does the clearing.
      this.removeCommentFromJSON({ author: authorOf(json), target: json.id })
    }
    this.#owner.emit('afterClearComment', list)
  }

  pasteCommentFromJson(list: readonly SheetCommentJson[]): void {
    if (list.length === 0) return
    for (const json of list) {
      // Keeps the recorded status, so a resolved comment comes back resolved.
      this.#store?.restoreComment(json)
      this.#runHooks(json, 'afterCreateComment', json)
    }
    this.#owner.emit('afterPasteComment', list)
  }

  /** Pastes copies. */
  populateComment(list: readonly SheetCommentJson[]): void {
    // New ids let the copies stand beside their originals; all else, the place included, is taken
    // from the list.
    this.pasteCommentFromJson(list.map(json => ({ ...json, id: createId() })))
  }

  /** The numbers of all who took part, each once, the comment's author first. People without one are left out. */
  filterCommentAuthors({ author, replies }: SheetComment): number[] {
    // A set keeps the order of first appearance: author 5 with replies by 6, 5 and 0 gives [5, 6].
    const authors = [author, ...replies.map(reply => reply.author)]
    return [...new Set(authors.filter(one => one > 0))]
  }

  get #store(): SheetCommentStore | null {
    return this.#owner.workbook.getCommentStore()
  }

  #find(id: string): SheetComment | undefined {
    return this.#store?.getCommentById(id)
  }

  /**
   * The hook runs whenever the comment exists, even if it had that status before.
   */
  #changeStatus(change: 'reopen' | 'resolve', json: ReplyJson): void {
    const thread = this.#find(json.target)
    if (!thread) return
    this.#store![change](json.author, json)
    const hook = change === 'reopen' ? 'afterReopenComment' : 'afterResolveComment'
    this.#runHooks(thread, hook, thread)
  }

  #runHooks({ sheetId }: { readonly sheetId: string }, name: CommentHook, argument: object): void {
    this.#owner.workbook.getSheetById(sheetId)?.runHooks(name, argument)
  }

  /**
   * The records are complete before the first removal, which is what makes the announced list fit
   * for `pasteCommentFromJson`.
   */
  #clear(sheetId: string, test: (comment: SheetComment) => boolean): void {
    const comments = this.#store?.filterBySheet(sheetId).filter(test) ?? []
    this.clearCommentFromJson(comments.map(comment => comment.toJSON()))
  }
}

/** Always a number by now: a name stands there only in stored comments of older documents, until these are read. */
function authorOf({ author }: SheetCommentJson): number {
  return author as number
}
