import { callListener } from './whole-change.ts'

/** The arguments of each hook, by its name. */
type HookMap<Hooks> = { readonly [Name in keyof Hooks]: readonly unknown[] }

/** The result is ignored: hooks that ask for something pass a list to fill. */
export type HookHandler<Context extends object, Args extends readonly unknown[]> = (
  context: Context,
  ...args: Args
) => unknown

/** A handler of any hook. Its arguments depend on the hook. */
type AnyHandler<Context extends object> = HookHandler<Context, never>

/** The handlers of each hook, in the order in which they were added. Lists are replaced, not changed. */
type Bucket<Context extends object> = Map<PropertyKey, readonly AnyHandler<Context>[]>

/** Handlers that are dropped once they have run, wherever they are registered */
const oneShotHandlers = new WeakSet<AnyHandler<never>>()

/** Handlers by the name of their hook, for each object (the context) apart. */
export class HookRegistry<Context extends object, Hooks extends HookMap<Hooks>> {
  readonly #buckets = new WeakMap<Context, Bucket<Context>>()

  getBucket(context?: Context | null): Bucket<Context> | undefined {
    return context ? this.#buckets.get(context) : undefined
  }

  getOrCreateBucket(context?: Context | null): Bucket<Context> {
    if (!context) throw new Error('A hook needs the object that it belongs to')
    let bucket = this.#buckets.get(context)
    if (!bucket) {
      bucket = new Map()
      this.#buckets.set(context, bucket)
    }
    return bucket
  }

  /** A handler that is registered already keeps its place. */
  add<Name extends keyof Hooks>(
    name: Name,
    handler: HookHandler<Context, Hooks[Name]>,
    context?: Context | null,
  ): void {
    const bucket = this.getOrCreateBucket(context)
    const handlers = bucket.get(name) ?? []
    if (!handlers.includes(handler)) bucket.set(name, [...handlers, handler])
  }

  /** As `add`, for one run alone. */
  once<Name extends keyof Hooks>(
    name: Name,
    handler: HookHandler<Context, Hooks[Name]>,
    context?: Context | null,
  ): void {
    oneShotHandlers.add(handler)
    this.add(name, handler, context)
  }

  remove<Name extends keyof Hooks>(
    name: Name,
    handler: HookHandler<Context, Hooks[Name]>,
    context?: Context | null,
  ): void {
    const bucket = this.getBucket(context)
    const handlers = bucket?.get(name)
    if (!handlers?.includes(handler)) return
    bucket!.set(
      name,
      handlers.filter(one => one !== handler),
    )
  }

  has(name: keyof Hooks, context?: Context | null): boolean {
    return Boolean(this.getBucket(context)?.get(name)?.length)
  }

  run<Name extends keyof Hooks>(
    context: Context | null | undefined,
    name: Name,
    ...args: Hooks[Name]
  ): void {
    this.runWithArgs(context, name, args)
  }

  runWithArgs<Name extends keyof Hooks>(
    context: Context | null | undefined,
    name: Name,
    args: Hooks[Name],
  ): void {
    if (context) runHookBucket(this.getBucket(context), context, name, args)
  }

  removeContext(context: Context): void {
    this.getBucket(context)?.clear()
  }

  destroy(): void {}
}

/** A registry that also has handlers for all contexts at once: those that are added without one */
export class GlobalHookRegistry<
  Context extends object,
  Hooks extends HookMap<Hooks>,
> extends HookRegistry<Context, Hooks> {
  readonly #common: Bucket<Context> = new Map()

  override getBucket(context?: Context | null): Bucket<Context> | undefined {
    return context ? super.getBucket(context) : this.#common
  }

  override getOrCreateBucket(context?: Context | null): Bucket<Context> {
    return context ? super.getOrCreateBucket(context) : this.#common
  }

  /** The context's own handlers come first. */
  override runWithArgs<Name extends keyof Hooks>(
    context: Context | null | undefined,
    name: Name,
    args: Hooks[Name],
  ): void {
    if (!context) return
    super.runWithArgs(context, name, args)
    runHookBucket(this.#common, context, name, args)
  }

  override destroy(): void {
    this.#common.clear()
  }
}

/** Calls those that are there at the start, except any that is removed before its turn. */
function runHookBucket<Context extends object>(
  bucket: Bucket<Context> | undefined,
  context: Context,
  name: PropertyKey,
  args: readonly unknown[],
): void {
  const handlers = bucket?.get(name)
  if (!bucket || !handlers) return
  const finished = new Set<AnyHandler<Context>>()
  for (const handler of handlers) {
    const current = bucket.get(name)
    if (current !== handlers && !current?.includes(handler)) continue
    callListener(() => handler(context, ...(args as never)))
    if (oneShotHandlers.has(handler)) finished.add(handler)
  }
  if (finished.size === 0) return
  const rest = bucket.get(name)?.filter(handler => !finished.has(handler))
  bucket.set(name, rest ?? [])
}
