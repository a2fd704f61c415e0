import { Deferred } from '#common/waiting/deferred.ts'
import { BaseTaskQueue, type TaskDescriber, type TaskQueueOptions } from './base-task-queue.ts'
import { PassiveTaskSet, TaskQueue } from './task-queues.ts'
import type { TaskFunction, TaskOptions, TaskWrapper } from './task-wrapper.ts'

export interface HibernationQueueOptions extends TaskQueueOptions {
  /** the queue of the tasks that are awake; first in, first out when absent */
  readonly activeConstructor?: new (
    options: TaskQueueOptions,
  ) => BaseTaskQueue
}

/**
 * Parks tasks while their signal sleeps and queues them while it is awake. It runs nothing itself: the
 * active queue does.
 */
export class HibernationTaskQueue extends BaseTaskQueue {
  readonly activeQueue: BaseTaskQueue
  readonly passiveQueue = new PassiveTaskSet()

  constructor(options: HibernationQueueOptions = {}) {
    super({ concurrency: 0, mode: 'disabled' })
    const ActiveQueue = options.activeConstructor ?? TaskQueue
    this.activeQueue = new ActiveQueue(options)
  }

  /** A task with a signal starts out parked, even when the signal is awake: only its next "wake" counts. */
  override enqueue<Result, Arg = undefined>(
    fn: TaskFunction<Arg, Result>,
    options?: TaskOptions<Arg>,
  ): Promise<Result> {
    return options?.signal
      ? this.enqueuePassive(fn, options)
      : this.activeQueue.enqueue(fn, options)
  }

  enqueueActive<Result, Arg = undefined>(
    fn: TaskFunction<Arg, Result>,
    options: TaskOptions<Arg> = {},
  ): Promise<Result> {
    return enqueueUntil('sleep', this.activeQueue, fn, options, () =>
      this.enqueuePassive(fn, options),
    )
  }

  enqueuePassive<Result, Arg = undefined>(
    fn: TaskFunction<Arg, Result>,
    options: TaskOptions<Arg> = {},
  ): Promise<Result> {
    return enqueueUntil('wake', this.passiveQueue, fn, options, () =>
      this.enqueueActive(fn, options),
    )
  }

  override consume(): void {
    this.activeQueue.consume()
  }

  clear(): void {
    this.activeQueue.clear()
    this.passiveQueue.clear()
  }

  getWaitingCount(): number {
    return this.activeQueue.getWaitingCount() + this.passiveQueue.getTotalCount()
  }

  override getRunningCount(): number {
    return this.activeQueue.getRunningCount()
  }

  override isFullLoad(): boolean {
    return this.activeQueue.isFullLoad()
  }

  statQueue<R>(describe: TaskDescriber<R>): R[] {
    return [...this.activeQueue.statQueue(describe), ...this.passiveQueue.statQueue(describe)]
  }

  // Every task goes into one of the two queues, never into this one.
  protected _add(_task: TaskWrapper): void {}
  protected _remove(_task: TaskWrapper): void {}
  protected _pop(): undefined {
    return undefined
  }
}

/** The task waits in the queue until the event, which takes it out and moves it on. */
function enqueueUntil<Result, Arg>(
  event: 'wake' | 'sleep',
  queue: BaseTaskQueue,
  fn: TaskFunction<Arg, Result>,
  options: TaskOptions<Arg>,
  moveOn: () => Promise<Result>,
): Promise<Result> {
  const { signal } = options
  if (!signal) return Promise.reject(new Error('No signal.'))

  const result = new Deferred<Result>()
  const place = new AbortController()
  // Ended at once when the task leaves, so that a quick change back can't move it twice.
  const listening = new AbortController()
  const leave = () => {
    listening.abort()
    place.abort(signal.reason)
  }
  signal.addEventListener('abort', leave, { signal: listening.signal })
  signal.addEventListener(
    event,
    () => {
      // `result` first: leaving rejects the task in this queue, which no longer counts then.
      listening.abort()
      result.resolve(moveOn())
      leave()
    },
    { signal: listening.signal },
  )
  if (signal.aborted) leave()
  queue
    .enqueue(fn, { ...options, signal: place.signal })
    .finally(() => listening.abort())
    .then(result.resolve, result.reject)
  return result.promise
}
