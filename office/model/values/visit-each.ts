/**
 * Calls the function with each of the entries. With `stopOnResult` it ends at the first result that isn't null, and gives
 * that.
 */
export function visitEach<A extends unknown[], R>(
  entries: Iterable<Readonly<A>>,
  visit: (...entry: A) => R,
  receiver?: unknown,
  stopOnResult = false,
): R | undefined {
  for (const entry of entries) {
    const result = visit.call(receiver, ...(entry as A))
    if (stopOnResult && result != null) return result
  }
  return undefined
}
