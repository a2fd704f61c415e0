/*
 * Checks the comment steps through the transform that users' edits go through: what a step
 * records, what it does to the comment store and what its inverse brings back. The steps work on
 * the store alone, so one small document serves all tests, while `start` gives each its own empty
 * store. Type 0 is a discussion here and type 1 a suggestion, which decides whether creating or
 * resolving can be undone.
 */
import { describe, expect, it } from 'vitest'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import { paragraph, testDocument, testSchema } from '#office/model/testing/test-schema.ts'
import { Step } from '../steps/step.ts'
import { CommentTransform } from '../transforms/comment-transform.ts'
import { CreateReplyStep } from './comment-steps.ts'

const doc = testDocument(paragraph('text'))

function start(name?: string): CommentTransform {
  const tr = new CommentTransform(doc, new CommentStore())
  tr.setUserInfo({ id: 5, name })
  return tr
}
/**
 * Inverting needs the document and the store from before the last step: a removed comment, for
 * one, can be read only there.
 */
const inverseOfLast = (tr: CommentTransform) =>
  tr.lastStep!.invert(tr.lastDoc!, tr.lastCommentStore!)

describe('a user who comments', () => {
  it('leaves a record of who did what and when', () => {
    const tr = start().createComment({ type: 0, text: 'hm' })
    const json = tr.lastStep!.toJSON()
    // There is no `authorName`, because the user has no name and keys without a value are left
    // out.
    expect(json).toEqual({
      stepType: 'createCommentV2',
      operator: 5,
      operation: {
        id: expect.stringMatching(/^[A-Za-z0-9]{10}$/),
        author: 5,
        type: 0,
        status: 0,
        text: 'hm',
        timestamp: expect.any(Number),
        lastModified: expect.any(Number),
      },
    })
    // The id and the times are part of the step, so repeating it on an empty store gives an
    // identical comment.
    const repeated = Step.fromJSON(testSchema, json).apply(doc, new CommentStore())
    expect(repeated.succ && repeated.commentStore?.toJSON()).toEqual(tr.commentStore.toJSON())
  })

  it('answers, resolves and reopens', () => {
    const tr = start('Ann').createComment({ id: 'a', type: 0, text: 'hm' })
    tr.createReply('a', 'yes').resolveComment('a').resolveComment('a').reopenComment('a')
    // Answer 0 is "yes", 1 comes from resolving and 2 from reopening. Removing 1 leaves the edited
    // answer and the one with status 2.
    tr.editReplyText('a', 0, 'no').editCommentText('a', 'so').removeReply('a', 1)
    expect(tr.commentStore.toJSON()).toMatchObject([
      {
        text: 'so',
        status: 0,
        authorName: 'Ann',
        replies: [
          { id: expect.stringMatching(/^[A-Za-z0-9]{10}-\d+$/), text: 'no', status: 0 },
          { text: '', status: 2 },
        ],
      },
    ])
    // Eight calls make seven steps, as resolving a comment that is already resolved adds none.
    expect(tr.length).toBe(7)
    expect(() => tr.removeComment('b')).toThrow('Comment id: "b" Not Found')
    expect(tr.clearComments().commentStore.getCommentCount()).toBe(0)
  })

  it('can take back suggestions, but no discussion that others may have answered', () => {
    const tr = start().createComment({ id: 'a', type: 0, text: 'hm' })
    expect(inverseOfLast(tr)).toBe(null)
    tr.createComment({ id: 's', type: 1, text: '{}' })
    expect(inverseOfLast(tr)).toMatchObject({ operation: { target: 's' } })
    expect(inverseOfLast(tr.resolveComment('s'))?.stepType).toBe('reopenCommentV2')
    expect(inverseOfLast(tr.removeComment('s'))).toMatchObject({ operation: { id: 's', type: 1 } })
  })
})

it.each<[string, (tr: CommentTransform) => unknown]>([
  ['removed comment', tr => tr.removeComment('a')],
  ['removed answer', tr => tr.removeReply('a', 0)],
  ['changed comment', tr => tr.reopenComment('a').editCommentText('a', 'so')],
  ['changed answer', tr => tr.reopenComment('a').editReplyText('a', 0, 'no')],
])('brings a %s back as it was, and takes it away again', (_, edit) => {
  const tr = start('Ann').createComment({ id: 'a', type: 0, text: 'hm' })
  edit(tr.createReply('a', 'yes').createReply('a', 'well').resolveComment('a'))
  // This is the store before the last step only: where `edit` reopens the comment first, it is
  // already open here.
  const before = tr.lastCommentStore!.toJSON()
  const after = tr.commentStore.toJSON()
  // Somebody else reads the inverse from what is stored.
  const takeBack = () =>
    tr.step(Step.fromJSON(testSchema, JSON.parse(JSON.stringify(inverseOfLast(tr)))))
  // The first call undoes the edit. Its step is then the last one, so the second call undoes the
  // undoing. For a removed discussion this works only because the inverse is marked as `restored`;
  // for a removed answer, because it keeps the index.
  expect(takeBack().commentStore.toJSON()).toEqual(before)
  expect(takeBack().commentStore.toJSON()).toEqual(after)
})

it('an operation without all of its keys is no step', () => {
  // `CreateReplyStep` fills in its record itself, and a key that is present without a value counts
  // as given. `RemoveReplyStep` passes on what it gets, so a missing index is noticed.
  expect(() => CreateReplyStep.create(5, {})).not.toThrow()
  expect(() => Step.stepClass('removeReplyV2').create(5, { target: 'a' })).toThrow(
    'Operation {"target":"a"} misses keys replyIndex',
  )
})

it('the steps of old documents are kept and change nothing', () => {
  const json = { stepType: 'resolveComment', comment: { id: 'a' } }
  const step = Step.fromJSON(testSchema, json)
  const store = new CommentStore()
  expect(step.toJSON()).toEqual(json)
  expect(step.apply(doc, store)).toMatchObject({ succ: true, doc })
  expect(step.invert(doc, store)?.toJSON()).toEqual({ ...json, stepType: 'reopenComment' })
})
