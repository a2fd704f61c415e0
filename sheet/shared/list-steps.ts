// For apps that embed the engine: nothing here calls these.

/** Visits the items in order until the callback answers false. Gives the list. */
export function forEachUntil<Item>(
  list: readonly Item[],
  visit: (item: Item, index: number, list: readonly Item[]) => unknown,
): readonly Item[] {
  for (const [index, item] of list.entries()) if (visit(item, index, list) === false) break
  return list
}

/** As `splice`, but on a copy. */
export function spliceCopy<Item>(
  list: readonly Item[],
  start: number,
  deleteCount: number,
  ...items: readonly Item[]
): Item[] {
  return list.toSpliced(start, deleteCount, ...items)
}
