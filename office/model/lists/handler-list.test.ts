/*
 * Checks how the kinds of handler lists dispatch. The plain subscription shows what they share:
 * the order of handlers, the refusal of duplicates and what a change does to a running dispatch.
 * The others show what becomes of results, which end the calls, replace an argument or are
 * awaited. Each test fills a list of its own and reads the recorded calls.
 */
import { describe, expect, it, vi } from 'vitest'
import {
  FirstResultSubscription,
  PipelineSubscription,
  PromiseSubscription,
  Subscription,
} from './handler-list.ts'

describe('a subscription', () => {
  it('runs handlers by priority, equal ones as they were added', () => {
    const list = new Subscription()
    const calls: string[] = []
    const priorities = { a: 0, b: 5, c: 0, d: 5 }
    // `d` is added last but goes before the first handler of lower priority, `a`, and so lands
    // right behind `b`.
    for (const [name, priority] of Object.entries(priorities)) {
      list.add(() => calls.push(name), priority)
    }
    list.dispatch()
    expect(calls).toEqual(['b', 'd', 'a', 'c'])
  })

  it('keeps a function once, with its first options', () => {
    const list = new Subscription()
    const handler = vi.fn()
    expect(list.add(handler)).toBe(true)
    // Had the refused call changed the record to run once, the second dispatch would miss the
    // handler.
    expect(list.addOnce(handler, 9)).toBe(false)
    list.dispatch()
    list.dispatch()
    expect(handler).toHaveBeenCalledTimes(2)
  })

  it('changes for the next dispatch, not for the running one', () => {
    const list = new Subscription()
    const removed = vi.fn()
    const added = vi.fn()
    list.add(() => {
      // Both changes replace the list's array, while the running dispatch goes on through the one
      // that it started with.
      list.remove(removed)
      list.add(added)
    })
    list.add(removed)
    list.dispatch()
    expect([removed.mock.calls.length, added.mock.calls.length]).toEqual([1, 0])
    list.dispatch()
    // In the second dispatch `add` finds the function already there, so it isn't called twice.
    expect([removed.mock.calls.length, added.mock.calls.length]).toEqual([1, 1])
  })
})

it('stops at the first truthy result, and drops a once-handler that it never reached', () => {
  const list = new FirstResultSubscription()
  const late = vi.fn()
  // 0 and the empty string are falsy, so the search goes on past them.
  for (const result of [0, '', 'answer']) list.add(() => result)
  list.addOnce(late)
  expect(list.dispatch()).toBe('answer')
  expect(late).not.toHaveBeenCalled()
  // Once-handlers leave the list when a dispatch begins, whether or not it gets to them.
  expect(list.findIndex(late)).toBe(-1)
})

describe('a pipeline', () => {
  it('hands each result on as the chosen argument', () => {
    // Argument 1 goes from 1 to 2 to 3, and its last value is the result; 'a' stays as it is.
    const list = new PipelineSubscription<[string, number], number>({ pipelineParameterIndex: 1 })
    const second = vi.fn(() => 3)
    list.add(() => 2)
    list.add(second)
    expect(list.dispatch('a', 1)).toBe(3)
    expect(second).toHaveBeenCalledWith('a', 2)
  })

  it('lets a transformer keep the value before', () => {
    const list = new PipelineSubscription<[number], number | undefined>({
      // Without the transformer, the undefined result would replace the 7.
      pipelineTransformer: (result, previous) => result ?? previous,
    })
    list.add(() => undefined)
    expect(list.dispatch(7)).toBe(7)
  })

  it.each([1.5, -1])('refuses %d as the number of an argument', pipelineParameterIndex => {
    expect(() => new PipelineSubscription({ pipelineParameterIndex })).toThrow(
      new RangeError('The parameter index must be unsigned integer.'),
    )
  })
})

it('chains promises until one fails', async () => {
  const list = new PromiseSubscription<[number, string]>()
  const second = vi.fn(() => Promise.reject(new Error('no')))
  const third = vi.fn()
  list.add(() => Promise.resolve(7))
  list.add(second)
  list.add(third)
  await expect(list.dispatch(1, 'b')).rejects.toThrow('no')
  // The awaited 7 has replaced the 1, while 'b' is passed on unchanged.
  expect(second).toHaveBeenCalledWith(7, 'b')
  expect(third).not.toHaveBeenCalled()
})
