/*
 * Checks how a view moves from one state to the next: a whole new document, a cleared selection,
 * local steps beside the master state, and an update that is refused. State changes at once, but
 * what is shown follows only with a flush, so some cases flush by hand.
 */
import { expect, it, vi } from 'vitest'
import { Mapping } from '#office/model/maps/mapping.ts'
import { TextSelection } from '#office/model/selection/text-selection.ts'
import { paragraph, testDocument } from '#office/model/testing/test-schema.ts'
import { insertion, logEvents, openView, replaceText } from '../../testing/test-view.ts'

it('takes over a state as a whole', () => {
  const view = openView()
  const range = view.markRange(1, 3)
  const log = logEvents(
    view,
    'setState',
    'stateChange',
    'masterStateChange',
    'beforeSetState',
    'selectionChange',
  )
  const doc = testDocument(paragraph('cd'))
  const changed = vi.fn()
  view.addEventListener('stateChange', changed)
  view.setState(doc)
  expect(log).toEqual([
    'beforeSetState',
    'selectionChange',
    'masterStateChange',
    'stateChange',
    'setState',
  ])
  expect(changed.mock.calls[0]![0]).toBeUndefined()
  expect([view.doc, view.masterDoc]).toEqual([doc, doc])
  expect(range.removed).toBe(true)
  // `setState` begins the operation before it replaces the local state, so the old document stays
  // on show until the flush.
  expect(view.showDoc).not.toBe(doc)
  view.flush()
  expect(view.showDoc).toBe(doc)
})

it('goes on without a selection, but gives none away', () => {
  const view = openView()
  const flushed = vi.fn()
  view.addEventListener('flushSelection', flushed)
  const old = view.multiSelection
  view.flush()
  view.clearSelection()
  expect(() => view.selection).toThrow('Selection is not set.')
  view.scrollIntoView()
  view.flush()
  expect(flushed.mock.calls).toEqual([[null, old]])
  // With no selection to map along, the update falls back to the schema's initial one, which
  // starts at 1.
  replaceText(view, 1, 1, 'x')
  view.flush()
  expect(view.selection.from).toBe(1)
})

it('keeps steps that only this view sees apart from the shared state', () => {
  const view = openView()
  view.addEventListener('applyLocalTransform', transform => {
    transform.step(insertion(view, 1, 1, '!'))
  })
  const doc = testDocument(paragraph('ab'))
  view.setState(doc, null, TextSelection.create(doc, 2))
  expect([view.masterDoc, view.doc].map(root => root.textDescendants())).toEqual(['ab', '!ab'])
  // The '!' goes in at 1, so master position 2 becomes local 3, and the inverse leads back.
  expect(view.getStateMapping()?.map(2)).toBe(3)
  expect(view.getStateMapping(true)?.map(3)).toBe(2)
  expect([view.selection.from, view.masterMultiSelection?.from()]).toEqual([3, 2])

  // Starts from the master's 'ab' and not from '!ab', or the listener would add a second '!'.
  view.resetState()
  expect([view.masterDoc, view.doc].map(root => root.textDescendants())).toEqual(['ab', '!ab'])
})

it('refuses an update that splits one state in two', () => {
  const view = openView()
  const { doc, commentStore } = view
  // The view's two states are still one here, so different objects for `masterDoc` and `doc` fail
  // the first assertion.
  const update = {
    masterDoc: testDocument(paragraph()),
    masterCommentStore: commentStore,
    masterMapping: Mapping.empty,
    doc,
    commentStore,
    mapping: Mapping.empty,
  }
  expect(() => view.updateState(update)).toThrow(
    'One should preserve state consistency when updating state.',
  )
})
