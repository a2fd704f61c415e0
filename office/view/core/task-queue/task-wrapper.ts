import { Deferred } from '#common/waiting/deferred.ts'

export type TaskFunction<Arg = unknown, Result = unknown> = (arg: Arg) => Promise<Result>

export interface TaskOptions<Arg = unknown> {
  /** higher runs first in a queue that minds it; 0 when absent */
  readonly priority?: number
  readonly signal?: AbortSignal
  readonly arg?: Arg
}

/** One task of a queue and the promise of its result, which an abort may settle first. */
export class TaskWrapper<Result = unknown> {
  readonly #fn: TaskFunction<never, Result>
  readonly #arg: unknown
  readonly #priority: number
  readonly #signal: AbortSignal | undefined
  readonly #result = new Deferred<unknown>()
  #executed = false

  constructor(fn: TaskFunction<never, Result>, { priority = 0, signal, arg }: TaskOptions = {}) {
    this.#fn = fn
    this.#arg = arg
    this.#priority = priority
    this.#signal = signal
  }

  wait(): Promise<Result> {
    return this.#result.promise as Promise<Result>
  }

  getPriority(): number {
    return this.#priority
  }

  getFn(): TaskFunction<never, Result> {
    return this.#fn
  }

  getArg(): unknown {
    return this.#arg
  }

  /** Runs the task the first time it is called. */
  execute(): Promise<Result> {
    if (!this.#executed) {
      this.#executed = true
      const { resolve, reject } = this.#result
      try {
        // Whoever made the wrapper gave the argument together with the function.
        this.#fn(this.#arg as never).then(resolve, reject)
      } catch (error) {
        reject(error)
      }
    }
    return this.wait()
  }

  /**
   * A function that is running goes on, but its outcome no longer counts. Only for tasks with a signal: nobody who made
   * another one expects it to fail.
   */
  abort(): void {
    if (!this.#signal) return
    const error = new Error('aborted', { cause: this.#signal.reason })
    error.name = 'AbortError'
    this.#result.reject(error)
  }
}
