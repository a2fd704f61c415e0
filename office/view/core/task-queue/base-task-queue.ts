import { type TaskFunction, type TaskOptions, TaskWrapper } from './task-wrapper.ts'

/**
 * When waiting tasks are started: "auto" by themselves, on a later turn of the event loop; "manual-sync"
 * inside `consume`; "disabled" never.
 */
export type ConsumptionMode = 'auto' | 'manual-sync' | 'disabled'

export interface TaskQueueOptions {
  /** tasks running at once; unlimited when absent */
  readonly concurrency?: number
  /** "auto" when absent */
  readonly mode?: ConsumptionMode
}

export type TaskDescriber<R> = (fn: TaskFunction<never>, arg: unknown) => R

export interface TaskQueueStat<R> {
  readonly running: number
  readonly waiting: number
  /** what the describing function gave for each waiting task */
  readonly queue: R[] | undefined
}

/** Starts tasks up to a limit. The order in which they wait is the subclass's. */
export abstract class BaseTaskQueue {
  readonly concurrency: number
  readonly mode: ConsumptionMode
  runningCount = 0
  processingScheduled = false

  constructor({ concurrency = Number.POSITIVE_INFINITY, mode = 'auto' }: TaskQueueOptions = {}) {
    this.concurrency = Math.max(0, concurrency)
    this.mode = mode
  }

  protected abstract _add(task: TaskWrapper): void
  protected abstract _remove(task: TaskWrapper): void
  protected abstract _pop(): TaskWrapper | undefined
  abstract getWaitingCount(): number
  abstract statQueue<R>(describe: TaskDescriber<R>): R[]
  /** Forgets the waiting tasks; their promises stay open. */
  abstract clear(): void

  enqueue<Result, Arg = undefined>(
    fn: TaskFunction<Arg, Result>,
    options?: TaskOptions<Arg>,
  ): Promise<Result> {
    const task = new TaskWrapper<Result>(fn, options)
    const result = task.wait()
    const signal = options?.signal
    if (signal?.aborted) {
      task.abort()
      return result
    }
    if (signal) {
      const abort = () => {
        this._remove(task)
        task.abort()
      }
      const unlisten = () => signal.removeEventListener('abort', abort)
      signal.addEventListener('abort', abort)
      result.then(unlisten, unlisten)
    }
    this._add(task)
    this.#consumeSoon()
    return result
  }

  /** Starts what may run now, in the mode "manual-sync". */
  consume(): void {
    if (this.mode === 'manual-sync') this.#startTasks()
  }

  #consumeSoon(): void {
    if (this.mode !== 'auto' || this.processingScheduled) return
    this.processingScheduled = true
    setTimeout(() => {
      this.processingScheduled = false
      this.#startTasks()
    })
  }

  #startTasks(): void {
    const finish = () => {
      this.runningCount--
      this.#consumeSoon()
    }
    while (!this.isFullLoad()) {
      const task = this._pop()
      if (!task) return
      this.runningCount++
      task.execute().then(finish, finish)
    }
  }

  getRunningCount(): number {
    return this.runningCount
  }

  getTotalCount(): number {
    return this.getRunningCount() + this.getWaitingCount()
  }

  isEmpty(): boolean {
    return this.getWaitingCount() === 0
  }

  isFullLoad(): boolean {
    return this.runningCount >= this.concurrency
  }

  /** Another task would start at once. */
  isIdle(): boolean {
    return !this.isFullLoad() && this.isEmpty()
  }

  stat<R = never>(describe?: TaskDescriber<R>): TaskQueueStat<R> {
    return {
      running: this.getRunningCount(),
      waiting: this.getWaitingCount(),
      queue: describe && this.statQueue(describe),
    }
  }
}
