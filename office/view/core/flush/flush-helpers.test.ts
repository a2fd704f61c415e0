/*
 * Covers the helpers that collect work until the view flushes. A scheduler gathers data per action
 * and hands it to the handler once, at the flush; a watcher compares values and reports at once,
 * in the flush or shortly after it, by its timing. The tests call `flush` themselves, so that they
 * decide what falls into which round.
 */
import { expect, it, vi } from 'vitest'
import { openView } from '../../testing/test-view.ts'
import { FlushScheduler } from './flush-scheduler.ts'
import { getPresetMerger } from './preset-mergers.ts'

it.each([
  ['array', [1, [2, 3]], [1, 2, 3]],
  ['unique_array', [1, 1, 2], [1, 2]],
  [
    'set',
    [
      [1, 2],
      [2, 3],
    ],
    new Set([1, 2, 3]),
  ],
] as const)('merges by the preset %s', (name, data, merged) => {
  const handler = vi.fn()
  const view = openView()
  const scheduler = view.createFlushScheduler({ actions: { default: { handler, merger: name } } })
  // Without a name, the data goes to the `default` action.
  for (const item of data) scheduler.schedule(item)
  view.flush()
  expect(handler.mock.calls).toEqual([[merged]])
  expect(FlushScheduler.getPresetMerger(name)).toBe(getPresetMerger(name))
})

it('knows no other presets', () => {
  // Plain objects inherit a function of this name, so a bare lookup in a table of presets would
  // find one.
  expect(() => getPresetMerger('toString')).toThrow('Unknown preset merger: toString')
})

it('handles what comes while it runs at the next flush', () => {
  const view = openView()
  const handled: unknown[] = []
  const handler = (data: unknown) => {
    handled.push(data)
    if (data === 1) scheduler.schedule('count', 2)
  }
  const scheduler = view.createFlushScheduler({ actions: { count: { handler } } })
  scheduler.schedule('count', 0)
  // There is no merger here, so 1 takes the place of 0.
  scheduler.schedule('count', 1)
  view.flush()
  expect(handled).toEqual([1])
  view.flush()
  expect(handled).toEqual([1, 2])
})

it('handles what waited for a flush that failed at the next one', () => {
  const view = openView()
  view.flush()
  const handler = vi.fn()
  const merger = 'array'
  const scheduler = view.createFlushScheduler({ actions: { default: { handler, merger } } })
  const fail = () => {
    throw new Error('another listener')
  }
  // It runs before the handler, so the 1 is still waiting when the flush fails, and is merged with
  // the 2 later.
  view.addEventListener('flush', fail, { once: true, priority: 1 })
  scheduler.schedule(1)
  expect(() => view.flush()).toThrow('another listener')
  scheduler.schedule(2)
  view.flush()
  expect(handler.mock.calls).toEqual([[[1, 2]]])
})

it('watches a value, reporting once for each flush', async () => {
  const view = openView()
  const [atOnce, inFlush, afterwards] = [vi.fn(), vi.fn(), vi.fn()]
  const watchers = [
    view.createWatcher<number>(1, atOnce),
    view.createWatcher<number>(1, inFlush, { timing: 'flush_sync' }),
    view.createWatcher<number>(1, afterwards, { timing: 'flush' }),
  ]
  for (const watcher of watchers) {
    watcher.update(2)
    watcher.update(1)
    watcher.update(1)
  }
  // The third update brings no new value and isn't reported.
  expect(atOnce.mock.calls).toEqual([
    [2, 1],
    [1, 2],
  ])
  view.flush()
  // Both numbers are 1: the latest value, and the one from before the first update. Going back to
  // the old value is reported, too.
  expect(inFlush.mock.calls).toEqual([[1, 1]])
  expect(afterwards).not.toHaveBeenCalled()
  await Promise.resolve()
  expect(afterwards.mock.calls).toEqual([[1, 1]])

  // This report is still due when the helpers are destroyed, and is dropped with them.
  watchers[1]!.update(3)
  view.destroyHelpers()
  view.flush()
  expect(inFlush).toHaveBeenCalledOnce()
  expect(view.helpers.size).toBe(0)
})
