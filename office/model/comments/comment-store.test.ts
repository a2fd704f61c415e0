import { describe, expect, it, vi } from 'vitest'
import type { CommentJson } from './comment.ts'
import { CommentStore } from './comment-store.ts'

const comment = (id: string, fields?: Partial<CommentJson>): CommentJson => ({
  id,
  author: 5,
  status: 0,
  text: `text of ${id}`,
  timestamp: 1,
  lastModified: 1,
  type: 0,
  replies: [],
  ...fields,
})
const reply = (id: string, author: number, status: number, text = '') => ({
  id,
  author,
  status,
  text,
  timestamp: 2,
  lastModified: 2,
})

describe('a comment store', () => {
  it('keeps whole numbers first, then the order of adding', () => {
    const store = CommentStore.fromJSON([comment('10'), comment('x'), comment('2')])
    expect(store.getAllCommentIds()).toEqual(['2', '10', 'x'])
    expect(store.toJSON()).toEqual([comment('2'), comment('10'), comment('x')])
    expect(store.getCommentById('constructor')).toBe(undefined)
    expect(() => store.getCommentById('y', true)).toThrow('Comment id: "y" Not Found')
  })

  it('takes the author of old comments for a name', () => {
    const [json] = CommentStore.fromJSON([{ id: 'a', status: 0, author: 'Ann' }]).toJSON()
    expect(json).toMatchObject({ author: 0, authorName: 'Ann', text: '' })
    expect(() => CommentStore.fromJSON([{ id: 'a' } as CommentJson])).toThrow('not given a status')
  })

  it('announces each change, also to those who listen to a store before it', () => {
    const store = CommentStore.fromJSON([comment('a')])
    const listener = vi.fn()
    store.on('commentChanged', listener)
    const changed = store.editCommentText(5, { target: 'a', text: 'new', lastModified: 9 })
    expect(listener).toHaveBeenLastCalledWith([
      ['a', comment('a', { text: 'new', lastModified: 9 })],
    ])
    const emptied = changed.removeComment(0, { target: 'a' })
    expect(listener).toHaveBeenLastCalledWith([['a', null]])
    expect([store, changed, emptied].map(each => each.getCommentCount())).toEqual([1, 1, 0])
    expect(store.getBy('a')?.text).toBe('text of a')
  })

  it('follows a discussion through answers, its end and its reopening', () => {
    const answer = { target: 'a', timestamp: 2, lastModified: 2 }
    const resolved = CommentStore.fromJSON([comment('a')])
      .reply(6, { ...answer, id: 'r1', author: 6, status: 0, text: 'no' })
      .resolve(5, { ...answer, id: 'r2', author: 5 })
    expect(resolved.resolve(5, { ...answer, id: 'r3' }).toJSON()).toEqual(resolved.toJSON())
    const reopened = resolved.reply(6, { ...answer, id: 'r4', author: 6, status: 0, text: 'yet' })
    expect(reopened.toJSON()).toEqual([
      comment('a', {
        replies: [reply('r1', 6, 0, 'no'), reply('r2', 5, 1), reply('r4', 6, 2, 'yet')],
      }),
    ])
  })
})

describe('nobody', () => {
  const replies = [reply('r0', 6, 0, 'x'), reply('r1', 6, 2), reply('r2', 6, 2, 'y')]
  const store = CommentStore.fromJSON([comment('a', { replies }), comment('b', { status: 1 })])
  const edit = { text: 'new', lastModified: 3 }
  it.each<[string, () => CommentStore, string]>([
    [
      'uses an id twice',
      () => store.createComment(5, comment('a')),
      'Comment id "a" already exists in store',
    ],
    [
      'comments for others',
      () => store.createComment(7, comment('c')),
      'Can only create comment by yourself',
    ],
    [
      'begins with a resolved discussion',
      () => store.createComment(5, comment('c', { status: 1 })),
      'Can only create open status discussion.',
    ],
    [
      "removes another's comment",
      () => store.removeComment(7, { target: 'a' }),
      'Can only remove comment created by self',
    ],
    [
      'edits a resolved comment',
      () => store.editCommentText(5, { target: 'b', ...edit }),
      'Unable to edit comment text in a resolved comment `b`.',
    ],
    [
      'empties a comment',
      () => store.editCommentText(5, { target: 'a', ...edit, text: '' }),
      'empty string is not allowed',
    ],
    [
      'edits the mark of a reopening',
      () => store.editReplyText(6, { target: 'a', replyIndex: 1, ...edit }),
      'Unable to edit reply text in a resolved/reopened reply `r1` of comment `a`.',
    ],
    [
      "edits another's reply",
      () => store.editReplyText(5, { target: 'a', replyIndex: 2, ...edit }),
      'No permission to edit reply text in reply `r2` of comment `a` by uid 5.',
    ],
    [
      'removes a reply that is not there',
      () => store.removeReply(6, { target: 'a', replyIndex: 3 }),
      'Request #3, only 3 replies',
    ],
  ])('%s', (_, change, message) => {
    expect(change).toThrow(message)
  })

  it('is stopped who is not signed in', () => {
    const edited = store
      .editReplyText(0, { target: 'a', replyIndex: 2, ...edit })
      .removeReply(0, { target: 'a', replyIndex: 0 })
    expect(edited.getBy('a')?.replies.map(({ text }) => text)).toEqual(['', 'new'])
  })
})
