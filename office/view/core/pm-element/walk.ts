export type Visitor<Child, R> = (child: Child, index: number) => R

/** What comes that many steps after the start, if anything does. */
export function stepsFrom(
  start: Element | undefined,
  count: number,
  next: (element: Element) => Element | undefined,
): Element | undefined {
  let at = start
  for (let step = 0; at && step < count; step++) at = next(at)
  return at
}

/** Finds the next one before each visit, which may take the current one away. */
export function walk<Child, R>(
  first: Child | undefined,
  next: (child: Child) => Child | undefined,
  visit: Visitor<Child, R>,
  receiver: unknown,
  stopOnResult = false,
): R | undefined {
  let index = 0
  for (let at = first; at; ) {
    const following = next(at)
    const result = visit.call(receiver, at, index++)
    if (stopOnResult && result != null) return result
    at = following
  }
  return undefined
}
