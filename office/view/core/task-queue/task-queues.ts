/*
 * Supplies the orders in which tasks wait, while `BaseTaskQueue` decides when to take one with
 * `_pop` and counts those running. The queue, the stack and the priority queue share one array and
 * differ in where a task goes in or comes out. The passive set only holds tasks until they are
 * removed or cleared.
 */
import { BaseTaskQueue, type TaskDescriber } from './base-task-queue.ts'
import type { TaskWrapper } from './task-wrapper.ts'

/** First in, first out. */
export class TaskQueue extends BaseTaskQueue {
  protected readonly waiting: TaskWrapper[] = []

  protected _add(task: TaskWrapper): void {
    this.waiting.push(task)
  }

  protected _remove(task: TaskWrapper): void {
    const index = this.waiting.indexOf(task)
    // A running task has already left the array when it is aborted. Splicing at -1 would take out
    // the last waiting task instead.
    if (index !== -1) this.waiting.splice(index, 1)
  }

  protected _pop(): TaskWrapper | undefined {
    return this.waiting.shift()
  }

  getWaitingCount(): number {
    return this.waiting.length
  }

  statQueue<R>(describe: TaskDescriber<R>): R[] {
    return this.waiting.map(task => describe(task.getFn(), task.getArg()))
  }

  clear(): void {
    this.waiting.length = 0
  }
}

/** Last in, first out. */
export class TaskStack extends TaskQueue {
  protected override _pop(): TaskWrapper | undefined {
    return this.waiting.pop()
  }
}

/** The highest priority first; among equals the one that has waited longest. Kept in the reverse order. */
export class PriorityTaskQueue extends TaskStack {
  protected override _add(task: TaskWrapper): void {
    const priority = task.getPriority()
    // Priorities rise towards the end, where `_pop` takes from. With 1 and 3 waiting, another 3
    // goes in at index 1, before its equal, so the older 3 still comes out first.
    const next = this.waiting.findIndex(other => other.getPriority() >= priority)
    this.waiting.splice(next === -1 ? this.waiting.length : next, 0, task)
  }
}

/** Holds tasks and never runs any. */
export class PassiveTaskSet extends BaseTaskQueue {
  readonly #waiting = new Set<TaskWrapper>()

  constructor() {
    super({ concurrency: 0, mode: 'disabled' })
  }

  protected _add(task: TaskWrapper): void {
    this.#waiting.add(task)
  }

  protected _remove(task: TaskWrapper): void {
    this.#waiting.delete(task)
  }

  protected _pop(): undefined {
    return undefined
  }

  getWaitingCount(): number {
    return this.#waiting.size
  }

  statQueue<R>(describe: TaskDescriber<R>): R[] {
    return Array.from(this.#waiting, task => describe(task.getFn(), task.getArg()))
  }

  clear(): void {
    this.#waiting.clear()
  }
}
