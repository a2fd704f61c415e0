/*
 * Checks how an `EditorTransform` deals with its view and with failures, using a plain object as
 * view. One test records the announcements before and after a step and looks at what `apply`
 * passes on; the other lets an operation throw that was installed late.
 */
import { expect, it } from 'vitest'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import { Subscription } from '#office/model/lists/handler-list.ts'
import { mixinClassMembers } from '#office/model/mixins/mixin.ts'
import { paragraph, testDocument } from '#office/model/testing/test-schema.ts'
import { ReplaceStep } from '../steps/replace-step.ts'
import { EditorTransform, type TransformView } from './editor-transform.ts'
import { Transform } from './transform.ts'

it('tells its view of every step, also of one that fails, and hands itself over', () => {
  const events: unknown[] = []
  const on = { beforeTransformStep: new Subscription(), transformStep: new Subscription() }
  on.beforeTransformStep.add(step => events.push(['before', step]))
  on.transformStep.add((step, _transform, result) => events.push([result, step]))
  const view: TransformView = {
    on,
    getUserInfo: () => ({ id: 5 }),
    apply: (transform, options) => [transform, options],
  }
  const tr = new EditorTransform(view, testDocument(paragraph('text')), new CommentStore())
  expect(tr.getUserId()).toBe(5)

  // The same step object is expected in both events, and the very result that `addStep` returned.
  const step = new ReplaceStep(0, 3)
  const result = tr.addStep(step)
  expect(result.succ).toBe(false)
  expect(events).toEqual([
    ['before', step],
    [result, step],
  ])
  // Also where a comment would have lost content.
  tr.createCommentWithRange({ id: 'c', type: 0, text: 'hm' }, [1, 2]).setTracking(true)
  // Forgets what making the comment announced, so that the 2 events below belong to the failing
  // step alone.
  events.length = 0
  expect(tr.maybeStep(step).succ).toBe(false)
  expect(events).toHaveLength(2)

  // Options given to `apply` win over the transform's own: `b` becomes 2, while `a` stays 1.
  tr.options = { a: 1, b: 1 }
  expect(tr.apply({ b: 2 })).toEqual([tr, { a: 1, b: 2 }])
})

it('knows that a change was refused, also by an operation that was installed after others ran', () => {
  const view: TransformView = {
    on: { beforeTransformStep: new Subscription(), transformStep: new Subscription() },
    getUserInfo: () => ({ id: 5 }),
    apply: () => undefined,
  }
  const create = () => new EditorTransform(view, testDocument(), new CommentStore())
  // Creates one transform before `refuse` exists, so that the next one has to find it among
  // methods that are already watched.
  create()
  const refuse = () => {
    throw new RangeError('no')
  }
  mixinClassMembers(Transform, { refuse })
  const tr = create() as EditorTransform & { refuse(): void }
  expect(() => tr.refuse()).toThrow('no')
  expect(tr.isRefused).toBe(true)
})
