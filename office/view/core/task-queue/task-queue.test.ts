/*
 * Checks in which order queues start tasks, how many run at once, and what aborting, sleeping and
 * waking do to them. Most of the queues are in the mode "manual-sync", so that nothing starts
 * before `consume` and the counts can be read in between. Promises that the tests hold open keep
 * tasks running as long as a check needs.
 */
import { describe, expect, it } from 'vitest'
import { Deferred } from '#common/waiting/deferred.ts'
import { sleep } from '#common/waiting/sleep.ts'
import type { BaseTaskQueue, TaskQueueOptions } from './base-task-queue.ts'
import { HibernationController } from './hibernation-controller.ts'
import { HibernationTaskQueue } from './hibernation-task-queue.ts'
import { PriorityTaskQueue, TaskQueue, TaskStack } from './task-queues.ts'

const manual: TaskQueueOptions = { mode: 'manual-sync', concurrency: 1 }

/** Puts a task in for each entry and says in which order they ran. */
async function runAll(queue: BaseTaskQueue, tasks: readonly [name: string, priority?: number][]) {
  const order: string[] = []
  for (const [name, priority] of tasks) {
    queue.enqueue(async () => order.push(name), { priority })
  }
  // With a limit of 1 each round starts one task at most; the pause lets it finish and free its
  // place for the next round.
  for (const _task of tasks) {
    queue.consume()
    await sleep(0)
  }
  return order.join('')
}

it('runs tasks in the order of the queue', async () => {
  const tasks: [string, number][] = [
    ['a', 1],
    ['b', 3],
    ['c', 3],
    ['d', 2],
  ]
  expect(await runAll(new TaskQueue(manual), tasks)).toBe('abcd')
  expect(await runAll(new TaskStack(manual), tasks)).toBe('dcba')
  expect(await runAll(new PriorityTaskQueue(manual), tasks)).toBe('bcda')
  // A limit below 0 is raised to 0, which counts as full from the start, so no task ever runs.
  expect(await runAll(new TaskQueue({ ...manual, concurrency: -3 }), tasks)).toBe('')
})

it('starts no more than the limit, and the next ones only when asked', async () => {
  const queue = new TaskQueue({ mode: 'manual-sync', concurrency: 2 })
  const gates = [new Deferred(), new Deferred(), new Deferred()]
  const first = queue.enqueue(() => gates[0]!.promise)
  queue.enqueue(() => gates[1]!.promise)
  queue.enqueue(() => gates[2]!.promise)
  queue.consume()
  expect(queue.stat()).toEqual({ running: 2, waiting: 1, queue: undefined })
  gates[0]!.resolve()
  await first
  await Promise.resolve()
  // The end of a task frees its place, but in this mode the third one waits for the next
  // `consume`.
  expect(queue.stat().running).toBe(1)
  queue.consume()
  expect(queue.stat()).toEqual({ running: 2, waiting: 0, queue: undefined })
})

it('starts by itself on a later turn, and goes on after a failure', async () => {
  const queue = new TaskQueue({ concurrency: 1 })
  // Throws before there is a promise. `execute` turns that into a rejection, so the place is freed
  // all the same.
  const failed = queue.enqueue(() => {
    throw new Error('no')
  })
  const done = queue.enqueue(async (name: string) => `${name}!`, { arg: 'yes' })
  // Starting waits for a timer, so nothing can run within this turn.
  expect(queue.getRunningCount()).toBe(0)
  await expect(failed).rejects.toThrow('no')
  expect(await done).toBe('yes!')
})

it('drops what is aborted, waiting or running', async () => {
  const queue = new TaskQueue(manual)
  const controller = new AbortController()
  const options = { signal: controller.signal }
  // Never settles by itself: only the abort can end its promise. It also fills the limit of 1,
  // which keeps the second task waiting.
  const running = queue.enqueue(() => new Promise(() => {}), options)
  const waiting = queue.enqueue(async () => 1, options)
  queue.consume()
  controller.abort('gone')
  expect(queue.isEmpty()).toBe(true)
  const error = { name: 'AbortError', message: 'aborted', cause: 'gone' }
  await expect(running).rejects.toMatchObject(error)
  await expect(waiting).rejects.toMatchObject(error)
})

describe('hibernation', () => {
  it('runs a task once its signal wakes, however often it changed before', async () => {
    const queue = new HibernationTaskQueue({ mode: 'manual-sync' })
    const controller = new HibernationController()
    let runs = 0
    // The controller starts asleep, so this task is parked, while the one without a signal goes
    // straight to the active queue.
    const result = queue.enqueue(async () => ++runs, { signal: controller.signal })
    queue.enqueue(async () => 0, { arg: 'awake' })
    queue.consume()
    expect(runs).toBe(0)

    // The first change moves the task to the active queue, the second parks it again before
    // anything is consumed.
    controller.wake()
    controller.sleep()
    queue.consume()
    expect(runs).toBe(0)
    queue.enqueue(async () => 0, { arg: 'awake' })
    // Active tasks are listed before parked ones; the parked one was given no argument.
    expect(queue.stat((_fn, arg) => arg).queue).toEqual(['awake', undefined])

    controller.wake()
    queue.consume()
    // The promise of the first `enqueue` still gives the result after three moves between the
    // queues.
    expect(await result).toBe(1)
    expect(runs).toBe(1)
    expect(queue.getWaitingCount()).toBe(0)
  })

  it('ends with the signal, wherever the task waits', async () => {
    const queue = new HibernationTaskQueue({ mode: 'manual-sync' })
    const controllers = [new HibernationController(), new HibernationController()]
    const enqueue = ({ signal }: HibernationController) => queue.enqueue(async () => 0, { signal })
    const results = controllers.map(enqueue)
    // Now one task waits in the active queue and the other is parked, so the aborts reach both
    // places.
    controllers[0]!.wake()
    for (const controller of controllers) controller.abort('closed')
    // This signal has already ended, so the task is rejected without being put in a queue.
    results.push(enqueue(controllers[0]!))
    for (const result of results) {
      await expect(result).rejects.toMatchObject({ name: 'AbortError', cause: 'closed' })
    }
    expect(queue.getWaitingCount()).toBe(0)
    await expect(queue.enqueueActive(async () => 0)).rejects.toThrow('No signal.')
  })
})
