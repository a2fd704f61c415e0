import { isList } from '#common/is-list.ts'
import { commentStatus } from '#office/model/comments/base-comment.ts'
import type { CommentJson } from '#office/model/comments/comment.ts'
import {
  type CommentChanges,
  type CommentMap,
  CommentStore,
} from '#office/model/comments/comment-store.ts'
import { type Axis, adjustIndexOnRemove } from '../../range/coord.ts'
import { lineAfterMove, type MoveSections } from '../../range/move-sections.ts'
import { rowAfterSort } from '../../range/row-order.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { SheetComment, type SheetCommentJson } from './sheet-comment.ts'

/** The comments of all sheets. A document's store gives a changed copy; this one changes itself. */
export class SheetCommentStore extends CommentStore<SheetComment> {
  /** Damaged comments and answers are left out: they are no reason not to show the workbook. */
  static override fromJSON(list?: readonly SheetCommentJson[] | null): SheetCommentStore {
    const readable = (list ?? []).filter(hasStatus).map(json => ({
      ...json,
      replies: isList(json.replies) ? json.replies.filter(hasStatus) : [],
    }))
    return new this(this.readComments(readable) as CommentMap<SheetComment>)
  }

  static override createComment(json: CommentJson): SheetComment {
    return SheetComment.fromJSON(json) as SheetComment
  }

  override copy(): this {
    return this
  }

  filterBySheet(sheetId: string, openOnly = false): SheetComment[] {
    return this.getAllCommentValues().filter(
      comment =>
        comment.sheetId === sheetId && (!openOnly || comment.status === commentStatus.open),
    )
  }

  /** Puts a comment back as it was. Unlike `createComment`, it takes those of other people, and resolved ones. */
  restoreComment(json: CommentJson): void {
    if (this.getCommentById(json.id)) {
      throw new Error(`Comment id "${json.id}" already exists in store`)
    }
    this.setComment(SheetCommentStore.createComment(json))
  }

  /** Comments on and behind the place of new lines move on with their cells. */
  createRowCol(sheetId: string, axis: Axis, index: number, amount: number): void {
    const behind = this.filterBySheet(sheetId).filter(comment => comment[axis] >= index)
    this.#moveAll(
      axis,
      behind.map(comment => [comment, comment[axis] + amount]),
    )
  }

  /** Comments on removed lines go too. */
  removeRowCol(sheetId: string, axis: Axis, index: number, amount: number): void {
    const behind = this.filterBySheet(sheetId).filter(comment => comment[axis] >= index)
    this.#moveAll(
      axis,
      behind.map(comment => [comment, adjustIndexOnRemove(comment, axis, index, amount)]),
    )
  }

  /**
   * `order` has the new place of each row of the range, counted from its top. Gives the open comments of
   * the range, each with its former row.
   */
  sort(
    sheetId: string,
    order: readonly number[],
    range: SheetRange,
  ): [comment: SheetComment, oldRow: number][] {
    const { row: top } = range.getTopLeftCorner()
    const sorted = this.filterBySheet(sheetId).filter(comment => range.includes(comment))
    this.#moveAll(
      'row',
      sorted.map(comment => [comment, rowAfterSort(comment.row, top, order)]),
    )
    return sorted
      .filter(comment => comment.isOpened)
      .map(({ id, row }) => [this.getCommentById(id, true), row])
  }

  moveRow(sheetId: string, sections: MoveSections): void {
    this.#moveBlocks(sheetId, 'row', sections)
  }

  moveCol(sheetId: string, sections: MoveSections): void {
    this.#moveBlocks(sheetId, 'col', sections)
  }

  #moveBlocks(sheetId: string, axis: Axis, sections: MoveSections): void {
    const [first, second] = sections.sec
    const moved = this.filterBySheet(sheetId).filter(
      comment => first.start <= comment[axis] && comment[axis] <= second.end,
    )
    this.#moveAll(
      axis,
      moved.map(comment => [comment, lineAfterMove(comment[axis], sections)]),
    )
  }

  /** Each comment with its new row or column, -1 where there is none. Tells of all at once. */
  #moveAll(axis: Axis, moves: readonly (readonly [SheetComment, number])[]): void {
    const changes = moves.map(([comment, line]): CommentChanges[number] => {
      if (line === -1) {
        Reflect.deleteProperty(this.comments, comment.id)
        return [comment.id, null]
      }
      const moved = comment.copy({ [axis]: line })
      Reflect.set(this.comments, comment.id, moved)
      return [comment.id, moved.toJSON()]
    })
    if (changes.length > 0) this.emit('commentChanged', changes)
  }

  getStateJSON(): { comments: CommentJson[] } {
    return { comments: this.toJSON() }
  }
}

function hasStatus(json: { readonly status?: unknown } | null): boolean {
  return typeof json?.status === 'number'
}
