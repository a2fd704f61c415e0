export interface HandlerOptions {
  /** higher runs first; 0 when absent */
  readonly priority?: number
  /** dropped by the next dispatch, which still calls it */
  readonly once?: boolean
}

type HandlerFunction<Args extends unknown[], Result> = (...args: Args) => Result

export interface HandlerRecord<Args extends unknown[], Result> {
  readonly f: HandlerFunction<Args, Result>
  readonly once: boolean
  readonly priority: number
}

/**
 * Handlers in dispatch order: by falling priority, equal ones as they were added, each function once.
 * The array is replaced, never written to, so a running dispatch isn't disturbed by additions and
 * removals.
 */
export abstract class HandlerList<Args extends unknown[] = unknown[], Result = unknown> {
  handlers: readonly HandlerRecord<Args, Result>[] = []
  hasOnce = false

  abstract dispatch(...args: Args): unknown

  /** False when the function is already there; its record then stays as it is. */
  add(f: HandlerFunction<Args, Result>, options?: number | HandlerOptions): boolean {
    const { once, priority }: HandlerOptions =
      typeof options === 'number' ? { priority: options } : (options ?? {})
    if (this.findIndex(f) !== -1) return false

    const handler = this.createHandler(f, once, priority)
    if (handler.once) this.hasOnce = true
    const lower = this.handlers.findIndex(other => other.priority < handler.priority)
    this.splice(lower === -1 ? this.handlers.length : lower, 0, handler)
    return true
  }

  addOnce(f: HandlerFunction<Args, Result>, options?: number | HandlerOptions): boolean {
    const priority = typeof options === 'number' ? options : options?.priority
    return this.add(f, { priority, once: true })
  }

  remove(f: HandlerFunction<Args, Result>): boolean {
    const index = this.findIndex(f)
    if (index === -1) return false
    this.splice(index, 1)
    return true
  }

  hasHandler(): boolean {
    return this.handlers.length > 0
  }

  /** The handlers for one dispatch; those that run only once are gone from the list afterwards. */
  retrieveHandlers(): readonly HandlerRecord<Args, Result>[] {
    const { handlers } = this
    if (this.hasOnce) {
      this.hasOnce = false
      this.handlers = handlers.filter(handler => !handler.once)
    }
    return handlers
  }

  createHandler(
    f: HandlerFunction<Args, Result>,
    once = false,
    priority = 0,
  ): HandlerRecord<Args, Result> {
    return { f, once, priority }
  }

  findIndex(f: HandlerFunction<Args, Result>): number {
    return this.handlers.findIndex(handler => handler.f === f)
  }

  splice(start: number, deleteCount: number, ...inserted: HandlerRecord<Args, Result>[]): void {
    this.handlers = this.handlers.toSpliced(start, deleteCount, ...inserted)
  }
}

/** Calls every handler; their results don't count. */
export class Subscription<Args extends unknown[] = unknown[]> extends HandlerList<Args, unknown> {
  dispatch(...args: Args): void {
    for (const { f } of this.retrieveHandlers()) f(...args)
  }
}

/** The first handler that answers with something truthy wins; those after it aren't asked. */
export class FirstResultSubscription<
  Args extends unknown[] = unknown[],
  Result = unknown,
> extends HandlerList<Args, Result> {
  dispatch(...args: Args): Result | undefined {
    for (const { f } of this.retrieveHandlers()) {
      const result = f(...args)
      if (result) return result
    }
    return undefined
  }
}

export interface PipelineOptions<Result = unknown, Value = unknown> {
  /** makes the new value from a handler's result and the value before it */
  readonly pipelineTransformer?: (result: Result, previous: Value) => Value
  /** which argument carries the value; 0 when absent */
  readonly pipelineParameterIndex?: number
}

/** Each handler's result takes the place of one argument for the handlers after it. */
export class PipelineSubscription<
  Args extends unknown[] = unknown[],
  Result = unknown,
  Value = Result,
> extends HandlerList<Args, Result> {
  readonly pipelineTransformer: PipelineOptions<Result, Value>['pipelineTransformer']
  readonly pipelineParameterIndex: number

  constructor(options: PipelineOptions<Result, Value> = {}) {
    super()
    const index = options.pipelineParameterIndex ?? 0
    if (!Number.isInteger(index) || index < 0) {
      throw new RangeError('The parameter index must be unsigned integer.')
    }
    this.pipelineTransformer = options.pipelineTransformer
    this.pipelineParameterIndex = index
  }

  dispatch(...args: Args): Value | undefined {
    const index = this.pipelineParameterIndex
    const transform = this.pipelineTransformer
    for (const { f } of this.retrieveHandlers()) {
      const result = f(...args)
      args[index] = transform ? transform(result, args[index] as Value) : result
    }
    return args[index] as Value | undefined
  }
}

/** Chains the handlers: each waits for the one before and gets its result as first argument. */
export class PromiseSubscription<
  Args extends unknown[] = unknown[],
  Result = unknown,
> extends HandlerList<Args, Result> {
  dispatch(...args: Args): Promise<unknown> {
    const [first, ...rest] = args
    let chain: Promise<unknown> = Promise.resolve(first)
    for (const { f } of this.retrieveHandlers()) {
      chain = chain.then(value => f(...([value, ...rest] as Args)))
    }
    return chain
  }
}
