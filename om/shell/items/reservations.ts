/** By action name, the operation that runs for each item. Items are held weakly. */
const running = new Map<string, WeakMap<object, Promise<unknown>>>()

/**
 * Lets one operation per item and action run at a time: while it runs, a second call gets the same
 * operation instead of starting its own.
 */
export function reserveAction<Result>(
  item: object,
  name: string,
  start: () => Promise<Result>,
): Promise<Result> {
  let operations = running.get(name)
  if (!operations) {
    operations = new WeakMap()
    running.set(name, operations)
  }
  const current = operations.get(item)
  // All operations of one name and item give the same kind of result.
  if (current) return current as Promise<Result>

  const operation = start()
  const free = () => operations.delete(item)
  operations.set(item, operation)
  operation.then(free, free)
  return operation
}
