import { TaskQueue } from '../core/task-queue/task-queues.ts'
import type { TaskOptions } from '../core/task-queue/task-wrapper.ts'

/** A document with many pictures must not flood the converter with requests. */
const loadsAtOnce = 6

/** Loads pictures in the order in which they are asked for, a few at a time. */
export class ImageLoadQueue extends TaskQueue {
  constructor({ max_concurrent }: { readonly max_concurrent?: number } = {}) {
    super({ concurrency: max_concurrent || loadsAtOnce })
  }

  /** A function that gives no promise is done at once. */
  override enqueue<Result, Arg = undefined>(
    load: (arg: Arg) => Promise<Result> | Result,
    options?: TaskOptions<Arg>,
  ): Promise<Result> {
    return super.enqueue(async (arg: Arg) => load(arg), options)
  }
}
