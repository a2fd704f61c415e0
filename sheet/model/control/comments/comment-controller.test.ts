/*
 * Drives the comment controller of a real workbook with two sheets and its own comment store, then
 * checks what the store holds and which events were emitted. `setUp` puts comments by author 5 on
 * `sh_1` and names each after its first place, so an id beside a later place shows how far the
 * comment has moved.
 */
import { expect, it } from 'vitest'
import { SheetRange } from '../../../range/sheet-range.ts'
import { SheetCommentStore } from '../../workbook/sheet-comment-store.ts'
import { createWorkbook } from '../../workbook/testing/create-workbook.ts'

/** Comments on the cells, each with its place as its id. */
function setUp(...places: [row: number, col: number][]) {
  const workbook = createWorkbook({ One: { rowCount: 20 }, Two: { rowCount: 20 } })
  const store = new SheetCommentStore()
  workbook.setCommentStore(store)
  const controller = workbook.getController()
  const comments = controller.commentController
  for (const [row, col] of places) {
    // The spread comes first, so that the place replaces the id that `fillJSON` has made.
    const json = { ...comments.fillJSON(5, {}), id: `${row},${col}`, text: 'Why?' }
    comments.createCommentFromJSON({ ...json, row, col, sheetId: 'sh_1', cellText: '' })
  }
  const find = (id: string) => store.getCommentById(id)!
  const getPlaces = () =>
    store.getAllCommentValues().map(({ id, row, col }) => `${id} at ${row},${col}`)
  return { workbook, controller, comments, find, getPlaces }
}

it('moves comments with their cells, and removes them with their rows', () => {
  const { workbook, controller, getPlaces } = setUp([4, 0], [5, 1], [8, 2])
  const cleared: string[] = []
  controller.on('afterClearComment', list => cleared.push(...list.map(({ id }) => id)))
  // Nine rows go into the other sheet, which must not shift the comments of `sh_1`.
  workbook.getSheetById('sh_2')!.controller.alterGrid('insert_row', 0, 9)
  const sheet = workbook.getSheetById('sh_1')!.controller
  sheet.alterGrid('insert_row', 5, 2)
  expect(getPlaces()).toEqual(['4,0 at 4,0', '5,1 at 7,1', '8,2 at 10,2'])
  // The comment from row 5 is at 7 by now and goes with rows 6 and 7, while the one at 10 moves up
  // to 8. Removing column 1 then takes no comment, so only one id is cleared.
  sheet.alterGrid('remove_row', 6, 2)
  sheet.alterGrid('remove_col', 1, 1)
  expect(getPlaces()).toEqual(['4,0 at 4,0', '8,2 at 8,1'])
  expect(cleared).toEqual(['5,1'])
})

it('answers, resolves, reopens and edits a comment', () => {
  const { controller, comments, find } = setUp([0, 0])
  const answered: unknown[] = []
  controller.on('afterReplyComment', json => answered.push(json.original_author))
  comments.resolveComment(6, '0,0')
  comments.resolveComment(6, '0,0')
  expect([find('0,0').status, find('0,0').replies.length]).toEqual([1, 1])
  // The mark of the resolving is reply 0, hence this answer is reply 1. It also opens the comment
  // again.
  comments.replyComment(7, { target: '0,0', id: 'reply', text: 'Because' })
  comments.replyComment(7, { target: 'gone', text: 'Because' })
  expect(answered).toEqual([[5, 6]])
  expect([find('0,0').status, find('0,0').replies[1]!.status]).toEqual([0, 2])
  comments.editComment(5, '0,0', '0,0', 'How?')
  comments.editComment(7, '0,0', 'reply', 'So')
  expect([find('0,0').text, find('0,0').replies[1]!.text]).toEqual(['How?', 'So'])
  // The refusal is for the comment of author 5; author 7 could edit the reply, being its author.
  expect(() => comments.editComment(7, '0,0', '0,0', 'Mine')).toThrow('No permission')
  comments.editComment(7, '0,0', 'reply', '')
  expect(find('0,0').replies).toHaveLength(1)
  comments.editComment(5, '0,0', '0,0', '')
  expect(find('0,0')).toBeFalsy()
})

it('clears the comments of a range, and puts even a resolved one back', () => {
  const { controller, comments, getPlaces, find } = setUp([0, 0], [3, 3])
  comments.resolveComment(5, '0,0')
  const cleared: Parameters<typeof comments.pasteCommentFromJson>[0][] = []
  controller.on('afterClearComment', list => cleared.push(list))
  // No comment lies in this range, so it must not add an event to `cleared`.
  comments.clearRangeComment('sh_1', new SheetRange(5, 5, 9, 9))
  comments.clearRangeComment('sh_1', new SheetRange(0, 0, 1, 1))
  expect(getPlaces()).toEqual(['3,3 at 3,3'])
  expect(cleared).toHaveLength(1)
  comments.pasteCommentFromJson(cleared[0]!)
  expect(find('0,0').status).toBe(1)
})
