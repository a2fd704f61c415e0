import { TaskQueue } from '../core/task-queue/task-queues.ts'

/** A document with many pictures must not flood the converter with requests. */
const loadsAtOnce = 6

export class ImageLoadQueue extends TaskQueue {
  constructor({ max_concurrent }: { readonly max_concurrent?: number } = {}) {
    super({ concurrency: max_concurrent || loadsAtOnce })
  }
}
