/*
 * Checks how marked places of a view move with a change, disappear, are tracked for drawing and
 * wait while a drawing runs. The tests of changes hand a mapping straight to `transform`, so the
 * view's document stays as it was, and only the marks move.
 */
import { expect, it, vi } from 'vitest'
import { Mapping } from '#office/model/maps/mapping.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import { paragraph, testDocument } from '#office/model/testing/test-schema.ts'
import { openView } from '../../testing/test-view.ts'
import type { MarkedRangeOptions } from './marked-range.ts'

const openText = () => openView({ doc: testDocument(paragraph('0123456789abcdefghij')) })

const replaced = (at: number, deleted: number, inserted: number) =>
  new Mapping([ReplacePosMap.create([at, deleted, inserted])])

// By default both ends keep new text out: one character inserted at 5 moves 5–10 to 6–11, while an
// inclusive start stays at 5.
it.each([
  ['text typed at the start', {}, replaced(5, 0, 1), [6, 11]],
  ['text typed at the end', {}, replaced(10, 0, 1), [5, 10]],
  ['the same at an inclusive start', { inclusiveLeft: true }, replaced(5, 0, 1), [5, 11]],
  ['the same at an inclusive end', { inclusiveRight: true }, replaced(10, 0, 1), [5, 11]],
  ['losing its text when it may be empty', { removeWhenEmpty: false }, replaced(4, 8, 0), [4, 4]],
] as [string, MarkedRangeOptions, Mapping, number[]][])(
  'moves along with %s',
  (_, options, change, ends) => {
    const view = openText()
    const range = view.markRange(5, 10, options)
    view.ranges.transform(change)
    expect([range.from, range.to, range.removed]).toEqual([...ends, false])
  },
)

it('goes with its text or node, and says so', () => {
  const view = openText()
  const onRemove = vi.fn()
  const onModified = vi.fn()
  const range = view.markRange(5, 10, { onRemove, onModified })
  const node = view.markNode(0)
  // Both ends map to 5, which leaves the range empty. `onModified` hears the old 5–10, `onRemove`
  // the mapped 5–5.
  view.ranges.transform(replaced(5, 5, 0))
  expect([range.removed, node.removed]).toEqual([true, false])
  expect(onModified.mock.calls).toEqual([[5, 10]])
  expect(onRemove.mock.calls).toEqual([[5, 5]])
  view.ranges.transform(replaced(0, 17, 0))
  expect(view.ranges.ranges).toEqual([])
  expect(view.ranges.sorter.sorted).toEqual([])
})

it('may be removed by whoever is told of a change', () => {
  const view = openText()
  const onRemove = vi.fn()
  const removeAll = () => {
    for (const range of [first, second]) view.removeRange(range)
  }
  const first = view.markRange(2, 4, { onRemove, onModified: removeAll })
  const second = view.markRange(5, 10, { onRemove })
  // The callback runs while `transform` is still looping. The second range is then skipped as
  // removed, so both report their positions from before the change.
  view.ranges.transform(replaced(3, 4, 0))
  expect(onRemove.mock.calls).toEqual([
    [2, 4],
    [5, 10],
  ])
  expect([view.ranges.ranges, view.ranges.sorter.sorted]).toEqual([[], []])
})

it('tracks which classes are open, forwards and back again', () => {
  const view = openText()
  const elementBefore = document.createElement('i')
  view.markRange(5, 15, { className: 'b', elementBefore })
  view.markRange(0, 10, { className: 'a' })
  // Being empty, it never opens its class, but its element still counts as a change at 3.
  const empty = view.markRange(3, 3, { className: 'never', elementBefore })
  const tracker = view.ranges.activeRangeTracker()
  const at = (pos: number) => {
    tracker.advanceTo(pos)
    return tracker.current.join()
  }
  expect([at(2), tracker.nextChangeBefore(20), tracker.nextChangeBefore(3)]).toEqual(['a', 3, -1])
  expect([at(5), tracker.element]).toEqual(['a,b', elementBefore])
  expect([at(7), tracker.element]).toEqual(['a,b', undefined])
  // Going back from 12 to 3 makes the tracker start over from the first point.
  expect([at(12), at(3), at(16)]).toEqual(['b', 'a', ''])
  // Found twice, once for each end, and despite the earlier moves, as `getRangesAt` has its own
  // cursor.
  expect(tracker.getRangesAt(3)).toEqual([empty, empty])
})

it('waits for the end of a drawing', () => {
  const view = openText()
  // The mark is made at once but joins the store only with the `draw` event.
  view.addEventListener('startDraw', () => {
    view.markRange(1, 3)
    expect(view.ranges.ranges).toHaveLength(0)
  })
  view.flush()
  expect(view.ranges.ranges).toHaveLength(1)
})
